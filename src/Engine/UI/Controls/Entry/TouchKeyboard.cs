namespace Kelmo.Engine;

/// <summary>A keyboard on the screen. Desktops have none.</summary>
public sealed class TouchKeyboard
{
    TouchKeyboard()
    {
    }
}
