using System.Numerics;

namespace Kelmo;

/// <summary>
/// Marks the cells under a line or a quadrilateral by halving it until the pieces are smaller than a cell. Pieces outside
/// the grid are left out, however large the whole is.
/// </summary>
internal sealed class ObstacleFill(CellGrid grid, Func<Vector2, bool> mark)
{
    const float SmallestSquared = 0.25f;

    /// <summary>Leaves out the cell at the far end.</summary>
    public void Line(Vector2 from, Vector2 to)
    {
        while (Touches(from, to, from, to))
        {
            if (Vector2.DistanceSquared(from, to) < SmallestSquared)
            {
                mark(from);
                return;
            }

            var middle = Middle(from, to);
            mark(middle);
            Line(from, middle);
            from = middle;
        }
    }

    public void Quad(Vector2 a, Vector2 b, Vector2 c, Vector2 d)
    {
        while (Touches(a, b, c, d))
        {
            var ab = Middle(a, b);
            if (Vector2.DistanceSquared(a, c) < SmallestSquared)
            {
                mark(ab);
                return;
            }

            var (centre, bc, cd, da) = (Middle(a, c), Middle(b, c), Middle(c, d), Middle(d, a));
            mark(centre);
            Quad(a, ab, centre, da);
            Quad(ab, b, bc, centre);
            Quad(centre, bc, c, cd);
            (a, b, c) = (da, centre, cd);
        }
    }

    // Halves first: the sum of two huge numbers is none.
    static Vector2 Middle(Vector2 from, Vector2 to) => from / 2 + to / 2;

    /// <summary>False also for points that are no numbers.</summary>
    bool Touches(Vector2 a, Vector2 b, Vector2 c, Vector2 d)
    {
        var min = Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d));
        var max = Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d));
        return max.X >= 0 && max.Y >= 0 && min.X < grid.Width && min.Y < grid.Height
            && float.IsFinite(min.X + min.Y) && float.IsFinite(max.X + max.Y);
    }
}
