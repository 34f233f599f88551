/*
 * Translates the formats of pictures and camera targets to those of graphics memory and back, and
 * gives the size of a stored pixel. The methods are plain switches without state, and none of them
 * fails: a value without its own line takes the last one. Rgba32, Argb32 and Default rely on that
 * to become Rgba8.
 */
namespace Kelmo.Engine;

/// <summary>The one table between the formats that callers name and those that graphics memory has.</summary>
internal static class Formats
{
    public static GraphicsFormat Of(TextureFormat format) => format switch
    {
        TextureFormat.Rgb24 => GraphicsFormat.Rgb8,
        TextureFormat.Rgb565 => GraphicsFormat.Rgb565,
        TextureFormat.R8 => GraphicsFormat.R8,
        TextureFormat.Alpha8 => GraphicsFormat.Alpha8,
        TextureFormat.RgbaHalf => GraphicsFormat.RgbaHalf,
        TextureFormat.RgbaFloat => GraphicsFormat.RgbaFloat,
        TextureFormat.RFloat => GraphicsFormat.RFloat,
        _ => GraphicsFormat.Rgba8,
    };

    public static GraphicsFormat Of(RenderFormat format) => format switch
    {
        RenderFormat.ArgbHalf => GraphicsFormat.RgbaHalf,
        RenderFormat.Rgb111110Float => GraphicsFormat.R11G11B10Float,
        RenderFormat.RFloat => GraphicsFormat.RFloat,
        RenderFormat.Depth => GraphicsFormat.Depth,
        RenderFormat.ArgbFloat => GraphicsFormat.RgbaFloat,
        RenderFormat.R8 => GraphicsFormat.R8,
        RenderFormat.Rgb565 => GraphicsFormat.Rgb565,
        _ => GraphicsFormat.Rgba8,
    };

    /// <summary>
    /// Depth and R11G11B10Float have no counterpart in TextureFormat, so they give Rgba32, as Rgba8
    /// does.
    /// </summary>
    public static TextureFormat Readable(GraphicsFormat format) => format switch
    {
        GraphicsFormat.Rgb8 => TextureFormat.Rgb24,
        GraphicsFormat.Rgb565 => TextureFormat.Rgb565,
        GraphicsFormat.R8 => TextureFormat.R8,
        GraphicsFormat.Alpha8 => TextureFormat.Alpha8,
        GraphicsFormat.RgbaHalf => TextureFormat.RgbaHalf,
        GraphicsFormat.RgbaFloat => TextureFormat.RgbaFloat,
        GraphicsFormat.RFloat => TextureFormat.RFloat,
        _ => TextureFormat.Rgba32,
    };

    /// <summary>
    /// A round trip can change the name: Argb32 becomes Rgba8 and returns as Default. Rgb8 and
    /// Alpha8 also give Default.
    /// </summary>
    public static RenderFormat Drawable(GraphicsFormat format) => format switch
    {
        GraphicsFormat.RgbaHalf => RenderFormat.ArgbHalf,
        GraphicsFormat.R11G11B10Float => RenderFormat.Rgb111110Float,
        GraphicsFormat.RFloat => RenderFormat.RFloat,
        GraphicsFormat.Depth => RenderFormat.Depth,
        GraphicsFormat.RgbaFloat => RenderFormat.ArgbFloat,
        GraphicsFormat.R8 => RenderFormat.R8,
        GraphicsFormat.Rgb565 => RenderFormat.Rgb565,
        _ => RenderFormat.Default,
    };

    /// <summary>
    /// The last line covers Rgba8, RFloat, R11G11B10Float and Depth. A new format of another size
    /// needs its own line, and one that TextureFormat shares must agree with Picture.BytesPerPixel.
    /// </summary>
    public static int BytesPerPixel(GraphicsFormat format) => format switch
    {
        GraphicsFormat.Rgb8 => 3,
        GraphicsFormat.Rgb565 => 2,
        GraphicsFormat.R8 or GraphicsFormat.Alpha8 => 1,
        GraphicsFormat.RgbaHalf => 8,
        GraphicsFormat.RgbaFloat => 16,
        _ => 4,
    };
}
