namespace Kelmo;

/// <summary>Waits for the loading screen.</summary>
internal sealed class UpdateStartState(UpdateFlow flow) : UpdateState
{
    public override void OnUpdate(MachineState state, float time)
    {
        if (UILoadPanel.Current.IsBuilt)
            flow.GotoLocalVersion();
    }

    protected override void Enter()
    {
        UILoadPanel.Current.LeaveToUpdate();
        UILoadPanel.Current.IsProgressComplete = false;
    }
}
