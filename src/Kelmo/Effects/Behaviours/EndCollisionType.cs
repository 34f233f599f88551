namespace Kelmo;

/// <summary>What ends a part of an effect besides its lifetime.</summary>
public enum EndCollisionType
{
    NONE = 0,

    /// <summary>It touches something.</summary>
    COLLISION = 1,

    /// <summary>It has fallen to some height in the world.</summary>
    WORLD_Y = 2,
}
