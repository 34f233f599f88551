namespace Kelmo.Engine;

/// <summary>Pictures for the looks of a control; the normal one is the image's own.</summary>
public record struct TransitionSprites
{
    public Sprite? Highlighted;
    public Sprite? Pressed;
    public Sprite? Selected;
    public Sprite? Disabled;
}
