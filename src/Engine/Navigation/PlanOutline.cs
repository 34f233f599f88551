using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Convex outlines seen from above: x to the right, z down, the corners in the direction of a clock. In a
/// <see cref="Vector2"/> Y stands for z.
/// </summary>
internal static class PlanOutline
{
    public static bool Contains(Vector2[] corners, Vector2 point, float tolerance)
    {
        for (var i = 0; i < corners.Length; i++)
        {
            var along = corners[i + 1 < corners.Length ? i + 1 : 0] - corners[i];
            var side = Cross(along, point - corners[i]);
            if (side < 0 && side * side > tolerance * tolerance * along.LengthSquared())
                return false;
        }

        return corners.Length > 0;
    }

    /// <summary>The point itself when it lies inside.</summary>
    public static Vector2 Nearest(Vector2[] corners, Vector2 point)
    {
        if (Contains(corners, point, 0))
            return point;
        var (nearest, least) = (point, float.PositiveInfinity);
        for (var i = 0; i < corners.Length; i++)
        {
            var along = corners[i + 1 < corners.Length ? i + 1 : 0] - corners[i];
            var length = along.LengthSquared();
            var part = length > 0 ? Math.Clamp(Vector2.Dot(point - corners[i], along) / length, 0, 1) : 0;
            var candidate = corners[i] + along * part;
            var distance = Vector2.DistanceSquared(candidate, point);
            if (distance < least)
                (nearest, least) = (candidate, distance);
        }

        return nearest;
    }

    /// <summary>What lies within the borders; no corners when that is nothing.</summary>
    public static Vector2[] Cut(Vector2[] corners, in PlanRect borders)
    {
        const int usualRoom = 32;
        var room = corners.Length + 4;
        Span<Vector2> outline = room <= usualRoom ? stackalloc Vector2[usualRoom] : new Vector2[room];
        Span<Vector2> next = room <= usualRoom ? stackalloc Vector2[usualRoom] : new Vector2[room];
        corners.CopyTo(outline);
        var count = Cut(outline[..corners.Length], next, borders.Left, isZ: false, keepsGreater: true);
        count = Cut(next[..count], outline, borders.Right, isZ: false, keepsGreater: false);
        count = Cut(outline[..count], next, borders.Top, isZ: true, keepsGreater: true);
        count = Cut(next[..count], outline, borders.Bottom, isZ: true, keepsGreater: false);
        return count < 3 ? [] : outline[..count].ToArray();
    }

    /// <summary>
    /// Where the outline's edge on a line of equal z begins and ends; nothing when it has none there.
    /// </summary>
    public static (float Left, float Right) EdgeAt(Vector2[] corners, float z)
    {
        var (left, right) = (float.PositiveInfinity, float.NegativeInfinity);
        foreach (var corner in corners)
            if (corner.Y == z)
                (left, right) = (Math.Min(left, corner.X), Math.Max(right, corner.X));
        return (left, right);
    }

    /// <summary>
    /// How far x goes on for each metre of z, along the side that leaves the corner; the corner lies on the line.
    /// </summary>
    public static float SlopeFrom(Vector2[] corners, float x, float z)
    {
        for (var i = 0; i < corners.Length; i++)
        {
            if (corners[i] != new Vector2(x, z))
                continue;
            var next = corners[i + 1 < corners.Length ? i + 1 : 0];
            var last = corners[i > 0 ? i - 1 : corners.Length - 1];
            var other = next.Y != z ? next : last;
            return (other.X - x) / (other.Y - z);
        }

        return 0;
    }

    static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    /// <summary>Each line takes away corners and adds two, so a convex outline grows by one at most.</summary>
    static int Cut(ReadOnlySpan<Vector2> corners, Span<Vector2> kept, float line, bool isZ, bool keepsGreater)
    {
        var count = 0;
        for (var i = 0; i < corners.Length; i++)
        {
            var (from, to) = (corners[i], corners[i + 1 < corners.Length ? i + 1 : 0]);
            var (here, there) = (Inside(from), Inside(to));
            if (here >= 0 && count < kept.Length)
                kept[count++] = from;
            if (here * there >= 0 || count == kept.Length)
                continue;

            // Always from the same end, so that neighbours get the very same point.
            var crossing = here < 0
                ? from + (to - from) * (here / (here - there))
                : to + (from - to) * (there / (there - here));
            kept[count++] = isZ ? crossing with { Y = line } : crossing with { X = line };
        }

        return count;

        float Inside(Vector2 corner) => ((isZ ? corner.Y : corner.X) - line) * (keepsGreater ? 1 : -1);
    }
}
