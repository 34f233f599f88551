using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Column plus three times row, from the upper left.</summary>
public enum TextAnchor
{
    UpperLeft = 0,
    UpperCentre = 1,
    UpperRight = 2,
    MiddleLeft = 3,
    MiddleCentre = 4,
    MiddleRight = 5,
    LowerLeft = 6,
    LowerCentre = 7,
    LowerRight = 8,
}

internal static class TextAnchors
{
    /// <summary>0 at the left and at the top, 0.5 in the middle, 1 at the right and at the bottom.</summary>
    public static Vector2 Fractions(this TextAnchor anchor)
    {
        var code = (int)anchor is >= 0 and <= 8 ? (int)anchor : 0;
        return new Vector2(code % 3, code / 3) * 0.5f;
    }
}
