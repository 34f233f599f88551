using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Reads PNG and JPEG files. Settings may stand beside one: smooth, repeat, mips; in an atlas border and
/// pivot.</summary>
internal static class PictureFile
{
    static readonly string[] Known = ["smooth", "repeat", "mips", "border", "pivot"];

    public static TextureData Read(SourceReader sources, string path)
    {
        var picture = Pixels(sources, path);
        var isFlat = path.StartsWith("ui/", StringComparison.Ordinal);
        var (isSmooth, repeats, hasMips) = (true, !isFlat, !isFlat);
        if (Settings(sources, path) is { } settings)
        {
            isSmooth = settings.Find("smooth")?.Bool() ?? isSmooth;
            repeats = settings.Find("repeat")?.Bool() ?? repeats;
            hasMips = settings.Find("mips")?.Bool() ?? hasMips;
        }

        return new TextureData(picture.Width, picture.Height, picture.Bytes)
        {
            IsSmooth = isSmooth,
            Repeats = repeats,
            HasMips = hasMips,
        };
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

    public static Picture Pixels(SourceReader sources, string path)
    {
        try
        {
            return Engine.PictureFile.Read(sources.Bytes(path), GraphicsDevice.LargestTexture);
        }
        catch (AssetFormatException exception)
        {
            throw new SourceException(path, 0, exception.Message);
        }
    }
}
