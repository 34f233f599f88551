namespace Kelmo.Engine;

/// <summary>How a sound fades with the distance.</summary>
public enum AudioRollOff
{
    /// <summary>Half as loud at twice the distance, and no softer beyond the farthest one.</summary>
    Natural = 0,

    /// <summary>Evenly down to silence at the farthest distance.</summary>
    Linear = 1,
}
