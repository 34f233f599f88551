using Kelmo.Engine;

namespace Kelmo;

/// <summary>Colours as text.</summary>
public static class UIColorUtil
{
    /// <summary>A name, or # with three, four, six or eight hexadecimal digits. White for anything else.</summary>
    public static Colour ParseHtmlColor(string? text) =>
        ColourNames.TryRead(text, out var colour) ? colour : Colour.White;

    /// <summary>Two digits each for red, green, blue and alpha.</summary>
    public static string ToHtmlColor(Colour colour)
    {
        Colour32 bytes = colour;
        return $"{bytes.R:X2}{bytes.G:X2}{bytes.B:X2}{bytes.A:X2}";
    }
}
