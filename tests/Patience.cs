using System.Diagnostics;

namespace Kelmo;

/// <summary>
/// How long a test waits for what shall happen. On a busy machine all of it comes, but late: only the time counts that the
/// machine had for each of its programs. All seconds here are such ones; the longest waits of a usual run take two of them,
/// whole games five.
/// </summary>
sealed class Patience(double seconds = Patience.Usual)
{
    /// <summary>For those who can only be told a time of the clock.</summary>
    public static readonly TimeSpan Limit = TimeSpan.FromMinutes(5);

    /// <summary>While another program starts.</summary>
    public const double WithPrograms = 30;

    const double Usual = 10;

    /// <summary>A whole game, which ends by itself when it waits in vain.</summary>
    public const double LongestProgram = 120;

    /// <summary>What a failed test leaves behind may never come to an end.</summary>
    const double AfterFailure = 1;

    /// <summary>
    /// ./test runs on machines of all kinds, whose disks and neighbours nobody counts here: there a false alarm costs more than
    /// a late one.
    /// </summary>
    static readonly double reserve = Environment.GetEnvironmentVariable("KELMO_SHARED_RUN") == null ? 1 : 6;

    static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(200);

    readonly Stopwatch clock = Stopwatch.StartNew();
    TimeSpan nextLook = Pause;
    double waited;

    /// <summary>Whoever knows that nothing can come any more raises an exception.</summary>
    public static event Action? Waiting;

    /// <summary>To be asked again and again.</summary>
    public bool IsOver
    {
        get
        {
            if (clock.Elapsed < nextLook)
                return false;
            nextLook = clock.Elapsed + Pause;
            Waiting?.Invoke();
            waited += Pause.TotalSeconds * Share();
            return waited > reserve * (TestContext.Current.TestState?.Result == TestResult.Failed ? AfterFailure : seconds);
        }
    }

    /// <summary>False when it never came.</summary>
    public static bool Until(Func<bool> isSo)
    {
        var patience = new Patience();
        var hasCome = false;
        SpinWait.SpinUntil(() => (hasCome = isSo()) || patience.IsOver);
        return hasCome;
    }

    /// <summary>Takes one step after the other without a pause.</summary>
    public static void StepWhile(Func<bool> isSo, Action step)
    {
        for (var patience = new Patience(); isSo(); step())
            Assert.False(patience.IsOver, "It never came to an end.");
    }

    public static T Await<T>(Task<T> coming)
    {
        for (var patience = new Patience(); !coming.Wait(Pause);)
            Assert.False(patience.IsOver, "It never came.");
        return coming.Result;
    }

    /// <summary>False when it goes on for ever.</summary>
    public static bool UntilEnd(Process program)
    {
        var patience = new Patience(LongestProgram);
        while (!program.WaitForExit(Pause))
            if (patience.IsOver)
                return false;
        return true;
    }

    /// <summary>Of a processor, for each thread that wants one.</summary>
    static double Share()
    {
        // Three averages, then the threads that run or could, and all there are: "0.20 0.18 0.12 3/1204 4711".
        const string file = "/proc/loadavg";
        var busy = File.Exists(file) ? double.Parse(File.ReadAllText(file).Split(' ', '/')[3]) : 0;
        return Math.Min(1, Environment.ProcessorCount / busy);
    }
}
