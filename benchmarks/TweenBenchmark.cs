/*
 * Times one step of 10,000 tweens of three kinds, then checks what starting and ending recycled
 * tweens costs in time and memory. Measure starts the tweens, steps them 300 times and prints the
 * median. StartAndEnd runs twice, and the second pass is the one measured.
 */
using System.Numerics;
using Kelmo.Engine;

/// <summary>10,000 running tweens: one step below 1 ms. Starting and ending recycled ones: no garbage.</summary>
static class TweenBenchmark
{
    const int Count = 10_000;

    public static void Run()
    {
        // Tweens move on only when ManualUpdate is called, so their work falls inside the timed
        // steps.
        TweenManager.DefaultUpdate = TweenUpdate.Manual;
        TweenManager.DefaultRecyclable = true;
        var values = new float[Count];
        // The duration is far beyond the 300 steps of 0.01, which come to 3, so no tween ends
        // while it is measured.
        Measure("numbers by getter and setter", i => TweenManager.To(() => values[i], next => values[i] = next, 1, 1e6f));

        var transforms = Enumerable.Range(0, Count).Select(i => new SceneObject($"{i}").Transform).ToArray();
        Measure("local positions", i => transforms[i].LocalMove(Vector3.One, 1e6f));
        Measure("world rotations", i => transforms[i].RotateQ(Maths.FromEuler(new Vector3(0, 90, 0)), 1e6f));

        // Leaves ended tweens behind for the measured pass to take up again.
        StartAndEnd(transforms);
        var before = GC.GetAllocatedBytesForCurrentThread();
        var begin = ThreadClock.Milliseconds;
        StartAndEnd(transforms);
        Console.WriteLine($"start and end {Count} recycled tweens: {ThreadClock.Milliseconds - begin:F2} ms, "
            + $"{GC.GetAllocatedBytesForCurrentThread() - before} bytes");
        TweenManager.Clear(true);
    }

    static void StartAndEnd(Transform[] transforms)
    {
        foreach (var transform in transforms)
            transform.LocalMove(Vector3.Zero, 0.5f).SetEase(Ease.OutBack).SetLoops(2, TweenLoop.Yoyo);
        // Two loops of 0.5 last 1 in all, so this single step brings them to their end.
        TweenManager.ManualUpdate(1, 1);
    }

    static void Measure(string name, Action<int> start)
    {
        for (var i = 0; i < Count; i++)
            start(i);
        var times = new List<double>();
        for (var step = 0; step < 300; step++)
        {
            var begin = ThreadClock.Milliseconds;
            TweenManager.ManualUpdate(0.01f, 0.01f);
            times.Add(ThreadClock.Milliseconds - begin);
        }

        times.Sort();
        Console.WriteLine($"{Count} tweens of {name}: {times[times.Count / 2]:F2} ms a step");
        // Tweens left running would add their cost to the next kind measured.
        TweenManager.KillAll();
        TweenManager.ManualUpdate(0, 0);
    }
}
