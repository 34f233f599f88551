/*
 * Moves objects over a plane and times how long the interest tracker takes to follow. Each Measure
 * builds a new tracker with the same random start, so the three cases differ only in step length
 * and in how many objects move. A frame first computes the new positions untimed, then times
 * reporting them and the tracker's Update together.
 */
using System.Diagnostics;
using System.Numerics;

namespace Kelmo.Benchmarks;

/// <summary>50 watchers and 2,000 markers on a square kilometre, walking or all jumping every frame.</summary>
public static class NetInterest
{
    public static void Run()
    {
        Measure("a third walks", 0.1f, 3);
        Measure("all walk", 0.1f, 1);
        Measure("all jump", 50, 1);
    }

    static void Measure(string name, float step, int every)
    {
        const int Frames = 3000;
        var random = new Random(1);
        var tracker = new AoiManager();
        tracker.SetEnabled(true);
        var positions = new Vector2[2050];
        var keys = new int[positions.Length];
        for (var i = 0; i < positions.Length; i++)
        {
            positions[i] = new Vector2(random.NextSingle(), random.NextSingle()) * 1000;
            keys[i] = tracker.AddObject(i < 50, i < 50 ? AoiType.MainRole : AoiType.NPC, i, positions[i]);
        }

        var worst = 0.0;
        var total = 0.0;
        long allocated = 0;
        for (var frame = 0; frame < Frames; frame++)
        {
            // Garbage is counted from the middle on and printed as a total, not per frame.
            if (frame == Frames / 2)
                allocated = GC.GetAllocatedBytesForCurrentThread();
            // With every = 3 the objects 0, 3, 6 and so on move, 684 of the 2,050, among them 17
            // watchers.
            for (var i = 0; i < positions.Length; i += every)
            {
                // The whole-number division holds a direction for 500 frames and then turns it by
                // one radian.
                var angle = i + frame / 500;
                positions[i] += new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * step;
            }

            var watch = Stopwatch.GetTimestamp();
            for (var i = 0; i < positions.Length; i += every)
                tracker.UpdatePosition(keys[i], positions[i]);

            tracker.Update();
            var time = Stopwatch.GetElapsedTime(watch).TotalMilliseconds;
            total += time;
            // Stays at 0 for the first 100 frames to keep warm-up out of the worst time; the
            // average includes them.
            worst = frame < 100 ? 0 : Math.Max(worst, time);
        }

        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        Console.WriteLine($"{name}: {total / Frames:f3} ms a frame, worst {worst:f3} ms, {allocated} bytes of garbage");
    }
}
