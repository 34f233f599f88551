/*
 * Checks which walks and jumps RegionRouter strings together to reach a goal. The constructor
 * fills a RegionMap with jumps, the routes through them and the links between areas, and each test
 * hands a map to a router. Route then searches the shared grid and turns the segments into text,
 * so that an expectation reads as one line and an empty string means that no route was found.
 */
using System.Numerics;

namespace Kelmo.Tests;

public class RegionRouterTests
{
    /// <summary>
    /// 40 x 10 cells cut by a moat from x = 18 to 21: region 1 leads over it from (15, 5) to (25, 5), region 2 back, and
    /// region 3 from (30, 5) to (35, 5). Cells left of the moat are in region 1, those right of it in region 2.
    /// </summary>
    readonly CellGrid grid = Field();
    readonly RegionMap map = new();

    public RegionRouterTests()
    {
        map.Regions.Add(new JumpRegion(new Vector2(15, 5), new Vector2(25, 5), false));
        map.Regions.Add(new JumpRegion(new Vector2(25, 5), new Vector2(15, 5), false));
        map.Regions.Add(new JumpRegion(new Vector2(30, 5), new Vector2(35, 5), true));
        // Regions are numbered from 1, and the far end of region r has the number 3 + r, the count
        // of regions plus r. Region 1 thus leads to 4, and region 3 to 6.
        for (var region = 1; region <= 3; region++)
        {
            var (entry, exit) = (map[region].Entry, map[region].Exit);
            map.AddRoute(region, 3 + region, new RegionRoute(1, [new PathSegment(entry, exit, PathSegmentType.JUMP, region)]));
        }

        // Area 1 reaches area 2 by jump 1, and jump 3 may be used within area 2. Nothing links 2
        // to 1, although jump 2 leads that way.
        map.AddLink(1, 2, new RegionLink(1, 1, 0));
        map.AddLink(2, 2, new RegionLink(3, 3, 0));
    }

    /// <summary>
    /// The range is taken off the end: 9 - 3 = 6. The shorter jump costs 1 + 1 + 2 = 4 against a
    /// walk of 8. A goal one cell from an entry gets that jump added, as SPECIALJUMP where the
    /// region was created with true and as CONTINUESJUMP otherwise.
    /// </summary>
    [Theory]
    [InlineData("in sight", 1, 1, 9, 1, 0, "MOVE 1,1 9,1")]
    [InlineData("stopping short", 1, 1, 9, 1, 3, "MOVE 1,1 6,1")]
    [InlineData("already there", 1, 1, 3, 1, 3, "MOVE 1,1 1,1")]
    [InlineData("over the moat", 5, 5, 28, 8, 0, "MOVE 5,5 15,5|JUMP 15,5 25,5|MOVE 25,5 28,8")]
    [InlineData("no link back", 28, 8, 5, 5, 0, "")]
    [InlineData("a jump shorter than the walk", 29, 5, 37, 5, 0, "MOVE 29,5 30,5|JUMP 30,5 35,5|MOVE 35,5 37,5")]
    [InlineData("ending at an entry", 24, 1, 30, 4, 0, "MOVE 24,1 30,4|SPECIALJUMP 30,5 35,5")]
    [InlineData("ending at another", 3, 5, 14, 5, 0, "MOVE 3,5 14,5|CONTINUESJUMP 15,5 25,5")]
    public void Routes_mix_walks_and_jumps(string name, float x, float y, float toX, float toY, float range, string expected)
    {
        var route = Route(new RegionRouter(map), new Vector2(x, y), new Vector2(toX, toY), range);
        Assert.True(route == expected, $"{name}: {route}");
    }

    [Fact]
    public void Without_regions_a_route_is_a_walk()
    {
        grid.SetObstacle(new AStarPoint(5, 5), true);
        var router = new RegionRouter(new RegionMap());
        // The start is cut down to its cell (1, 5), since 1.5 itself would be printed as 2. The
        // walk then bends around the obstacle at (5, 5).
        Assert.Equal("MOVE 1,5 4,5|MOVE 4,5 5,6|MOVE 5,6 9,5", Route(router, new Vector2(1.5f, 5.5f), new Vector2(9, 5), 0));
        Assert.Equal("", Route(router, new Vector2(1, 5), new Vector2(30, 5), 0));
        Assert.Equal("", Route(router, new Vector2(float.NaN, 5), new Vector2(30, 5), 0));
    }

    [Fact]
    public void Scripts_may_change_the_segments_they_get()
    {
        var router = new RegionRouter(map);
        var route = router.FindRoute(grid, RegionOf, new Vector2(5, 5), new Vector2(28, 8), 0, true);
        // Segment 1 is the jump, whose values stem from the map. Writing to it must not reach the
        // next search.
        route[1].endPos = Vector2.Zero;
        Assert.Contains("JUMP 15,5 25,5", Route(router, new Vector2(5, 5), new Vector2(28, 8), 0));
    }

    [Fact]
    public void Many_and_missing_regions_keep_their_numbers()
    {
        // Missing regions fill the numbers up to 60, so the new one must be found as number 61. It
        // has no route or link of its own.
        while (map.Regions.Count < 60)
            map.Regions.Add(JumpRegion.Missing);
        map.Regions.Add(new JumpRegion(new Vector2(2, 8), new Vector2(3, 8), false));
        var router = new RegionRouter(map);
        Assert.Equal("MOVE 1,1 2,7|CONTINUESJUMP 2,8 3,8", Route(router, Vector2.One, new Vector2(2, 7), 0));
    }

    string Route(RegionRouter router, Vector2 from, Vector2 to, float range) => string.Join(
        '|',
        router.FindRoute(grid, RegionOf, from, to, range, false).Select(segment =>
            $"{segment.segmentType} {segment.startPos.X:0},{segment.startPos.Y:0} {segment.endPos.X:0},{segment.endPos.Y:0}"));

    static int RegionOf(AStarPoint cell) => cell.x < 20 ? 1 : 2;

    static CellGrid Field()
    {
        var flags = GridPathFinderTests.Columns(40, 10);
        // The moat takes up whole columns, which leaves no way to walk around it.
        for (var x = 18; x <= 21; x++)
            Array.Fill(flags[x], (byte)1);
        return new CellGrid(flags, 40, 10);
    }
}
