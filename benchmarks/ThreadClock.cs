using System.Runtime.InteropServices;

/// <summary>Processor time of the calling thread, so that other programs on the machine don't count.</summary>
static partial class ThreadClock
{
    const int ThisThread = 3;

    public static double Milliseconds
    {
        get
        {
            _ = clock_gettime(ThisThread, out var time);
            return time.Seconds * 1e3 + time.Nanoseconds / 1e6;
        }
    }

    /// <summary>In milliseconds.</summary>
    public static double Time(Action work)
    {
        var start = Milliseconds;
        work();
        return Milliseconds - start;
    }

    [LibraryImport("libc")]
    private static partial int clock_gettime(int clock, out TimeSpec time);

    struct TimeSpec
    {
        public long Seconds;
        public long Nanoseconds;
    }
}
