using System.Numerics;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Grid navigation for scripts. A point is a place in cells; its whole part names the cell. Every manager works on the one
/// grid of the scene.
/// </summary>
public sealed partial class NavigationManager : Singleton<NavigationManager>
{
    static readonly GridPathFinder Finder = new();
    static readonly ClientValue<PathWorker?> worker = new(default(PathWorker?));
    static readonly ClientValue<CellGrid> cells = new(CellGrid.None);
    static readonly ClientValue<string> sceneName = new("scene");

    int reservedWidth = 300;
    int reservedHeight = 260;
    volatile bool skipEndJump;

    /// <summary>The last grid path, goal first.</summary>
    public List<AStarPoint>? mPathPoints { get; set; } = [];

    /// <summary>A copy of the flags that were set. Searches use the originals.</summary>
    public byte[][]? mCellFlags { get; set; }

    public byte[][]? mRegionIds { get; set; }

    internal static CellGrid Cells => cells.Value;

    /// <summary>Names the picture of a path that was hard to find.</summary>
    internal static string SceneName
    {
        get => sceneName.Value;
        set => sceneName.Value = value;
    }

    /// <summary>Takes the jump regions of a scene and drops all routes asked for so far.</summary>
    public void InitRegions(LuaTableRef? regions, LuaTableRef? costs, LuaTableRef? links)
    {
        worker.Value ??= new PathWorker(this);
        worker.Value.Init(RegionMapReader.Read(regions, costs, links));
    }

    /// <summary>The answer comes in a later frame.</summary>
    public void FindPathAsync(Vector2 from, Vector2 to, float range, LuaFunctionRef? callback)
    {
        worker.Value ??= new PathWorker(this);
        worker.Value.Request(from, to, range, callback);
    }

    /// <summary>The least size of the next region grid.</summary>
    public void ReserveGridSize(int width, int height)
    {
        (reservedWidth, reservedHeight) = (Math.Max(reservedWidth, width), Math.Max(reservedHeight, height));
        ClientLog.Info("Grids hold at least {0} x {1} Cells.", reservedWidth, reservedHeight);
    }

    /// <summary>
    /// A new grid: without obstacles, and with the special block mode off. The columns are used, not copied. A grid that
    /// does not cover the size blocks everything.
    /// </summary>
    public void SetCellFlags(byte[][]? grid, int width, int height)
    {
        var fits = CellGrid.Fits(grid, width, height);
        if (!fits)
            ClientLog.Warning("There is no grid of {0} x {1} cells: everything is blocked.", width, height);
        cells.Value = fits ? new CellGrid(grid!, width, height) : CellGrid.None;
        mCellFlags = fits ? Array.ConvertAll(grid![..width], column => column[..height]) : null;
        if (!CellGrid.Fits(mRegionIds, Cells.Width, Cells.Height))
            mRegionIds = NewRegionGrid();
    }

    /// <summary>Without a grid, all cells lose their regions until the next flags are set.</summary>
    public void SetRegionIds(byte[][]? grid, int width, int height)
    {
        if (mRegionIds == null || !CellGrid.Fits(grid, width, height))
        {
            ClientLog.Error("There are no region ids for {0} x {1} Cells.", width, height);
            if (grid == null)
                mRegionIds = null;
            return;
        }

        // The worker may be reading the old grid: it gets the new one as a whole.
        var ids = NewRegionGrid();
        for (var x = 0; x < Math.Min(width, ids.Length); x++)
            grid![x].AsSpan(0, Math.Min(height, ids[x].Length)).CopyTo(ids[x]);
        mRegionIds = ids;
    }

    /// <summary>0 where there is none.</summary>
    public int GetRegionId(int x, int y)
    {
        var column = mRegionIds is { } ids && (uint)x < (uint)ids.Length ? ids[x] : null;
        return column != null && (uint)y < (uint)column.Length ? column[y] : 0;
    }

    /// <summary>The points are read afterwards. False also when the path is a single point.</summary>
    public bool FindGridPath(Vector2 from, Vector2 to, float range, bool ignoreDynamic = false)
    {
        var points = mPathPoints ??= [];
        var isFound = Finder.FindPoints(Cells, points, from, to, range, ignoreDynamic);
        if (isFound && Finder.LastNodeIndex >= GridPathFinder.ManyNodes)
        {
            ReportTooManyNodes(CellGrid.CellOf(from), CellGrid.CellOf(to), Finder.LastNodeIndex, SceneName);
            drawsNextPath = true;
        }

        return isFound;
    }

    /// <summary>Blocked cells stop the walk, marked ones only when they are not allowed.</summary>
    public bool CanWalkStraight(Vector2 from, Vector2 to, bool allow16 = false) =>
        StraightWalk.Try(Cells, from, to - from, Vector2.Distance(from, to), allow16, out _);

    /// <summary>The cell that a walk reaches: one step before its end, or before what stops it.</summary>
    public Vector2 GetMoveEnd(Vector2 from, Vector2 direction, float length, bool allow16 = false)
    {
        if (direction == Vector2.Zero)
            return from;
        StraightWalk.Try(Cells, from, direction, length, allow16, out var end);
        return new Vector2(end.x, end.y);
    }

    public AStarPoint[] GetPathPoints()
    {
        if (drawsNextPath || drawsEveryPath)
            DrawPath();
        drawsNextPath = false;
        return mPathPoints?.ToArray() ?? [];
    }

    /// <summary>False outside the grid.</summary>
    public bool SetDynamicObstacle(Vector2 point, bool blocked)
    {
        var cell = CellGrid.CellOf(point);
        if (!(point.X >= 0 && point.Y >= 0) || !Cells.Contains(cell))
            return false;
        // A cell that is blocked by itself stays so.
        var isBlockedAnyway = mCellFlags is { } flags && cell.x < flags.Length
            && flags[cell.x] is { } column && cell.y < column.Length && column[cell.y] == SceneDefs.CELL_BLOCK;
        return Cells.SetObstacle(cell, blocked || isBlockedAnyway);
    }

    public void SetDynamicObstacleLine(Vector2 from, Vector2 to, bool blocked) =>
        new ObstacleFill(Cells, cell => SetDynamicObstacle(cell, blocked)).Line(from, to);

    public void SetDynamicObstacleQuad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, bool blocked) =>
        new ObstacleFill(Cells, cell => SetDynamicObstacle(cell, blocked)).Quad(a, b, c, d);

    public bool SetDynamicObstaclePoint(Vector2 point, bool blocked) => SetDynamicObstacle(point, blocked);

    public bool IsPointBlocked(Vector2 point, bool ignoreDynamic = false)
    {
        var cell = CellGrid.CellOf(point);
        return Cells.IsBlocked(cell.x, cell.y, ignoreDynamic);
    }

    public bool IsCellBlocked(int x, int y, bool ignoreDynamic = false) => Cells.IsBlocked(x, y, ignoreDynamic);

    public bool CellHasFlag8(int x, int y) => HasFlags(x, y, SceneDefs.CELL_FLAG_8);

    public bool PointHasFlag4(Vector2 point) => PointHasFlags(point, SceneDefs.CELL_FLAG_4);

    public bool CellHasFlag4(int x, int y) => HasFlags(x, y, SceneDefs.CELL_FLAG_4);

    public bool PointHasFlag64B(Vector2 point) => PointHasFlags(point, SceneDefs.CELL_FLAG_64);

    public bool CellHasFlag64B(int x, int y) => HasFlags(x, y, SceneDefs.CELL_FLAG_64);

    public bool PointHasFlag16(Vector2 point) => PointHasFlags(point, SceneDefs.CELL_FLAG_16);

    public bool CellHasFlag16(int x, int y) => HasFlags(x, y, SceneDefs.CELL_FLAG_16);

    public bool PointHasFlags(Vector2 point, int mask)
    {
        var cell = CellGrid.CellOf(point);
        return HasFlags(cell.x, cell.y, mask);
    }

    public bool CellHasFlag32(int x, int y) => HasFlags(x, y, SceneDefs.CELL_FLAG_32);

    public bool PointHasFlag64(Vector2 point) => PointHasFlags(point, SceneDefs.CELL_FLAG_64);

    public bool CellHasFlag64(int x, int y) => HasFlags(x, y, SceneDefs.CELL_FLAG_64);

    /// <summary>While on, cells with mark 64 are blocked.</summary>
    public void SetSpecialBlockMode(bool on = false) => Cells.SpecialBlockMode = on;

    /// <summary>Draws the grid into a file each time that path points are read.</summary>
    public void SetPathDumpEnabled(bool on) => drawsEveryPath = on;

    public bool GetSkipEndJump() => skipEndJump;

    /// <summary>Keeps routes that end near a region's entry from jumping on across it.</summary>
    public void SetSkipEndJump(bool on)
    {
        skipEndJump = on;
        ClientLog.Info("Routes skip the jump at their end: {0}", on);
    }

    public int GetPathPointCount() => mPathPoints?.Count ?? 0;

    /// <summary>Whether there is ground at half of the map's coordinates: the second along x, the first along z.</summary>
    public bool HasGroundAt(float a, float b) => Ground.Find(b / 2, a / 2, out _);

    /// <summary>Names the file into which paths are drawn.</summary>
    public void ReportTooManyNodes(AStarPoint from, AStarPoint to, int count, string? text) =>
        pictureName = $"{FileName(text)}_{count}_{from.x}_{from.y}_{to.x}_{to.y}.txt";

    /// <summary>Every frame: one finished route reaches its script.</summary>
    internal static void PumpPathResults() => worker.Value?.DeliverOne();

    /// <summary>When the client quits.</summary>
    internal static void StopPathWorker()
    {
        worker.Value?.Stop();
        worker.Value = null;
    }

    internal int RegionOf(AStarPoint cell) => GetRegionId(cell.x, cell.y);

    static bool HasFlags(int x, int y, int mask) => (Cells.FlagsAt(x, y, false) & mask) != 0;

    byte[][] NewRegionGrid()
    {
        var ids = new byte[Math.Max(reservedWidth, Cells.Width)][];
        for (var x = 0; x < ids.Length; x++)
            ids[x] = new byte[Math.Max(reservedHeight, Cells.Height)];
        return ids;
    }
}
