namespace Kelmo.Engine;

/// <summary>Listeners to a click. They may add and remove each other while it is invoked.</summary>
public class ClickEvent
{
    Action? listeners;

    public void AddListener(Action? listener) => listeners += listener;

    public void RemoveListener(Action? listener) => listeners -= listener;

    public void RemoveAllListeners() => listeners = null;

    /// <summary>A listener that fails is logged and does not stop the others.</summary>
    public void Invoke() => Guard.Tell(listeners);
}
