using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Asks the version server what is new, again after every 15 seconds without an answer, the last times at the backup address;
/// then does what it answers.
/// </summary>
internal sealed partial class VersionCheckState(UpdateFlow flow) : UpdateState
{
    static readonly Setting<string?> backupUrl = new("BackupVersionServerUrl", null);

    const int AnswerMilliseconds = 5000;

    /// <summary>A list of half a million files.</summary>
    const int LongestAnswer = 64 << 20;

    const float ResendSeconds = 15;
    const int MaxResends = 4;
    const int MainResends = 2;
    const int MaxNotFound = 4;
    const float OfflineSeconds = 3;
    const int MaxOfflineChecks = 60;
    const int MaxDots = 6;

    string waitingText = "";

    /// <summary>
    /// Counts the times the state was entered: what was asked in an earlier one does not matter any more.
    /// </summary>
    int visit;

    /// <summary>A long answer takes its time on a slow line: nobody asks again while it arrives.</summary>
    volatile bool isArriving;

    bool isAnswered;
    bool isOnline;
    int notFoundCount;
    int resendCount;
    int offlineChecks;
    float resendTimer;
    float offlineTimer;
    float dotTimer;
    int dotCount;

    static UILoadPanel Panel => UILoadPanel.Current;

    static DownloadManager Downloads => DownloadManager.Current;

    public override void OnUpdate(MachineState state, float time)
    {
        AnimateDots(time);
        if (!isOnline)
            CheckNetwork(time);
        else if (!isAnswered)
            WaitForAnswer(time);
    }

    protected override void Enter()
    {
        visit++;
        (isAnswered, isOnline, notFoundCount, resendCount) = (false, false, 0, 0);
        (offlineChecks, offlineTimer) = (0, 0);
        waitingText = LoadingText.AskingServer;
        if (!AndroidBridge.IsExternalStorageMounted())
        {
            flow.Fail(UpdateErrorCode.LS_SD_CARD_UNMOUNT);
            return;
        }

        if (string.IsNullOrEmpty(BackupUrl))
        {
            ClientLog.Error("The package's {0} has no VersionServerUrl.", PackageLayout.Settings);
            flow.Fail(UpdateErrorCode.LS_FILE_RELEASE_FAILED);
            return;
        }

        Panel.SetStatusText(waitingText);
        if (Application.Reachability == Reachability.None)
            ClientLog.Info("There is no network yet.");
        else
            AskServer();
    }

    protected override void Exit() => visit++;

    void AskServer()
    {
        isOnline = true;
        UpdateDownloadManager.Current.Reset();
        Downloads.ClearQueues();
        Downloads.StartWorkers();
        SendRequest(ClientConfig.VersionServerUrl.Value);
    }

    void SendRequest(string? server)
    {
        if (ReviewModeSettings.IsInReview)
            return;
        var asked = visit;
        HttpWorkerPool.Current.Request(
            AddressAt(server), result => TakeAnswer(result, asked), AnswerMilliseconds, 2, maxLength: LongestAnswer,
            received: () => isArriving |= asked == visit);
    }

    string AddressAt(string? server)
    {
        var info = PlatformInfo.Current;
        (string Name, object? Value)[] values =
        [
            ("channel", ClientConfig.ChannelName.Value),
            ("root", PackageLayout.ResourceRoot),
            ("app", Versions.GetAppVersion()),
            ("level", Versions.GetResourceLevel()),
            ("tag", ClientConfig.RequestTag.Value),
            ("sdk", info.GetSdkValue()),
            ("uid", info.GetClientUid()),
            ("res", Versions.GetResourceVersion()),
            ("build", ClientConfig.BuildCode),
            ("nostore", ClientConfig.NoVersionStore.Value ? 1 : 0),
            ("client", ClientConfig.ClientLabel.Value),
            ("bit64", info.Is64Bit() ? 1 : 0),
        ];
        var query = values.Select(static pair => $"{pair.Name}={Uri.EscapeDataString(pair.Value?.ToString() ?? "")}");
        return $"{server}{(server?.Contains('?') == true ? '&' : '?')}{string.Join('&', query)}";
    }

    void AnimateDots(float time)
    {
        dotTimer += time;
        if (dotTimer <= 1)
            return;
        Panel.SetStatusText(waitingText + new string('.', dotCount));
        if (dotCount >= MaxDots)
            dotCount = 0;
        dotTimer = 0;
        dotCount++;
    }

    void WaitForAnswer(float time)
    {
        resendTimer = isArriving ? 0 : resendTimer + time;
        isArriving = false;
        if (resendTimer <= ResendSeconds)
        {
            if (resendTimer < 10)
                Panel.SetProgressTarget(resendTimer / 100);
            return;
        }

        if (resendCount == MaxResends)
        {
            flow.Fail(UpdateErrorCode.LS_CONFIG_FILE_ERROR);
            return;
        }

        SendRequest(resendCount < MainResends ? ClientConfig.VersionServerUrl.Value : BackupUrl);
        resendTimer = 0;
        resendCount++;
    }

    void CheckNetwork(float time)
    {
        if (offlineChecks == MaxOfflineChecks)
        {
            flow.Fail(UpdateErrorCode.LS_NO_INTERNET_ERROR);
            return;
        }

        offlineTimer += time;
        if (offlineTimer <= OfflineSeconds)
            return;
        if (Application.Reachability != Reachability.None)
        {
            AskServer();
            return;
        }

        offlineChecks++;
        offlineTimer = 0;
    }

    /// <summary>Asked when the first one does not answer; the same when there is no other.</summary>
    internal static string? BackupUrl =>
        string.IsNullOrEmpty(backupUrl) ? ClientConfig.VersionServerUrl.Value : backupUrl.Value;
}
