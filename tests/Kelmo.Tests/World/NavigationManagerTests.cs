/*
 * Pins down how NavigationManager answers for blocked cells, straight walks, obstacles, region ids
 * and routes, first through direct calls and then from Lua. The direct tests share the navigation
 * field, while the scripts reach a manager through NavigationManager.Instance(), so the
 * constructor and Dispose both release that instance. Grids are indexed by x first and then y, and
 * their sizes are passed along with them. Routes asked for by scripts arrive only when
 * PumpPathResults is called, so that test pumps until both answers are logged.
 */
using System.Numerics;
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class NavigationManagerTests : IDisposable
{
    readonly NavigationManager navigation = new();
    readonly LuaVmState state = new();

    public NavigationManagerTests()
    {
        // Field initialisers have already run here. The release keeps an instance left by another
        // test from being handed to the scripts of this one.
        NavigationManager.ReleaseInstance();
        LuaBindingRegistrar.RegisterAll(state);
    }

    public void Dispose()
    {
        // The worker stops before the instance and the Lua state go, because pending searches hold
        // callbacks that belong to that state.
        NavigationManager.StopPathWorker();
        NavigationManager.ReleaseInstance();
        state.Dispose();
    }

    [Fact]
    public void Cells_answer_for_their_marks()
    {
        var grid = GridPathFinderTests.Columns(8, 4);
        (grid[1][1], grid[2][1], grid[3][1]) = (1, 64, 16 + 4);
        navigation.SetCellFlags(grid, 8, 4);
        // Cells beyond the edge count as blocked: x = 8 is the first column outside a grid 8 wide.
        // The next line shows that they carry no flag 16, and that a 64 alone does not block yet.
        Assert.True(navigation.IsCellBlocked(1, 1) && navigation.IsCellBlocked(-1, 0) && navigation.IsCellBlocked(8, 0));
        Assert.False(navigation.CellHasFlag16(-1, 0) || navigation.IsCellBlocked(2, 1));
        navigation.SetSpecialBlockMode(true);
        // The point falls into cell (2, 1), whose 64 blocks only in the special mode. Rounding
        // instead of cutting off would pick the free cell (3, 2).
        Assert.True(navigation.IsPointBlocked(new Vector2(2.9f, 1.9f)));
        // One common bit is enough: the cell holds 16 + 4 = 20, and 20 & 6 = 4.
        Assert.True(navigation.PointHasFlags(new Vector2(3, 1), 6) && navigation.CellHasFlag4(3, 1));
        Assert.True(navigation.IsPointBlocked(new Vector2(float.NaN, 0)));
        // The width 9 contradicts the 8 columns of the array. After that even (0, 0), which has no
        // mark, must be blocked.
        navigation.SetCellFlags(grid, 9, 4);
        Assert.True(navigation.IsCellBlocked(0, 0));
    }

    [Fact]
    public void Straight_walks_stop_where_they_must()
    {
        var grid = GridPathFinderTests.Columns(10, 10);
        (grid[5][0], grid[5][4], grid[1][8], grid[2][7]) = (1, 16, 1, 1);
        navigation.SetCellFlags(grid, 10, 10);
        Assert.True(navigation.CanWalkStraight(Vector2.One, Vector2.One));
        Assert.False(navigation.CanWalkStraight(Vector2.Zero, new Vector2(9, 0)));
        // The walk of 9 ends in the last free cell before the mark at (5, 0).
        Assert.Equal(new Vector2(4, 0), navigation.GetMoveEnd(Vector2.Zero, Vector2.UnitX, 9));
        // The 16 at (5, 4) stops a straight walk unless the third argument is true.
        Assert.False(navigation.CanWalkStraight(new Vector2(0, 4), new Vector2(9, 4)));
        Assert.True(navigation.CanWalkStraight(new Vector2(0, 4), new Vector2(9, 4), true));
        // Both cells beside this diagonal, (2, 7) and (1, 8), are blocked, so there is no slipping
        // through where their corners touch.
        Assert.False(navigation.CanWalkStraight(new Vector2(1, 7), new Vector2(2, 8)));
        // Row 2 has no marks, yet a distance of 4 from x = 0 ends at 3, one cell short of the full
        // length.
        Assert.Equal(new Vector2(3, 2), navigation.GetMoveEnd(new Vector2(0, 2), Vector2.UnitX, 4));
        Assert.Equal(new Vector2(0.5f, 2), navigation.GetMoveEnd(new Vector2(0.5f, 2), Vector2.Zero, 4));
        // A direction close to zero with an endless distance must give back the start, neither
        // looping nor turning into NaN.
        Assert.Equal(Vector2.One, navigation.GetMoveEnd(Vector2.One, new Vector2(1e-7f), float.PositiveInfinity));
    }

    [Fact]
    public void Obstacles_fill_lines_and_areas()
    {
        navigation.SetCellFlags(GridPathFinderTests.Columns(12, 12), 12, 12);
        navigation.SetDynamicObstacleLine(new Vector2(1, 1), new Vector2(8, 4.5f), true);
        // The line rises by half a cell per column, so the samples run from (1, 1) to (7, 4) and
        // would find a gap between neighbouring cells.
        for (var x = 1f; x < 7.5f; x += 0.5f)
            Assert.True(navigation.IsPointBlocked(new Vector2(x, 1 + (x - 1) / 2)), $"{x}");
        // With true as third argument the cell answers for its own flags only, leaving out dynamic
        // obstacles.
        Assert.False(navigation.IsCellBlocked(1, 1, true) || navigation.IsCellBlocked(9, 5) || navigation.IsCellBlocked(1, 3));
        navigation.SetDynamicObstacleLine(new Vector2(1, 1), new Vector2(8, 4.5f), false);
        Assert.Equal(0, Blocked());

        navigation.SetDynamicObstacleQuad(new(2, 2), new(2, 6), new(6, 6), new(6, 2), true);
        // The sides are 4 long, which makes 4 x 4 cells without the far edges and 5 x 5 with them.
        // Either is accepted.
        Assert.InRange(Blocked(), 16, 25);
        // Cutting -0.5 off towards zero would land in cell 0, so a negative position has to be
        // refused before or by rounding down.
        Assert.False(navigation.SetDynamicObstacle(new Vector2(12, 0), true)
            || navigation.SetDynamicObstacle(new Vector2(-0.5f, 0), true));

        // This is finite, but its square overflows a float. The calls below must return in spite
        // of NaN, infinity and such lengths, and the last area must still cover all 12 x 12 = 144
        // cells.
        const float far = 1e38f;
        navigation.SetDynamicObstacleLine(new(float.NaN), new(5), true);
        navigation.SetDynamicObstacleQuad(new(float.PositiveInfinity), new(1), new(2), new(3), true);
        navigation.SetDynamicObstacleLine(new(-far, 9), new(far, 9), true);
        navigation.SetDynamicObstacleQuad(new(-far, -far), new(-far, far), new(far, far), new(far, -far), true);
        Assert.Equal(144, Blocked());
        // New cell flags drop the dynamic obstacles of the former grid.
        navigation.SetCellFlags(GridPathFinderTests.Columns(12, 12), 12, 12);
        Assert.Equal(0, Blocked());

        int Blocked() => Enumerable.Range(0, 144).Count(cell => navigation.IsCellBlocked(cell / 12, cell % 12));
    }

    [Fact]
    public void Regions_survive_a_scene_without_them()
    {
        var ids = GridPathFinderTests.Columns(4, 4);
        ids[3][3] = 7;
        navigation.SetCellFlags(GridPathFinderTests.Columns(4, 4), 4, 4);
        navigation.SetRegionIds(ids, 4, 4);
        Assert.Equal((7, 0, 0), (navigation.GetRegionId(3, 3), navigation.GetRegionId(-1, 3), navigation.GetRegionId(5000, 0)));
        // A scene without regions passes null, after which each cell asked for answers 0 until ids
        // are given again.
        navigation.SetRegionIds(null, 0, 0);
        Assert.Equal(0, navigation.GetRegionId(3, 3));
        navigation.SetCellFlags(GridPathFinderTests.Columns(4, 4), 4, 4);
        navigation.SetRegionIds(ids, 4, 4);
        Assert.Equal(7, navigation.GetRegionId(3, 3));
        navigation.SetRegionIds(GridPathFinderTests.Columns(2, 2), 2, 2);
        Assert.Equal(0, navigation.GetRegionId(3, 3));
    }

    [Fact]
    public void A_path_is_drawn_on_request()
    {
        var folder = Directory.CreateTempSubdirectory();
        // The root is static, so it is put back in the finally block for the tests that follow.
        var root = ClientPaths.PersistentRoot;
        ClientPaths.PersistentRoot = folder.FullName;
        try
        {
            var grid = GridPathFinderTests.Columns(7, 4);
            (grid[2][1], grid[6][3]) = (1, 64);
            navigation.SetCellFlags(grid, 7, 4);
            Assert.True(navigation.FindGridPath(Vector2.Zero, new Vector2(6, 2), 0));
            navigation.ReportTooManyNodes(default, new AStarPoint(6, 2), 5, "../../village");
            navigation.SetPathDumpEnabled(true);
            Assert.Equal(navigation.GetPathPointCount(), navigation.GetPathPoints().Length);
            var file = Assert.Single(folder.GetFiles("*", SearchOption.AllDirectories));
            // The six characters of "../../" become underscores, which keeps the file inside its
            // folder. The reported 5, the start and the goal follow.
            Assert.Equal("______village_5_0_0_6_2.txt", file.Name);
            // Lines are y and columns are x: the X in the second line is the 1 at (2, 1), the B in
            // the last is the 64 at (6, 3).
            Assert.Equal(["SRRRR  ", "  X  R ", "      E", "      B"], File.ReadAllLines(file.FullName));

            // A path does not need its picture.
            file.Directory!.Delete(true);
            // A plain file now bears the folder's name, so no picture can be written there.
            File.WriteAllText(file.DirectoryName!, "");
            Assert.NotEmpty(navigation.GetPathPoints());
        }
        finally
        {
            ClientPaths.PersistentRoot = root;
            folder.Delete(true);
        }
    }

    [Fact]
    public void Scripts_ask_for_routes_and_get_one_a_frame()
    {
        // Lua counts from 1, so columns 19 to 22 are cells 18 to 21. The request made before
        // InitRegions must stay unanswered, as its callback raises an error. The region without a
        // proper entry and the link from the missing region 9 must not spoil the valid ones.
        state.DoString("""
            local flags, ids = {}, {}
            for x = 1, 40 do
                local column, id = {}, {}
                for y = 1, 10 do column[y] = (x >= 19 and x <= 22) and 1 or 0; id[y] = x < 20 and 1 or 2 end
                flags[x], ids[x] = column, id
            end
            manager = NavigationManager.Instance()
            manager:SetCellFlags(flags, 40, 10)
            manager:SetRegionIds(ids, 40, 10)
            manager:FindPathAsync(Vector2.New(1, 1), Vector2.New(2, 1), 0, function() error("dropped") end)
            local entry, exit = Vector3.New(15, 0, 5), Vector3.New(25.5, 0, 5)
            manager:InitRegions(
                {{special = false, entry = entry, exit = exit, name = "moat"}, {entry = "broken"}},
                {[1] = {[3] = {cost = 1, segments = {{startPos = {x = 15, y = 5}, endPos = {x = 25, y = 5}, type = 1, regionIndex = 1}}}}},
                {[1] = {[2] = {{from = 1, to = 1, cost = 0}, {from = 9, to = 1, cost = 0}}}})
            log = {}
            local function answer(found, segments, count, point)
                local line = tostring(found) .. " " .. count .. " " .. point.x
                for i = 0, count - 1 do
                    local segment = segments:Get(i)
                    line = line .. " " .. segment.segmentType .. ":" .. segment.endPos.x .. "," .. segment.endPos.y
                end
                log[#log + 1] = line
            end
            manager:FindPathAsync(Vector2.New(5, 5), Vector2.New(30, 5), 0, answer)
            manager:FindPathAsync(Vector2.New(30, 5), Vector2.New(5, 5), 0, answer)
            manager:FindPathAsync(Vector2.New(5, 5), Vector2.New(30, 5), 0, nil)
            """);
        var frames = new List<int>();
        Assert.True(Patience.Until(() =>
        {
            NavigationManager.PumpPathResults();
            frames.Add(state.DoString<int>("return #log"));
            return frames[^1] == 2;
        }));

        // Seeing a count of 1 proves that one pump did not deliver both answers.
        Assert.Contains(1, frames);
        // After found, count and point.x come type and end of each segment: a walk to the entry,
        // the jump, and a walk to the goal. The way back fails because no link leads from region 2
        // to 1.
        Assert.Equal("true 3 0 0:15,5 1:25,5 0:30,5", state.DoString<string>("return log[1]"));
        Assert.Equal("false 0 0", state.DoString<string>("return log[2]"));
    }

    [Fact]
    public void Scripts_choose_forms_by_their_arguments()
    {
        // Each call has to find its overload by the number and kind of its arguments. Path points
        // run from goal to start, hence x = 2 comes first and x = 0 last.
        state.DoString("""
            local manager = NavigationManager.Instance()
            local column = {0, 0, 0, 0}
            manager:SetCellFlags({column, column, column, column}, 4, 4)
            assert(manager:SetDynamicObstacle(Vector2.New(1, 1), true))
            manager:SetDynamicObstacle(Vector2.New(3, 0), Vector2.New(3, 3.5), true)
            assert(manager:IsPointBlocked(1, 1) and manager:IsPointBlocked(Vector2.New(3, 2)))
            assert(not manager:IsPointBlocked(1, 1, true) and not manager:IsPointBlocked(Vector2.New(1, 1), true))
            assert(manager:FindGridPath(Vector2.New(0, 0), Vector2.New(2, 2), 0))
            local points, count = manager:GetPathPoints()
            assert(count == manager:GetPathPointCount() and points:Get(0).x == 2 and points:Get(count - 1).x == 0)
            local point = AStarPoint.New(3, 4)
            point.x = 7
            assert(point.x == 7 and point.y == 4)
            """);
    }
}
