namespace Kelmo.Engine;

/// <summary>An event of one event system: selection, submit, cancel.</summary>
public class UiEvent(EventSystem? eventSystem) : UiEventBase
{
    public InputModule? InputModule => System.CurrentModule;

    /// <summary>Writing it selects the object, with this event as the reason.</summary>
    public SceneObject? SelectedObject
    {
        get => System.SelectedObject;
        set => System.Select(value, this);
    }

    EventSystem System => eventSystem ?? throw new InvalidOperationException("the event belongs to no event system");
}
