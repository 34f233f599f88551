namespace Kelmo;

/// <summary>
/// Tells which files an update changes, by phases that scripts name, and which files of the package nobody reads. It
/// listens from the first call on and writes to the log.
/// </summary>
public static class ResStatistics
{
    static ResourceUse Use => ClientParts.Of<ResourceUse>();

    public static void BeginPhase(string? name) => Use.BeginPhase(name);

    public static void Dump() => Use.Dump();

    public static void ReportUnused() => Use.ReportUnused();

    public static void ClearSeenPaths() => Use.ClearSeenPaths();
}
