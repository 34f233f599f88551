namespace Kelmo;

/// <summary>Which files differ from the server's, by phase, and which files of the package are read. Any thread.</summary>
sealed class ResourceUse
{
    const string DefaultPhase = "default";

    readonly Lock gate = new();
    readonly OrderedDictionary<string, ResStatRecord> records = new(StringComparer.Ordinal);
    readonly HashSet<string> seenPaths = new(StringComparer.Ordinal);
    string phase = DefaultPhase;

    /// <summary>Reports the phase so far and starts another one, unless it is the same.</summary>
    public void BeginPhase(string? name)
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

    public void Dump()
    {
        lock (gate)
        {
            Log($"{records.Count} files, {records.Values.Sum(static file => (long)file.Size)} bytes");
            foreach (var file in records.Values)
                Log(file.ToString());
        }
    }

    /// <summary>Names the files of the package that were not read since the first call.</summary>
    public void ReportUnused()
    {
        lock (gate)
        {
            var paths = ResourceIndexManager.Current.GetIndexKeys();
            var unused = paths.Where(path => !seenPaths.Contains(path)).ToArray();
            Log($"{paths.Count} files in the package, {seenPaths.Count} read, {unused.Length} not");
            foreach (var path in unused)
                Log(path);
        }
    }

    public void ClearSeenPaths()
    {
        lock (gate)
            seenPaths.Clear();
    }

    /// <summary>The first record of a file in a phase stays.</summary>
    public void Record(string path, int size, int version, string newMd5, string oldMd5)
    {
        lock (gate)
        {
            var file = new ResStatRecord(path, size, version, newMd5, oldMd5);
            if (path.Length > 0 && records.TryAdd(path, file))
                Log(file.ToString());
        }
    }

    public void MarkSeen(string path)
    {
        lock (gate)
            seenPaths.Add(path);
    }

    void Log(string text) => ClientLog.Info("Resources, {0}: {1}", phase, text);
}
