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
        (ClientUtil.PersistentRoot, ServerAnswer.Current.DownloadUrl, ServerAnswer.Current.ServerResVersion) = (folder, url, ServerVersion);
        var index = ResourceIndexManager.CurrentInstance;
        index.Init();
        var isOver = false;
        var pending = ClientUtil.PersistentPath(PendingDownloadFile.Name);
        var isInterrupted = StoredVersions.CurrentInstance.GetPendingVersion() == ServerVersion && File.Exists(pending);
        var list = FileList.Parse(FileHelper.ReadBytes(isInterrupted ? PendingDownloadFile.Name : Release));
        var updates = UpdateDownloadManager.CurrentInstance;
        updates.SetPerSecondLimit(0);
        updates.StartDownload(list, _ => isOver = true);
        DownloadManager.CurrentInstance.StartWorkers();
        while (!isOver || File.Exists(pending))
        {
            updates.Update();
            DownloadManager.CurrentInstance.Update();
            Thread.Sleep(1);
        }
    }
}
