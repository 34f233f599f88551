namespace Kelmo.Engine;

/// <summary>One key or one typed character, for controls that handle keys by themselves.</summary>
public sealed class GuiEvent
{
    public KeyCode Key { get; init; }

    /// <summary>0 for keys that type nothing.</summary>
    public char Character { get; init; }

    public bool Shift { get; init; }

    public bool Control { get; init; }
}
