namespace Kelmo.Engine;

/// <summary>How a texture or target stores its pixels.</summary>
public enum GraphicsFormat
{
    Rgba8 = 0,
    Rgb8 = 1,
    Rgb565 = 2,
    R8 = 3,
    Alpha8 = 4,
    RgbaHalf = 5,
    RgbaFloat = 6,
    RFloat = 7,
    R11G11B10Float = 8,
    Depth = 9,
}
