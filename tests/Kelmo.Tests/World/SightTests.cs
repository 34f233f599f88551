/*
 * Finds out by comparing rendered pictures whether a thing opens to show somebody near it. The
 * test hides one thing of each name, then `Look` shows a single one, sets the camera and the
 * `_SightTarget` shader vector, and takes a picture. `IsOpen` takes two such pictures that differ
 * only in the vector's last part. Everything runs on the engine's thread, and whatever moves must
 * be stilled, because a single changed byte counts as a difference.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>What opens of the sample's village while somebody must be seen.</summary>
[Collection("Engine")]
public sealed class SightTests(EngineThread engine, VillageGame game) : IClassFixture<VillageGame>
{
    /// <summary>Each thing alone, and somebody so far beside and behind it, as the camera sees them.</summary>
    [Fact]
    public void Only_what_hides_somebody_opens() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game);
        world.Run("wind:SetWindEnabled(false)");
        var scene = SceneObject.Find("well")!.Transform.Parent!;
        // Only things with children are kept, since `Look` reads child 0 of each.
        var things = Enumerable.Range(0, scene.ChildCount).Select(i => scene.GetChild(i).SceneObject)
            .Where(static thing => thing.Transform.ChildCount > 0).ToLookup(static thing => thing.Name);
        foreach (var thing in things)
            thing.First().SetActive(false);
        SceneObject.Find("water")!.SetActive(false);

        // Only the places with a wrong answer are joined, so a failure names each of them at once
        // and success is the empty text.
        Assert.Equal("", string.Join("\n", new (string Thing, float Aside, float Behind, bool Opens)[]
        {
            ("well", 0, 1.5f, true), ("well", 1.7f, 0.3f, false), ("stall", 0, 1.5f, true), ("tree", 0, 1, true),
            ("tree", 0, 3, true), ("tree", 0, 7.2f, true), ("tree", 2.4f, 1, false), ("tree", 0, -1, false),
            ("pine", 0, 1.5f, true), ("pine", 2, 1, false), ("birch", 1.4f, 1, false), ("rock", 0, 1.2f, false),
            ("rock", 1, 0.5f, false), ("lamp", 0, 0.6f, false), ("fence", 0, 0.6f, false), ("barrel", 0, 0.7f, false),
            ("bush", 0, 0.8f, false),
        }.Where(place => IsOpen(things[place.Thing].First(), place.Aside, place.Behind) != place.Opens)));

        // Of a tree the stump stays whole, and nothing of the crown, however much must be seen behind it or beside it.
        var tree = things["tree"].First();
        foreach (var (aside, behind) in new[] { (0, 0.8f), (0.8f, -0.1f) })
            Assert.Equal(Look(tree, aside, behind, free: 0.9f), Look(tree, aside, behind, free: 1.3f));
    });

    /// <summary>
    /// With `free` at 0 the picture serves as the closed one to compare with.
    /// </summary>
    static bool IsOpen(SceneObject thing, float aside, float behind) =>
        !Look(thing, aside, behind, free: 0.9f).AsSpan().SequenceEqual(Look(thing, aside, behind, free: 0));

    static byte[] Look(SceneObject thing, float aside, float behind, float free)
    {
        var (copies, eye) = (thing.Transform, Camera.Main!.Transform);
        thing.SetActive(true);
        // Leaves only the first child visible, so that its siblings cannot cover it or show
        // through.
        for (var i = 0; i < copies.ChildCount; i++)
            copies.GetChild(i).SceneObject.SetActive(i == 0);
        copies.GetChild(0).FindComponent<Renderer>()!.SharedMaterial!.SetFloat("_Sway", 0);
        // The camera stands 4.5 above and 7.8 before the point, and 4.5 / 7.8 is about the tangent
        // of 30 degrees, so a pitch of 30 puts the point in the middle of the picture. A positive
        // `behind` lies beyond the thing, a negative one on the camera's side.
        var seen = copies.GetChild(0).Position + new Vector3(aside, 0.9f, behind);
        (eye.Position, eye.EulerAngles) = (seen + new Vector3(0, 4.5f, -7.8f), new Vector3(30, 0, 0));
        Shader.SetGlobalVector("_SightTarget", new Vector4(seen, free));
        var picture = WeatherWorld.LookAtOneMoment();
        // The thing is hidden again, or it would stand in the pictures of the next one.
        thing.SetActive(false);
        return picture;
    }
}
