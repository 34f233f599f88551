namespace Kelmo;

/// <summary>
/// States in up to 16 layers, each with at most one current state. Callbacks may call the machine again; their errors
/// reach whoever asked for the transition. Whatever names nothing gives null or false and changes nothing.
/// </summary>
public sealed class StateMachine
{
    /// <summary>The id that stands for no state and no layer.</summary>
    public const ushort None = 0xFFFF;

    public const int MaxLayers = 16;
    public const int MaxStates = 64;

    readonly MachineState?[] states = new MachineState?[MaxStates];
    readonly StateLayer?[] layers = new StateLayer?[MaxLayers];
    readonly Dictionary<string, ushort> stateIds = [];
    readonly Dictionary<string, ushort> layerIds = [];

    // Ids in the order in which they are given out: a freed one waits behind all that were never used.
    readonly List<ushort> freeStateIds = [.. Enumerable.Range(0, MaxStates).Select(id => (ushort)id)];

    /// <summary>The name of a state that was added by its id.</summary>
    public static string DefaultStateName(ushort id) => $"State{id}";

    /// <summary>False when all layers are taken.</summary>
    public bool AddLayer(string name)
    {
        var free = Array.IndexOf(layers, null);
        return free >= 0 && AddLayerWithId((ushort)free, name);
    }

    /// <summary>Takes the place of a layer that already has the id.</summary>
    public bool AddLayerWithId(ushort id, string name)
    {
        if (id >= MaxLayers)
            return false;
        layers[id] = new StateLayer(id, name);
        layerIds[name] = id;
        return true;
    }

    public MachineState? AddState(string name, string layerName) =>
        Add(name, layerName, StateCompositeType.SCT_NORMAL, None);

    public MachineState? AddComposeState(string name, string layerName) =>
        Add(name, layerName, StateCompositeType.SCT_COMPOSE, None);

    public MachineState? AddSubState(string name, string layerName, string parentName) =>
        Add(name, layerName, StateCompositeType.SCT_SUB, GetStateId(parentName));

    public MachineState? AddStateById(ushort id, ushort layerId) =>
        CreateState(id, DefaultStateName(id), layerId, StateCompositeType.SCT_NORMAL, None);

    public MachineState? AddComposeStateById(ushort id, ushort layerId) =>
        CreateState(id, DefaultStateName(id), layerId, StateCompositeType.SCT_COMPOSE, None);

    public MachineState? AddSubStateById(ushort id, ushort layerId, ushort parentId) =>
        CreateState(id, DefaultStateName(id), layerId, StateCompositeType.SCT_SUB, parentId);

    /// <summary>A later state of the same name takes the name over.</summary>
    public MachineState? CreateState(ushort id, string name, ushort layerId, StateCompositeType kind, ushort parentId)
    {
        if (id >= MaxStates || states[id] != null || GetLayer(layerId) == null)
            return null;
        var isSub = kind == StateCompositeType.SCT_SUB;
        if (isSub)
        {
            if (GetState(parentId) is not { Kind: StateCompositeType.SCT_COMPOSE } parent || parent.LayerId != layerId)
                return null;
            parent.SubStateIds.Add(id);
        }

        freeStateIds.Remove(id);
        stateIds[name] = id;
        return states[id] = new MachineState(this, id, name, layerId, kind, isSub ? parentId : None);
    }

    public void RemoveStateByName(string name) => RemoveState(GetStateId(name));

    /// <summary>Leaves the state when it is current, and takes its sub states along.</summary>
    public void RemoveState(ushort id)
    {
        if (GetState(id) is not { } state)
            return;
        var wasCurrent = IsCurrent(id);
        if (wasCurrent)
            state.ExitChain();
        if (states[id] != state)
            return; // its exit callback has removed it
        if (GetState(state.ParentId) is { } parent)
        {
            if (parent.CurrentSubStateId == id)
                parent.CurrentSubStateId = parent.PreviousSubStateId = None;
            parent.SubStateIds.Remove(id);
        }
        else if (wasCurrent)
        {
            var layer = layers[state.LayerId]!;
            layer.CurrentStateId = layer.PreviousStateId = None;
        }

        foreach (var subStateId in state.SubStateIds.ToArray())
            RemoveState(subStateId);
        states[id] = null;
        freeStateIds.Add(id);
        if (GetStateId(state.Name) == id)
            stateIds.Remove(state.Name);
        state.ClearCallbacks();
    }

    public bool GotoState(string name) => GotoStateById(GetStateId(name));

    /// <summary>Moves to a state whatever the current one allows.</summary>
    public bool GotoStateById(ushort id)
    {
        if (GetState(id) is not { } target)
            return false;
        if (IsCurrent(id))
            return Reenter(target);
        if (target.Kind == StateCompositeType.SCT_SUB)
            return EnterSubState(target);

        // Recorded first, so that the enter callback may already move on.
        var layer = layers[target.LayerId]!;
        GetState(layer.CurrentStateId)?.ExitChain();
        layer.MoveTo(id);
        target.EnterChain();
        return true;
    }

    public bool ChangeStateByName(string name, bool force) => ChangeState(GetStateId(name), force);

    /// <summary>
    /// Moves to a state that the current one names among its targets. Force overrules a locked state, nothing else.
    /// </summary>
    public bool ChangeState(ushort id, bool force)
    {
        if (GetState(id) is not { } target)
            return false;
        if (IsCurrent(id))
            return Reenter(target);
        var layer = layers[target.LayerId]!;
        var current = GetState(layer.CurrentStateId);
        if (current is { IsLocked: true } && !force)
            return false;
        if (target.Kind == StateCompositeType.SCT_SUB)
        {
            var parent = states[target.ParentId]!;
            var allowed = parent.Id == layer.CurrentStateId
                ? target.CanEnterFrom(parent.CurrentSubStateId)
                : parent.CanEnterFrom(layer.CurrentStateId);
            return allowed && EnterSubState(target);
        }

        if (!target.CanEnterFrom(layer.CurrentStateId))
            return false;
        current?.ExitChain();
        target.EnterChain();
        layer.MoveTo(id);
        return true;
    }

    public void LeaveCurrentState(ushort layerId)
    {
        if (GetLayer(layerId) is not { } layer)
            return;
        layer.PreviousStateId = layer.CurrentStateId;
        GetState(layer.CurrentStateId)?.ExitChain();
        layer.CurrentStateId = None;
    }

    /// <summary>Once a frame, with its time in seconds.</summary>
    public void Update(float time)
    {
        foreach (var layer in layers)
        {
            if (layer != null)
                GetState(layer.CurrentStateId)?.UpdateChain(time);
        }
    }

    public bool IsCurrent(ushort id)
    {
        if (GetState(id) is not { } state)
            return false;
        var layerState = layers[state.LayerId]!.CurrentStateId;
        return state.Kind == StateCompositeType.SCT_SUB
            ? layerState == state.ParentId && states[state.ParentId]!.CurrentSubStateId == id
            : layerState == id;
    }

    public ushort CurrentStateId(ushort layerId) => GetLayer(layerId)?.CurrentStateId ?? None;

    public string? CurrentStateName(string layerName) =>
        GetLayerByName(layerName) is { } layer ? GetState(layer.CurrentStateId)?.Name : null;

    public MachineState? GetState(ushort id) => id < MaxStates ? states[id] : null;

    public MachineState? GetStateByName(string name) => GetState(GetStateId(name));

    public ushort GetStateId(string name) => stateIds.GetValueOrDefault(name, None);

    public StateLayer? GetLayer(ushort id) => id < MaxLayers ? layers[id] : null;

    public StateLayer? GetLayerByName(string name) => GetLayer(layerIds.GetValueOrDefault(name, None));

    MachineState? Add(string name, string layerName, StateCompositeType kind, ushort parentId) =>
        freeStateIds.Count > 0 && layerIds.TryGetValue(layerName, out var layerId)
            ? CreateState(freeStateIds[0], name, layerId, kind, parentId)
            : null;

    static bool Reenter(MachineState target)
    {
        if (!target.CanReenter())
            return false;
        target.ExitChain();
        target.EnterChain();
        return true;
    }

    bool EnterSubState(MachineState target)
    {
        var parent = states[target.ParentId]!;
        var layer = layers[target.LayerId]!;
        if (parent.Id == layer.CurrentStateId)
        {
            GetState(parent.CurrentSubStateId)?.ExitChain();
            parent.PreviousSubStateId = parent.CurrentSubStateId;
            target.EnterChain();
            parent.CurrentSubStateId = target.Id;
            return true;
        }

        parent.PreviousSubStateId = parent.CurrentSubStateId;
        parent.CurrentSubStateId = target.Id;
        GetState(layer.CurrentStateId)?.ExitChain();
        parent.EnterChain();
        layer.MoveTo(parent.Id);
        return true;
    }
}
