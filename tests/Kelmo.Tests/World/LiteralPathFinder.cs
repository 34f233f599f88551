/*
 * Finds a path over a grid with the A* method and tells its corner points. Find spreads from the
 * start: it closes a cell, relaxes the neighbours into a heap and takes the cheapest open cell
 * next, until it meets the goal or the heap is empty. Points then walks the parents back from the
 * goal, so it may be called only after Find has returned true. The order of neighbours, ties in
 * the heap and costs decide which of several equal paths comes out, so a change to any of them
 * changes results.
 */
namespace Kelmo.Tests;

/// <summary>
/// The path search written down plainly, with an object for each cell, to compare the real one with. Benchmarks use it
/// as the rival.
/// </summary>
internal sealed class LiteralPathFinder(byte[][] flags, byte[][] obstacles, int width, int height, bool specialBlocks)
{
    /// <summary>
    /// Indexed by the step in x and then in y, each plus one: a step of 1, 0 gives 8 and 0, 1 gives
    /// 6. The numbers are only compared with each other.
    /// </summary>
    static readonly int[][] Directions = [[1, 2, 3], [4, 0, 6], [7, 8, 9]];

    readonly Dictionary<int, PathNode> nodes = new(50_000);
    /// <summary>
    /// May hold a cell more than once, since Relax adds a new entry for a cheaper way and leaves
    /// the old one. F is the estimate at the time of adding.
    /// </summary>
    readonly List<(int X, int Y, int F)> open = new(1024);
    PathNode? end;
    (int X, int Y) start;
    (int X, int Y) goal;

    public bool Find((int X, int Y) from, (int X, int Y) to)
    {
        nodes.Clear();
        open.Clear();
        (start, goal, end) = (from, to, null);
        // Obstacles are not asked about here. A start on an obstacle is allowed, while a goal on
        // one is skipped in the loop and never reached.
        if (!IsInside(from) || !IsInside(to) || IsBlocked(from, false) || IsBlocked(to, false) || from == to)
            return false;

        var current = NodeAt(from);
        while (true)
        {
            // Closed before its neighbours are looked at, because the loops below visit the cell
            // itself as well.
            current.IsClosed = true;
            for (var x = Math.Max(current.X - 1, 0); x <= Math.Min(current.X + 1, width - 1); x++)
            {
                for (var y = Math.Max(current.Y - 1, 0); y <= Math.Min(current.Y + 1, height - 1); y++)
                {
                    var node = NodeAt((x, y));
                    if (node.IsClosed || IsBlocked((x, y), true))
                        continue;
                    // The search ends at the first sight of the goal, before Relax, so the last
                    // step is neither costed nor tested for blocked corners.
                    if ((x, y) == goal)
                    {
                        node.Parent = current;
                        // The goal takes over the direction of the cell before it, so a turn on
                        // the last step is not told. On the map "S...|...G" the points are only
                        // 3,1 and 0,0.
                        node.Direction = current.Direction;
                        end = node;
                        return true;
                    }

                    Relax(current, node);
                }
            }

            // Passes over entries left behind by cells that were closed through a cheaper one.
            do
            {
                if (open.Count == 0)
                    return false;
                var item = Take();
                current = NodeAt((item.X, item.Y));
            }
            while (current.IsClosed);
        }
    }

    public List<(int X, int Y)> Points(float range)
    {
        var points = new List<(int X, int Y)>();
        var isRanged = range > 0.001f;
        if (isRanged && Squared(goal, start) <= range * range)
            return [start, start];

        var node = end!;
        if (isRanged)
        {
            // Walks back while the parent is still within range, and stops short of a cell with
            // mark 16. With the goal at 6,0, the start at 0,0 and range 2 it ends on 4,0, because
            // 3,0 is 9 away when squared and the limit is 4.
            for (var visited = node; ; visited = node, node = node.Parent)
            {
                if (Has(node, 16))
                {
                    node = visited;
                    break;
                }

                if (node.Parent == null || Squared((node.Parent.X, node.Parent.Y), goal) > range * range)
                    break;
            }
        }

        // No direction has this number, so the first cell is told as a turn.
        var last = -1;
        PathNode? before = null;
        // Only a goal that itself bears mark 16 comes here. The loop does not tell such cells for
        // their direction, so it has to be added beforehand.
        if (Has(node, 16))
        {
            points.Add((node.X, node.Y));
            if (node.Parent == null)
                return points;
            last = node.Direction;
            before = node;
            node = node.Parent;
        }

        for (PathNode? next = node; next != null; before = next, next = next.Parent)
        {
            // Where a mark begins or ends, the cells on both sides are told. Otherwise a cell is
            // told if the way turns there, unless it bears mark 16, or if it is the start, whose
            // direction is 255.
            if (before != null && (Has(before, 16) != Has(next, 16) || Has(before, 32) != Has(next, 32)
                || Has(before, 64) != Has(next, 64)))
                points.Add((before.X, before.Y));
            else if (!((!Has(next, 16) && next.Direction != last) || next.Direction == 255))
                continue;
            points.Add((next.X, next.Y));
            last = next.Direction;
        }

        return points;
    }

    static float Squared((int X, int Y) left, (int X, int Y) right) =>
        (left.X - right.X) * (left.X - right.X) + (left.Y - right.Y) * (left.Y - right.Y);

    bool IsInside((int X, int Y) cell) => cell.X >= 0 && cell.Y >= 0 && cell.X < width && cell.Y < height;

    bool Has(PathNode node, int mark) => (flags[node.X][node.Y] & mark) != 0;

    bool IsBlocked((int X, int Y) cell, bool withObstacles) =>
        (flags[cell.X][cell.Y] & 1) != 0
        || (withObstacles && obstacles[cell.X][cell.Y] != 0)
        || (specialBlocks && (flags[cell.X][cell.Y] & 64) != 0);

    PathNode NodeAt((int X, int Y) cell)
    {
        var key = cell.X + width * cell.Y;
        if (!nodes.TryGetValue(key, out var node))
            nodes[key] = node = new PathNode { X = cell.X, Y = cell.Y };
        return node;
    }

    void Relax(PathNode current, PathNode node)
    {
        var isDiagonal = node.X != current.X && node.Y != current.Y;
        var direction = Directions[node.X - current.X + 1][node.Y - current.Y + 1];
        // A straight step costs 10000, a diagonal one 14142 and a turn 5001 more. Going right and
        // then diagonally makes 29143. The start has no direction, so the first step is never a
        // turn.
        var g = current.G + (isDiagonal ? 14142 : 10000);
        if (current.Direction != 255 && current.Direction != direction)
            g += 5001;
        if (isDiagonal && IsBlocked((node.X, current.Y), true) && IsBlocked((current.X, node.Y), true))
            return;
        // A G of zero means not reached yet. At equal cost the earlier parent stays.
        if (node.G != 0 && node.G <= g)
            return;
        node.G = g;
        node.Parent = current;
        node.Direction = direction;
        if (node.H == 0)
        {
            var (dx, dy) = (Math.Abs(node.X - goal.X), Math.Abs(node.Y - goal.Y));
            // The cost of a way without obstacles or turns: for distances 3 and 1 it is 40000 -
            // 5858 = 34142, one diagonal and two straight steps.
            node.H = 10000 * (dx + dy) - 5858 * Math.Min(dx, dy);
        }

        Put((node.X, node.Y, node.G + node.H));
    }

    // A heap whose ties fall in one fixed way: up only past larger ones, down to the right child of two equal ones.
    void Put((int X, int Y, int F) item)
    {
        open.Add(item);
        var place = open.Count - 1;
        while (place > 0 && item.F < open[(place - 1) / 2].F)
        {
            open[place] = open[(place - 1) / 2];
            place = (place - 1) / 2;
        }

        open[place] = item;
    }

    (int X, int Y, int F) Take()
    {
        var top = open[0];
        var item = open[^1];
        open.RemoveAt(open.Count - 1);
        var place = 0;
        while (2 * place + 1 < open.Count)
        {
            var child = 2 * place + 1;
            // With children of 7 and 7 the right one moves up.
            if (child + 1 < open.Count && open[child].F >= open[child + 1].F)
                child++;
            if (item.F <= open[child].F)
                break;
            open[place] = open[child];
            place = child;
        }

        // Taking the only entry leaves the list empty, with no place to write to.
        if (open.Count > 0)
            open[place] = item;
        return top;
    }

    sealed class PathNode
    {
        public int X;
        public int Y;
        /// <summary>
        /// Cost from the start, zero until the cell is reached.
        /// </summary>
        public int G;
        public int H;
        public bool IsClosed;
        /// <summary>
        /// The step that led here from the parent, or 255 for none.
        /// </summary>
        public int Direction = 255;
        public PathNode? Parent;
    }
}
