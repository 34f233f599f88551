namespace Kelmo;

/// <summary>The order of a sprite's frames.</summary>
public enum SpritePlayMode
{
    DEFAULT = 0,

    /// <summary>The last one first.</summary>
    INVERSE = 1,

    /// <summary>There and back.</summary>
    PINGPONG = 2,

    /// <summary>One by chance, which stays.</summary>
    RANDOM = 3,

    /// <summary>The chosen one.</summary>
    SELECT = 4,
}
