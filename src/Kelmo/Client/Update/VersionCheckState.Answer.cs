using System.Globalization;
using System.Text.Json.Nodes;
using System.Text.Json;
using Kelmo.Engine;

namespace Kelmo;

internal sealed partial class VersionCheckState
{
    void TakeAnswer(HttpResultItem result, int asked)
    {
        ClientLog.Info("The version server answers {0} {1}", result.StatusCode, result.Error);
        if (asked != visit || isAnswered)
        {
            ClientLog.Info("The answer comes too late.");
            return;
        }

        if (result.StatusCode == 404)
        {
            if (++notFoundCount == MaxNotFound)
                flow.Fail(UpdateErrorCode.LS_CONFIG_FILE_ERROR);
        }
        else if (result.StatusCode == 200 && !string.IsNullOrEmpty(result.Text))
        {
            ReadAnswer(result.Text);
        }
    }

    static StoredVersions Versions => StoredVersions.Current;

    /// <summary>What cannot be understood counts as no answer.</summary>
    void ReadAnswer(string text)
    {
        ServerVersionInfo info;
        ServerAnswer answer;
        try
        {
            info = ReadFirstSection(StringSliceUtil.ExtractFirstSection(text));
            if (info.Code != 0)
            {
                Refuse(info.Code);
                return;
            }

            answer = ServerAnswerReader.Read(StringSliceUtil.ExtractSecondSection(text));
        }
        catch (Exception exception)
        {
            ClientLog.Info("The version server's answer cannot be read: {0}", exception.Message);
            return;
        }

        isAnswered = true;
        Panel.SetProgressTarget(0.1f);
        UpdateEvents.Tell(UpdateEvents.Step, "answer_received");
        if (ClientConfig.IsMarkedServerUrl())
            Panel.ShowProgressWidgets();
        Follow(info, answer);
    }

    void Refuse(int code)
    {
        if (code == 1)
            flow.Fail(UpdateErrorCode.LS_CONFIG_FILE_ERROR);
        else if (code == 2)
            flow.Fail(UpdateErrorCode.LS_CONFIG_DIFF_FILE_ERROR);
        else
            ClientLog.Info("The version server answers with the unknown code {0}", code);
    }

    void Follow(ServerVersionInfo info, ServerAnswer answer)
    {
        var appVersion = Versions.GetAppVersion();
        Apply(answer);
        LogVersions(appVersion);
        if (answer.AppUpdateKind == AppUpdateKind.FORCE_UPDATE)
        {
            Panel.ShowAppUpdateDialog(true);
            flow.Fail(UpdateErrorCode.LS_SDK_ERROR);
            return;
        }

        if (answer.AppUpdateKind == AppUpdateKind.NEED_CONFIRM_UPDATE)
            Panel.ShowAppUpdateDialog(false);
        ApplyReviewMethod(answer.ReviewMethod);
        if (answer.SkipUpdate || ClientConfig.NoVersionStore.Value)
        {
            ClientConfig.SceneDownload.Value = false;
            ClientConfig.OnDemandDownload.Value =
                answer.ReviewMethod is ReviewMethod.AuditMethod5 or ReviewMethod.AuditMethod6;
            ClientLog.Info("The update is skipped.");
            Panel.SetStatusText(LoadingText.Finishing);
            Finish();
            return;
        }

        Panel.SetLoadingShown(false);
        if (appVersion == answer.ServerResVersion
            && Versions.GetResourceVersion() == Versions.GetResourceLevel()
            && info.UpdateList is not { list.Count: > 0 }
            && IsStorageWhole())
        {
            ClientLog.Info("Everything is up to date.");
            flow.GotoFinish();
            return;
        }

        ClientLog.Info("There may be something to update.");
        flow.mFilesUpdated = true;
        flow.GotoComparison(info);
    }

    /// <summary>Reads the server's list on the way: without it new files would never load again.</summary>
    static bool IsStorageWhole()
    {
        if (Versions.GetResourceVersion() != (int)ResourceLevel.RLT_FULL_3)
            ServerFileList.Current.LoadServerManifest();
        return Versions.IsStorageTrusted;
    }

    void Finish()
    {
        Panel.SetProgressTarget(1);
        flow.GotoFinish();
    }

    static void Apply(ServerAnswer answer)
    {
        ServerAnswer.Current = answer;
        if (PlatformMsgHandler.is_open_crash_report || !answer.CrashReport)
            return;
        PlatformMsgHandler.is_open_crash_report = true;
        if (ClientConfig.IsDebugBuild)
            return;
        ClientLog.Info("Crash reports are switched on.");
        PlatformMsgHandler.InitCrashReport();
    }

    static void LogVersions(int appVersion)
    {
        ClientLog.Info("Downloads come from {0}", HttpTransfer.Loggable(ServerAnswer.Current.DownloadUrl));
        ClientLog.Info(
            "Client {0}, server {1}, pending {2}",
            appVersion, ServerAnswer.Current.ServerResVersion, Versions.GetPendingVersion());
        ClientLog.Info("Package {0}, its resources {1}", Versions.GetPackageAppVersion(), Versions.GetPackageResVersion());
        ClientLog.Info("Resource level {0} of {1}", Versions.GetResourceVersion(), Versions.GetResourceLevel());
    }

    static void ApplyReviewMethod(ReviewMethod method)
    {
        ReviewModeSettings.ReviewMethod = method;
        var isMarked = ClientConfig.IsMarkedServerUrl();
        var isVisible = !isMarked || method is not (ReviewMethod.AuditMethod5 or ReviewMethod.AuditMethod6);
        Panel.SetProgressBarVisible(isVisible);
        Panel.SetProgressTextVisible(isVisible);
        Panel.SetHintTextVisible(isVisible);
        Panel.SetClearCacheVisible(isVisible);
        if (isVisible && isMarked)
            Panel.PlayMusic();
        if (method > ReviewMethod.NoAudit)
        {
            ResourceIndexManager.VerifyMd5.Value = false;
            ClientLog.Info("Files are not checked while the client is reviewed.");
            UpdateEvents.Tell(UpdateEvents.Review);
        }

        if (method == ReviewMethod.AuditMethod5)
            ServerFileList.Current.LoadServerManifest();
    }

    /// <summary>
    /// A refusal needs no more than its code. A missing member, or one of another kind, raises an exception.
    /// </summary>
    static ServerVersionInfo ReadFirstSection(string text)
    {
        var section = JsonHelper.ToData(text);
        var info = new ServerVersionInfo { Code = Integer("code") };
        if (info.Code != 0)
            return info;
        info.ListKind = (FileListKind)Integer("listKind");
        var list = Member("updateList");
        if (JsonHelper.HasKey(list, "list"))
            info.UpdateList = FileList.Parse(JsonSerializer.SerializeToUtf8Bytes(list));
        if (JsonHelper.HasKey(section, "manifestMd5"))
            info.ManifestMd5 = section!["manifestMd5"]!.ToString();
        if (JsonHelper.HasKey(section, "manifestSize"))
            info.ManifestSize = Math.Max(Integer("manifestSize"), 0);
        return info;

        int Integer(string name) => int.Parse(Member(name)!.ToString(), CultureInfo.InvariantCulture);

        JsonNode? Member(string name) => JsonHelper.HasKey(section, name)
            ? section![name]
            : throw new InvalidDataException($"The version server's answer has no {name}.");
    }
}
