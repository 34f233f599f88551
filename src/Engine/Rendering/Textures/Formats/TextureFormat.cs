namespace Kelmo.Engine;

/// <summary>Formats whose pixels the program itself can read and write.</summary>
public enum TextureFormat
{
    Rgba32 = 0,
    Rgb24 = 1,
    Rgb565 = 2,
    R8 = 3,
    Alpha8 = 4,
    RgbaHalf = 5,
    RgbaFloat = 6,
    RFloat = 7,
}
