/*
 * Times 500 advances of 20 particle systems in the shared Runtime, which is reset before and
 * after.
 */
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>20,000 living particles in 20 systems.</summary>
internal static class ParticleBenchmark
{
    const int Systems = 20, Each = 1000;

    public static void Run()
    {
        Runtime.Reset();
        GameClock.CaptureFrameRate = 60;
        for (var i = 0; i < Systems; i++)
        {
            var system = new SceneObject("fountain").AddComponent<ParticleSystem>();
            (system.EmissionRate, system.StartLifetime, system.Gravity, system.Variation) = (Each, 1.1f, 10, 0.1f);
        }

        AnimationBenchmark.Measure("20,000 particles", 500, Runtime.Current.Particles.Advance);
        // Counted after the timing, this shows how many particles the figure really stands for, as
        // the number follows from emission and lifetime.
        Console.WriteLine($"{ParticleSystem.TotalCount} live at the end");
        Runtime.Reset();
    }
}
