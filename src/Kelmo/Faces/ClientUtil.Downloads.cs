namespace Kelmo;

// Limits of the downloads that run beside the game.
public partial class ClientUtil
{
    public static void PauseUpdateDownload() => UpdateDownloadManager.Current.Pause();

    static DownloadManager Downloads => DownloadManager.Current;

    public static void ResumeUpdateDownload() => UpdateDownloadManager.Current.Resume();

    public static void SetUpdateDownloadInFlightLimit(int count) => UpdateDownloadManager.Current.SetInFlightLimit(count);

    public static void SetUpdateDownloadPerSecond(int count) => UpdateDownloadManager.Current.SetPerSecondLimit(count);

    public static void SetUpdateDownloadSyncInterval(int count) => UpdateDownloadManager.Current.SetSyncInterval(count);

    public static void SetMaxDownloads(int count) => Downloads.SetMaxDownloads(count);

    /// <summary>Of a run for all files: how many are fetched at once, frames between two looks, files a look.</summary>
    public static void SetDownloadLimits(int workers, int wait, int files) =>
        Downloads.SetDownloadLimits(workers, wait, files);

    public static void SetDownloadOption(int filesPerFrame) =>
        Downloads.SetDownloadOption(filesPerFrame);

    public static void SetBackgroundDownloadAllowed(bool onWifi, bool onMobileData) =>
        Downloads.SetBackgroundDownloadAllowed(onWifi, onMobileData);

    /// <summary>All there is to fetch, and how much of it is done.</summary>
    public static float[] GetDownloadAllProgress()
    {
        return [Downloads.DownloadAllTotal, Downloads.DownloadAllDone];
    }

    /// <summary>
    /// Fetches a resource of the server when it is missing or outdated and downloads on demand are on.
    /// </summary>
    public static void RequestResourceDownload(
        string relativePath, DownloadPriority priority = DownloadPriority.DownloadPRI_Superlative) =>
        Downloads.RequestOnDemand(ResourceUrl(relativePath), priority);
}
