/*
 * Builds scenes from short strings, packs them with the navigation mesh that the builder makes,
 * and asks Navigation who gets where. Enter puts a copy of the packed land into the runtime; only
 * then can Check, Way and the direct queries find ground. Pack alone is enough for tests that just
 * look at the content of the bundle. Ground and obstacles live in the shared runtime, so it is
 * reset around each test.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Packer.Tests;

/// <summary>
/// Scenes of boxes, and who gets where in them. The floor reaches from 0 to 10 in x and from -10 to 0 in z.
/// </summary>
[Collection("Runtime")]
public sealed class GroundTests : IDisposable
{
    /// <summary>
    /// The middle lies at -0.5 and the height is 1, so the surface is at 0.
    /// </summary>
    const string Floor = "ground 5 -0.5 -5 10 1 10";

    readonly string folder = Directory.CreateTempSubdirectory("ground").FullName;

    public GroundTests() => Runtime.Reset();

    public void Dispose()
    {
        Directory.Delete(folder, recursive: true);
        Runtime.Reset();
    }

    /// <summary>
    /// The walk goes from x = 1 to x = 9, past a thing at x = 5. A static top at 0.2 + 0.19 = 0.39
    /// is stepped over. An underside at 1.5 - 0.1 = 1.4 is too low to pass, one at 1.9 is not. A
    /// wall of depth 9.5 leaves a gap of 0.5, which is too narrow; a depth of 9 leaves 1, which is
    /// enough. Ground rising to 0.39 is climbed, to 0.5 it is not.
    /// </summary>
    [Theory]
    [InlineData("", true)]
    [InlineData("static 5 1 -5 1 2 10", false)]
    [InlineData("moving 5 1 -5 1 2 10", true)]
    [InlineData("trigger 5 1 -5 1 2 10", true)]
    [InlineData("static 5 0.2 -5 1 0.38 10", true)]
    [InlineData("static 5 1.5 -5 1 0.2 10", false)]
    [InlineData("static 5 2 -5 1 0.2 10", true)]
    [InlineData("static 5 1 -5.25 0.01 2 9.5", false)]
    [InlineData("static 5 1 -5.5 1 2 9", true)]
    [InlineData("ground 5 0 -5 1 0.78 10", true)]
    [InlineData("ground 5 0 -5 1 1 10", false)]
    public void Walls_stop_walkers_and_low_things_do_not(string thing, bool getsThere)
    {
        Enter(Floor, thing);
        Check(getsThere, new(1, 0, -5), new(9, 0, -5));
    }

    [Theory]
    [InlineData(44, true)]
    [InlineData(46, false)]
    public void Slopes_are_climbed_up_to_45_degrees(float degrees, bool getsThere)
    {
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        var top = 2 * sin;
        // The ramp's upper face must run from (4, 0) to (4 + 2 cos, 2 sin), flush with both
        // floors. Its middle is therefore the middle of that face, (4 + cos, sin), moved half the
        // thickness of 1 inwards, by (0.5 sin, -0.5 cos).
        Enter(
            "ground 2 -0.5 -5 4 1 4",
            $"ground {4 + cos + 0.5f * sin} {sin - 0.5f * cos} -5 2 1 4 {degrees}",
            $"ground {4 + 2 * cos + 2} {top - 0.5f} -5 4 1 4");
        Check(getsThere, new(1, 0, -5), new(7, top, -5));
    }

    [Theory]
    [InlineData(0.4f, true)]
    [InlineData(0.45f, false)]
    public void Steps_are_climbed_up_to_40_centimetres(float height, bool getsThere)
    {
        // Six slabs, 1 apart and 1.4 wide, so neighbours overlap and only the height is tested.
        // The last surface is at five times the height, 2 for steps of 0.4.
        Enter([.. Enumerable.Range(0, 6).Select(step => $"ground {1 + step} {step * height - 0.5f} -5 1.4 1 4")]);
        Check(getsThere, new(1, 0, -5), new(6, 5 * height, -5));
    }

    [Fact]
    public void Walkers_keep_away_from_edges_and_walls_and_cross_slits()
    {
        // The two floors leave a slit from x = 4.95 to 5, which must not part them. The box fills
        // x from 2 to 4 and z from -4 to -2.
        Enter("ground 2.475 -0.5 -5 4.95 1 10", "ground 7.5 -0.5 -5 5 1 10", "static 3 1 -3 2 2 2");
        Check(true, new(1, 0, -9), new(9, 0, -1));
        // With a reach of 0.001 the query asks whether the point itself is walkable. A distance of
        // 0.35 from an edge is free and 0.25 is not; beside the wall, 0.45 is free and 0.15 is
        // not.
        foreach (var (x, z, isFree) in ((float, float, bool)[])[
            (0.35f, -5, true), (0.25f, -5, false), (5, -0.35f, true), (5, -0.25f, false),
            (4.45f, -3, true), (4.15f, -3, false)])
            Assert.Equal((x, z, isFree), (x, z, Navigation.FindNearest(new(x, 0, z), 0.001f, out _)));
    }

    [Fact]
    public void One_way_leads_over_a_bridge_and_one_below()
    {
        // Up the stairs in the west, over the deck, down in the east. The way below runs from north to south.
        string[] stairs = [.. Enumerable.Range(1, 6).SelectMany(step => new[]
        {
            $"ground {0.9f + step * 0.4f} {step * 0.4f - 0.1f} -5 0.5 0.2 2",
            $"ground {9.1f - step * 0.4f} {step * 0.4f - 0.1f} -5 0.5 0.2 2",
        })];
        // The sixth stair on each side has its top at 2.4, level with the deck, and overlaps it.
        // The deck is 0.2 thick, which leaves 2.2 of headroom over the floor.
        Enter([Floor, "ground 5 2.3 -5 3.4 0.2 2", .. stairs]);
        Assert.Equal(2.4f, Way(new(4, 2.4f, -5), new(6, 2.4f, -5))[0].Y, 0.1f);
        Check(true, new(5, 0, -9), new(5, 2.4f, -5));
        Check(true, new(5, 0, -9), new(5, 0, -1));
        // Two corners are just start and end: the way below the deck is straight.
        Assert.Equal(2, Way(new(5, 0, -9), new(5, 0, -1)).Length);
        Assert.True(Navigation.IsStraightWayFree(new(5, 0, -9), new(5, 0, -5)));
        Assert.False(Navigation.IsStraightWayFree(new(5, 0, -9), new(5, 2.4f, -5)));

        var box = new SceneObject("box");
        box.Transform.Position = new Vector3(5, 2.4f, -5);
        // The box is 3 deep and the deck 2, so it bars the deck from side to side. The way above
        // gets more corners, while the one below has to stay as it was.
        box.AddComponent<NavigationObstacle>().Size = new Vector3(1, 1, 3);
        Assert.Equal(2, Way(new(5, 0, -9), new(5, 0, -1)).Length);
        Assert.True(Way(new(4, 2.4f, -5), new(6, 2.4f, -5)).Length > 4);
    }

    [Fact]
    public void The_map_blocks_whole_cells_and_all_beyond_it()
    {
        // Must be written before Enter, which packs the folder. Each character is a cell of 1 by
        // 1: columns go east from x = 0, rows south from z = 0. The two marked cells thus block x
        // from 1 to 3 and z from -2 to -1.
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "scene")).FullName, "land.map.txt"),
            "....\n.#~.\n....\n");
        Enter(Floor);
        var (west, east) = (new Vector3(0.5f, 0, -1.5f), new Vector3(3.5f, 0, -1.4f));
        // The way touches the corners of the blocked cells exactly, without the distance kept from
        // walls. It goes round the north because the goal at -1.4 is a little nearer to that side.
        Assert.Equal([west, new(1, 0, -1), new(3, 0, -1), east], Way(west, east));
        // The map ends at x = 4 and z = -3, although the floor goes on. The nearest free points
        // are 1 and 0.5 away, beyond the reach of 0.5 and 0.3.
        Assert.False(Navigation.FindNearest(new(5, 0, -1), 0.5f, out _));
        Assert.False(Navigation.FindNearest(new(1, 0, -3.5f), 0.3f, out _));
    }

    [Fact]
    public void Nobody_walks_inside_of_things()
    {
        // The static box covers x from 3 to 7, so from its middle free floor is at least 2 away,
        // more than the reach of 1. The second box is ground itself, but its top at 4 does not
        // make the floor within it walkable.
        Enter(Floor, "static 5 2 -5 4 4 4", "ground 5 2 -1 2 4 1.5");
        Assert.False(Navigation.FindNearest(new(5, 0, -5), 1, out _));
        Assert.False(Navigation.FindNearest(new(5, 0, -1), 0.2f, out _));
    }

    [Fact]
    public void Large_land_is_made_in_parts_that_leave_no_trace()
    {
        // A flat square of 150 by 150 has to come out as one piece, so no seam between parts may
        // remain.
        Assert.Single(Pack("ground 75 -0.5 -75 150 1 150").Load<NavigationMesh>("land")!.Pieces);
    }

    [Fact]
    public void Scenes_without_ground_pack_without_a_mesh()
    {
        var bundle = Pack("static 5 1 -5 1 2 10");
        Assert.Null(bundle.Load<NavigationMesh>("land"));
        Assert.NotNull(bundle.Load<SceneObject>("land"));
    }

    static void Check(bool getsThere, Vector3 from, Vector3 to)
    {
        var way = new NavigationWay();
        // FindWay also succeeds when the goal is out of reach; the way then ends early, and only
        // the status tells.
        Assert.True(Navigation.FindWay(from, to, way));
        Assert.Equal(getsThere ? WayStatus.Complete : WayStatus.Partial, way.Status);
    }

    static Vector3[] Way(Vector3 from, Vector3 to)
    {
        var way = new NavigationWay();
        Assert.True(Navigation.FindWay(from, to, way));
        // Room for 20 corners; the slice keeps as many as were copied. The status is not looked at
        // here.
        var corners = new Vector3[20];
        return corners[..way.CopyCorners(corners)];
    }

    /// <summary>
    /// Each thing is a word for its kind, its middle, its size, and perhaps how far it is turned up to the east.
    /// </summary>
    void Enter(params string[] things)
    {
        var land = (SceneObject)EngineObject.Copy(Pack(things).Load<SceneObject>("land")!);
        Assert.NotNull(land.FindComponent<NavigationSurface>());
    }

    Bundle Pack(params string[] things)
    {
        // An empty string stands for no thing at all, as in the first case of the walls test.
        var objects = things.Where(static thing => thing.Length > 0).Select(static thing =>
        {
            var words = thing.Split(' ');
            // Ground is known by its layer, and a moving thing gets neither layer nor static flag.
            // Both "static" and "trigger" take the last case, so a trigger differs from a wall by
            // IsTrigger alone.
            var kind = words[0] switch
            {
                "ground" => """ "layer": "LayerGround", """,
                "moving" => "",
                _ => """ "static": true, """,
            };
            var isTrigger = words[0] == "trigger" ? "true" : "false";
            // The eighth word is optional: an angle in degrees about the z axis.
            var turn = words.Length > 7 ? words[7] : "0";
            return $$"""
                { {{kind}} "position": [{{string.Join(',', words[1..4])}}], "rotation": [0, 0, {{turn}}], "components": [
                    { "type": "BoxCollider", "Size": [{{string.Join(',', words[4..7])}}], "IsTrigger": {{isTrigger}} }] }
                """;
        });
        Directory.CreateDirectory(Path.Combine(folder, "scene"));
        File.WriteAllText(Path.Combine(folder, "scene/land.json"),
            $$"""{ "name": "land", "children": [{{string.Join(',', objects)}}] }""");
        var sources = new SourceReader(new SourceFolder(folder));
        return Bundle.Open(new BundleBuilder("scene/land", sources).Build(["scene/land.json"]))!;
    }
}
