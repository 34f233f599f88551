using Kelmo.Lua;

namespace Kelmo;

/// <summary>One state of a <see cref="StateMachine"/>.</summary>
public sealed class MachineState
{
    readonly StateMachine machine;
    readonly List<ushort> allowedTargetIds = [];
    readonly List<string> allowedTargetNames = [];
    StateListener? listener;
    uint flags = uint.MaxValue;
    bool reenterable;

    internal MachineState(
        StateMachine machine, ushort id, string name, ushort layerId, StateCompositeType kind, ushort parentId)
    {
        this.machine = machine;
        Id = id;
        Name = name;
        LayerId = layerId;
        Kind = kind;
        ParentId = parentId;
    }

    public ushort Id { get; }

    public string Name { get; }

    public StateCompositeType Kind { get; }

    public ushort LayerId { get; }

    /// <summary>A locked state is left only by force or by a go-to.</summary>
    public bool Locked { get; set; }

    internal ushort ParentId { get; }

    /// <summary>Kept when the compose state is left: it is entered with the same sub state again.</summary>
    internal ushort CurrentSubStateId { get; set; } = StateMachine.None;

    internal ushort PreviousSubStateId { get; set; } = StateMachine.None;

    internal List<ushort> SubStateIds { get; } = [];

    internal bool IsLocked => Deepest is { Kind: not StateCompositeType.SCT_COMPOSE, Locked: true };

    MachineState? CurrentSubState =>
        Kind == StateCompositeType.SCT_COMPOSE ? machine.GetState(CurrentSubStateId) : null;

    /// <summary>
    /// The last state of the chain of active ones; a compose state only when it has no current sub state.
    /// </summary>
    MachineState Deepest => CurrentSubState?.Deepest ?? this;

    /// <summary>Takes the place of what the state called before, which is released.</summary>
    public void SetListener(StateListener? next)
    {
        ClearCallbacks();
        listener = next;
    }

    /// <summary>The state owns the functions, any of which may be missing.</summary>
    public void SetLuaFunctions(LuaFunctionRef? enter, LuaFunctionRef? update, LuaFunctionRef? exit) =>
        SetListener(new LuaStateListener(enter, update, exit));

    /// <summary>
    /// The state owns the table, whose OnEnter, OnUpdate and OnExit are called if they are functions.
    /// </summary>
    public void SetLuaTable(LuaTableRef table) => SetListener(new LuaStateListener(table));

    public void ClearCallbacks()
    {
        var released = listener;
        listener = null;
        released?.OnRelease();
    }

    public void AddAllowedTargetId(ushort id) => allowedTargetIds.Add(id);

    public void AddAllowedTargetName(string name) => allowedTargetNames.Add(name);

    public void RemoveAllowedTargetId(ushort id) => allowedTargetIds.Remove(id);

    public void RemoveAllowedTargetName(string name) => allowedTargetNames.Remove(name);

    /// <summary>Whether a transition to this state while it is current leaves and enters it again.</summary>
    public void SetReenterable(bool value) => reenterable = value;

    public void SetFlags(uint mask, bool on) => flags = on ? flags | mask : flags & ~mask;

    public uint ActiveFlags() => Deepest.flags;

    public bool CanReenter() => Deepest is { Kind: StateCompositeType.SCT_COMPOSE } or { reenterable: true };

    /// <summary>Whether the state of that id names this one among its targets; with no such state always.</summary>
    public bool CanEnterFrom(ushort fromId) => machine.GetState(fromId) is not { } from
        || from.LayerId == LayerId
            && (from.allowedTargetIds.Contains(Id) || from.allowedTargetNames.Contains(Name));

    internal void EnterChain()
    {
        listener?.OnEnter(this);
        CurrentSubState?.EnterChain();
    }

    internal void UpdateChain(float time)
    {
        listener?.OnUpdate(this, time);
        CurrentSubState?.UpdateChain(time);
    }

    internal void ExitChain()
    {
        CurrentSubState?.ExitChain();
        listener?.OnExit(this);
    }
}
