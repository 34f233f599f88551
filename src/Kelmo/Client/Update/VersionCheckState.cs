using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Asks the version server what is new, again every 15 seconds, the last times at the backup address; then does what it
/// answers.
/// </summary>
internal sealed partial class VersionCheckState(UpdateFlow flow) : UpdateState
{
    const int AnswerMilliseconds = 5000;
    const float ResendSeconds = 15;
    const int MaxResends = 4;
    const int MainResends = 2;
    const int MaxNotFound = 4;
    const float OfflineSeconds = 3;
    const int MaxOfflineChecks = 60;
    const int MaxDots = 6;

    string waitingText = "";
    Routine? comparison;

    /// <summary>
    /// Counts the times the state was entered: what was asked in an earlier one does not matter any more.
    /// </summary>
    int visit;

    bool isAnswered;
    bool isOnline;
    bool isDialogShown;
    int notFoundCount;
    int resendCount;
    int offlineChecks;
    float resendTimer;
    float offlineTimer;
    float dotTimer;
    int dotCount;

    static UILoadPanel Panel => UILoadPanel.Instance;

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

        Panel.SetStatusText(waitingText);
        if (Application.Reachability == Reachability.None)
            ClientLog.Info("There is no network yet.");
        else
            AskServer();
    }

    protected override void Exit()
    {
        visit++;
        if (comparison != null)
            KelmoProxy.StopRoutine(comparison);
    }

    void AskServer()
    {
        isOnline = true;
        UpdateDownloadManager.CurrentInstance.Reset();
        ResourceIndexManager.CurrentInstance.ClearQueues();
        ResourceIndexManager.CurrentInstance.StartWorkers();
        SendRequest(ClientConfig.mVersionServerUrl);
    }

    void SendRequest(string? server)
    {
        if (ReviewModeSettings.IsInReview)
            return;
        var asked = visit;
        HttpWorkerPool.CurrentInstance.Request(
            AddressAt(server), result => TakeAnswer(result, asked), AnswerMilliseconds, 2);
    }

    static string AddressAt(string? server)
    {
        var info = PlatformInfo.CurrentInstance;
        (string Name, object? Value)[] values =
        [
            ("channel", ClientConfig.mChannelName),
            ("root", ClientConfig.GetResourceRoot()),
            ("app", ClientConfig.GetAppVersion()),
            ("level", ClientConfig.GetResourceLevel()),
            ("tag", ClientConfig.mRequestTag),
            ("sdk", info.GetSdkValue()),
            ("uid", info.GetClientUid()),
            ("res", ClientConfig.GetResourceVersion()),
            ("build", KelmoProxy.BuildCode),
            ("nostore", ClientConfig.mNoVersionStore ? 1 : 0),
            ("client", ClientConfig.mClientLabel),
            ("bit64", info.Is64Bit() ? 1 : 0),
        ];
        var query = values.Select(static pair => $"{pair.Name}={Uri.EscapeDataString(pair.Value?.ToString() ?? "")}");
        return $"{server}{(server?.Contains('?') == true ? '&' : '?')}{string.Join('&', query)}";
    }

    void AnimateDots(float time)
    {
        dotTimer += time;
        if (dotTimer <= 1 || isDialogShown)
            return;
        Panel.SetStatusText(waitingText + new string('.', dotCount));
        if (dotCount >= MaxDots)
            dotCount = 0;
        dotTimer = 0;
        dotCount++;
    }

    void WaitForAnswer(float time)
    {
        resendTimer += time;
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

        SendRequest(resendCount < MainResends ? ClientConfig.mVersionServerUrl : ClientConfig.mBackupVersionServerUrl);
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
}
