namespace Kelmo.Engine;

public enum NavigationMode
{
    None = 0,
    Horizontal = 1,
    Vertical = 2,
    Automatic = 3,
    Explicit = 4,
}

/// <summary>Where keys lead from a control. The four neighbours count in the explicit mode only.</summary>
public record struct NavigationSettings
{
    public NavigationMode Mode;

    /// <summary>At an edge the search goes on from the opposite one.</summary>
    public bool WrapAround;
    public Selectable? Up;
    public Selectable? Down;
    public Selectable? Left;
    public Selectable? Right;
}
