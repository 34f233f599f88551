namespace Kelmo.Engine;

/// <summary>
/// States of which one plays at a time, over what the layers before show. The first state plays first.
/// </summary>
public sealed class ControllerLayer(string name, params ControllerState[] states)
{
    public string Name => name;

    public ControllerState[] States => states;

    /// <summary>The first one that is open is taken.</summary>
    public ControllerTransition[] Transitions { get; init; } = [];

    /// <summary>How much the layer covers those before it, 0 to 1. The first layer covers all.</summary>
    public float Weight { get; init; } = 1;

    /// <summary>By name, or by name behind the layer's and a dot.</summary>
    internal ControllerState? Find(int hash)
    {
        foreach (var state in states)
            if (state.Hash == hash)
                return state;
        foreach (var state in states)
            if (PathHash(state) == hash)
                return state;
        return null;
    }

    internal int PathHash(ControllerState state) => Animator.HashOf(name, state.Name);
}
