/*
 * Names five numbered choices for display, with NONE as the default value.
 */
namespace Kelmo;

/// <summary>For authors alone.</summary>
public enum SpriteShowType
{
    NONE = 0,
    ALL = 1,
    SPRITE = 2,
    ANIMATION = 3,
    EFFECT = 4,
}
