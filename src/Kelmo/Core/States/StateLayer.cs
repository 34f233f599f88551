namespace Kelmo;

/// <summary>States of which at most one is current. Layers run side by side.</summary>
public sealed class StateLayer(ushort id, string name)
{
    public ushort Id => id;

    public string Name => name;

    /// <summary>Never a sub state.</summary>
    public ushort CurrentStateId { get; internal set; } = StateMachine.None;

    public ushort PreviousStateId { get; internal set; } = StateMachine.None;

    internal void MoveTo(ushort stateId)
    {
        PreviousStateId = CurrentStateId;
        CurrentStateId = stateId;
    }
}
