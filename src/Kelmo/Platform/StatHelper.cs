namespace Kelmo;

/// <summary>Debug switches that others consult, and the collector of error reports.</summary>
public class StatHelper
{
    /// <summary>Debug lines are written only while this is on.</summary>
    internal static bool DebugLog { get; set; }

    /// <summary>Every error line of the log arrives here, from any thread.</summary>
    internal static void ReportError(string tag, string? message, bool upload)
    {
    }
}
