using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Says what went wrong and what to do. The update begins again when the player comes back to the window; without a window
/// the program ends.
/// </summary>
internal sealed class UpdateErrorState : UpdateState
{
    const int FailureCode = 1;

    UpdateErrorCode code;

    /// <summary>Scripts that have run cannot begin again in the same run.</summary>
    public bool MayTryAgain => code != UpdateErrorCode.LS_SCRIPT_ERROR;

    public void SetCode(UpdateErrorCode value) => code = value;

    protected override void Enter()
    {
        var text = LoadingText.OfError(code);
        if (code != UpdateErrorCode.LS_USER_CANCEL_UPDATE)
            text = $"{text} {LoadingText.ErrorCode} {(int)code}";
        var advice = LoadingText.AdviceFor(code);
        var panel = UILoadPanel.Current;
        panel.LeaveToUpdate();
        panel.SetLoadingShown(false);
        panel.SetStatusText(text);
        panel.SetHintText(advice);
        panel.SetClearCacheVisible(true);
        DownloadManager.Current.ClearQueues();
        ClientLog.Error("{0} {1}", text, advice);
        if (!Application.BatchMode)
            return;

        // A masked package prints none of its log.
        if (!EngineLog.PrintsLines)
            Console.Error.WriteLine($"{text} {advice}");
        Application.Quit(FailureCode);
    }
}
