namespace Kelmo.Engine;

/// <summary>What an event trigger calls for one kind of event.</summary>
public sealed class TriggerEntry
{
    public EventTriggerKind Kind { get; set; }

    public ValueEvent<UiEvent?>? Callback { get; set; } = new();
}
