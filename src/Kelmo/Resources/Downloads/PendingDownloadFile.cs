namespace Kelmo;

/// <summary>
/// Keeps the list of files that an update still needs in persistent storage, so that an interrupted one goes on where
/// it was. Writing happens in the background; changes that come meanwhile are written together.
/// </summary>
internal sealed class PendingDownloadFile
{
    public const string Name = "pending_downloads.json";

    readonly Lock gate = new();
    FileList? replacement;
    List<string> finished = [];
    bool isWorking;

    /// <summary>Touched by the background work alone.</summary>
    FileList files = new();

    /// <summary>Takes the list over. An empty one deletes the file.</summary>
    public void Replace(FileList list)
    {
        lock (gate)
        {
            (replacement, finished) = (list, []);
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
            var path = ClientUtil.PersistentPath(Name);
            if (files.list.Count == 0)
                FileHelper.Delete(path);
            else if (FileHelper.WriteBytes(files.ToJson(), path))
                ResourceIndexManager.CurrentInstance.SetPendingVersion(ClientConfig.mServerResVersion);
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
            (files, replacement) = (replacement ?? files, null);
            (gone, finished) = (finished, []);
        }

        foreach (var path in gone)
            files.Remove(path);
        return true;
    }
}
