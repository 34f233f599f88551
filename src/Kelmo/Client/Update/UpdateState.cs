namespace Kelmo;

/// <summary>
/// A state of the <see cref="UpdateFlow"/>. Its first frame comes after the one in which it was entered.
/// </summary>
internal abstract class UpdateState : StateListener
{
    public sealed override void OnEnter(MachineState state)
    {
        ClientLog.Info("{0} begins", state.Name);
        Enter();
    }

    public sealed override void OnExit(MachineState state)
    {
        ClientLog.Info("{0} ends", state.Name);
        Exit();
    }

    protected virtual void Enter()
    {
    }

    protected virtual void Exit()
    {
    }
}
