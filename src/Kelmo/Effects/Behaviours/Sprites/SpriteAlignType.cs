namespace Kelmo;

/// <summary>Which point of a sprite lies on its object.</summary>
public enum SpriteAlignType
{
    TOP = 0,
    CENTER = 1,
    BOTTOM = 2,
    LEFTCENTER = 3,
    RIGHTCENTER = 4,
}
