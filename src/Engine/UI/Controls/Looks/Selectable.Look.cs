/*
 * Turns the state flags of a control into one look, and shows it by a tint, another sprite or an
 * animator trigger. ShowState takes the look from the flags and passes it to Show, which acts by
 * the transition that is set. ClearLook takes a tint or sprite off again.
 */
namespace Kelmo.Engine;

// How a control shows what happens to it.
public partial class Selectable
{
    /// <summary>
    /// The first match wins: a disabled control that is pressed looks disabled, and a selected one
    /// under the pointer looks selected, not highlighted.
    /// </summary>
    ControlLook Look => !IsInteractable() ? ControlLook.Disabled
        : isPointerDown ? ControlLook.Pressed
        : isSelected ? ControlLook.Selected
        : isPointerInside ? ControlLook.Highlighted
        : ControlLook.Normal;

    private protected void ShowState(bool atOnce)
    {
        if (IsActive())
            Show(Look, atOnce);
    }

    private protected void Show(ControlLook look, bool atOnce)
    {
        switch (transition)
        {
            case ControlTransition.ColourTint:
                var duration = atOnce ? 0 : colours.FadeDuration;
                targetGraphic.OrNull()?.FadeColour(ColourOf(look) * colours.Multiplier, duration, true, true);
                break;
            // Without an image no case matches, and nothing is shown. The normal look gives null,
            // which lifts the override.
            case ControlTransition.SpriteSwap when Image.OrNull() is { } image:
                image.OverrideSprite = SpriteOf(look);
                break;
            case ControlTransition.Animation
                when Animator is { IsRunning: true } animator && animationTriggers is { } triggers:
                foreach (var other in Enum.GetValues<ControlLook>())
                    animator.ResetTrigger(TriggerOf(triggers, other));
                // The triggers have been reset just before, so that one still waiting from a
                // former look cannot fire after this one.
                animator.SetTrigger(TriggerOf(triggers, look));
                break;
        }
    }

    static string TriggerOf(AnimationTriggers triggers, ControlLook look) => look switch
    {
        ControlLook.Highlighted => triggers.Highlighted,
        ControlLook.Pressed => triggers.Pressed,
        ControlLook.Selected => triggers.Selected,
        ControlLook.Disabled => triggers.Disabled,
        _ => triggers.Normal,
    };

    /// <summary>
    /// An animator is left in the state it has.
    /// </summary>
    void ClearLook()
    {
        if (transition == ControlTransition.ColourTint)
            targetGraphic.OrNull()?.FadeColour(Colour.White, 0, true, true);
        else if (transition == ControlTransition.SpriteSwap && Image.OrNull() is { } image)
            image.OverrideSprite = null;
    }

    Colour ColourOf(ControlLook look) => look switch
    {
        ControlLook.Highlighted => colours.Highlighted,
        ControlLook.Pressed => colours.Pressed,
        ControlLook.Selected => colours.Selected,
        ControlLook.Disabled => colours.Disabled,
        _ => colours.Normal,
    };

    Sprite? SpriteOf(ControlLook look) => look switch
    {
        ControlLook.Highlighted => sprites.Highlighted,
        ControlLook.Pressed => sprites.Pressed,
        ControlLook.Selected => sprites.Selected,
        ControlLook.Disabled => sprites.Disabled,
        _ => null,
    };
}
