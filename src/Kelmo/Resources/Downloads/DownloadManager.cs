using System.Collections.Concurrent;

namespace Kelmo;

/// <summary>
/// Fetches single files: urgent ones first, each once for all who ask, with up to three more attempts.
/// </summary>
public sealed partial class DownloadManager : Singleton<DownloadManager>
{
    const int MaxRetries = 3;

    // Of the workers without a pool: for the answer and for every next piece of it.
    static readonly TimeSpan AnswerLimit = TimeSpan.FromSeconds(30);

    /// <summary>Seconds.</summary>
    public static readonly Setting<int> Timeout = new("DownloadManager.Timeout", 120);

    static readonly Setting<int> chosenMaxDownloads = new("ResourceIndexManager.MaxDownloads", 0);
    static readonly Setting<int> chosenMode = new("ResourceIndexManager.DownloadMode", 0);

    readonly DownloadQueue urgent = new();
    readonly DownloadQueue background = new();

    /// <summary>A path is here from its first request until its file is reported.</summary>
    readonly Dictionary<string, List<Action<DownloadTask>?>> callbacks = new(StringComparer.Ordinal);

    readonly Dictionary<string, DownloadTask> running = new(StringComparer.Ordinal);

    /// <summary>Requests for a file that is still running for somebody whose request was dropped.</summary>
    readonly Dictionary<string, DownloadTask> followers = new(StringComparer.Ordinal);

    readonly ConcurrentQueue<DownloadTask> finished = new();
    readonly DownloadThreadPool urgentPool;
    readonly DownloadThreadPool backgroundPool;

    /// <summary>Ends downloads that run without a pool.</summary>
    CancellationTokenSource abort = new();

    bool isStarted;
    int maxDownloads = 3;
    int backgroundWorkers = 1;
    bool isBackgroundAllowed = true;

    public DownloadManager() => (urgentPool, backgroundPool) = (new(this, "download"), new(this, "background"));

    internal DownloadMode Mode { get; set; }

    static ResourceIndexManager Index => ResourceIndexManager.Current;

    static ServerFileList Server => ServerFileList.Current;

    /// <summary>Files without the background ones that wait for a download.</summary>
    public int GetQueuedUrgentCount() => urgent.Count;

    /// <summary>Files that wait for a worker of the urgent pool.</summary>
    public int GetPoolBacklog() => urgentPool.QueuedCount;

    /// <summary>Received so far by downloads that have not ended.</summary>
    public long GetBytesInProgress() => running.Values.Sum(static task => (long)task.ReceivedLength);

    internal long GetBytesInProgress(string path) => running.TryGetValue(path, out var task) ? task.ReceivedLength : 0;

    public void SetMaxDownloads(int count)
    {
        maxDownloads = count;
        ClientLog.Info("At most {0} downloads at once", count);
    }

    public void SetBackgroundDownloadAllowed(bool onWifi, bool onMobileData)
    {
        isBackgroundAllowed =
            (onWifi && AndroidBridge.IsWifiNetwork()) || (onMobileData && AndroidBridge.IsCarrierNetwork());
        ClientLog.Info(
            "Background downloads: {0} (on Wi-Fi {1}, on mobile data {2})", isBackgroundAllowed, onWifi, onMobileData);
    }

    /// <summary>
    /// Fetches the server's version of a file. The callback runs on the main thread when all attempts are over.
    /// </summary>
    public void RequestDownload(string path, DownloadPriority priority, Action<DownloadTask>? callback = null)
    {
        var task = new DownloadTask
        {
            Path = ClientPaths.NormalizePath(path),
            priority = (int)priority,
            md5 = Server.GetServerFileMd5(path),
            version = Server.GetServerFileVersion(path),
            size = Server.GetServerFileSize(path),
        };
        EnqueueDownload(task, callback);
    }

    /// <summary>Only what is missing or outdated, and while downloads on demand are on.</summary>
    public void RequestOnDemand(string path, DownloadPriority priority)
    {
        if (ClientConfig.OnDemandDownload.Value && ResourceIndexManager.Current.NeedsDownload(path))
            RequestDownload(path, priority);
    }

    /// <summary>Requests may come before the workers start; they wait.</summary>
    public void StartWorkers()
    {
        // Scripts of a running game may have allowed none; an update would wait for ever.
        maxDownloads = chosenMaxDownloads != 0 ? Math.Max(chosenMaxDownloads, 1) : Math.Max(maxDownloads, 1);
        if (chosenMode != 0)
            Mode = (DownloadMode)chosenMode.Value;
        ClientLog.Info(
            "{0}, {1} at once, bundles at offset {2}", Mode, maxDownloads, ResourceCipherConfig.Current.BundleOffset);
        if (Mode == DownloadMode.Download_ThreadManual)
            urgentPool.Start(maxDownloads);
        if (abort.IsCancellationRequested)
            abort = new();
        isStarted = true;
    }

    /// <summary>
    /// Forgets all requests; whoever made one hears that it failed, else he would wait for ever. Downloads that run go
    /// on, but nobody hears of them unless the file is asked for again.
    /// </summary>
    public void ClearQueues()
    {
        var dropped = callbacks.ToArray();
        ForgetRequests();
        foreach (var (path, waiting) in dropped)
            ReportAll(waiting, new DownloadTask { Path = path, Result = DownloadResult.FAILED });
    }

    /// <summary>Once the client holds everything. Downloads that run go on, and who wants a file after all gets it.</summary>
    public void StopThreadPools() => StopThreadPools(abortsRunning: false);

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        if (!isStarted)
            return;
        ReportDownloadAll();
        if (Mode == DownloadMode.Download_ThreadManual)
        {
            DispatchToPools();
            urgentPool.Update();
            backgroundPool.Update();
        }
        else
        {
            while (running.Count < maxDownloads && urgent.Take() is { } task)
                Run(task, next => Task.Run(() => DownloadAlone(next, abort.Token)));
        }

        while (finished.TryDequeue(out var task))
            Finish(task);
    }

    internal void EnqueueDownload(DownloadTask task, Action<DownloadTask>? callback)
    {
        if (!callbacks.TryGetValue(task.Path, out var waiting))
        {
            callbacks.Add(task.Path, waiting = []);
            if (running.ContainsKey(task.Path))
                followers.Add(task.Path, task);
            else
                QueueFor(task).Add(task);
        }
        else if ((QueueFor(task) == urgent && background.Remove(task.Path))
            || (task.priority < urgent.PriorityOf(task.Path) && urgent.Remove(task.Path)))
        {
            ClientLog.Info("{0} moves up to priority {1}", task.Path, task.priority);
            urgent.Add(task);
        }

        waiting.Add(callback);
    }

    /// <summary>Any thread.</summary>
    internal void OnTaskFinished(DownloadTask task) => finished.Enqueue(task);

    /// <summary>Ends everything, also what is being received. New requests wait until the workers start again.</summary>
    internal void Shutdown()
    {
        isStarted = false;
        ForgetRequests();
        StopThreadPools(abortsRunning: true);
    }

    void ForgetRequests()
    {
        ClientLog.Info("{0} downloads are dropped", callbacks.Count);
        callbacks.Clear();
        followers.Clear();
        urgent.Clear();
        background.Clear();
        while (finished.TryDequeue(out var task))
            running.Remove(task.Path);
    }

    DownloadQueue QueueFor(DownloadTask task) =>
        task.priority < (int)DownloadPriority.DownloadPRI_VeryLow ? urgent : background;

    void StopThreadPools(bool abortsRunning)
    {
        urgentPool.Stop(abortsRunning);
        backgroundPool.Stop(abortsRunning);
        if (abortsRunning)
            abort.Cancel();
    }

    /// <summary>At most one file a frame; the background waits until nothing is urgent.</summary>
    void DispatchToPools()
    {
        if (running.Count >= maxDownloads)
            return;
        if (urgent.Take() is { } task)
            Run(task, urgentPool.Enqueue);
        else if (isBackgroundAllowed && urgentPool.HeldCount == 0 && backgroundPool.HeldCount < backgroundWorkers
            && background.Take() is { } other)
            Run(other, backgroundPool.Enqueue);
    }

    void Run(DownloadTask task, Action<DownloadTask> start)
    {
        running.Add(task.Path, task);
        start(task);
    }

    async Task DownloadAlone(DownloadTask task, CancellationToken stop)
    {
        var limits = new DownloadLimits(AnswerLimit, AnswerLimit, TimeSpan.FromSeconds(Timeout.Value));
        try
        {
            task.Result = await FileDownload.Run(Index, task, useBackup: false, limits, stop);
        }
        catch (Exception exception)
        {
            ClientLog.Info("{0}: {1}", task.Path, exception.Message);
            task.Result = exception is TimeoutException ? DownloadResult.TIME_OUT : DownloadResult.FAILED;
        }

        OnTaskFinished(task);
    }

    void Finish(DownloadTask task)
    {
        running.Remove(task.Path);
        var isOver = task.Result == DownloadResult.SUCCESS;
        if (followers.Remove(task.Path, out var follower) && !(isOver && follower.md5 == task.md5))
        {
            QueueFor(follower).Add(follower);
            return;
        }

        if (!callbacks.ContainsKey(task.Path))
        {
            ClientLog.Info("Nobody waits for {0} any more", task.Path);
            return;
        }

        if (!isOver && task.RetryCount < MaxRetries)
        {
            task.RetryCount++;
            ClientLog.Info("{0}: {1}, attempt {2}", task.Path, task.Result, task.RetryCount + 1);
            urgent.Add(task);
            return;
        }

        // The release has been mended, under its number or under the next: the next start looks for itself what has changed.
        if (task.Result == DownloadResult.MD5_NOT_MATCH || task.IsGone)
        {
            StoredVersions.Current.DistrustStorage();
            Index.PutUpWithDamaged(task.Path, task.md5);
        }

        // Off the list first: a callback may ask for the same file again.
        callbacks.Remove(task.Path, out var waiting);
        ReportAll(waiting!, task);
    }

    static void ReportAll(List<Action<DownloadTask>?> waiting, DownloadTask task)
    {
        foreach (var callback in waiting)
        {
            try
            {
                callback?.Invoke(task);
            }
            catch (Exception exception)
            {
                ClientLog.Error("After the download of {0}: {1}", task.Path, exception);
            }
        }
    }
}
