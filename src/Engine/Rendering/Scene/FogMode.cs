namespace Kelmo.Engine;

/// <summary>How fog thickens with the distance.</summary>
public enum FogMode
{
    Linear = 0,
    Exponential = 1,
    ExponentialSquared = 2,
}
