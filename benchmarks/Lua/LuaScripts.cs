using System.Diagnostics;

namespace Kelmo.Benchmarks;

/// <summary>The loops that every runtime runs, and how they are timed.</summary>
static class LuaScripts
{
    internal const int Rounds = 1_000_000;

    internal static readonly (string Name, string Body)[] Loops =
    [
        ("read a number", "sum = sum + probe.Size"),
        ("write a number", "probe.Size = i"),
        ("call with two numbers", "sum = sum + probe:Add(i, 1)"),
    ];

    internal static string Loop(string body) =>
        $"local probe, sum = probe, 0 for i = 1, {Rounds} do {body} end return sum";

    /// <summary>Prints nanoseconds a round: the best of twenty.</summary>
    internal static void Time(string name, Action run)
    {
        run();
        var best = double.MaxValue;
        for (var i = 0; i < 20; i++)
        {
            var clock = Stopwatch.StartNew();
            run();
            best = Math.Min(best, clock.Elapsed.TotalNanoseconds / Rounds);
        }

        Console.WriteLine($"{name}: {best:F1} ns");
    }
}
