/*
 * Checks the ways the engine finds, first against drawn examples and then against PlainSearch on
 * random grounds. For the random tests the same walls are built twice, as a mesh or boxes for the
 * engine and as rectangles for the plain search, and Compare puts the same questions to both. Each
 * round removes its ground or boxes again, because Engine.Navigation is shared and leftovers would
 * change the next answers. Fixed seeds make the rounds repeatable.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class WayTests(EngineThread engine)
{
    [Theory]
    [InlineData("straight", 0.5f, 0.5f, 4.5f, 2.5f, "Complete: 0.5 0.5, 4.5 2.5", ".....|.....|.....")]
    [InlineData("round one corner", 0.5f, 0.5f, 4.5f, 2.5f, "Complete: 0.5 0.5, 1 2, 4.5 2.5", ".###.|.##..|.....")]
    [InlineData("along a wall and back up", 0.5f, 0.5f, 4.5f, 0.5f, "Complete: 0.5 0.5, 1 2, 4 2, 4.5 0.5", ".###.|.###.|.....")]
    [InlineData("a snake", 0.5f, 0.5f, 0.5f, 4.5f, "Complete: 0.5 0.5, 2 1, 2 2, 1 3, 0.5 4.5", "...|##.|...|.##|...")]
    [InlineData("the nearest point of the same island", 0.5f, 0.5f, 4.5f, 0.5f, "Partial: 0.5 0.5, 2 0.5", "..#..|..#..")]
    [InlineData("a start beside the ground", -0.9f, 0.5f, 1.5f, 0.5f, "Complete: 0 0.5, 1.5 0.5", "..")]
    [InlineData("a start too far beside it", -1.1f, 0.5f, 1.5f, 0.5f, "none", "..")]
    [InlineData("a goal too far beside it", 0.5f, 0.5f, 1.5f, 2.1f, "none", "..")]
    [InlineData("nowhere to go", 0.5f, 0.5f, 0.5f, 0.5f, "Complete: 0.5 0.5, 0.5 0.5", ".")]
    [InlineData("no way between cells that touch at a corner", 0.5f, 0.5f, 1.5f, 1.5f, "Partial: 0.5 0.5, 1 1", ".#|#.")]
    [InlineData("from a corner of pieces round a wall", 2, 2, 0.5f, 0.5f, "Complete: 2 2, 1 2, 0.5 0.5", ".#..|.#..|....|....")]
    [InlineData("NaN", float.NaN, 0.5f, 0.5f, 0.5f, "none", ".")]
    [InlineData("infinity", 0.5f, 0.5f, float.PositiveInfinity, 0.5f, "none", ".")]
    public void Ways_turn_at_corners_alone(
        string what, float x, float z, float toX, float toZ, string expected, string rows) =>
        engine.Run(() =>
        {
            // The rows are one string split at the bars, as an attribute can hold it in a single
            // argument. A start 0.9 m beside the ground is still moved onto it; 1.1 m is too far.
            DrawnGround.Enter(rows.Split('|'));
            // The name stands on both sides so that a failure tells which case it was.
            Assert.Equal($"{what}: {expected}", $"{what}: {DrawnGround.Way(new(x, 0, z), new(toX, 0, toZ))}");
        });

    /// <summary>Compared with a search that knows nothing of pieces.</summary>
    [Fact]
    public void Ways_are_at_most_2_percent_longer_than_the_shortest() => engine.Run(() =>
    {
        var random = new Random(5);
        for (var round = 0; round < 20; round++)
        {
            const int size = 14;
            // The share of walls goes through 10, 18, 26, 34 and 42 percent, four rounds each,
            // from open ground to narrow mazes.
            var map = RandomMap(random, size, 10 + round % 5 * 8);
            var scene = DrawnGround.Enter(map);
            // Each '#' becomes a wall of one square metre, in the same place where the mesh has no
            // piece.
            var walls = (from z in Enumerable.Range(0, size)
                         from x in Enumerable.Range(0, size)
                         where map[z][x] == '#'
                         select (new Vector2(x, z), new Vector2(x + 1, z + 1))).ToList();
            Compare(random, new Vector2(size), walls, 30);
            // Without this the next round's ground would lie over this one.
            EngineObject.DestroyNow(scene);
        }
    });

    [Fact]
    public void Land_may_be_large_and_have_many_floors() => engine.Run(() =>
    {
        Vector2[] corners = [new(0, 0), new(4000, 0), new(4000, 4000), new(0, 4000)];
        // Ten pieces of 4 km by 4 km lie 3 m apart in height, with no seams between them. Height 9
        // is that of the fourth, and the way is complete only if both ends are put on the same
        // floor.
        new SceneObject("land").AddComponent<NavigationSurface>().Mesh = new NavigationMesh(
            [.. Enumerable.Range(0, 10).Select(floor => new NavigationPiece(corners, [floor * 3], 1))], []);
        Assert.Equal("Complete: 1 2, 3999 3998", DrawnGround.Way(new(1, 9, 2), new(3999, 9, 3998)));
    });

    [Fact]
    public void Boxes_leave_the_shortest_ways_around_them() => engine.Run(() =>
    {
        var random = new Random(6);
        DrawnGround.Enter([.. Enumerable.Repeat(new string('.', 20), 20)]);
        for (var round = 0; round < 20; round++)
        {
            var boxes = new List<SceneObject>();
            var walls = new List<(Vector2, Vector2)>();
            // From 1 box in the first round to 39 in the last.
            for (var i = 0; i < 1 + round * 2; i++)
            {
                // Their borders with the room for a walker lie on tenths of a metre.
                var (x, z, width, depth) = (random.Next(200), random.Next(200), random.Next(1, 20), random.Next(1, 20));
                // The obstacle takes a whole size and the wall its two borders, with 0.3 m added
                // for the walker. For x 100 and width 5 the box is 1 m wide around 10, from 9.5 to
                // 10.5, and the wall goes from 9.2 to 10.8.
                boxes.Add(DrawnGround.PutBox(new Vector3(x, 0, z) / 10, new Vector3(width, 10, depth) / 5));
                walls.Add((new Vector2(x - width - 3, z - depth - 3) / 10, new Vector2(x + width + 3, z + depth + 3) / 10));
            }

            Compare(random, new Vector2(20), walls, 20);
            boxes.ForEach(static box => EngineObject.DestroyNow(box));
            // With the boxes gone the way must be straight again, so nothing of them may stay cut
            // out of the ground.
            Assert.Equal("Complete: 0.5 0.5, 19 18", DrawnGround.Way(new(0.5f, 0, 0.5f), new(19, 0, 18)));
        }
    });

    /// <summary>
    /// Asks both searches for up to count random pairs. The walls must describe the very ground and
    /// boxes that are in the scene at the moment.
    /// </summary>
    static void Compare(Random random, Vector2 size, List<(Vector2, Vector2)> walls, int count)
    {
        var plain = new PlainSearch(size, walls);
        for (var i = 0; i < count; i++)
        {
            // One point in three has whole coordinates, the far border included; the others lie on
            // hundredths of a metre.
            var (from, to) = (Point(), Point());
            // Points within a wall are left out, as the engine may move them onto the ground while
            // the plain search does not.
            if (!plain.IsFree(from) || !plain.IsFree(to))
                continue;
            var (start, end) = (new Vector3(from.X, 0, from.Y), new Vector3(to.X, 0, to.Y));
            var shortest = plain.Length(from, to);
            var answer = DrawnGround.Way(start, end);
            // An infinite length means that the goal is cut off, and the engine should then lead
            // part of the way. Otherwise the way must be complete, at most 2 percent too long, and
            // not noticeably shorter than the shortest, which would mean that it cuts through a
            // wall.
            if (float.IsInfinity(shortest))
                Assert.True(answer.StartsWith("Partial", StringComparison.Ordinal), $"{from} to {to}: none, not {answer}");
            else
                Assert.True(
                    answer.StartsWith("Complete", StringComparison.Ordinal)
                        && DrawnGround.Length(start, end) is var length
                        && length <= shortest * 1.02f && length >= shortest * 0.999f,
                    $"{from} to {to}: {shortest}, not {answer}");
            // Both must also agree on whether the straight line is free, including lines that run
            // along walls or between touching ones.
            Assert.Equal(plain.IsClear(from, to), Engine.Navigation.IsStraightWayFree(start, end));

            // Nobody who follows a way is told that a wall is there.
            var way = new NavigationWay();
            Engine.Navigation.FindWay(start, end, way);
            Assert.All(way.Corners.Zip(way.Corners.Skip(1)), static part =>
                Assert.True(Engine.Navigation.IsStraightWayFree(part.First, part.Second)));
        }

        // Some on the corners of pieces, where a search goes wrong first.
        Vector2 Point() => random.Next(3) == 0
            ? new Vector2(random.Next((int)size.X + 1), random.Next((int)size.Y + 1))
            : new Vector2(random.Next((int)size.X * 100), random.Next((int)size.Y * 100)) / 100;
    }

    /// <summary>
    /// Without walls that touch only at a corner: nobody fits through there, which the plain search does not know.
    /// </summary>
    static string[] RandomMap(Random random, int size, int percent)
    {
        var map = new char[size, size];
        for (var z = 0; z < size; z++)
            for (var x = 0; x < size; x++)
                map[z, x] = random.Next(100) < percent ? '#' : '.';
        // A new wall can form another such corner in a square already passed, so the map is gone
        // through until nothing changes. This ends because each change turns a free cell into a
        // wall.
        for (var hasChanged = true; hasChanged;)
        {
            hasChanged = false;
            for (var z = 0; z + 1 < size; z++)
            {
                for (var x = 0; x + 1 < size; x++)
                {
                    // Passes over all squares of four cells but those with walls on one diagonal
                    // and free cells on the other. "#." above ".#" is such a square and becomes
                    // "##" above ".#".
                    if (map[z, x] != map[z + 1, x + 1] || map[z + 1, x] != map[z, x + 1] || map[z, x] == map[z, x + 1])
                        continue;
                    (map[z, x], map[z, x + 1], hasChanged) = ('#', '#', true);
                }
            }
        }

        return [.. Enumerable.Range(0, size).Select(z => new string([.. Enumerable.Range(0, size).Select(x => map[z, x])]))];
    }
}
