namespace Kelmo.Engine;

/// <summary>What becomes of a sequence when a tween inside it fails.</summary>
public enum TweenNestedFailure
{
    KeepSequence = 0,
    KillSequence = 1,
}
