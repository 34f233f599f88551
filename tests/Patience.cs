using System.Diagnostics;

namespace Kelmo;

/// <summary>
/// How long a test waits for what shall happen. On a busy machine all of it comes, but late; what has not come although the
/// machine had nothing else to do never will.
/// </summary>
sealed class Patience
{
    public static readonly TimeSpan Limit = TimeSpan.FromMinutes(5);

    /// <summary>For whole programs, which work for a minute.</summary>
    public static readonly TimeSpan WithPrograms = TimeSpan.FromMinutes(30);

    /// <summary>In seconds of all processors together.</summary>
    static readonly double MostIdleTime = 15 * Environment.ProcessorCount;

    static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(200);

    readonly Stopwatch clock = Stopwatch.StartNew();
    readonly double idleBefore = IdleTime();
    TimeSpan nextLook = Pause;

    /// <summary>To be asked again and again.</summary>
    public bool IsOver
    {
        get
        {
            if (clock.Elapsed < nextLook)
                return false;
            nextLook = clock.Elapsed + Pause;
            return clock.Elapsed > Limit || IdleTime() - idleBefore > MostIdleTime;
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

    static double IdleTime()
    {
        // "cpu", then hundredths of a second for programs, for patient ones, for the system, and for nobody.
        const string file = "/proc/stat";
        return File.Exists(file) ? double.Parse(File.ReadLines(file).First().Split(' ', StringSplitOptions.RemoveEmptyEntries)[4]) / 100 : 0;
    }
}
