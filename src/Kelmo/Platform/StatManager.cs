namespace Kelmo;

/// <summary>Counts and measures what the client holds.</summary>
public class StatManager
{
    /// <summary>The log keeps a statistics file when this is on as it starts.</summary>
    internal static bool StatisticsLog { get; set; }
}
