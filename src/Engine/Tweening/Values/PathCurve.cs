/*
 * Turns the points of a TweenPath into a curve that can be asked for a position by the share of
 * the way covered. The constructor walks the curve in small straight parts and adds up their
 * lengths in ways; At and StopsAt then search that table through PartAt, and On computes the point
 * itself. The table stays valid after MoveTo, because moving all points together changes no
 * length.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A path from a given start, measured so that equal fractions are equal ways.</summary>
internal sealed class PathCurve
{
    readonly Vector3[] points;
    readonly PathType type;
    readonly int parts;

    /// <summary>Way from the start to the end of each part.</summary>
    readonly float[] ways;

    public PathCurve(TweenPath path, Vector3 start, bool isRelative)
    {
        type = path.Type;
        points = [start, .. path.Points];
        for (var i = 1; isRelative && i < points.Length; i++)
            points[i] += start;
        parts = type is PathType.Spline or PathType.Cubic ? path.Resolution : 1;
        ways = new float[path.Stops * parts];
        var way = 0f;
        var before = start;
        for (var i = 0; i < ways.Length; i++)
        {
            // With 10 parts, i = 9 is the end of stretch 0 (fraction 1) and i = 10 is a tenth into
            // stretch 1.
            var point = On(i / parts, (i % parts + 1) / (float)parts);
            ways[i] = way += Vector3.Distance(before, point);
            before = point;
        }
    }

    public float Length => ways.Length == 0 ? 0 : ways[^1];

    public Vector3 End => points[^1];

    public int Stops => ways.Length / parts;

    public void MoveTo(Vector3 start)
    {
        var shift = start - points[0];
        for (var i = 0; i < points.Length; i++)
            points[i] += shift;
    }

    public Vector3 At(float fraction)
    {
        if (fraction <= 0 || ways.Length == 0)
            return points[0];
        // The negated test also catches a length that is NaN, which would spoil the search.
        if (fraction >= 1 || !(Length > 0))
            return End;
        var part = PartAt(fraction);
        var from = part == 0 ? 0 : ways[part - 1];
        // PartAt passes over parts without length, which would make this a division by zero.
        var inside = (fraction * Length - from) / (ways[part] - from);
        return On(part / parts, (part % parts + inside) / parts);
    }

    /// <summary>How many of the path's points lie behind.</summary>
    public int StopsAt(float fraction)
    {
        if (fraction >= 1 || !(Length > 0))
            return Stops;
        return fraction <= 0 ? 0 : PartAt(fraction) / parts;
    }

    int PartAt(float fraction)
    {
        var index = Array.BinarySearch(ways, fraction * Length);
        // A point reached exactly counts as the start of the next part; parts without length are passed over.
        index = index < 0 ? ~index : index + 1;
        // The search may hit either of two equal entries: for ways 2, 2, 5 and a target of 2, this
        // moves on to index 2.
        while (index < ways.Length - 1 && ways[index] <= fraction * Length)
            index++;
        return Math.Min(index, ways.Length - 1);
    }

    Vector3 On(int stretch, float fraction)
    {
        if (type == PathType.Cubic)
        {
            var first = 3 * stretch;
            return Cubic(points[first], points[first + 1], points[first + 2], points[first + 3], fraction);
        }

        var (from, to) = (points[stretch], points[stretch + 1]);
        if (type != PathType.Spline)
            return Vector3.Lerp(from, to, fraction);
        var before = stretch > 0 ? points[stretch - 1] : from;
        var after = stretch + 2 < points.Length ? points[stretch + 2] : to;
        // A Catmull-Rom stretch written as a Bézier curve: the controls lie a sixth of the
        // neighbours' distance from each end. At the ends of the path the missing neighbour is the
        // end point itself.
        return Cubic(from, from + (to - before) / 6, to - (after - from) / 6, to, fraction);
    }

    static Vector3 Cubic(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t)
    {
        var rest = 1 - t;
        return rest * rest * rest * a + 3 * rest * rest * t * b + 3 * rest * t * t * c + t * t * t * d;
    }
}
