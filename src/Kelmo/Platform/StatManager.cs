namespace Kelmo;

/// <summary>Counts and measures what the client holds.</summary>
public class StatManager
{
    internal static bool MemoryStats { get; set; }

    internal static bool TimingEnabled { get; set; }

    /// <summary>Seconds between two reports of the memory.</summary>
    internal static int MemoryStatsPeriod { get; set; } = 25;

    /// <summary>The log keeps a statistics file when this is on as it starts.</summary>
    internal static bool StatisticsLog { get; set; }

    /// <summary>One line for the statistics, with the memory in use.</summary>
    public static void LogStatEvent(string text)
    {
        if (MemoryStats)
            ClientLog.StatLog("{0}; memory: {1}", text, PlatformInfo.CurrentInstance.GetMemoryUsage());
    }
}
