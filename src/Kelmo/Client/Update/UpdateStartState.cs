namespace Kelmo;

/// <summary>Waits for the loading screen, and opens the resource index if there was no room for it before.</summary>
internal sealed class UpdateStartState(UpdateFlow flow) : UpdateState
{
    public override void OnUpdate(MachineState state, float time)
    {
        if (!UILoadPanel.Current.IsBuilt)
            return;
        if (ResourceIndexManager.Current.IsOpen || Client.OpenResourceIndex())
            flow.GotoLocalVersion();
        else
            flow.Fail(UpdateErrorCode.LS_FILE_RELEASE_FAILED);
    }

    protected override void Enter()
    {
        UILoadPanel.Current.LeaveToUpdate();
        UILoadPanel.Current.IsProgressComplete = false;
    }
}
