/*
 * Times the animation update of generated characters, alone and then with the world matrix of each
 * transform read as well. Run resets the shared Runtime, builds one controller and the characters
 * that use it, and passes the work to Measure as a delegate. Measure warms the work up, times each
 * round and prints the median with the bytes allocated. Other benchmarks call Measure too, so a
 * change to its rounds or its output changes their results.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>200 characters of 30 bones, each between two clips.</summary>
internal static class AnimationBenchmark
{
    const int Count = 200, Bones = 30, Keys = 15;

    public static void Run()
    {
        Runtime.Reset();
        GameClock.CaptureFrameRate = 60;
        var controller = new Controller([], [new ControllerLayer("base", new("a", Clip(1)), new("b", Clip(2)))]);
        for (var i = 0; i < Count; i++)
        {
            var animator = Character().AddComponent<Animator>();
            animator.Controller = controller;
            // The offsets run from 0 to 0.995, so the characters are not all at the same keys.
            // Without the cast the integer division would give 0 for each.
            animator.Play("a", 0, i / (float)Count);
            // A fade of 1000 seconds outlasts the rounds: even at 1/60 s each, 1,200 of them are
            // 20 seconds. Both clips therefore stay in the blend.
            animator.CrossFadeSeconds("b", 1000);
        }

        Measure("200 characters, posed and blended", 500, Runtime.Current.Animations.AdvanceFrame);
        // Collected once, ahead of the timing, so that the query and its array are not counted.
        var bones =
            Runtime.Current.Objects.All(typeof(Transform)).Cast<Transform>().Select(static bone => bone.Node).ToArray();
        Measure("and the matrices of their bones", 500, () =>
        {
            Runtime.Current.Animations.AdvanceFrame();
            foreach (var bone in bones)
                _ = bone.World;
        });
        Runtime.Reset();
    }

    internal static void Measure(string name, int rounds, Action work)
    {
        // The clock moves once, not once a round. Work that needs time to pass must begin its own
        // frames.
        Runtime.Current.Clock.BeginFrame();
        for (var i = 0; i < 100; i++)
            work();
        var times = new double[rounds];
        // Read after the array of times is allocated, so that the array is not counted. Only this
        // thread's allocations are seen.
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < rounds; i++)
        {
            var began = ThreadClock.Milliseconds;
            work();
            times[i] = ThreadClock.Milliseconds - began;
        }

        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        // Sorting puts the median at rounds / 2, which a few interrupted rounds hardly move. The
        // bytes are divided as integers, so less than one a round prints as 0.
        Array.Sort(times);
        Console.WriteLine($"{name,-48} {times[rounds / 2],8:F3} ms, {bytes / rounds} bytes");
    }

    /// <summary>Three chains of ten bones.</summary>
    static SceneObject Character()
    {
        var root = new SceneObject("character");
        var last = root;
        for (var i = 0; i < Bones; i++)
        {
            var bone = new SceneObject("b" + i);
            // Bones 0, 10 and 20 hang from the root, the others from the bone before them.
            bone.Transform.SetParent((i % 10 == 0 ? root : last).Transform, false);
            last = bone;
        }

        return root;
    }

    static AnimationClip Clip(int seed)
    {
        var random = new Random(seed);
        var tracks = new List<PoseTrack>();
        var path = "";
        for (var i = 0; i < Bones; i++)
        {
            // Paths must match the tree that Character builds: b0, b0/b1 and so on to b9, then b10
            // starts again from the root.
            path = i % 10 == 0 ? $"b{i}" : $"{path}/b{i}";
            tracks.Add(Track(path, KeyTrackKind.Rotation));
            if (i % 10 == 0)
                tracks.Add(Track(path, KeyTrackKind.Position));
        }

        return new AnimationClip(1, [.. tracks], []) { WrapMode = AnimationWrapMode.Loop };

        // Key times run evenly from 0 to 1 in steps of 1/14. With W at 3 and the other parts below
        // 1, a normalized rotation stays under 60 degrees. The generator is shared by the tracks,
        // so their order decides the values, and a seed gives the same clip in each run.
        KeyTrack Track(string bone, KeyTrackKind kind) => new(
            bone, kind,
            [.. Enumerable.Range(0, Keys).Select(static i => i / (float)(Keys - 1))],
            [.. Enumerable.Range(0, Keys).Select(_ =>
                Vector4.Normalize(new Vector4(random.NextSingle(), random.NextSingle(), random.NextSingle(), 3)))]);
    }
}
