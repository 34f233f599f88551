using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The way of a line through the world, with no more points than it needs. The newest point moves with the line.</summary>
sealed class RibbonPath
{
    const int MostPoints = 500;

    /// <summary>Metres within one frame: the line did not fly there, it was put there.</summary>
    const float Jump = 100;

    readonly List<RibbonPoint> points = [];

    /// <summary>Metres: nearer to the last point there is no new one.</summary>
    public float LeastDistance { get; set; }

    /// <summary>Further away there always is.</summary>
    public float MostDistance { get; set; }

    /// <summary>Degrees: between these distances there is one when the way bends more.</summary>
    public float MostAngle { get; set; }

    public int Count => points.Count;

    /// <summary>The newest is 0.</summary>
    public RibbonPoint this[int index] => points[^(index + 1)];

    public void Clear() => points.Clear();

    public void MoveTo(in RibbonPoint here)
    {
        if (!float.IsFinite((here.Base + here.Tip).LengthSquared()))
            return;
        if (points.Count > 0 && Vector3.Distance(points[^1].Base, here.Base) > Jump)
            Interrupt();
        if (points.Count == 0 || points[^1].IsLast)
            points.Add(here);
        else
            points[^1] = here;
        if (IsWorthAPoint(here.Base))
            points.Add(here);
        if (points.Count > MostPoints)
            points.RemoveAt(0);
    }

    /// <summary>Nothing joins the next point to the last one.</summary>
    public void Interrupt()
    {
        if (points.Count > 0)
            points[^1] = points[^1] with { IsLast = true };
    }

    /// <summary>Forgets what is older. The end moves on steadily, not from point to point.</summary>
    public void Shorten(float oldest)
    {
        while (points.Count > 0 && points[0].Time < oldest)
        {
            var (first, next) = (points[0], points.Count > 1 ? points[1] : default);
            if (first.IsLast || !(next.Time > oldest))
                points.RemoveAt(0);
            else
                points[0] = RibbonPoint.Between(first, next, (oldest - first.Time) / (next.Time - first.Time)) with { Time = oldest };
        }
    }

    /// <summary>On a curve from a point to the one before it.</summary>
    public RibbonPoint Between(int index, float part)
    {
        var (start, end) = (this[index], this[index + 1]);
        var before = index > 0 && !start.IsLast ? this[index - 1] : start;
        var after = index + 2 < Count && !this[index + 2].IsLast ? this[index + 2] : end;
        return RibbonPoint.Between(before, start, end, after, part);
    }

    /// <summary>Since the last point that stays where it is.</summary>
    bool IsWorthAPoint(Vector3 here)
    {
        if (points.Count < 2 || points[^2].IsLast)
            return true;
        var way = here - points[^2].Base;
        var distance = way.Length();
        if (distance <= LeastDistance)
            return false;
        if (points.Count < 3 || points[^3].IsLast || distance > MostDistance)
            return true;
        var before = points[^2].Base - points[^3].Base;
        var cosine = Vector3.Dot(Maths.SafeNormalize(way), Maths.SafeNormalize(before));
        return before != Vector3.Zero && MathF.Acos(Math.Clamp(cosine, -1, 1)) * Maths.RadiansToDegrees > MostAngle;
    }
}
