namespace Kelmo.Engine;

public enum FullScreenMode
{
    Windowed = 0,

    /// <summary>Covers the display in the display's own mode.</summary>
    Borderless = 1,
}
