namespace Kelmo.Engine;

/// <summary>What stands in the place of characters that are still to be typed.</summary>
public enum TextScramble
{
    None = 0,
    Any = 1,
    UpperCase = 2,
    LowerCase = 3,
    Digits = 4,

    /// <summary>Characters given with the tween.</summary>
    Given = 5,
}
