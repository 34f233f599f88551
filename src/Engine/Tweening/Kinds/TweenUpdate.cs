namespace Kelmo.Engine;

/// <summary>When a tween advances.</summary>
public enum TweenUpdate
{
    Frame = 0,
    Late = 1,
    Fixed = 2,

    /// <summary>Only by <see cref="TweenManager.ManualUpdate"/>.</summary>
    Manual = 3,
}
