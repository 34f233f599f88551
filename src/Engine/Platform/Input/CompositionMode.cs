namespace Kelmo.Engine;

/// <summary>When an input method may compose text.</summary>
public enum CompositionMode
{
    Auto = 0,
    On = 1,
    Off = 2,
}
