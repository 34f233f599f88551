using Kelmo.Engine;
using StbImageSharp;

namespace Kelmo.Packer;

/// <summary>Reads PNG and JPEG files. Settings may stand beside one: smooth, repeat, mips; in an atlas border and
/// pivot.</summary>
internal static class PictureFile
{
    static readonly string[] Known = ["smooth", "repeat", "mips", "border", "pivot"];

    public static TextureData Read(SourceReader sources, string path)
    {
        var pixels = Pixels(path, sources.Bytes(path), out var width, out var height);
        var isFlat = path.StartsWith("ui/", StringComparison.Ordinal);
        var (isSmooth, repeats, hasMips) = (true, !isFlat, !isFlat);
        if (Settings(sources, path) is { } settings)
        {
            isSmooth = settings.Find("smooth")?.Bool() ?? isSmooth;
            repeats = settings.Find("repeat")?.Bool() ?? repeats;
            hasMips = settings.Find("mips")?.Bool() ?? hasMips;
        }

        return new TextureData(width, height, pixels) { IsSmooth = isSmooth, Repeats = repeats, HasMips = hasMips };
    }

    /// <summary>None when nothing stands beside the picture.</summary>
    public static SourceValue? Settings(SourceReader sources, string path)
    {
        if (!sources.Has(path + ".json"))
            return null;
        var settings = sources.Json(path + ".json");
        settings.CheckMembers("a picture", Known);
        return settings;
    }

    /// <summary>The bottom row first.</summary>
    public static byte[] Pixels(string path, byte[] bytes, out int width, out int height)
    {
        ImageResult picture;
        try
        {
            picture = ImageResult.FromMemory(bytes, ColorComponents.RedGreenBlueAlpha);
        }
        catch (Exception exception) when (exception is not OutOfMemoryException)
        {
            throw new SourceException(path, 0, $"no picture: {exception.Message}");
        }

        (width, height) = (picture.Width, picture.Height);
        if (Math.Max(width, height) > GraphicsDevice.LargestTexture)
            throw new SourceException(path, 0,
                $"{width} x {height} pixels are too many: {GraphicsDevice.LargestTexture} on each side can be shown");
        var pixels = new byte[picture.Data.Length];
        var row = width * 4;
        for (var y = 0; y < height; y++)
            picture.Data.AsSpan(y * row, row).CopyTo(pixels.AsSpan((height - 1 - y) * row));
        return pixels;
    }
}
