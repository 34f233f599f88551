namespace Kelmo.Engine;

/// <summary>Size of a screen in pixels and its refresh rate in hertz.</summary>
public struct Resolution
{
    public int Width;
    public int Height;
    public int RefreshRate;

    public readonly string ToText() => $"{Width} x {Height}, {RefreshRate} Hz";

    public override readonly string ToString() => ToText();
}
