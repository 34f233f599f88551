/*
 * Cuts a finished strip into convex pieces and adds them, their seams and their covered flags to
 * the lists it was given. Cut walks down the strip from one straight stretch to the next, gathers
 * corners in left and right, and closes a piece where it would stop being convex or a side jumps.
 * Corners hold cells across and lines from the strip's top until Finish turns them into metres.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>
/// Turns strips into convex pieces. Their sides follow the stairs of cells as straight lines, never farther off than a
/// cell.
/// </summary>
internal sealed class StripCutter(List<NavigationPiece> pieces, List<NavigationSeam> seams, List<bool> areCovered)
{
    /// <summary>In cells. A side that jumps by more is a corner, not part of a slope.</summary>
    const int LargestJump = 2;
    /// <summary>
    /// Just over one cell, so that rounding does not reject a side that is exactly one cell off.
    /// </summary>
    const float Tolerance = 1.05f;

    readonly List<Vector2> left = [];
    readonly List<Vector2> right = [];

    public void Cut(Strip strip)
    {
        strip.FirstPiece = pieces.Count;
        Begin(strip, 0);
        var first = 0;
        for (var at = 0; at < strip.Runs.Count;)
        {
            var end = FarthestEnd(strip, at);
            var (newLeft, newRight) = EndAt(strip, end);
            if (left.Count > 1 && !StaysConvex(newLeft, newRight))
            {
                // Finish comes before Seam, which joins the newest piece with the number that the
                // next one will get.
                Finish(strip, first, at);
                Seam(left[^1].X, right[^1].X);
                (left[0], right[0]) = (left[^1], right[^1]);
                left.RemoveRange(1, left.Count - 1);
                right.RemoveRange(1, right.Count - 1);
                first = at;
            }

            left.Add(newLeft);
            right.Add(newRight);
            at = end;
            if (end == strip.Runs.Count || !IsSmooth(strip, end))
            {
                Finish(strip, first, end);
                if (end < strip.Runs.Count)
                {
                    var (last, next) = (strip.Runs[end - 1], strip.Runs[end]);
                    // Only the overlap can be crossed: a row from 0 to 10 above one from 4 to 20
                    // gives a seam from 4 to 10.
                    Seam(Math.Max(last.Left, next.Left), Math.Min(last.Right, next.Right));
                    Begin(strip, end);
                    first = end;
                }
            }
        }

        strip.LastPiece = pieces.Count - 1;
        // Lets go of the heights; the strip itself is still asked for its piece numbers.
        strip.Runs.Clear();
    }

    static bool IsSmooth(Strip strip, int line) =>
        Math.Abs(strip.Runs[line].Left - strip.Runs[line - 1].Left) <= LargestJump
        && Math.Abs(strip.Runs[line].Right - strip.Runs[line - 1].Right) <= LargestJump;

    /// <summary>In the middle of a small jump, so that the next part can begin there too.</summary>
    static (Vector2 Left, Vector2 Right) EndAt(Strip strip, int line)
    {
        // Left edges of 10 and 11 meet at 10.5; at the strip's end or a larger jump the row above
        // keeps its own edge.
        var (run, next) = (strip.Runs[line - 1], strip.Runs[line - 1]);
        if (line < strip.Runs.Count && IsSmooth(strip, line))
            next = strip.Runs[line];
        return (new Vector2((run.Left + next.Left) / 2f, line), new Vector2((run.Right + next.Right) / 2f, line));
    }

    void Begin(Strip strip, int line)
    {
        left.Clear();
        right.Clear();
        left.Add(new Vector2(strip.Runs[line].Left, line));
        right.Add(new Vector2(strip.Runs[line].Right, line));
    }

    /// <summary>As far as both sides can be straight.</summary>
    int FarthestEnd(Strip strip, int from)
    {
        const int mostMisses = 8;
        var farthest = from + 1;
        // A farther end may fit where a nearer one did not, so the search stops only after 8
        // misses in a row. A single row needs no check.
        for (var end = from + 2; end <= strip.Runs.Count && end - farthest <= mostMisses; end++)
        {
            var (endLeft, endRight) = EndAt(strip, end);
            if (IsNear(strip, from, end, left[^1], endLeft, static run => run.Left)
                && IsNear(strip, from, end, right[^1], endRight, static run => run.Right))
                farthest = end;
        }

        return farthest;
    }

    static bool IsNear(Strip strip, int from, int end, Vector2 begin, Vector2 finish, Func<Run, int> side)
    {
        var along = Vector2.Normalize(finish - begin);
        for (var line = from + 1; line < end; line++)
        {
            if (IsFar(side(strip.Runs[line - 1]), line) || IsFar(side(strip.Runs[line]), line))
                return false;
        }

        return true;

        // The cross product with a unit direction is the distance square to the line.
        bool IsFar(int x, int line) => Math.Abs((x - begin.X) * along.Y - (line - begin.Y) * along.X) > Tolerance;
    }

    /// <summary>
    /// Slopes are cells per line. The left one may only grow and the right one only shrink: after
    /// -0.5 on the left, -0.25 stays convex and -1 does not.
    /// </summary>
    bool StaysConvex(Vector2 newLeft, Vector2 newRight) =>
        Slope(left[^1], newLeft) >= Slope(left[^2], left[^1]) && Slope(right[^1], newRight) <= Slope(right[^2], right[^1]);

    static float Slope(Vector2 from, Vector2 to) => (to.X - from.X) / (to.Y - from.Y);

    /// <summary>Joins the piece that was just finished with the next one.</summary>
    void Seam(float from, float to) =>
        seams.Add(new NavigationSeam(pieces.Count - 1, pieces.Count, from / CellRect.PerMetre, to / CellRect.PerMetre));

    void Finish(Strip strip, int first, int end)
    {
        var corners = new List<Vector2>();
        // Down the right side, then back up the left, so that the corners go around the piece
        // once.
        foreach (var corner in right)
            Add(corner);
        for (var i = left.Count - 1; i >= 0; i--)
            Add(left[i]);
        pieces.Add(new HeightSampler(strip, first, end).Piece([.. corners]));
        areCovered.Add(strip.Runs[first..end].TrueForAll(static run => run.IsCovered));

        void Add(Vector2 corner) =>
            corners.Add(new Vector2(corner.X / CellRect.PerMetre, CellRect.Line((int)corner.Y + strip.Top)));
    }
}
