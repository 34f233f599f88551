using System.Numerics;

namespace Kelmo;

/// <summary>
/// A* over a cell grid. Scripts and servers count on the very paths it finds, so costs, order of neighbours, ties and
/// the early stop stay as they are. One finder serves one thread; the grid may be shared.
/// </summary>
internal sealed class GridPathFinder
{
    /// <summary>A search that touches this many cells is worth a look at the map.</summary>
    public const int ManyNodes = 200_000;

    const int StraightCost = 10_000;
    const int DiagonalCost = 14_142;
    const int DiagonalSaving = 5_858;
    const int TurnPenalty = 5_001;
    const int StepsBetweenChecks = 1024;

    /// <summary>By the step in x, then in y.</summary>
    static readonly PathDirection[] Directions =
    [
        PathDirection.Dir_LU, PathDirection.Dir_U, PathDirection.Dir_RU,
        PathDirection.Dir_L, PathDirection.DIR_S, PathDirection.Dir_R,
        PathDirection.Dir_LD, PathDirection.Dir_D, PathDirection.Dir_RD,
    ];

    readonly OpenList open = new();
    CellGrid grid = CellGrid.None;
    CellNode[] nodes = [];
    int search;
    AStarPoint start;
    AStarPoint goal;
    int goalCell;

    /// <summary>The goal is reached by looking at it, not by a step like the other cells.</summary>
    int goalParent;

    volatile bool isCancelled;

    /// <summary>Cells touched by the last search, counted from 0.</summary>
    public int LastNodeIndex { get; private set; } = -1;

    /// <summary>Ends the running search, and all later ones, without a path. From any thread.</summary>
    public void Cancel() => isCancelled = true;

    /// <summary>A goal blocked by an obstacle alone is searched for until every reachable cell has been seen.</summary>
    public bool FindPath(CellGrid cells, AStarPoint from, AStarPoint to, bool ignoreDynamic)
    {
        LastNodeIndex = -1;
        if (!cells.Contains(from) || !cells.Contains(to))
            return false;
        (grid, start, goal) = (cells, from, to);
        if (grid.IsBlocked(from.x, from.y, true) || grid.IsBlocked(to.x, to.y, true) || from == to)
            return false;

        BeginSearch();
        var cell = from.x * grid.Height + from.y;
        nodes[cell] = new CellNode(search);
        LastNodeIndex = 0;
        for (var steps = 1; ; steps++)
        {
            if (steps % StepsBetweenChecks == 0 && isCancelled)
                return false;
            if (Expand(cell, ignoreDynamic))
                return true;
            do
            {
                if (open.Count == 0)
                    return false;
                cell = open.Pop();
            }
            while (nodes[cell].IsClosed);
        }
    }

    /// <summary>A path between the cells of two points. False also when it comes out as a single point.</summary>
    public bool FindPoints(
        CellGrid cells, List<AStarPoint> points, Vector2 from, Vector2 to, float range, bool ignoreDynamic)
    {
        points.Clear();
        if (!FindPath(cells, CellGrid.CellOf(from), CellGrid.CellOf(to), ignoreDynamic))
            return false;
        BuildPath(points, range);
        return points.Count != 1;
    }

    /// <summary>
    /// The turning points of the last path, goal first. With a range the path ends at the first cell within it.
    /// </summary>
    public void BuildPath(List<AStarPoint> points, float range)
    {
        points.Clear();
        var squaredRange = range * range;
        if (range > 0.001f && SquaredDistance(goal, start) <= squaredRange)
        {
            points.Add(start);
            points.Add(start);
            return;
        }

        AddTurns(points, range > 0.001f ? FirstWithin(squaredRange) : goalCell);
    }

    static float SquaredDistance(AStarPoint from, AStarPoint to)
    {
        float x = from.x - to.x, y = from.y - to.y;
        return x * x + y * y;
    }

    void BeginSearch()
    {
        var size = grid.Width * grid.Height;
        if (nodes.Length < size)
            nodes = new CellNode[size];
        // Nodes of earlier searches are told by their number, so nothing has to be cleared.
        if (++search > CellNode.LastSearch)
        {
            Array.Clear(nodes);
            search = 1;
        }

        goalCell = goal.x * grid.Height + goal.y;
        open.Clear();
    }

    /// <summary>Looks at the neighbours of a cell; true when the goal is one of them.</summary>
    bool Expand(int cell, bool ignoreDynamic)
    {
        var (known, height, mask) = (nodes, grid.Height, grid.BlockMask);
        var (cx, cy) = Math.DivRem(cell, height);
        var ownFlags = grid.FlagsOf(cx);
        var ownObstacles = ignoreDynamic ? ownFlags : grid.ObstaclesOf(cx);
        known[cell].Close();
        var (ownCost, ownDirection) = (known[cell].Cost, known[cell].Direction);
        var (firstY, lastY) = (Math.Max(cy - 1, 0), Math.Min(cy + 1, height - 1));
        var lastX = Math.Min(cx + 1, grid.Width - 1);
        for (var x = Math.Max(cx - 1, 0); x <= lastX; x++)
        {
            var flags = grid.FlagsOf(x);
            var obstacles = ignoreDynamic ? flags : grid.ObstaclesOf(x);
            for (var y = firstY; y <= lastY; y++)
            {
                var next = x * height + y;
                ref var node = ref known[next];
                if (!node.BelongsTo(search))
                {
                    node = new CellNode(search);
                    LastNodeIndex++;
                }

                if (node.IsClosed)
                    continue;
                if (((flags[y] | obstacles[y]) & mask) != 0)
                {
                    // Closed means no more than "look no further", and that holds here too.
                    node.Close();
                    continue;
                }

                if (next == goalCell)
                {
                    goalParent = cell;
                    return true;
                }

                var isDiagonal = x != cx && y != cy;
                var direction = Directions[3 * (x - cx + 1) + y - cy + 1];
                var cost = ownCost + (isDiagonal ? DiagonalCost : StraightCost);
                if (ownDirection != direction && ownDirection != PathDirection.None)
                    cost += TurnPenalty;
                if (node.Cost != 0 && node.Cost <= cost)
                    continue;
                if (isDiagonal
                    && ((flags[cy] | obstacles[cy]) & mask) != 0
                    && ((ownFlags[y] | ownObstacles[y]) & mask) != 0)
                    continue;
                node.Reach(cost, direction);
                open.Push(next, cost + Estimate(x, y));
            }
        }

        return false;
    }

    int Estimate(int x, int y)
    {
        var dx = Math.Abs(x - goal.x);
        var dy = Math.Abs(y - goal.y);
        return StraightCost * (dx + dy) - DiagonalSaving * Math.Min(dx, dy);
    }

    int FirstWithin(float squaredRange)
    {
        var before = goalCell;
        for (var cell = goalCell; ; (before, cell) = (cell, ParentOf(cell)))
        {
            if (HasMark(cell, SceneDefs.CELL_FLAG_16))
                return before;
            var parent = ParentOf(cell);
            if (parent < 0 || SquaredDistance(PointOf(parent), goal) > squaredRange)
                return cell;
        }
    }

    /// <summary>Turns, and both sides of every border between marked and unmarked cells.</summary>
    void AddTurns(List<AStarPoint> points, int cell)
    {
        var before = -1;
        PathDirection? last = null;
        if (HasMark(cell, SceneDefs.CELL_FLAG_16))
        {
            points.Add(PointOf(cell));
            (last, before, cell) = (DirectionOf(cell), cell, ParentOf(cell));
        }

        for (; cell >= 0; (before, cell) = (cell, ParentOf(cell)))
        {
            var direction = DirectionOf(cell);
            var isBorder = before >= 0 && (Differ(before, cell, SceneDefs.CELL_FLAG_16)
                || Differ(before, cell, SceneDefs.CELL_FLAG_32)
                || Differ(before, cell, SceneDefs.CELL_FLAG_64));
            var isTurn = direction != last && !HasMark(cell, SceneDefs.CELL_FLAG_16);
            if (isBorder)
                points.Add(PointOf(before));
            if (!isBorder && !isTurn && direction != PathDirection.None)
                continue;
            points.Add(PointOf(cell));
            last = direction;
        }
    }

    /// <summary>The goal bears the direction of the cell before it, so a turn right before it is not told.</summary>
    PathDirection DirectionOf(int cell) => nodes[cell == goalCell ? goalParent : cell].Direction;

    /// <summary>-1 for the start.</summary>
    int ParentOf(int cell)
    {
        if (cell == goalCell)
            return goalParent;
        var step = Array.IndexOf(Directions, nodes[cell].Direction);
        return step < 0 ? -1 : cell - (step / 3 - 1) * grid.Height - (step % 3 - 1);
    }

    AStarPoint PointOf(int cell) => new(cell / grid.Height, cell % grid.Height);

    bool HasMark(int cell, int mark) => (grid.FlagsOf(cell / grid.Height)[cell % grid.Height] & mark) != 0;

    bool Differ(int left, int right, int mark) => HasMark(left, mark) != HasMark(right, mark);
}
