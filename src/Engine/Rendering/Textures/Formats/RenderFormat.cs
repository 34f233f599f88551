namespace Kelmo.Engine;

/// <summary>Formats that cameras draw into.</summary>
public enum RenderFormat
{
    Default = 0,
    Argb32 = 1,
    ArgbHalf = 2,
    Rgb111110Float = 3,
    RFloat = 4,
    Depth = 5,
    ArgbFloat = 6,
    R8 = 7,
    Rgb565 = 8,
}
