/*
 * Times pairs of BeginTimer and EndTimer before and after the statistics switches are turned on,
 * then a full report over 10,000 objects. The order in Run matters: the first TimePairs has to
 * come before UseSwitches, and the second after FollowSwitches.
 */
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>
/// What the client's statistics cost: a timer pair, on and off, and a whole report of 10,000 objects. Wanted: 100 ns, 20 ms.
/// </summary>
internal static class StatisticsBenchmark
{
    const int Pairs = 2_000_000, Objects = 10_000;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("kelmo-statistics-");
        _ = new Client();
        ClientPaths.PersistentRoot = folder.FullName;
        ClientLog.Init(0);
        var off = TimePairs();
        SettingsTable.UseSwitches(new(new Dictionary<string, IReadOnlyDictionary<string, object?>>
        {
            ["StatManager"] = new Dictionary<string, object?> { ["StatisticsLog"] = 1, ["TimingEnabled"] = 1 },
        }));
        ClientLog.FollowSwitches();
        Console.WriteLine($"a timer pair: {off:F0} ns off, {TimePairs():F0} ns on");

        // The names repeat after 100, so the report meets 100 different names with 100 objects
        // each.
        for (var i = 0; i < Objects; i++)
            _ = new SceneObject($"object {i % 100}", typeof(MeshFilter), typeof(MeshRenderer));
        for (var run = 0; run < 4; run++)
            Console.WriteLine($"a report: {ThreadClock.Time(static () => StatManager.Current.LogReport(true)):F1} ms");
        // The log files are closed before their folder is deleted.
        ClientLog.CloseFiles();
        folder.Delete(recursive: true);
    }

    /// <summary>
    /// Takes the best of five runs, to leave out disturbed ones. 200 ms for 2,000,000 pairs would
    /// give 200 * 1e6 / 2,000,000 = 100 ns.
    /// </summary>
    static double TimePairs()
    {
        var statistics = StatManager.Current;
        var best = double.MaxValue;
        for (var run = 0; run < 5; run++)
            best = Math.Min(best, ThreadClock.Time(() =>
            {
                for (var i = 0; i < Pairs; i++)
                {
                    statistics.BeginTimer(1, "work");
                    statistics.EndTimer(1);
                }
            }));
        return best * 1e6 / Pairs;
    }
}
