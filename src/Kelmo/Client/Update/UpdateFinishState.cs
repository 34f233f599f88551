namespace Kelmo;

/// <summary>
/// Stores the new versions and starts the game, or puts a downloaded file of the client in its place and asks the
/// player to start again.
/// </summary>
internal sealed class UpdateFinishState(UpdateFlow flow) : UpdateState
{
    const string RecordFile = "update_finish.json";

    static string Target => ClientPaths.PersistentPath($"{PackageLayout.ResourceRoot}/client.patch");

    static string Replacement => ClientPaths.PersistentPath($"{PackageLayout.ResourceRoot}/client.patch.new");

    static StoredVersions Versions => StoredVersions.Current;

    protected override void Enter()
    {
        var panel = UILoadPanel.Current;
        panel.SetLoadingShown(false);
        panel.SetStatusText(LoadingText.Finishing);
        panel.SetProgressTarget(1);
        if (!ClientConfig.NoVersionStore.Value)
        {
            StoreVersions();
            ResourceIndexManager.Current.DeleteLeftOvers();
            if (IsReplaced())
            {
                panel.SetStatusText(LoadingText.RestartNotice);
                panel.ShowNotice(true, OnNoticeClosed);
                return;
            }
        }

        HandOver();
    }

    static void StoreVersions()
    {
        Versions.SetAppVersion(ServerAnswer.Current.ServerResVersion);
        Versions.SetResourceVersion(Versions.GetResourceLevel());
        Versions.SetInstalledAppVersion(ServerAnswer.Current.ServerResVersion);

        // A skipped update has compared nothing: the next one that is not skipped does.
        if (!ServerAnswer.Current.SkipUpdate)
            Versions.TrustStorage();
    }

    /// <summary>One move: there is a whole file at every moment.</summary>
    static bool IsReplaced()
    {
        if (ServerAnswer.Current.ApplyReplacement && File.Exists(Replacement))
        {
            try
            {
                File.Move(Replacement, Target, overwrite: true);
                WriteRecord(replaced: true, present: false);
                ClientLog.Info("{0} is replaced.", Target);
                return true;
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                ClientLog.Error("{0} cannot be replaced: {1}", Target, exception.Message);
            }
        }

        if (File.Exists(Target))
            WriteRecord(replaced: false, present: true);
        return false;
    }

    /// <summary>For whoever looks after the installation.</summary>
    static void WriteRecord(bool replaced, bool present) =>
        FileHelper.WriteTextRelative(RecordFile, JsonHelper.ToJson(new { replaced, present }));

    static void OnNoticeClosed(bool isConfirmed)
    {
        ClientLog.Info("The notice is closed: {0}", isConfirmed);
        if (isConfirmed)
            AndroidBridge.RestartApplication();
    }

    void HandOver()
    {
        ClientPaths.ClearPathCache();
        var isFull = Versions.GetResourceVersion() == (int)ResourceLevel.RLT_FULL_3;
        if (!isFull && ServerFileList.Current.Files == null)
            ServerFileList.Current.LoadServerManifest();
        Client.Current.BeginGame(flow.mFilesUpdated);
        if (isFull)
            DownloadManager.Current.StopThreadPools();
        flow.mHalted = true;
    }
}
