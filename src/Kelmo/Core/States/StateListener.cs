namespace Kelmo;

/// <summary>What happens in a state. The base does nothing.</summary>
public class StateListener
{
    public virtual void OnEnter(MachineState state)
    {
    }

    public virtual void OnExit(MachineState state)
    {
    }

    /// <summary>Once a frame, with its time in seconds.</summary>
    public virtual void OnUpdate(MachineState state, float time)
    {
    }

    /// <summary>The state has no more use for this listener.</summary>
    public virtual void OnRelease()
    {
    }
}
