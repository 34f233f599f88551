using System.Globalization;

namespace Kelmo;

/// <summary>Downloads what the client lacks, shows how far it is, and puts the server's list in force.</summary>
internal sealed class DownloadState(UpdateFlow flow) : UpdateState
{
    /// <summary>While this channel's server is updated, its files change under their names.</summary>
    const string ChangingChannel = "preview";

    const float PauseSeconds = 3;

    string progressFormat = "";
    string statusFormat = "";
    FileList files = new();
    Action next = static () => { };

    /// <summary>Until the version server is asked again.</summary>
    float? pause;

    static UILoadPanel Panel => UILoadPanel.Current;

    public void SetFiles(FileList list, Action whenDone) => (files, next) = (list, whenDone);

    public override void OnUpdate(MachineState state, float time)
    {
        if (pause != null)
        {
            pause -= time;
            if (pause <= 0)
                flow.GotoVersionCheck();
            return;
        }

        var downloads = UpdateDownloadManager.Current;
        var done = UpdateDownloadManager.MegabytesOf(downloads.BytesReceived);
        var total = downloads.TotalMegabytes;
        Panel.SetDetailText(
            string.Format(CultureInfo.InvariantCulture, progressFormat, done, total, downloads.GetSpeed()));
        var progress = (total > 0 ? done / total : 0) * 0.9f + 0.1f;
        Panel.SetProgressTarget(progress);
        Panel.SetStatusText(string.Format(CultureInfo.InvariantCulture, statusFormat, (int)(progress * 100)));
    }

    protected override void Enter()
    {
        pause = null;
        UpdateEvents.Tell(UpdateEvents.DownloadStarts);
        UpdateEvents.Tell(UpdateEvents.Step, "download_started");
        var status = LoadingText.Downloading;
        statusFormat = Escaped(status) + " {0} %";
        progressFormat = $"{Escaped(LoadingText.Downloaded)} {{0:F1}} {Escaped(LoadingText.Total)} {{1:F1}} "
            + $"{Escaped(LoadingText.Speed)} {{2:F0}} {Escaped(LoadingText.SpeedUnit)}";
        Panel.SetStatusText(status);

        // Killed from here on, a client may have files of two releases.
        if (!StoredVersions.Current.DistrustStorage())
        {
            flow.Fail(UpdateErrorCode.LS_FILE_DOWNLOAD_ERROR);
            return;
        }

        UpdateDownloadManager.Current.StartDownload(files, OnDownloadComplete);
    }

    protected override void Exit() => UpdateDownloadManager.Current.StopSpeedSampling();

    static string Escaped(string text) => text.Replace("{", "{{").Replace("}", "}}");

    void OnDownloadComplete(DownloadResult result)
    {
        // The update may have begun again meanwhile.
        if (!flow.IsIn(this))
            return;
        switch (result)
        {
            case DownloadResult.SUCCESS:
                GoOn();
                break;
            case DownloadResult.FAILED:
                flow.Fail(UpdateErrorCode.LS_FILE_DOWNLOAD_ERROR);
                break;
            case DownloadResult.TIME_OUT:
                flow.Fail(UpdateErrorCode.LS_TIMEOUT);
                break;
            case DownloadResult.MD5_NOT_MATCH when flow.TakesForChange():
                ClientLog.Info("The server has other files than it has named: it is asked once more.");
                pause = PauseSeconds;
                break;
            case DownloadResult.MD5_NOT_MATCH:
                flow.Fail(ClientConfig.ChannelName.Value == ChangingChannel
                    ? UpdateErrorCode.LS_SERVER_IS_UPDATING
                    : UpdateErrorCode.LS_MD5_NOT_MATCH);
                break;
        }
    }

    void GoOn()
    {
        UpdateEvents.Tell(UpdateEvents.Step, "download_done");
        Panel.SetDetailText("");
        ClientLog.Info("All files of the update are there.");
        if (ServerFileList.Current.LoadServerManifest())
            next();
        else
            flow.Fail(UpdateErrorCode.LS_EXTRACT_ERROR);
    }
}
