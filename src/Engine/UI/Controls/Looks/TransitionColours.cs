/*
 * Holds one tint for each look, a factor that the chosen tint is multiplied by, and the length of
 * the fade. A default value has a factor of zero, so start from Standard.
 */
namespace Kelmo.Engine;

/// <summary>Tints for the looks of a control. The fade takes seconds.</summary>
public record struct TransitionColours
{
    public Colour Normal;
    public Colour Highlighted;
    public Colour Pressed;
    public Colour Selected;
    public Colour Disabled;
    public float Multiplier;
    public float FadeDuration;

    public static TransitionColours Standard => new()
    {
        Normal = Colour.White,
        Highlighted = new Colour(0.96f, 0.96f, 0.96f),
        Pressed = new Colour(0.78f, 0.78f, 0.78f),
        Selected = new Colour(0.96f, 0.96f, 0.96f),
        Disabled = new Colour(0.78f, 0.78f, 0.78f, 0.5f),
        Multiplier = 1,
        FadeDuration = 0.1f,
    };
}
