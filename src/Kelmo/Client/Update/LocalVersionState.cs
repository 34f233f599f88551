using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Compares the package with the stored versions: a first run sets them up, another package than last time sets them
/// back. Then asks the player to accept the privacy terms, once, if the settings want that; nothing is sent before.
/// </summary>
internal sealed class LocalVersionState(UpdateFlow flow) : UpdateState
{
    static readonly Setting<int> resourceLevel = new("ResourceLevel", (int)ResourceLevel.RLT_ANDROID_MUST);
    static readonly Setting<bool> wantsPrivacyConfirmation = new("PrivacyConfirm", false);

    static StoredVersions Versions => StoredVersions.Current;

    public override void OnUpdate(MachineState state, float time)
    {
        if (!PlatformMsgHandler.privacyConfirm && NeedsPrivacyConfirmation())
            return;
        PlatformMsgHandler.privacyConfirm = true;
        flow.GotoFileRelease();
    }

    protected override void Enter()
    {
        if (!NeedsPrivacyConfirmation() || Versions.HasAcceptedPrivacyTerms())
            PlatformMsgHandler.privacyConfirm = true;
        var app = StoredVersions.ReadPackageVersion(PackageLayout.AppVersion);
        var resources = StoredVersions.ReadPackageVersion(PackageLayout.ResVersion);
        var level = Math.Max(resources, resourceLevel);
        var index = ResourceIndexManager.Current;
        var stamp = StoredVersions.ReadPackageStamp();
        var hasOtherFiles = stamp != Versions.GetPackageStamp();
        if (Versions.GetFirstRunFlag())
        {
            ClientLog.Info("This is the first run.");
            PlatformMsgHandler.WebLog();
            ClientLog.Info("The package has version {0} and resources {1}", app, resources);
            UILoadPanel.Current.SetStatusText(LoadingText.FirstRun);
            DeleteLastUpdate();
            Store(app, resources, level, pending: app);
            Versions.SetFirstRunFlag(false);
        }
        else if (hasOtherFiles || resources != Versions.GetPackageResVersion() || app != Versions.GetPackageAppVersion())
        {
            ClientLog.Info(
                "The package has changed: resources {0} to {1}, version {2} to {3}",
                Versions.GetPackageResVersion(), resources, Versions.GetPackageAppVersion(), app);
            DeleteLastUpdate();
            var isOlder = app < Versions.GetPackageAppVersion();
            if (isOlder)
                ClientLog.Info("A newer client was here: this one does not use its files.");
            if (!(isOlder ? index.ForgetAllDownloaded() : index.PreferPackage()))
            {
                flow.Fail(UpdateErrorCode.LS_SPACE_NOT_ENOUGH);
                return;
            }

            var wasFull = Versions.GetResourceVersion() == (int)ResourceLevel.RLT_FULL_3;
            Store(app, resources, level, StoredVersions.NoPendingVersion);

            // A client that held everything had its downloads switched off; the new release may have more.
            if (wasFull)
                SettingsScripts.LoadSettings();
        }

        if (hasOtherFiles)
            Versions.SetPackageStamp(stamp);
        if (!PlatformMsgHandler.privacyConfirm)
            UILoadPanel.Current.AskForPrivacy(true, OnPrivacyAnswer);
    }

    /// <summary>The host may have heard the answer in place of the loading screen.</summary>
    protected override void Exit() => UILoadPanel.Current.AskForPrivacy(false, null);

    static void OnPrivacyAnswer(bool isAccepted)
    {
        ClientLog.Info("The privacy terms are accepted: {0}", isAccepted);
        if (!isAccepted)
        {
            Application.Quit();
            return;
        }

        Versions.SetPrivacyTermsAccepted();
        PlatformMsgHandler.privacyConfirm = true;
        PlatformMsgHandler.WebLog();
    }

    /// <summary>Also in a first run there may be something: when the index was lost, not the files.</summary>
    static void DeleteLastUpdate()
    {
        FileHelper.Delete(ClientPaths.PersistentPath(PendingDownloadFile.Name));
        ServerFileList.Current.ForgetStoredManifest();
    }

    /// <summary>The package's versions come last: a client that is killed on the way finds the change again.</summary>
    static void Store(int app, int resources, int level, int pending)
    {
        var isTrusted = Versions.IsStorageTrusted;
        Versions.SetResourceLevel(level);
        Versions.SetInstalledAppVersion(app);
        Versions.SetAppVersion(app);
        Versions.SetResourceVersion(resources);
        Versions.SetPendingVersion(pending);
        if (isTrusted)
            Versions.TrustStorage();
        Versions.SetPackageAppVersion(app);
        Versions.SetPackageResVersion(resources);
    }

    /// <summary>Only whether there is such an entry counts.</summary>
    static bool NeedsPrivacyConfirmation() => wantsPrivacyConfirmation.IsGiven;
}
