namespace Kelmo;

/// <summary>
/// Tells which files an update changes, by phases that scripts name, and which files of the package nobody reads. It
/// listens from the first call on and writes to the log.
/// </summary>
public static class ResStatistics
{
    const string DefaultPhase = "default";

    static readonly Lock gate = new();
    static readonly OrderedDictionary<string, ResStatRecord> records = new(StringComparer.Ordinal);
    static readonly HashSet<string> seenPaths = new(StringComparer.Ordinal);
    static string phase = DefaultPhase;

    static ResStatistics()
    {
        ResourceIndexManager.Md5Differs += Record;
        ResourceIndexManager.PackageRead += MarkSeen;
    }

    /// <summary>Reports the phase so far and starts another one, unless it is the same.</summary>
    public static void BeginPhase(string? name)
    {
        lock (gate)
        {
            if (name == phase)
                return;
            Dump();
            records.Clear();
            Log($"{phase} is over");
            phase = string.IsNullOrEmpty(name) ? DefaultPhase : name;
        }
    }

    public static void Dump()
    {
        lock (gate)
        {
            Log($"{records.Count} files, {records.Values.Sum(static file => (long)file.Size)} bytes");
            foreach (var file in records.Values)
                Log(file.ToString());
        }
    }

    /// <summary>Names the files of the package that were not read since the first call.</summary>
    public static void ReportUnused()
    {
        lock (gate)
        {
            var paths = ResourceIndexManager.CurrentInstance.GetIndexKeys();
            var unused = paths.Where(static path => !seenPaths.Contains(path)).ToArray();
            Log($"{paths.Count} files in the package, {seenPaths.Count} read, {unused.Length} not");
            foreach (var path in unused)
                Log(path);
        }
    }

    public static void ClearSeenPaths()
    {
        lock (gate)
            seenPaths.Clear();
    }

    /// <summary>The first record of a file in a phase stays.</summary>
    internal static void Record(string path, int size, int version, string newMd5, string oldMd5)
    {
        lock (gate)
        {
            var file = new ResStatRecord(path, size, version, newMd5, oldMd5);
            if (path.Length > 0 && records.TryAdd(path, file))
                Log(file.ToString());
        }
    }

    internal static void MarkSeen(string path)
    {
        lock (gate)
            seenPaths.Add(path);
    }

    static void Log(string text) => ClientLog.Info("Resources, {0}: {1}", phase, text);
}
