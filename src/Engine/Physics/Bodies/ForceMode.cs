namespace Kelmo.Engine;

/// <summary>What the numbers of a force mean.</summary>
public enum ForceMode
{
    /// <summary>Newton, until the next fixed step has passed.</summary>
    Force = 0,

    /// <summary>The same for every mass, until the next fixed step has passed.</summary>
    Acceleration = 1,

    /// <summary>A blow: velocity times mass, at once.</summary>
    Impulse = 2,

    /// <summary>The same blow for every mass.</summary>
    VelocityChange = 3,
}
