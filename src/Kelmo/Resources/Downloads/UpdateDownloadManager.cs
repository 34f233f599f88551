using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Downloads a whole list of files: most urgent first, one a frame at most, within the limits that scripts set. The
/// first file that fails ends the list. Main thread only.
/// </summary>
public sealed class UpdateDownloadManager : Singleton<UpdateDownloadManager>
{
    const int LeastSyncInterval = 3;

    static readonly Setting<int> usualSyncInterval = new("UpdateDownloadManager.SyncInterval", LeastSyncInterval);

    readonly PendingDownloadFile pendingFile = new();
    readonly DownloadSpeed speed = new();
    readonly List<string> finished = [];
    List<Action<DownloadResult>> completions = [];

    /// <summary>Not yet downloaded.</summary>
    FileList pending = new();

    /// <summary>Not yet handed over, in order.</summary>
    Queue<PriorityInfo> waiting = new();

    bool isStarted;
    bool isPaused;
    int inFlightLimit;
    int perSecondLimit = 5;
    int handedOver;
    float secondStart;
    int syncInterval;
    int chosenSyncInterval;
    int totalFiles;
    int filesDone;
    long totalBytes;

    /// <summary>In whole units of 8 KB.</summary>
    public float TotalMegabytes { get; private set; }

    public long BytesDone { get; private set; }

    /// <summary>With what has arrived of files that are still on their way.</summary>
    public long BytesReceived => Math.Min(BytesDone + DownloadManager.Current.GetBytesInProgress(), totalBytes);

    /// <summary>
    /// Forgets the list. What is handed over already goes on, but nobody counts it any more. A pause ends: who made it may
    /// be gone when the next list comes.
    /// </summary>
    public void Reset()
    {
        (isStarted, isPaused) = (false, false);
        (totalFiles, filesDone, totalBytes, TotalMegabytes, BytesDone) = (0, 0, 0, 0, 0);
        (pending, waiting, completions) = (new(), new(), []);
        finished.Clear();
        speed.Reset();
        syncInterval = chosenSyncInterval;
        if (syncInterval >= 1)
            return;
        syncInterval = Math.Max(usualSyncInterval, LeastSyncInterval);
    }

    /// <summary>
    /// Adds the files to the list, except those that an interrupted update has fetched already. The completion is
    /// called at the end of the whole list, and at once when there is nothing to fetch.
    /// </summary>
    public void StartDownload(FileList files, Action<DownloadResult> completion)
    {
        if (!isStarted)
            Reset();
        completions.Add(completion);
        var added = new FileList();
        foreach (var (path, file) in files.list)
        {
            if (!IsThere(path, file) && pending.Add(path, file))
                added.Add(path, file);
        }

        totalFiles += added.list.Count;
        totalBytes += added.size;
        TotalMegabytes = MegabytesOf(totalBytes);
        var order = added.list.Select(static file => new PriorityInfo(file.Key, file.Value.priority, file.Value.size));
        waiting = new(waiting.Concat(order).OrderBy(static file => file.Priority));
        isStarted = true;
        ClientLog.Info("{0} files to download, {1} MB; {2} of them new", totalFiles, TotalMegabytes, added.list.Count);
        pendingFile.Replace(new FileList(pending));
        if (totalFiles == 0)
            End(DownloadResult.SUCCESS);
    }

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        if (!isPaused && waiting.Count > 0 && MayHandOver())
        {
            HandOver(waiting.Dequeue().Path);
            handedOver++;
        }

        if (isStarted)
            speed.Sample(BytesReceived);
    }

    public void Pause() => SetPaused(true);

    public void Resume() => SetPaused(false);

    /// <summary>How many files may wait for a worker; below 1 any number.</summary>
    public void SetInFlightLimit(int count) => Set(ref inFlightLimit, count, "Files in flight");

    /// <summary>Below 1 any number.</summary>
    public void SetPerSecondLimit(int count) => Set(ref perSecondLimit, count, "Files a second");

    /// <summary>After how many files the list of pending ones is written; 0 for only at the start.</summary>
    public void SetSyncInterval(int count)
    {
        Set(ref chosenSyncInterval, count, "Files between two notes of progress");
        syncInterval = count;
    }

    /// <summary>Until the next list.</summary>
    public void StopSpeedSampling() => speed.Stop();

    /// <summary>Bytes a millisecond.</summary>
    public float GetSpeed() => speed.Value;

    /// <summary>Whole units of 8 KB, so that small steps do not show.</summary>
    internal static float MegabytesOf(long bytes) => (bytes >> 13) / 128f;

    static bool IsThere(string path, FileListEntry file) =>
        ResourceIndexManager.Current.FindDownloadedEntry(path) is { } copy
        && copy.Md5.Equals(file.md5, StringComparison.OrdinalIgnoreCase)
        && File.Exists(ClientPaths.PersistentPath(path));

    static void Set(ref int limit, int value, string name)
    {
        limit = value;
        ClientLog.Info("{0}: {1}", name, value);
    }

    void SetPaused(bool value)
    {
        isPaused = value;
        ClientLog.Info(
            "Update downloads paused: {0}, {1} files left, {2} queued, {3} with the workers",
            value, waiting.Count, DownloadManager.Current.GetQueuedUrgentCount(), DownloadManager.Current.GetPoolBacklog());
    }

    bool MayHandOver()
    {
        if (inFlightLimit >= 1 && DownloadManager.Current.GetQueuedUrgentCount() + DownloadManager.Current.GetPoolBacklog() >= inFlightLimit)
            return false;
        if (perSecondLimit < 1)
            return true;
        if (GameClock.RealTime > secondStart + 1)
            (secondStart, handedOver) = (GameClock.RealTime, 0);
        return handedOver < perSecondLimit;
    }

    void HandOver(string path)
    {
        var file = pending.list[path];
        var task = new DownloadTask
        {
            Path = path,
            md5 = file.md5,
            version = file.version,
            size = file.size,
            priority = Math.Min(file.priority, (int)DownloadPriority.DownloadPRI_Low),
        };

        var list = pending;
        DownloadManager.Current.EnqueueDownload(task, done =>
        {
            // Files of a list that has ended may arrive while the next one runs.
            if (list != pending)
                return;

            // The game had asked for the file of before, and one path is fetched once for all.
            if (done.md5.Length > 0 && !done.md5.Equals(task.md5, StringComparison.OrdinalIgnoreCase))
                HandOver(path);
            else
                OnFileDownloaded(done);
        });
    }

    void OnFileDownloaded(DownloadTask task)
    {
        if (task.Result != DownloadResult.SUCCESS && !ResourceIndexManager.Current.IsRepair(task.Path, task.md5))
        {
            ClientLog.Info("{0} ends the update: {1}", task.Path, task.Result);
            End(task.Result);
            return;
        }

        BytesDone += task.ReceivedLength;
        filesDone++;
        pending.Remove(task.Path);
        finished.Add(task.Path);
        if (pending.list.Count == 0 || (syncInterval != 0 && filesDone % syncInterval == 0))
        {
            pendingFile.Remove(finished);
            finished.Clear();
        }

        if (pending.list.Count == 0)
            End(DownloadResult.SUCCESS);
    }

    /// <summary>Whoever is told may start the next list.</summary>
    void End(DownloadResult result)
    {
        var told = completions;
        Reset();
        foreach (var completion in told)
            completion(result);
    }
}
