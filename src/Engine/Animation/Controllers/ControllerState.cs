namespace Kelmo.Engine;

/// <summary>One thing that a layer can play.</summary>
/// <param name="clip">None leaves everything as the layers below have it.</param>
public sealed class ControllerState(string name, AnimationClip? clip)
{
    public string Name => name;

    public AnimationClip? Clip => clip.OrNull();

    public float Speed { get; init; } = 1;

    /// <summary>While this parameter is on, the state repeats. Without one, the clip decides.</summary>
    public string? LoopParameter
    {
        get;
        init
        {
            field = value;
            LoopHash = value == null ? 0 : Animator.HashOf(value);
        }
    }

    internal int Hash { get; } = Animator.HashOf(name);

    internal int LoopHash { get; private init; }

    /// <summary>Seconds. A single moment counts as one second, so that its end comes too.</summary>
    internal float Length => Clip is { Length: > 0 } played ? played.Length : 1;
}
