using System.Numerics;
using Kelmo.Engine;
using Kelmo.Packer;

namespace Kelmo.Tests;

/// <summary>Walks through the sample game's second scene, whose brook has one bridge.</summary>
public sealed class GladeWalkTests : IDisposable
{
    static readonly Vector3 South = new(31.5f, 0, -49.6f);
    static readonly Vector3 North = new(32, 0, -34);

    readonly Bundle props = Open("props");
    readonly Bundle glade = Open("scene/glade");

    public GladeWalkTests()
    {
        NavMeshNavigator.CurrentInstance.Init();
        Scenes.LoadAsync("glade");
        while (Scenes.ActiveName != "glade")
            Runtime.Current.Step();
    }

    public void Dispose()
    {
        Scenes.Provide("empty", static () => { });
        Scenes.LoadAsync("empty");
        while (Scenes.ActiveName != "empty")
            Runtime.Current.Step();
        glade.Unload(true);
        props.Unload(true);
        NavMeshNavigator.ReleaseInstance();
    }

    [Fact]
    public void A_walker_crosses_the_bridge_goes_around_a_box_and_jumps_over_a_linked_brook()
    {
        var navigator = NavMeshNavigator.CurrentInstance;
        var way = Find(out var status);
        Assert.Equal(WayStatus.Complete, status);
        var grounds = Walk(way);
        Assert.Contains("bridge_deck", grounds.Select(static ground => ground.Collider!.Name));
        Assert.All(grounds.Zip(grounds.Skip(1)), static pair =>
            Assert.InRange(pair.Second.Point.Y - pair.First.Point.Y, -0.4f, 0.4f));

        var (box, size) = (new Vector3(31.2f, 0, -46), new Vector3(2, 1, 1));
        navigator.SetObstacle(box, size, true);
        Assert.All(Walk(Find(out _)), ground =>
            Assert.True(Math.Abs(ground.Point.X - box.X) > 1.29f || Math.Abs(ground.Point.Z - box.Z) > 0.79f));
        navigator.SetObstacle(box, size, false);
        Assert.Equal(way, Find(out _));

        navigator.SetObstacle(new Vector3(30.3f, 0, -42), new Vector3(4, 4, 1), true);
        Assert.True(Find(out status)[^1].Z < -42 && status == WayStatus.Partial);
        Assert.Equal(0, navigator.AddLink(new Vector3(40, 0, -50.5f), new Vector3(40, 0, -44.5f), true, 1, -1));
        way = Find(out status);
        Assert.Equal(WayStatus.Complete, status);
        Assert.Contains(way.Zip(way.Skip(1)), static pair =>
            pair is { First: { X: > 39.4f, Z: -50.5f }, Second: { X: > 39.4f, Z: -44.5f } });
        Assert.True(navigator.RemoveLink(0));
        Find(out status);
        Assert.Equal(WayStatus.Partial, status);
    }

    static Vector3[] Find(out WayStatus status)
    {
        var way = new NavigationWay();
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

    static Bundle Open(string name)
    {
        var folder = new SourceFolder(
            Path.Combine(AppContext.BaseDirectory, "Defaults"), Path.Combine(SampleGame.SourceFolder(), "../../../game"));
        string[] paths = [.. folder.Paths.Where(path => BundlePlan.BundleOf(path) == name)];
        return Bundle.Open(new BundleBuilder(name, new SourceReader(folder)).Build(paths))!;
    }
}
