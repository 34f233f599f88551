namespace Kelmo;

// Limits of the downloads that run beside the game.
public partial class ClientUtil
{
    public static void PauseUpdateDownload() => UpdateDownloadManager.CurrentInstance.Pause();

    public static void ResumeUpdateDownload() => UpdateDownloadManager.CurrentInstance.Resume();

    public static void SetUpdateDownloadInFlightLimit(int count) => UpdateDownloadManager.CurrentInstance.SetInFlightLimit(count);

    public static void SetUpdateDownloadPerSecond(int count) => UpdateDownloadManager.CurrentInstance.SetPerSecondLimit(count);

    public static void SetUpdateDownloadSyncInterval(int count) => UpdateDownloadManager.CurrentInstance.SetSyncInterval(count);

    public static void SetMaxDownloads(int count) => ResourceIndexManager.CurrentInstance.SetMaxDownloads(count);

    /// <summary>Of a run for all files: how many are fetched at once, frames between two looks, files a look.</summary>
    public static void SetDownloadLimits(int workers, int wait, int files) =>
        ResourceIndexManager.CurrentInstance.SetDownloadLimits(workers, wait, files);

    public static void SetDownloadOption(int filesPerFrame) =>
        ResourceIndexManager.CurrentInstance.SetDownloadOption(filesPerFrame);

    public static void SetBackgroundDownloadAllowed(bool onWifi, bool onMobileData) =>
        ResourceIndexManager.CurrentInstance.SetBackgroundDownloadAllowed(onWifi, onMobileData);

    /// <summary>All there is to fetch, and how much of it is done.</summary>
    public static float[] GetDownloadAllProgress()
    {
        var index = ResourceIndexManager.CurrentInstance;
        return [index.DownloadAllTotal, index.DownloadAllDone];
    }

    /// <summary>
    /// Fetches a resource of the server when it is missing or outdated and downloads on demand are on.
    /// </summary>
    public static void RequestResourceDownload(
        string relativePath, DownloadPriority priority = DownloadPriority.DownloadPRI_Superlative)
    {
        var path = ResourceUrl(relativePath);
        var index = ResourceIndexManager.CurrentInstance;
        if (ClientConfig.OnDemandDownload.Value && index.NeedsDownload(path))
            index.RequestDownload(path, priority);
    }
}
