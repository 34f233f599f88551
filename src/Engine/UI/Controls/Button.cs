/*
 * Turns a left click or a submit into a call of the listeners, provided the button is active and
 * interactable. A submit also shows the pressed look for one fade duration, through a routine.
 */
using System.Collections;

namespace Kelmo.Engine;

/// <summary>Tells its listeners of clicks.</summary>
public class Button : Selectable, IClickHandler, ISubmitHandler
{
    public virtual void OnPointerClick(PointerEvent? pointer)
    {
        if (PointerEvent.IsLeft(pointer))
            Click();
    }

    /// <summary>A key counts as a click, and shows as one.</summary>
    public virtual void OnSubmit(UiEvent? submit)
    {
        Click();
        // Asked again, since a listener may just have switched the button off.
        if (!IsActive() || !IsInteractable())
            return;
        Show(ControlLook.Pressed, false);
        StartRoutine(LetGo());
    }

    public ClickEvent? Clicked { get; set; } = new();

    void Click()
    {
        if (IsActive() && IsInteractable())
            Clicked?.Invoke();
    }

    IEnumerator LetGo()
    {
        var until = Runtime.Current.Clock.UnscaledTime + Colours.FadeDuration;
        while (Runtime.Current.Clock.UnscaledTime < until)
            yield return null;
        ShowState(false);
    }
}
