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
}
