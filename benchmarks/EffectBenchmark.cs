/*
 * Measures what 500 looping effects cost a frame, and then what it costs to spawn and release one
 * that was used before. EffectGame packs and loads the effect first, since the pool and the
 * manager work on loaded templates. Measure plays all effects, times the manager alone and the
 * whole frame, and then sends one effect after another through the pool.
 */
using System.Diagnostics;
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>500 effects that play in the scene, and spawns of effects that were used before.</summary>
internal static class EffectBenchmark
{
    const int Effects = 500, Frames = 300, Spawns = 5000;

    const string Burst = """
        { "name": "burst", "components": [{ "type": "ParticleSystem", "StartLifetime": 0.5, "EmissionRate": 10 }],
          "children": [{ "name": "ring" }, { "name": "glow_high" }] }
        """;

    public static void Run()
    {
        using var game = new EffectGame(("burst", Burst));
        Measure();
    }

    static void Measure()
    {
        // The profile's limit is set to the number played here, so that the quality setting does
        // not decide how many are active.
        GraphicsQuality.Current.CurrentProfile().maxEffectCount = Effects;
        var manager = EffectManager.Current;
        var parameters = new SceneEffectParams();
        parameters.Reset();
        (parameters.mEffectName, parameters.mPlayMode) = ("burst", SceneEffectPlayMode.PlayLoop);
        var effects = new SceneEffect[Effects];
        for (var i = 0; i < Effects; i++)
        {
            // A grid of 25 columns and 20 rows: effect 60 stands at (10, 0, 2).
            parameters.mPosition = new Vector3(i % 25, 0, i / 25);
            effects[i] = SceneEffectPool.Current.Get()!;
            effects[i].Play(parameters);
        }

        EffectGame.Frame();
        var (managing, whole) = (double.MaxValue, double.MaxValue);
        for (var i = 0; i < Frames; i++)
        {
            // The manager gets an update of its own with a time step of 0, next to the one inside
            // the frame. Both figures are the best of 300.
            managing = Math.Min(managing, ThreadClock.Time(() => manager.Update(0)));
            whole = Math.Min(whole, ThreadClock.Time(EffectGame.Frame));
        }

        Console.WriteLine($"{manager.CountActive} effects: {managing:F3} ms a frame, with particles and the rest of a frame {whole:F2} ms");

        // Puts used effects back, so that the spawns below have some to take.
        for (var i = 0; i < 20; i++)
            effects[i].Release();
        var bytes = 0L;
        var clock = new Stopwatch();
        for (var i = 0; i < Spawns; i++)
        {
            // The first 2,500 spawns are a warm-up. Clock and byte count start at the middle,
            // which is why the results are divided by Spawns / 2.
            if (i == Spawns / 2)
            {
                bytes = GC.GetAllocatedBytesForCurrentThread();
                clock.Start();
            }

            effects[0] = SceneEffectPool.Current.Get()!;
            effects[0].Play(parameters);
            // One update between Play and Release makes the start of the effect part of the cost.
            effects[0].Update();
            effects[0].Release();
        }

        clock.Stop();
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        Console.WriteLine(
            $"a used effect spawned, started and released: {clock.Elapsed.TotalMicroseconds / (Spawns / 2):F1} us, "
            + $"{bytes / (Spawns / 2)} bytes");
    }
}
