/*
 * Packs the sample game's hero into two bundles, one with his clips and one with his body, opens
 * both and takes the Animator from a copy of the loaded object. The tests play clips on it, step
 * the runtime frame by frame and compare the positions of his bones. The runtime is shared by the
 * whole process, so it is reset before and after each test, and the "Runtime" collection keeps
 * these tests from running beside others in it.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo.Packer.Tests;

/// <summary>The sample game's hero, on the whole way from his model file to a pose.</summary>
[Collection("Runtime")]
public sealed class CharacterTests : IDisposable
{
    const string Model = "model/m_hero";

    readonly Animator hero;

    public CharacterTests()
    {
        Runtime.Reset();
        var folder = new SourceFolder(Path.Combine(RepositoryOf(), "game"));
        var clips = new BundleBuilder(Model + BundlePlan.ModelClips, new SourceReader(folder));
        Assert.NotNull(Bundle.Open(clips.BuildClips(Model + ".glb")));
        var body = Bundle.Open(new BundleBuilder(Model, new SourceReader(folder)).Build([Model + ".glb"]))!;
        hero = ((SceneObject)EngineObject.Copy(body.Load<SceneObject>("m_hero")!)).FindComponent<Animator>()!;
        // With a fixed rate, Step(60) stands for two seconds of game time, however fast the test
        // runs.
        GameClock.CaptureFrameRate = 30;
    }

    public void Dispose() => Runtime.Reset();

    [Fact]
    public void Every_clip_moves_him_and_leaves_no_trace_in_the_next()
    {
        Assert.Equal(9, hero.Controller!.Clips.Length);
        Assert.Equal(["base", "upper"], hero.Controller.Layers.Select(static layer => layer.Name));
        Step(1);
        // This pose, reached without a call of Play, is the measure for the loop: every other clip
        // has to leave it by more than 0.05, and "idle" has to restore it within 0.0001.
        var idle = Pose();
        foreach (var clip in hero.Controller.Clips.Skip(1))
        {
            Assert.InRange(clip.Length, 0.3f, 3);
            hero.Play(clip.Name, 0, 0.4f);
            Step(1);
            Assert.True(Distance(idle, Pose()) > 0.05f, clip.Name);
            hero.Play("idle");
            Step(1);
            Assert.Equal(0, Distance(idle, Pose()), 1e-4f);
        }
    }

    [Fact]
    public void He_repeats_while_the_loop_parameter_is_on()
    {
        hero.SetBool("loop", true);
        hero.Play("run");
        Step(60);
        Assert.True(hero.CurrentState(0).IsLooping);
        var (before, length) = (Pose(), hero.Controller!.Clips.Single(static clip => clip.Name == "run").Length);
        // Going on by exactly one clip length has to end in the same pose, wherever in the loop
        // the 60 steps had led.
        hero.Advance(length);
        Assert.Equal(0, Distance(before, Pose()), 1e-3f);
        hero.SetBool("loop", false);
        Step(60);
        var end = Pose();
        Step(5);
        // With the loop off the clip comes to rest, so five more frames must not change a single
        // position.
        Assert.Equal(end, Pose());
    }

    Vector3[] Pose() =>
        [.. hero.SceneObject.ComponentsBelow(typeof(Transform)).Cast<Transform>().Select(static bone => bone.Position)];

    /// <summary>
    /// The largest distance of any bone, paired by index: both poses must come from the same hero.
    /// </summary>
    static float Distance(Vector3[] a, Vector3[] b) => a.Zip(b, Vector3.Distance).Max();

    static void Step(int frames)
    {
        for (var i = 0; i < frames; i++)
            Runtime.Current.Step();
    }

    static string RepositoryOf([CallerFilePath] string file = "") =>
        Path.GetFullPath(Path.Combine(Path.GetDirectoryName(file)!, "../.."));
}
