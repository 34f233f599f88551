using System.Collections;
using System.Collections.Immutable;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Raises the client's resource level while it plays: slowly, behind everything else that is fetched.
/// </summary>
public sealed partial class DownloadManager
{
    DownloadAllComplete? downloadAllCompleted;
    bool hasDownloadAllSucceeded = true;
    Routine? downloadAll;
    int scanBatch = 60;
    int feedWait = 6;

    /// <summary>Bytes that the last run found missing.</summary>
    public float DownloadAllTotal { get; private set; }

    /// <summary>Bytes that all runs have fetched.</summary>
    public float DownloadAllDone { get; private set; }

    /// <summary>The paths that the full check looks at; null when there is nothing to check.</summary>
    public IReadOnlyList<string>? CheckList { get; set; }

    /// <summary>Background workers, frames between two requests of a run, and a number without use.</summary>
    public void SetDownloadLimits(int workers, int wait, int skips)
    {
        (backgroundWorkers, feedWait) = (workers, wait);
        ClientLog.Info("Background downloads: {0} workers, a file every {1} frames ({2})", workers, wait, skips);
    }

    /// <summary>How many files a run looks at in a frame.</summary>
    public void SetDownloadOption(int count)
    {
        scanBatch = count;
        ClientLog.Info("Background downloads: {0} files looked at in a frame", count);
    }

    /// <summary>
    /// Fetches every file up to a level. The levels given by path count where they are lower than the server's; without
    /// any, nothing happens. A run that is under way ends, its requests stay.
    /// </summary>
    public void StartDownloadAll(
        int currentLevel, int targetLevel, IReadOnlyDictionary<string, int> levels, DownloadAllComplete? completed)
    {
        ClientLog.Info("All files from level {0} to {1}, {2} workers", currentLevel, targetLevel, backgroundWorkers);
        if (levels.Count == 0)
            return;
        backgroundPool.Start(backgroundWorkers);
        StopDownloadAll();
        downloadAll = ClientRoutines.Start(DownloadAll(targetLevel, levels, completed));
    }

    public void StopDownloadAll()
    {
        if (downloadAll != null)
            ClientRoutines.Stop(downloadAll);
        downloadAll = null;
    }

    /// <summary>
    /// Looks at one path of the check list a frame. When none needs a download, the client holds everything and stops
    /// looking for missing files.
    /// </summary>
    public IEnumerator StartFullResourceCheck()
    {
        if (CheckList is not { Count: > 0 } paths)
            yield break;
        var isComplete = true;
        foreach (var path in paths)
        {
            if (Index.LacksFile(path))
            {
                ClientLog.Info("{0} is missing", path);
                isComplete = false;
            }

            yield return null;
        }

        ClientLog.Info("All resources checked, complete: {0}", isComplete);
        if (!isComplete)
            yield break;
        ClientConfig.SceneDownload.Value = ClientConfig.OnDemandDownload.Value = false;
        StoredVersions.Current.SetResourceVersion((int)ResourceLevel.RLT_FULL_3);
    }

    IEnumerator DownloadAll(int targetLevel, IReadOnlyDictionary<string, int> levels, DownloadAllComplete? completed)
    {
        (downloadAllCompleted, hasDownloadAllSucceeded) = (null, true);
        yield return null;
        if (Server.Files == null)
        {
            Server.LoadServerManifest();
            yield return null;
        }

        var missing = new BinaryHeap<PriorityInfo>();
        var total = 0L;
        var looked = 0;
        foreach (var (path, file) in Server.Files ?? ImmutableDictionary<string, FileListEntry>.Empty)
        {
            if (++looked > scanBatch)
            {
                looked = 0;
                yield return null;
            }

            var level = Math.Min(file.priority, levels.GetValueOrDefault(path, int.MaxValue));
            if (level > targetLevel || !Index.LacksFile(path))
                continue;
            missing.Push(new PriorityInfo(path, level, file.size));
            total += file.size;
        }

        DownloadAllTotal = total;
        ClientLog.Info("{0} files are missing, {1} bytes", missing.Count, total);
        while (missing.Count > 0)
        {
            RequestDownload(missing.Pop().Path, DownloadPriority.DownloadPRI_Bottom, OnDownloadAllItemDone);
            for (var frame = 1; frame < feedWait; frame++)
                yield return null;
        }

        downloadAllCompleted = completed;
        ClientLog.Info("All missing files are requested");
    }

    void OnDownloadAllItemDone(DownloadTask task)
    {
        if (task.Result == DownloadResult.SUCCESS)
        {
            DownloadAllDone += task.ReceivedLength;
            return;
        }

        ClientLog.Info("{0}: {1}", task.Path, task.Result);
        hasDownloadAllSucceeded = false;
        TakeDownloadAllCompleted()?.Invoke(DownloadResult.FAILED, null);
    }

    /// <summary>Once nothing waits or runs any more.</summary>
    void ReportDownloadAll()
    {
        if (downloadAllCompleted == null || running.Count + urgent.Count + background.Count > 0)
            return;
        var result = hasDownloadAllSucceeded ? DownloadResult.SUCCESS : DownloadResult.FAILED;
        hasDownloadAllSucceeded = true;
        TakeDownloadAllCompleted()!.Invoke(result, null);
    }

    DownloadAllComplete? TakeDownloadAllCompleted()
    {
        var completed = downloadAllCompleted;
        downloadAllCompleted = null;
        return completed;
    }
}
