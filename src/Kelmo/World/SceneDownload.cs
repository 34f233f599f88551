namespace Kelmo;

/// <summary>The files that a scene needs from the server. Failed ones do not stop the others.</summary>
internal sealed class SceneDownload(IReadOnlyList<string> paths, long size, Action<SceneDownload> ended)
{
    long received;
    int left = paths.Count;

    public bool HasFailed { get; private set; }

    /// <summary>Small files count as nothing, and all of them as nothing of nothing.</summary>
    public float Fraction => Total > 0 ? Received / Total : 0;

    /// <summary>With what has arrived of files that are still on their way. One that breaks off begins anew.</summary>
    public float Received => UpdateDownloadManager.MegabytesOf(
        Math.Min(received + paths.Sum(DownloadManager.Current.GetBytesInProgress), size));

    public float Total => UpdateDownloadManager.MegabytesOf(size);

    public void Start()
    {
        foreach (var path in paths)
            DownloadManager.Current.RequestDownload(path, DownloadPriority.DownloadPRI_Necessary, OnFileDone);
    }

    void OnFileDone(DownloadTask task)
    {
        ClientLog.Info("{0}: {1}", task.Path, task.Result);
        if (task.Result == DownloadResult.SUCCESS)
            received += task.ReceivedLength;
        else
            HasFailed = true;
        if (--left == 0)
            ended(this);
    }
}
