/*
 * Finds the shortest lengths among upright rectangles by trying all corners, as a yardstick for
 * the engine's search. The constructor closes the area with four walls and gathers the wall
 * corners that have room beside them. Length runs Dijkstra's search over those corners and the two
 * ends, asking IsClear which points see each other, and IsClear cuts its lines against the walls
 * in Taken. IsFree also tells a caller whether a point is worth asking about.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>
/// Shortest ways among rectangles the plain way: every corner that sees another one is joined with it.
/// </summary>
sealed class PlainSearch
{
    /// <summary>
    /// Walls count as smaller by this much on each side, so that touching one is allowed. Points
    /// moved aside by twice as much land clearly past that border.
    /// </summary>
    const float Skin = 1e-4f;

    readonly List<(Vector2 Low, Vector2 High)> walls;
    readonly Vector2[] corners;

    public PlainSearch(Vector2 size, List<(Vector2 Low, Vector2 High)> inside)
    {
        var (far, beyond) = (new Vector2(-9), size + new Vector2(9));
        // Four walls, 9 thick, close the area. They must be in place before the corners are
        // gathered, because IsFree reads walls.
        walls = [.. inside, (far, new(0, beyond.Y)), (far, new(beyond.X, 0)),
            (new(size.X, far.Y), beyond), (new(far.X, size.Y), beyond)];
        corners = [.. walls.SelectMany(static wall => new[]
        {
            wall.Low, wall.High, new Vector2(wall.Low.X, wall.High.Y), new Vector2(wall.High.X, wall.Low.Y),
        }).Where(IsFree).Distinct()];
    }

    /// <summary>There is room beside the point.</summary>
    public bool IsFree(Vector2 point)
    {
        for (var i = 0; i < 4; i++)
        {
            // The four diagonal neighbours are tried in turn. On the border of a wall at least one
            // can be outside it; deep within, none is.
            var beside = point + new Vector2(i % 2 == 0 ? 2 : -2, i < 2 ? 2 : -2) * Skin;
            if (!walls.Exists(wall => Inside(wall, beside)))
                return true;
        }

        return false;
    }

    /// <summary>Infinite when there is none.</summary>
    public float Length(Vector2 from, Vector2 to)
    {
        // Index 0 is the start and index 1 the goal; the code below relies on both.
        Vector2[] points = [from, to, .. corners];
        var lengths = Enumerable.Repeat(float.PositiveInfinity, points.Length).ToArray();
        var isDone = new bool[points.Length];
        lengths[0] = 0;
        while (true)
        {
            var next = -1;
            for (var i = 0; i < points.Length; i++)
                if (!isDone[i] && lengths[i] < (next < 0 ? float.PositiveInfinity : lengths[next]))
                    next = i;
            // Unreached points are infinite and never less than infinity, so next stays -1 once
            // nothing more can be reached, and lengths[1] is then still infinite.
            if (next < 0 || next == 1)
                return lengths[1];
            isDone[next] = true;
            for (var i = 0; i < points.Length; i++)
                if (!isDone[i] && IsClear(points[next], points[i]))
                    lengths[i] = Math.Min(lengths[i], lengths[next] + Vector2.Distance(points[next], points[i]));
        }
    }

    /// <summary>Walls may be touched, but nobody fits between two that touch each other.</summary>
    public bool IsClear(Vector2 from, Vector2 to)
    {
        // For equal points this is NaN, so the check below has to return before it is used.
        var aside = Vector2.Normalize(new Vector2(to.Y - from.Y, from.X - to.X)) * 2 * Skin;
        if (from == to)
            return true;
        // A line between two walls that touch enters neither, so it is tried again slightly to
        // each side. Shares of 0 to 0.5 on both sides overlap and block it; 0 to 0.5 and 0.5 to 1,
        // as with walls that meet at a corner, do not.
        var (left, right) = (Taken(from + aside, to + aside), Taken(from - aside, to - aside));
        return Taken(from, to).Count == 0 && !left.Exists(one => right.Exists(other =>
            Math.Min(one.End, other.End) - Math.Max(one.Begin, other.Begin) > Skin));
    }

    /// <summary>The parts of a line that lie in walls, as shares of its length.</summary>
    List<(float Begin, float End)> Taken(Vector2 from, Vector2 to)
    {
        var taken = new List<(float, float)>();
        foreach (var (low, high) in walls)
        {
            // Each axis narrows the share that lies in the wall. Going from x 0 to 4, a wall from
            // x 1 to 2 leaves about 0.25 to 0.5.
            var (begin, end) = (0f, 1f);
            for (var axis = 0; axis < 2; axis++)
            {
                var (start, along) = (from[axis], to[axis] - from[axis]);
                var (first, last) = (low[axis] + Skin - start, high[axis] - Skin - start);
                if (Math.Abs(along) < 1e-6f)
                {
                    // Without movement along this axis there is nothing to divide by. Either the
                    // line passes beside the wall, and -1 keeps the share empty whatever the other
                    // axis says, or this axis sets no limit.
                    if (first >= 0 || last <= 0)
                        end = -1;
                    continue;
                }

                (first, last) = along > 0 ? (first / along, last / along) : (last / along, first / along);
                (begin, end) = (Math.Max(begin, first), Math.Min(end, last));
            }

            if (end > begin)
                taken.Add((begin, end));
        }

        return taken;
    }

    static bool Inside((Vector2 Low, Vector2 High) wall, Vector2 point) =>
        point.X > wall.Low.X + Skin && point.Y > wall.Low.Y + Skin
        && point.X < wall.High.X - Skin && point.Y < wall.High.Y - Skin;
}
