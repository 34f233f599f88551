namespace Kelmo;

/// <summary>Whether an animation starts at once or grows out of the one before.</summary>
public enum CrossFadeMode
{
    False = 0,
    True = 1,
    Default = 2,
}
