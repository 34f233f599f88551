namespace Kelmo;

/// <summary>Counts and measures what the client holds.</summary>
public class StatManager
{
    internal static readonly Setting<bool> MemoryStats = new("StatManager.MemoryStats", false);
    internal static readonly Setting<bool> TimingEnabled = new("StatManager.TimingEnabled", false);

    /// <summary>Seconds between two reports of the memory.</summary>
    internal static readonly Setting<int> MemoryStatsPeriod = new("StatManager.MemoryStatsPeriod", 25);

    /// <summary>One line for the statistics, with the memory in use.</summary>
    public static void LogStatEvent(string text)
    {
        if (MemoryStats)
            ClientLog.StatLog("{0}; memory: {1}", text, PlatformInfo.CurrentInstance.GetMemoryUsage());
    }
}
