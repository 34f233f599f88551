using System.Numerics;

namespace Kelmo;

/// <summary>
/// The walkable cells of one scene. The path worker reads while the main thread sets obstacles; a new scene is a new
/// grid, so a search always ends on the one on which it began.
/// </summary>
internal sealed class CellGrid
{
    public static readonly CellGrid None = new([], 0, 0);

    readonly byte[][] flags;
    readonly byte[][] obstacles;
    volatile bool specialBlockMode;

    /// <param name="columns">Flags by x, then y. The columns are kept, not copied, and may be longer than needed.</param>
    public CellGrid(byte[][] columns, int width, int height)
    {
        (Width, Height) = (width, height);
        flags = columns[..width];
        obstacles = new byte[width][];
        for (var x = 0; x < width; x++)
            obstacles[x] = new byte[height];
    }

    public int Width { get; }

    public int Height { get; }

    /// <summary>While on, cells with the special mark are blocked too.</summary>
    public bool SpecialBlockMode
    {
        get => specialBlockMode;
        set => specialBlockMode = value;
    }

    /// <summary>The flags that block a cell now.</summary>
    public int BlockMask => specialBlockMode ? SceneDefs.CELL_BLOCK | SceneDefs.CELL_SPECIAL_BLOCK : SceneDefs.CELL_BLOCK;

    /// <summary>True when the columns cover the size.</summary>
    public static bool Fits(byte[][]? columns, int width, int height) =>
        columns != null && width >= 0 && height >= 0 && columns.Length >= width
        && Array.TrueForAll(columns[..width], column => column != null && column.Length >= height);

    /// <summary>The cell of a point. What is no number lies outside.</summary>
    public static AStarPoint CellOf(Vector2 point) => new(CellOf(point.X), CellOf(point.Y));

    public bool Contains(AStarPoint cell) => (uint)cell.x < (uint)Width && (uint)cell.y < (uint)Height;

    public byte[] FlagsOf(int x) => flags[x];

    public byte[] ObstaclesOf(int x) => obstacles[x];

    /// <summary>Cells outside are blocked and carry no other mark.</summary>
    public int FlagsAt(int x, int y, bool ignoreDynamic)
    {
        if ((uint)x >= (uint)Width || (uint)y >= (uint)Height)
            return SceneDefs.CELL_BLOCK;
        return ignoreDynamic ? flags[x][y] : flags[x][y] | obstacles[x][y];
    }

    public bool IsBlocked(int x, int y, bool ignoreDynamic) => (FlagsAt(x, y, ignoreDynamic) & BlockMask) != 0;

    public bool SetObstacle(AStarPoint cell, bool blocked)
    {
        if (!Contains(cell))
            return false;
        obstacles[cell.x][cell.y] = blocked ? (byte)1 : (byte)0;
        return true;
    }

    static int CellOf(float coordinate) => float.IsNaN(coordinate) ? -1 : (int)coordinate;
}
