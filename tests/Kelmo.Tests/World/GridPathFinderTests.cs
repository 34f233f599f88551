/*
 * Tests the grid path search in two ways: on small maps whose paths were worked out by hand, and
 * on random grids against LiteralPathFinder, which must agree point for point. Paths are lists of
 * corner points from the goal back to the start, so the expected texts read backwards. Further
 * tests cover ends outside the grid and a search that is cancelled. Grids are arrays of columns,
 * indexed by x and then y, which Columns makes.
 */
using System.Numerics;

namespace Kelmo.Tests;

public class GridPathFinderTests
{
    /// <summary>Rows run along x, so a map reads as it lies: # blocked, o obstacle, ~ mark 16, + mark 32, * mark 64.</summary>
    [Theory]
    [InlineData("straight", "S....G", 0, "5,0 0,0")]
    [InlineData("same cell", "X", 0, "")]
    [InlineData("a turn before the goal is not told", "S...|...G", 0, "3,1 0,0")]
    [InlineData("one turn", "S......|.......|.....G.", 0, "5,2 2,2 0,0")]
    [InlineData("around a wall", "S#G|.#.|...", 0, "2,0 1,2 0,1 0,0")]
    [InlineData("between two blocked corners", "S#.|#..|..G", 0, "")]
    [InlineData("past one blocked corner", "S#.|...|..G", 0, "2,2 0,0")]
    [InlineData("an obstacle closes the goal", "S.oG|..oo", 0, "")]
    [InlineData("within range", "S.....G", 2, "4,0 0,0")]
    [InlineData("in range already", "S.G", 2, "0,0 0,0")]
    [InlineData("a mark's border", "S.++..G", 0, "6,0 4,0 3,0 2,0 1,0 0,0")]
    [InlineData("range ends before a mark", "S..~..G", 4, "4,0 4,0 3,0 3,0 2,0 0,0")]
    public void Paths_go_as_worked_out_by_hand(string name, string map, float range, string expected)
    {
        var rows = map.Split('|');
        // Obstacles are kept apart from the flags because the grid takes them through SetObstacle,
        // once it exists.
        var (flags, obstacles) = (Columns(rows[0].Length, rows.Length), new List<(int X, int Y)>());
        var (start, goal) = (Vector2.Zero, Vector2.Zero);
        for (var y = 0; y < rows.Length; y++)
        {
            for (var x = 0; x < rows[y].Length; x++)
            {
                var mark = rows[y][x];
                flags[x][y] = (byte)(mark switch { '#' => 1, '~' => 16, '+' => 32, '*' => 64, _ => 0 });
                if (mark == 'o')
                    obstacles.Add((x, y));
                // An X is start and goal in one, which counts as no path.
                if (mark is 'S' or 'X')
                    start = new Vector2(x, y);
                if (mark is 'G' or 'X')
                    goal = new Vector2(x, y);
            }
        }

        var grid = new CellGrid(flags, rows[0].Length, rows.Length);
        foreach (var (x, y) in obstacles)
            grid.SetObstacle(new AStarPoint(x, y), true);
        var points = new List<AStarPoint>();
        var isFound = new GridPathFinder().FindPoints(grid, points, start, goal, range, false);
        var path = string.Join(' ', points.Select(point => $"{point.x},{point.y}"));
        Assert.True(path == expected, $"{name}: {path}");
        // An empty expectation stands for no path, so the result and the list are checked by the
        // same text.
        Assert.Equal(expected.Length > 0, isFound);
    }

    [Fact]
    public void Paths_are_those_of_the_plain_algorithm()
    {
        // The fixed seed gives the same grids on each run, so a failure can be repeated.
        var random = new Random(11);
        var finder = new GridPathFinder();
        var points = new List<AStarPoint>();
        var found = 0;
        for (var run = 0; run < 1500; run++)
        {
            var (width, height) = (random.Next(1, 40), random.Next(1, 40));
            var (flags, obstacles) = (Columns(width, height), Columns(width, height));
            var grid = new CellGrid(flags, width, height) { SpecialBlockMode = run % 5 == 0 };
            // Between 0 and 44 percent of the cells are blocked, so that open grids and mazes both
            // occur.
            var density = random.Next(45);
            for (var x = 0; x < width; x++)
            {
                for (var y = 0; y < height; y++)
                {
                    // A cell that is not blocked has a chance of one in twelve to carry a mark,
                    // which is 16, 32 or 64.
                    flags[x][y] = (byte)(random.Next(100) < density ? 1 : random.Next(12) == 0 ? 16 << random.Next(3) : 0);
                    obstacles[x][y] = (byte)(random.Next(50) == 0 ? 1 : 0);
                    grid.SetObstacle(new AStarPoint(x, y), obstacles[x][y] == 1);
                }
            }

            // The plain finder has no switch for ignoring obstacles, so in these runs it is given
            // an empty obstacle array instead.
            var ignoresObstacles = run % 3 == 0;
            var literal = new LiteralPathFinder(
                flags, ignoresObstacles ? Columns(width, height) : obstacles, width, height, grid.SpecialBlockMode);
            var from = (X: random.Next(width), Y: random.Next(height));
            var to = (X: random.Next(width), Y: random.Next(height));
            // About three runs in four ask for the whole path, the others for one that ends up to
            // 5 cells from the goal.
            var range = random.Next(4) == 0 ? random.Next(6) : 0;
            var isFound = finder.FindPath(grid, new AStarPoint(from.X, from.Y), new AStarPoint(to.X, to.Y), ignoresObstacles);
            Assert.Equal(literal.Find(from, to), isFound);
            if (!isFound)
                continue;
            found++;
            // BuildPath takes no ends and works from the search just made, so it must follow a
            // successful FindPath on the same finder. The same holds for Find and Points of the
            // plain one.
            finder.BuildPath(points, range);
            Assert.Equal(literal.Points(range), points.Select(point => (point.x, point.y)));
        }

        // Guards the comparison itself: if the random grids seldom had a path, the points would
        // hardly be tested.
        Assert.InRange(found, 500, 1500);
    }

    [Fact]
    public void Points_outside_the_grid_have_no_path()
    {
        var grid = new CellGrid(Columns(4, 4), 4, 4);
        var finder = new GridPathFinder();
        // The value is tried as the goal's x and as the start's y. The width of 4 makes 4 the
        // first index past the end, and the others have no cell index at all.
        foreach (var point in new[] { -1, 4, 1e20f, float.NaN, float.PositiveInfinity })
        {
            Assert.False(finder.FindPoints(grid, [], Vector2.Zero, new Vector2(point, 1), 0, false));
            Assert.False(finder.FindPoints(grid, [], new Vector2(1, point), Vector2.Zero, 0, false));
        }

        Assert.False(finder.FindPoints(CellGrid.None, [], Vector2.Zero, Vector2.One, 0, false));
    }

    [Fact]
    public void A_cancelled_search_ends()
    {
        var grid = new CellGrid(Columns(1000, 1000), 1000, 1000);
        // An obstacle on the far corner cannot be entered, so a search that goes on would have to
        // spread over the million cells before giving up.
        grid.SetObstacle(new AStarPoint(999, 999), true);
        var finder = new GridPathFinder();
        // Cancelling comes before the search starts, and the search must still heed it. The bound
        // on the node index shows that it stopped early.
        finder.Cancel();
        Assert.False(finder.FindPoints(grid, [], Vector2.Zero, new Vector2(999, 999), 0, false));
        Assert.InRange(finder.LastNodeIndex, 0, 10_000);
    }

    /// <summary>
    /// Makes columns of zero bytes, which means free cells without marks. The first index is x and
    /// the second y.
    /// </summary>
    internal static byte[][] Columns(int width, int height)
    {
        var columns = new byte[width][];
        for (var x = 0; x < width; x++)
            columns[x] = new byte[height];
        return columns;
    }
}
