namespace Kelmo;

/// <summary>Says what went wrong. The update begins again when the player comes back to the window.</summary>
internal sealed class UpdateErrorState : UpdateState
{
    UpdateErrorCode code;

    public void SetCode(UpdateErrorCode value) => code = value;

    protected override void Enter()
    {
        var text = LoadingText.OfError(code);
        UILoadPanel.Instance.NotifyLoadingVisible(false);
        UILoadPanel.Instance.SetStatusText(
            code == UpdateErrorCode.LS_USER_CANCEL_UPDATE ? text : $"{text} {LoadingText.ErrorCode} {(int)code}");
        ResourceIndexManager.CurrentInstance.ClearQueues();
    }
}
