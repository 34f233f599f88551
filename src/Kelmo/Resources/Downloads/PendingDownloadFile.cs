namespace Kelmo;

/// <summary>
/// Keeps the list of files that an update still needs in persistent storage, so that an interrupted one goes on where
/// it was. Writing happens in the background; changes that come meanwhile are written together.
/// </summary>
internal sealed class PendingDownloadFile
{
    public const string Name = "pending_downloads.json";

    readonly Lock gate = new();
    (FileList Files, int Version)? replacement;
    List<string> finished = [];
    bool isWorking;

    // Touched by the background work alone.
    FileList files = new();
    int version;
    int notedVersion;

    /// <summary>
    /// Takes over the list of the version that the server announces now. An empty one deletes the file.
    /// </summary>
    public void Replace(FileList list)
    {
        lock (gate)
        {
            (replacement, finished) = ((list, ServerAnswer.Current.ServerResVersion), []);
            Wake();
        }
    }

    public void Remove(IEnumerable<string> paths)
    {
        lock (gate)
        {
            finished.AddRange(paths);
            Wake();
        }
    }

    void Wake()
    {
        if (isWorking)
            return;
        isWorking = true;
        Task.Run(Work);
    }

    void Work()
    {
        while (TakeChanges())
        {
            var path = ClientPaths.PersistentPath(Name);
            if (files.list.Count == 0)
            {
                FileHelper.Delete(path);
                continue;
            }

            // Killed in between, a client must not take the list of one version for that of another.
            if (notedVersion != version)
                StoredVersions.Current.SetPendingVersion(StoredVersions.NoPendingVersion);
            if (!FileHelper.WriteBytes(files.ToJson(), path))
                continue;
            StoredVersions.Current.SetPendingVersion(version);
            notedVersion = version;
        }
    }

    /// <summary>False when there are none, which ends the work.</summary>
    bool TakeChanges()
    {
        List<string> gone;
        lock (gate)
        {
            isWorking = replacement != null || finished.Count > 0;
            if (!isWorking)
                return false;
            ((files, version), replacement) = (replacement ?? (files, version), null);
            (gone, finished) = (finished, []);
        }

        foreach (var path in gone)
            files.Remove(path);
        return true;
    }
}
