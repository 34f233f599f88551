using System.Collections.Concurrent;
using System.Threading.Channels;

namespace Kelmo;

/// <summary>
/// A few workers that download one file after another and hand them back one a frame. Each keeps a log file of its own.
/// </summary>
internal sealed class DownloadThreadPool(DownloadManager manager, string name)
{
    static readonly TimeSpan PieceLimit = TimeSpan.FromSeconds(10);

    readonly Channel<DownloadTask> waiting = Channel.CreateUnbounded<DownloadTask>();
    readonly ConcurrentQueue<DownloadTask> finished = new();
    readonly List<Task> workers = [];
    CancellationTokenSource stop = new();
    CancellationTokenSource abort = new();

    /// <summary>Files that no worker has taken yet.</summary>
    public int QueuedCount => waiting.Reader.Count;

    /// <summary>Files that were handed in and not yet handed back.</summary>
    public int HeldCount { get; private set; }

    /// <summary>Fills up to this number of workers.</summary>
    public void Start(int count)
    {
        if (stop.IsCancellationRequested)
        {
            // They may still be at their last file, but take no other.
            workers.Clear();
            (stop, abort) = (new(), new());
        }

        for (var i = workers.Count; i < count; i++)
        {
            var number = i;
            workers.Add(Task.Run(() => Work(number, stop.Token, abort.Token)));
        }

        ClientLog.Info("{0}: {1} workers", name, workers.Count);
    }

    /// <summary>A pool without workers, or whose workers have stopped, gets new ones.</summary>
    public void Enqueue(DownloadTask task)
    {
        if (workers.Count == 0 || stop.IsCancellationRequested)
            Start(Math.Max(workers.Count, 1));
        HeldCount++;
        waiting.Writer.TryWrite(task);
    }

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        if (!finished.TryDequeue(out var task))
            return;
        HeldCount--;
        manager.OnTaskFinished(task);
    }

    /// <summary>Running downloads go on to their end unless they are aborted.</summary>
    public void Stop(bool abortsRunning)
    {
        ClientLog.Info("{0}: workers stop", name);
        stop.Cancel();
        if (abortsRunning)
            abort.Cancel();
    }

    async Task Work(int number, CancellationToken stopping, CancellationToken aborting)
    {
        var log = new ThreadFileLog();
        log.Open((int)LogLevel.LL_DEBUG, $"{name}_{number}.log");
        log.Info("Worker {0} starts", number);
        try
        {
            await foreach (var task in waiting.Reader.ReadAllAsync(stopping))
            {
                task.Result = await Download(task, log, aborting);
                finished.Enqueue(task);
            }
        }
        catch (OperationCanceledException)
        {
            log.Info("Worker {0} ends", number);
            log.Close();
        }
    }

    async Task<DownloadResult> Download(DownloadTask task, ThreadFileLog log, CancellationToken aborting)
    {
        var whole = TimeSpan.FromSeconds(DownloadManager.Timeout.Value);
        var limits = new DownloadLimits(whole, whole < PieceLimit ? whole : PieceLimit, TimeSpan.MaxValue);
        try
        {
            var result = await FileDownload.Run(ResourceIndexManager.Current, task, useBackup: task.RetryCount > 0, limits, aborting);
            log.Info("{0}: {1}", task.Path, result);
            return result;
        }
        catch (Exception exception)
        {
            log.Info("{0}: {1}", task.Path, exception);
            return DownloadResult.FAILED;
        }
    }
}
