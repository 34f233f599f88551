/*
 * Starts one process per runtime, reads the times from its output and pairs them by position with
 * LuaScripts.Loops. Further results, such as the vector loops of LuaKelmo, are left over and
 * ignored.
 */
using System.Diagnostics;
using System.Globalization;

namespace Kelmo.Benchmarks;

/// <summary>Our runtime against two others, each in a process of its own, as ratios.</summary>
public static class LuaRivals
{
    public static void Run()
    {
        var ours = Measure(nameof(LuaKelmo));
        foreach (var rival in (string[])[nameof(LuaNLua), nameof(LuaMoonSharp)])
        {
            var theirs = Measure(rival);
            for (var i = 0; i < LuaScripts.Loops.Length; i++)
                Console.WriteLine($"{rival}, {LuaScripts.Loops[i].Name}: {theirs[i]:F0} ns against {ours[i]:F0} ns, {theirs[i] / ours[i]:F1} times");
        }
    }

    static double[] Measure(string benchmark)
    {
        var start = OwnProcess.Of(benchmark);
        start.RedirectStandardOutput = true;
        using var process = Process.Start(start)!;
        // Only lines that end in " ns" are results. From "read a number: 12.3 ns" the part after
        // the last ": " is taken and its last three characters cut, leaving 12.3.
        var lines = process.StandardOutput.ReadToEnd().Split('\n').Where(line => line.EndsWith(" ns", StringComparison.Ordinal));
        return [.. lines.Select(line => double.Parse(line.Split(": ")[^1][..^3], CultureInfo.CurrentCulture))];
    }
}
