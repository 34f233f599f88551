using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Walks a line in steps of half a cell.</summary>
internal static class StraightWalk
{
    const float Step = 0.5f;

    /// <summary>
    /// False when something stops the walk. The end is the cell of the last sample before that, and on a free way the
    /// cell of the sample before the last.
    /// </summary>
    public static bool Try(
        CellGrid grid, Vector2 from, Vector2 direction, float length, bool allow16, out AStarPoint end)
    {
        end = CellGrid.CellOf(from);
        if (float.IsNaN(length))
            return false;
        var size = direction.Length();
        direction = size > 0.00001f ? direction / size : Vector2.Zero;
        // Without a direction every sample is the start: one is enough, however long the walk.
        if (direction == Vector2.Zero)
            length = Math.Min(length, Step);

        for (var way = 0f; way < length;)
        {
            way = Math.Min(way + Step, length);
            var cell = CellGrid.CellOf(from + direction * way);
            if (!CanEnter(grid, end, cell, allow16))
                return false;
            if (way < length)
                end = cell;
        }

        return true;
    }

    static bool CanEnter(CellGrid grid, AStarPoint from, AStarPoint to, bool allow16)
    {
        var stops = grid.BlockMask | (allow16 ? 0 : SceneDefs.CELL_FLAG_16);
        if ((grid.FlagsAt(to.x, to.y, false) & stops) != 0)
            return false;
        if (Math.Abs((long)from.x - to.x) + Math.Abs((long)from.y - to.y) != 2)
            return true;
        // Both corners must be blocked, or both marked, to close a diagonal step.
        var shared = grid.FlagsAt(from.x, to.y, false);
        var other = grid.FlagsAt(to.x, from.y, false);
        var areBlocked = (shared & grid.BlockMask) != 0 && (other & grid.BlockMask) != 0;
        var areMarked = !allow16 && (shared & other & SceneDefs.CELL_FLAG_16) != 0;
        return !areBlocked && !areMarked;
    }
}
