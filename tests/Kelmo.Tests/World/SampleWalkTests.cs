/*
 * Compares the navigation of the sample game with what its colliders and text maps say, and
 * follows ways through the glade. Open builds a bundle from the game's source files, EnterSample
 * adds it to the list and steps the runtime until the scene is active. The tests then ask
 * Navigation for places and ways and check them on the ground through Ground and Physics. Scenes
 * and navigation are static, so Dispose moves to an empty scene before it unloads the bundles.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Packer;

namespace Kelmo.Tests;

/// <summary>Walks through the scenes of the sample game. The brook of the glade has one bridge.</summary>
public sealed class SampleWalkTests : IDisposable
{
    const string Glade = "glade";

    static readonly string GameFolder = Path.Combine(SampleGame.SourceFolder(), "../../../game");
    /// <summary>
    /// The way north runs towards greater z, from -49.6 to -34, and the brook lies between.
    /// </summary>
    static readonly Vector3 South = new(31.5f, 0, -49.6f);
    static readonly Vector3 North = new(32, 0, -34);

    readonly List<Bundle> bundles = [Open("props")];

    public void Dispose()
    {
        Scenes.Provide("empty", static () => { });
        Enter("empty");
        bundles.ForEach(static bundle => bundle.Unload(true));
        NavMeshNavigator.ReleaseInstance();
    }

    /// <summary>Compared with what colliders and cells say about a place and those around it.</summary>
    [Theory]
    [InlineData("village")]
    [InlineData(Glade)]
    public void People_walk_wherever_there_is_room_and_nowhere_else(string scene)
    {
        EnterSample(scene);
        var map = File.ReadAllLines(Path.Combine(GameFolder, $"scene/{scene}.map.txt"));
        // The fixed seed gives the same 4000 places in each run.
        var random = new Random(2);
        var (free, taken) = (0, 0);
        for (var i = 0; i < 4000; i++)
        {
            // The second coordinate is the world's z, which runs from 0 down to -64 in these
            // scenes.
            var place = new Vector2(random.NextSingle(), -random.NextSingle()) * 64;
            var isOnMesh = Ground.Find(place.X, place.Y, out var ground) && Navigation.FindNearest(ground.Point, 0, out _);

            // Between these two the mesh may follow its edges in straight lines.
            var freeCells = CountFreeCells(map, place);
            // Only clear cases are judged. Four free cells and room for a radius of 0.45 demand
            // the mesh; no free cell or no room for 0.12 forbids it. A place with two free cells
            // and room for 0.12 passes either way.
            if (freeCells == 4 && HasRoom(place, 0.45f))
                Assert.True(isOnMesh, $"{place} is free");
            else if (freeCells == 0 || !HasRoom(place, 0.12f))
                Assert.False(isOnMesh, $"{place} is not free");
            _ = isOnMesh ? free++ : taken++;
        }

        // Without enough places of both kinds the loop would prove little.
        Assert.True(free > 2500 && taken > 500);
    }

    [Fact]
    public void A_walker_crosses_the_bridge_goes_around_a_box_and_jumps_over_a_linked_brook()
    {
        EnterSample(Glade);
        var navigator = NavMeshNavigator.Current;
        navigator.Init();
        var way = Find(out var status);
        Assert.Equal(WayStatus.Complete, status);
        var grounds = Walk(way);
        Assert.Contains("bridge_deck", grounds.Select(static ground => ground.Collider!.Name));
        // Neighbouring samples lie less than 0.1 apart, so a greater change in height would be a
        // ledge that nobody can walk.
        Assert.All(grounds.Zip(grounds.Skip(1)), static pair =>
            Assert.InRange(pair.Second.Point.Y - pair.First.Point.Y, -0.4f, 0.4f));

        var (box, size) = (new Vector3(31.2f, 0, -46), new Vector3(2, 1, 1));
        navigator.SetObstacle(box, size, true);
        // The box reaches 1 to each side in x and 0.5 in z. Both limits add 0.29, so the way has
        // to keep a distance and not just miss the box.
        Assert.All(Walk(Find(out _)), ground =>
            Assert.True(Math.Abs(ground.Point.X - box.X) > 1.29f || Math.Abs(ground.Point.Z - box.Z) > 0.79f));
        navigator.SetObstacle(box, size, false);
        Assert.Equal(way, Find(out _));

        // This obstacle closes the way over the bridge, so the best way ends south of it and is
        // only partial.
        navigator.SetObstacle(new Vector3(30.3f, 0, -42), new Vector3(4, 4, 1), true);
        Assert.True(Find(out status)[^1].Z < -42 && status == WayStatus.Partial);
        Assert.Equal(0, navigator.AddLink(new Vector3(40, 0, -50.5f), new Vector3(40, 0, -44.5f), true, 1, -1));
        way = Find(out status);
        Assert.Equal(WayStatus.Complete, status);
        // The link shows as two corners in a row with nothing between them. Crossing a little
        // beside x = 40 is accepted.
        Assert.Contains(way.Zip(way.Skip(1)), static pair =>
            pair is { First: { X: > 39.4f, Z: -50.5f }, Second: { X: > 39.4f, Z: -44.5f } });
        Assert.True(navigator.RemoveLink(0));
        Find(out status);
        // The obstacle still stands, so without the link the way is partial again.
        Assert.Equal(WayStatus.Partial, status);
    }

    static Vector3[] Find(out WayStatus status)
    {
        var way = new NavigationWay();
        // Partial ways return true as well, which is why the status is handed out separately.
        Assert.True(Navigation.FindWay(South, North, way));
        status = way.Status;
        var corners = new Vector3[50];
        return corners[..way.CopyCorners(corners)];
    }

    /// <summary>What lies under a walker, every tenth of a metre.</summary>
    static List<RayHit> Walk(Vector3[] way)
    {
        var grounds = new List<RayHit>();
        for (var i = 0; i + 1 < way.Length; i++)
        {
            // Adding 1 keeps the spacing under a tenth and avoids a division by zero when two
            // corners coincide.
            var steps = (int)(Vector3.Distance(way[i], way[i + 1]) * 10) + 1;
            for (var step = 0; step < steps; step++)
            {
                var place = Vector3.Lerp(way[i], way[i + 1], (float)step / steps);
                Assert.True(Ground.Find(place.X, place.Z, out var ground));
                grounds.Add(ground);
            }
        }

        return grounds;
    }

    /// <summary>Of the four cells that lie a little to each side.</summary>
    static int CountFreeCells(string[] map, Vector2 place)
    {
        var count = 0;
        for (var side = 0; side < 4; side++)
        {
            var cell = place + new Vector2(side % 2 == 0 ? 0.12f : -0.12f, side < 2 ? 0.12f : -0.12f);
            // Row y of the map covers z from -y down to -y - 1, so z = -49.6 is read from row 49.
            // Points beyond the map do not count as free.
            if (cell.X is > 0 and < 64 && cell.Y is < 0 and > -64 && map[(int)-cell.Y][(int)cell.X] == '.')
                count++;
        }

        return count;
    }

    /// <summary>Whether a walker of this width has even ground, and nothing stands there.</summary>
    static bool HasRoom(Vector2 place, float radius)
    {
        // A normal with Y = 0.71 belongs to a slope of about 45 degrees.
        if (!Ground.Find(place.X, place.Y, out var ground) || ground.Normal.Y < 0.71f)
            return false;
        for (var side = 0; side < 8; side++)
        {
            var (sin, cos) = MathF.SinCos(side * MathF.Tau / 8);
            var height = ground.Point.Y;
            for (var distance = 0.1f; distance <= radius; distance += 0.05f)
            {
                if (!Ground.Find(place.X + sin * distance, place.Y + cos * distance, out var next)
                    || Math.Abs(next.Point.Y - height) > 0.3f || next.Normal.Y < 0.71f)
                    return false;
                // Each step is compared with the one before it, so a long gentle slope passes
                // while a sudden edge does not.
                height = next.Point.Y;
            }
        }

        // The capsule begins 0.45 above the ground and ends at 1.75, so low things are ignored. A
        // radius of 0.12 puts the centres at 0.57 and 1.63. The maximum keeps the head from
        // sinking below the foot for wide radii.
        var foot = ground.Point + new Vector3(0, 0.45f + radius, 0);
        var head = foot with { Y = Math.Max(foot.Y, ground.Point.Y + 1.75f - radius) };
        return !Physics.CheckCapsule(foot, head, radius, ~(1 << GameDefines.Current.LayerGround));
    }

    void EnterSample(string scene)
    {
        bundles.Add(Open("scene/" + scene));
        Enter(scene);
    }

    static void Enter(string scene)
    {
        Scenes.LoadAsync(scene);
        Patience.StepWhile(() => Scenes.ActiveName != scene, Runtime.Current.Step);
    }

    static Bundle Open(string name)
    {
        var folder = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), GameFolder);
        string[] paths = [.. folder.Paths.Where(path => BundlePlan.BundleOf(path) == name)];
        return Bundle.Open(new BundleBuilder(name, new SourceReader(folder)).Build(paths))!;
    }
}
