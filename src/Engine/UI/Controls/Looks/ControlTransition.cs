/*
 * Picks how a control shows its state, and names the states shown.
 */
namespace Kelmo.Engine;

public enum ControlTransition
{
    None = 0,
    ColourTint = 1,
    SpriteSwap = 2,
    Animation = 3,
}

internal enum ControlLook
{
    Normal,
    Highlighted,
    Pressed,
    Selected,
    Disabled,
}
