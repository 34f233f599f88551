namespace Kelmo.Engine;

public enum ScrollMovement
{
    Free = 0,

    /// <summary>The content may leave its bounds and springs back.</summary>
    Elastic = 1,
    Clamped = 2,
}

public enum ScrollbarVisibility
{
    Always = 0,

    /// <summary>Hidden while there is nothing to scroll.</summary>
    WhenNeeded = 1,

    /// <summary>Then the viewport takes its place.</summary>
    WhenNeededWithRoom = 2,
}
