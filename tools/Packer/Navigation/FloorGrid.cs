/*
 * Turns the triangles of a scene's ground and solids into floors where a walker's middle may be.
 * The floors lie in one array: first holds the index of each cell's highest floor, row after row,
 * and Next leads down until -1. The constructor does all the work, in a fixed order: it samples
 * the ground, closes slits, takes away floors without headroom, beside walls or inside of things,
 * links the rest and trims the edges. RunsIn then reads what is still free.
 */
using System.Numerics;

namespace Kelmo.Packer;

/// <summary>Samples the ground of a stretch of land: for each cell the heights on which a walker finds room.</summary>
internal sealed class FloorGrid
{
    /// <summary>Surfaces nearer to each other are one.</summary>
    const float SameHeight = 0.02f;
    const float Skin = 0.001f;

    readonly CellRect cells;
    readonly int[] first;
    readonly List<Vector3> triangle = [];
    readonly List<Vector3> inRow = [];
    readonly List<Vector3> inCell = [];
    Floor[] floors;
    /// <summary>
    /// Floors in use. Entries from here on may be left over from the grid whose array was taken
    /// over; AddFloor overwrites them whole.
    /// </summary>
    int count;

    /// <param name="last">One that is of no use any more: this one takes its memory over.</param>
    public FloorGrid(CellRect cells, SceneShape shape, FloorGrid? last)
    {
        this.cells = cells;
        first = new int[cells.Width * cells.Depth];
        Array.Fill(first, -1);
        // Most cells have one floor, so the first guess is one for each cell and an eighth more:
        // 6400 cells get 7216. The array of last is shared, not copied, so last must not be read
        // after this.
        floors = last?.floors ?? new Floor[first.Length + first.Length / 8 + 16];
        Sample(shape.Ground, (column, row, height, normal) =>
            AddFloor(column, row, height, normal.Y >= WalkerSize.SteepestNormal));
        // Slits are closed along the rows, then along the columns, and before the headroom is
        // checked, because a floor that is freed or added here may still lie under something low.
        CloseSlits(1, cells.Width);
        CloseSlits(cells.Width, cells.Depth);
        KeepRoomAbove();
        Sample(shape.Solids, CoverFloor);
        Visit(shape.Solids, static _ => true, Block);

        // Ground that is too steep to stand on is a wall for those beside it.
        Visit(shape.Ground, static normal => Math.Abs(normal.Y) < WalkerSize.SteepestNormal, Block);
        foreach (ref var floor in floors.AsSpan(0, count))
            floor.IsFree &= !(floor.IsUnderTop && floor.UndersidesBelow > 0);
        // Links join free floors, so everything that blocks a floor must have run before, and
        // TakeOffEdges needs the links.
        FindNeighbours();
        TakeOffEdges();
    }

    /// <summary>The free cells of a row, joined where one can step from one to the next.</summary>
    public List<Run> RunsIn(int row, Func<int, int, bool> isBlocked, int left, int right)
    {
        var runs = new List<Run>();
        for (var column = left; column < right; column++)
        {
            if (isBlocked(column, row))
                continue;
            // Row and columns are counted in the world, not from the grid's corner, and must lie
            // within cells: the index is not checked.
            for (var i = first[(row - cells.Top) * cells.Width + column - cells.Left]; i >= 0; i = floors[i].Next)
            {
                if (!floors[i].IsFree)
                    continue;
                var height = floors[i].Height;
                // A run goes on if it ends right before this column and its last height is within
                // a step. Behind a blocked column or a gap no run ends there, so a new one starts.
                var run = runs.FindLast(known => known.Right == column && Run.IsStep(known.Heights[^1], height));
                if (run == null)
                    runs.Add(run = new Run(column));
                run.Add(height, floors[i].IsCovered);
            }
        }

        return runs;
    }

    static Vector3 Normal(Vector3 a, Vector3 b, Vector3 c) => Vector3.Normalize(Vector3.Cross(b - a, c - a));

    /// <summary>Tells the height of each triangle at the middle of the cells that it covers.</summary>
    void Sample(List<Vector3> triangles, Action<int, int, float, Vector3> take)
    {
        for (var i = 0; i < triangles.Count; i += 3)
        {
            var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
            var normal = Normal(a, b, c);
            // Upright triangles have no single height at a point, and the division by normal.Y
            // below would fail. The test is negated so that it also drops triangles without area,
            // whose normal is NaN.
            if (!(Math.Abs(normal.Y) > 1e-3f))
                continue;
            var top = Math.Max(cells.Top, CellAt(Math.Min(a.Z, Math.Min(b.Z, c.Z))));
            var bottom = Math.Min(cells.Bottom, CellAt(Math.Max(a.Z, Math.Max(b.Z, c.Z))) + 1);
            for (var row = top; row < bottom; row++)
            {
                var z = CellRect.Middle(row);
                // The row's middle line cuts the outline between left and right. Without a cut
                // they keep their infinities, left stays above right, and the row is passed over.
                var (left, right) = (float.PositiveInfinity, float.NegativeInfinity);
                Cross(a, b);
                Cross(b, c);
                Cross(c, a);
                if (!(left <= right))
                    continue;
                // With left at 0.17 and right at 0.37, column 1 (middle 0.15) is passed over, 2
                // and 3 are taken and 4 ends the loop.
                for (var column = Math.Max(cells.Left, CellAt(left)); column < cells.Right; column++)
                {
                    // A middle between two triangles belongs to one of them.
                    var x = CellRect.Middle(column);
                    if (x < left)
                        continue;
                    if (x >= right)
                        break;
                    take(column, row, a.Y - ((x - a.X) * normal.X + (z - a.Z) * normal.Z) / normal.Y, normal);
                }

                void Cross(Vector3 from, Vector3 to)
                {
                    // An edge counts if exactly one end is at or below the line. So a corner on
                    // the line is treated alike by its edges, and a level edge, which would divide
                    // by zero, is left out.
                    if (from.Z <= z == to.Z <= z)
                        return;
                    // Two triangles run along their common edge in opposite directions. Sorting
                    // the ends gives both the same rounded x, so that no middle falls to both or
                    // to neither.
                    if (from.Z > to.Z)
                        (from, to) = (to, from);
                    var x = from.X + (to.X - from.X) * (z - from.Z) / (to.Z - from.Z);
                    (left, right) = (Math.Min(left, x), Math.Max(right, x));
                }
            }
        }
    }

    /// <summary>
    /// Rounds down also below zero: -0.05 lies in cell -1, not 0. The clamp keeps huge and infinite
    /// places within an int, with room for the + 1 of a caller.
    /// </summary>
    static int CellAt(float place) => (int)Math.Clamp(MathF.Floor(place * CellRect.PerMetre), -1e8f, 1e8f);

    /// <summary>
    /// Whoever sees a top side above and an underside below is inside of a thing. Many roofs have no underside.
    /// </summary>
    void CoverFloor(int column, int row, float height, Vector3 normal)
    {
        for (var i = first[(row - cells.Top) * cells.Width + column - cells.Left]; i >= 0; i = floors[i].Next)
        {
            ref var floor = ref floors[i];
            // Keeps the lowest surface that is more than a step above the floor, and whether it
            // faces up.
            if (height > floor.Height && height < floor.Roof && !Run.IsStep(height, floor.Height))
                (floor.Roof, floor.IsUnderTop) = (height, normal.Y > 0);
            // For ground inside of a box, the underside below adds 1 and the top high above is not
            // counted: 1, so it is inside. For a floor level with the box's top both count, which
            // makes 0.
            if (height < floor.Height + WalkerSize.Step)
                floor.UndersidesBelow += normal.Y < 0 ? 1 : -1;
        }
    }

    /// <summary>The highest comes first. Undersides are floors that are not free.</summary>
    void AddFloor(int column, int row, float height, bool isFree)
    {
        // A reference to the link itself, in first or in the Next of a higher floor, so that
        // putting a floor in works the same at the top and further down.
        ref var at = ref first[(row - cells.Top) * cells.Width + column - cells.Left];
        while (at >= 0 && floors[at].Height > height + SameHeight)
            at = ref floors[at].Next;
        if (at >= 0 && floors[at].Height >= height - SameHeight)
        {
            // Surfaces that fall together keep the height of the one stored first, and are free if
            // either is.
            floors[at].IsFree |= isFree;
            return;
        }

        var next = at;
        // The link must be set before the array grows: Resize copies the floors, and a later write
        // through this reference would land in the old array.
        at = count;
        if (count == floors.Length)
            Array.Resize(ref floors, count * 2);
        floors[count++] = new Floor
        {
            Height = height,
            IsFree = isFree,
            Next = next,
            Roof = float.PositiveInfinity,
            Left = -1,
            Right = -1,
            Above = -1,
            Below = -1,
        };
    }

    /// <summary>One walks over gaps and steep places of a single cell: planks, edges of steps.</summary>
    void CloseSlits(int step, int length)
    {
        for (var cell = 0; cell < first.Length; cell++)
        {
            // A step of 1 looks to the left and right, a step of the grid's width to the rows
            // before and behind. Cells at the border lack one of the two neighbours and are passed
            // over.
            var place = step == 1 ? cell % cells.Width : cell / cells.Width;
            if (place == 0 || place == length - 1)
                continue;
            for (var before = first[cell - step]; before >= 0; before = floors[before].Next)
            {
                // Both sides must be free and within a step of each other, so a gap of two cells
                // stays open. Sides at 0.00 and 0.10 look for a floor near 0.05 to set free, or
                // get a new one there.
                if (!floors[before].IsFree || Near(first[cell + step], floors[before].Height) is not (>= 0 and var after)
                    || !floors[after].IsFree)
                    continue;
                var height = (floors[before].Height + floors[after].Height) / 2;
                var middle = Near(first[cell], height);
                if (middle >= 0)
                    floors[middle].IsFree = true;
                else
                    AddFloor(cell % cells.Width + cells.Left, cell / cells.Width + cells.Top, height, isFree: true);
            }
        }
    }

    /// <summary>The floor within a step of a height, -1 for none.</summary>
    int Near(int floor, float height)
    {
        // The floors come highest first, so the search can end at the first one that is within a
        // step or not above the height: those after it are lower still.
        while (floor >= 0 && floors[floor].Height > height && !Run.IsStep(floors[floor].Height, height))
            floor = floors[floor].Next;
        return floor >= 0 && Run.IsStep(floors[floor].Height, height) ? floor : -1;
    }

    void KeepRoomAbove()
    {
        // Comparing neighbours in the list is enough, since the next surface above is the nearest
        // ceiling. Steep places and undersides are in the list too and take away headroom, though
        // nobody stands on them.
        foreach (var top in first)
        {
            for (var above = top; above >= 0; above = floors[above].Next)
            {
                if (floors[above].Next is not (>= 0 and var below))
                    break;
                floors[below].IsCovered = true;
                if (floors[above].Height - floors[below].Height < WalkerSize.Height)
                    floors[below].IsFree = false;
            }
        }
    }

    /// <summary>Tells for each cell that a triangle touches how far it reaches up and down there.</summary>
    void Visit(List<Vector3> triangles, Predicate<Vector3> isWanted, Action<int, float, float> visit)
    {
        for (var i = 0; i < triangles.Count; i += 3)
        {
            var normal = Normal(triangles[i], triangles[i + 1], triangles[i + 2]);
            if (!isWanted(normal))
                continue;

            // Sides that lie between two cells belong to the one behind them.
            triangle.Clear();
            // The shift of a millimetre against the normal decides about sides on a line: one at x
            // = 1.0 that faces right moves to 0.999 and touches column 9, not 10.
            for (var corner = 0; corner < 3; corner++)
                triangle.Add(triangles[i + corner] - normal * Skin);
            var (low, high) = Reach(triangle, 2);
            for (var row = Math.Max(cells.Top, CellAt(low)); row <= Math.Min(cells.Bottom - 1, CellAt(high)); row++)
            {
                // Cuts the triangle to the row first, then that strip to each column. The lists
                // are fields that are filled anew each time, so visit must not call Visit itself.
                Cut(triangle, inRow, 2, row);
                var (left, right) = Reach(inRow, 0);
                for (var column = Math.Max(cells.Left, CellAt(left));
                    column <= Math.Min(cells.Right - 1, CellAt(right)) && inRow.Count > 0; column++)
                {
                    Cut(inRow, inCell, 0, column);
                    if (inCell.Count == 0)
                        continue;
                    var (bottom, top) = Reach(inCell, 1);
                    visit((row - cells.Top) * cells.Width + column - cells.Left, bottom, top);
                }
            }
        }
    }

    void Block(int cell, float bottom, float top)
    {
        // A piece blocks a floor if it rises more than a step above it and begins lower than a
        // walker's height over it. Kerbs and things that hang high leave the floor free.
        for (var i = first[cell]; i >= 0; i = floors[i].Next)
            if (top > floors[i].Height && !Run.IsStep(top, floors[i].Height)
                && bottom < floors[i].Height + WalkerSize.Height)
                floors[i].IsFree = false;
    }

    static (float Low, float High) Reach(List<Vector3> corners, int axis)
    {
        // Without corners, low stays above high, so loops from one to the other do not run.
        var (low, high) = (float.PositiveInfinity, float.NegativeInfinity);
        foreach (var corner in corners)
            (low, high) = (Math.Min(low, corner[axis]), Math.Max(high, corner[axis]));
        return (low, high);
    }

    /// <summary>The part of an outline within a row or column of cells.</summary>
    static void Cut(List<Vector3> corners, List<Vector3> into, int axis, int cell)
    {
        // Each cut by a line adds at most one corner to a convex outline: a triangle has up to 5
        // after the row and 7 after the column, which fits into both buffers.
        Span<Vector3> kept = stackalloc Vector3[8];
        var keptCount = 0;
        var line = CellRect.Line(cell);
        for (var i = 0; i < corners.Count; i++)
            Keep(kept, ref keptCount, corners[i], corners[(i + 1) % corners.Count], axis, line, 1);
        into.Clear();
        Span<Vector3> rest = stackalloc Vector3[10];
        var restCount = 0;
        line = CellRect.Line(cell + 1);
        for (var i = 0; i < keptCount; i++)
            Keep(rest, ref restCount, kept[i], kept[(i + 1) % keptCount], axis, line, -1);
        into.AddRange(rest[..restCount]);
    }

    static void Keep(Span<Vector3> kept, ref int count, Vector3 from, Vector3 to, int axis, float line, int side)
    {
        // Distances from the line, positive on the side that is kept. A corner on the line stays,
        // and an edge that truly crosses adds its crossing: 0.03 and -0.01 put it at three
        // quarters of the way.
        var (here, there) = ((from[axis] - line) * side, (to[axis] - line) * side);
        if (here >= 0)
            kept[count++] = from;
        if (here * there < 0)
            kept[count++] = Vector3.Lerp(from, to, here / (here - there));
    }

    void FindNeighbours()
    {
        for (var cell = 0; cell < first.Length; cell++)
        {
            for (var i = first[cell]; i >= 0; i = floors[i].Next)
            {
                if (!floors[i].IsFree)
                    continue;
                // Looking right and below is enough, as each find sets the link back too. If two
                // floors of a cell reach the same neighbour, its link back leads to the lower one,
                // visited last. The remainder keeps the last column from linking to the next row.
                if ((cell + 1) % cells.Width > 0 && FreeNear(first[cell + 1], floors[i].Height) is >= 0 and var right)
                    (floors[i].Right, floors[right].Left) = (right, i);
                if (cell + cells.Width < first.Length
                    && FreeNear(first[cell + cells.Width], floors[i].Height) is >= 0 and var below)
                    (floors[i].Below, floors[below].Above) = (below, i);
            }
        }
    }

    int FreeNear(int floor, float height) => Near(floor, height) is >= 0 and var near && floors[near].IsFree ? near : -1;

    /// <summary>
    /// A walker's middle stays away from walls and edges. Distances grow by 2 to the side, by 3 across.
    /// </summary>
    void TakeOffEdges()
    {
        // Half of the largest int, so that adding 2 or 3 cannot overflow.
        const int far = int.MaxValue / 2;
        // In halves of a cell, like the distances: a radius of 0.3 m would give 6.
        var least = 2 * (int)MathF.Round(WalkerSize.Radius * CellRect.PerMetre);
        // A floor that lacks a neighbour is an edge and gets 0, and so does each floor in the
        // grid's outermost cells. Those above 0 have four links, so Nearest can follow them
        // unchecked.
        foreach (ref var floor in floors.AsSpan(0, count))
            floor.Distance = floor is { IsFree: true, Left: >= 0, Right: >= 0, Above: >= 0, Below: >= 0 } ? far : 0;
        // Two passes suffice: the first carries distances from the left and above, the second from
        // the right and below. Each must go through the cells in its own direction, so that the
        // floors it reads are already done.
        for (var cell = 0; cell < first.Length; cell++)
            for (var i = first[cell]; i >= 0; i = floors[i].Next)
                if (floors[i].Distance > 0)
                    floors[i].Distance = Nearest(floors[i], floors[i].Left, floors[i].Above);
        for (var cell = first.Length - 1; cell >= 0; cell--)
            for (var i = first[cell]; i >= 0; i = floors[i].Next)
                if (floors[i].Distance > 0)
                    floors[i].Distance = Nearest(floors[i], floors[i].Right, floors[i].Below);
        foreach (ref var floor in floors.AsSpan(0, count))
            floor.IsFree &= floor.Distance >= least;
    }

    int Nearest(in Floor floor, int beside, int beyond)
    {
        // Floors across are reached through the one beyond. If that one has no link to the side,
        // its own distance is 0, and the 2 from it is less than the 3 across would be.
        ref readonly var row = ref floors[beyond];
        var distance = Math.Min(floor.Distance, Math.Min(floors[beside].Distance, row.Distance) + 2);
        if (row.Left >= 0)
            distance = Math.Min(distance, floors[row.Left].Distance + 3);
        return row.Right >= 0 ? Math.Min(distance, floors[row.Right].Distance + 3) : distance;
    }
}
