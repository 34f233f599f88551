/*
 * Packs a chest whose clip and controller are plain JSON, and plays the clip in two ways: through
 * the Animation component, then through the Animator. Both move the same lid, so the first is
 * switched off before the second starts. Time runs in fixed steps of a quarter second, which makes
 * the expected heights exact.
 */
using Kelmo.Engine;

namespace Kelmo.Packer.Tests;

/// <summary>A chest that a clip written by hand opens.</summary>
[Collection("Runtime")]
public sealed class MotionTests : IDisposable
{
    const string Chest = """
        {
          "name": "chest",
          "components": [
            { "type": "Animation", "Clips": [{ "Clip": "@effect/chest.open.clip.json" }], "PlayAutomatically": false },
            { "type": "Animator", "Controller": "@effect/chest.controller.json" }
          ],
          "children": [{ "name": "lid" }, { "name": "lamp", "components": [{ "type": "Light" }] }]
        }
        """;

    const string Open = """
        {
          "Curves": [
            { "Path": "lid", "Property": "LocalPosition.Y", "Curve": [[0, 0, 0, 2], [1, 2, 2, 0]] },
            { "Path": "lamp", "Component": "Light", "Property": "Intensity", "Curve": [[0, 4]] }
          ],
          "Events": [{ "Time": 0.5, "Method": "Creak" }]
        }
        """;

    const string Controller = """
        {
          "Parameters": [{ "Name": "open", "Kind": "Trigger" }],
          "Layers": [{
            "Name": "base",
            "States": [{ "Name": "shut" }, { "Name": "opening", "Clip": "@effect/chest.open.clip.json", "Speed": 2 }],
            "Transitions": [{ "From": "shut", "To": "opening", "Duration": 0, "Conditions": [{ "Parameter": "open" }] }]
          }]
        }
        """;

    readonly string folder = Directory.CreateTempSubdirectory("motion").FullName;

    public void Dispose()
    {
        Directory.Delete(folder, recursive: true);
        Runtime.Reset();
    }

    [Fact]
    public void Clips_and_controllers_by_hand_move_what_they_name()
    {
        Directory.CreateDirectory(Path.Combine(folder, "effect"));
        foreach (var (name, text) in ((string, string)[])[("chest", Chest), ("chest.open.clip", Open),
            ("chest.controller", Controller)])
            File.WriteAllText(Path.Combine(folder, "effect", name + ".json"), text);
        var sources = new SourceFolder(folder);
        // All three files go into one bundle, so the references between them are resolved inside
        // it.
        Assert.All(sources.Paths, static path => Assert.Equal("effect/chest", BundlePlan.BundleOf(path)));
        var builder = new BundleBuilder("effect/chest", new SourceReader(sources));
        var bundle = Bundle.Open(builder.Build([.. sources.Paths]))!;
        var chest = (SceneObject)EngineObject.Copy((SceneObject)bundle.LoadMain()!);
        var (lid, lamp) = (chest.Transform.Find("lid")!, chest.FindComponentBelow<Light>()!);

        var player = chest.FindComponent<Animation>()!;
        // The clip is called "open" after the middle part of chest.open.clip.json.
        Assert.True(player.Play("open"));
        Assert.Equal("Creak", Assert.Single(player.GetClip("open")!.Events).Method);
        GameClock.CaptureFrameRate = 4;
        Runtime.Current.Step();
        // One step of 0.25 seconds at slope 2 gives 0.5.
        Assert.Equal((0.5f, 4f), (lid.LocalPosition.Y, lamp.Intensity));
        player.Enabled = false;

        var animator = chest.FindComponent<Animator>()!;
        animator.SetTrigger("open");
        Runtime.Current.Step();
        Runtime.Current.Step();
        // Height 1 is clip time 0.5, which is one step of 0.25 at speed 2. So only one of the two
        // steps moves the clip; the trigger has to be taken first.
        Assert.Equal(1, lid.LocalPosition.Y, 1e-4f);
    }
}
