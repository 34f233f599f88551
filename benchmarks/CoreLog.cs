/*
 * Measures how long a call to ClientLog.Info holds up its caller, with one thread and with eight
 * that write at once. Run sends the log to a temporary folder and prints three pairs of results.
 * Measure starts the threads, adds up the time each spent in its own loop and returns the average
 * for one line.
 */
using System.Diagnostics;

namespace Kelmo.Benchmarks;

/// <summary>
/// What a log line costs its caller; it is in the file when the call returns. Wanted: 5 us alone, 50 us among eight.
/// </summary>
public static class CoreLog
{
    const int Lines = 20_000;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("kelmo-log-");
        ClientPaths.PersistentRoot = folder.FullName;
        ClientLog.Init(5);
        ClientLog.FileLogEnabled = true;
        for (var run = 0; run < 3; run++)
            Console.WriteLine($"{Measure(1):f2} us alone, {Measure(8):f2} us among eight threads");
        folder.Delete(recursive: true);
    }

    static double Measure(int threads)
    {
        var total = 0L;
        var writers = Enumerable.Range(0, threads).Select(_ => new Thread(() =>
        {
            var start = Stopwatch.GetTimestamp();
            for (var i = 0; i < Lines; i++)
                ClientLog.Info("Entity {0} of {1} at {2}", i, "monster", 1.5f);
            // The threads finish at about the same time, so the sum has to be added to atomically.
            Interlocked.Add(ref total, Stopwatch.GetTimestamp() - start);
        })).ToList();
        writers.ForEach(writer => writer.Start());
        writers.ForEach(writer => writer.Join());
        // Stopwatch ticks are turned into microseconds by way of TimeSpan ticks. At a frequency of
        // 1,000,000,000, a total of as many ticks is 1,000,000 us; for one thread that is 50 us a
        // line.
        return TimeSpan.FromTicks(total).TotalMicroseconds * TimeSpan.TicksPerSecond / Stopwatch.Frequency / threads / Lines;
    }
}
