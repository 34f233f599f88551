namespace Kelmo.Engine;

/// <summary>What an animator can play: states in layers, and the parameters that steer them.</summary>
public sealed class Controller : EngineObject
{
    public Controller(ParameterInfo[] parameters, ControllerLayer[] layers)
    {
        foreach (var layer in layers)
            if (layer.States.Length == 0)
                throw new ArgumentException($"layer {layer.Name} has no state");
        (Parameters, Layers) = (parameters, layers);
        var states = layers.SelectMany(static layer => layer.States);
        Clips = [.. states.Select(static state => state.Clip).OfType<AnimationClip>().Distinct()];
        foreach (var clip in Clips)
            Layout.PlacesOf(clip);
    }

    public ParameterInfo[] Parameters { get; }

    public ControllerLayer[] Layers { get; }

    /// <summary>Each once, in the order of the states.</summary>
    public AnimationClip[] Clips { get; }

    /// <summary>Shared by all animators that play this controller.</summary>
    internal PoseLayout Layout { get; } = new();

    /// <summary>Names that were asked for in vain and have been reported.</summary>
    internal HashSet<int> Missed { get; } = [];
}
