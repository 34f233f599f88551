namespace Kelmo.Engine;

/// <summary>Which new tweens play without being told to.</summary>
[Flags]
public enum TweenAutoPlay
{
    None = 0,
    Sequences = 1,
    Tweeners = 2,
    All = Sequences | Tweeners,
}
