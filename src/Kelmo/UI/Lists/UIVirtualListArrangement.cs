namespace Kelmo;

public enum UIVirtualListArrangement
{
    /// <summary>Lines are columns, and the list scrolls sideways.</summary>
    Horizontal = 0,

    /// <summary>Lines are rows, and the list scrolls up and down.</summary>
    Vertical = 1,
}
