namespace Kelmo.Engine;

/// <summary>Kept with a target; colours are never converted.</summary>
public enum ColourSpace
{
    Default = 0,
    Linear = 1,
    Gamma = 2,
}
