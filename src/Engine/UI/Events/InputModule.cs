namespace Kelmo.Engine;

/// <summary>Turns the player's input into events, once a frame, for the event system on its object.</summary>
public abstract class InputModule : UiComponent
{
    public EventSystem? EventSystem { get; private set; }

    public abstract void Process();

    /// <summary>Whether a pointer is over something that takes hits.</summary>
    public abstract bool IsPointerOver(int pointerId);

    /// <summary>The event system stops: pointers hold nothing any more.</summary>
    internal virtual void LetGo()
    {
    }

    /// <summary>Either of the two may have been there first.</summary>
    internal void FindSystem()
    {
        EventSystem = (EventSystem?)SceneObject.FindComponent(typeof(EventSystem));
        if (EventSystem?.Modules.Contains(this) == false)
            EventSystem.Modules.Add(this);
    }

    protected internal override void OnEnabled() => FindSystem();

    protected internal override void OnDisabled() => EventSystem?.Modules.Remove(this);
}
