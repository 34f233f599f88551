using Kelmo.Engine;

namespace UILib;

/// <summary>A toggle whose clicks may go to a listener that decides, in place of switching it.</summary>
public class Toggle : Kelmo.Engine.Toggle
{
    ValueEvent<bool>? clickEvent;

    /// <summary>Listeners hear every click, with the state as it stays, whatever the button and the group.</summary>
    public override void OnPointerClick(PointerEvent? pointer)
    {
        if (clickEvent == null)
            base.OnPointerClick(pointer);
        else
            clickEvent.Invoke(IsOn);
    }

    public void AddClickListener(Action<bool>? listener)
    {
        clickEvent ??= new ValueEvent<bool>();
        clickEvent.AddListener(listener);
    }

    /// <summary>Clicks switch the toggle again.</summary>
    public void RemoveClickListeners() => clickEvent = null;
}
