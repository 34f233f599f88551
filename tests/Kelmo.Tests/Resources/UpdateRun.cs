/*
 * Fetches a prepared release into a client folder, running frames until the list is over, and goes
 * on with an interrupted list if the run before was killed.
 */
namespace Kelmo.Tests;

/// <summary>An update from start to end, or to wherever the process is killed.</summary>
static class UpdateRun
{
    const int ServerVersion = 13;
    const string Release = "release.json";

    /// <summary>Says what the next runs are to fetch.</summary>
    public static void Prepare(FileList files) => FileHelper.WriteBytesRelative(Release, files.ToJson());

    public static void Run(string folder, string url)
    {
        (ClientPaths.PersistentRoot, ServerAnswer.Current.DownloadUrl, ServerAnswer.Current.ServerResVersion) = (folder, url, ServerVersion);
        var index = ResourceIndexManager.Current;
        index.Init();
        var isOver = false;
        var pending = ClientPaths.PersistentPath(PendingDownloadFile.Name);
        // A pending list counts only if it was noted for the server's present version; otherwise
        // the whole release is taken.
        var isInterrupted = StoredVersions.Current.GetPendingVersion() == ServerVersion && File.Exists(pending);
        var list = FileList.Parse(FileHelper.ReadBytes(isInterrupted ? PendingDownloadFile.Name : Release));
        var updates = UpdateDownloadManager.Current;
        updates.SetPerSecondLimit(0);
        updates.StartDownload(list, _ => isOver = true);
        DownloadManager.Current.StartWorkers();
        // The callback alone is not enough: while the pending file exists, the next run would take
        // this one for interrupted.
        while (!isOver || File.Exists(pending))
        {
            updates.Update();
            DownloadManager.Current.Update();
            Thread.Sleep(1);
        }
    }
}
