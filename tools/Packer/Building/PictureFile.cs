using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Reads PNG and JPEG files. Settings may stand beside one: smooth, repeat, mips, readable; in an atlas
/// readable, border and pivot.</summary>
internal static class PictureFile
{
    /// <summary>How often its pixels lie in memory at once: decoded, turned round, packed.</summary>
    const int Copies = 5;

    static readonly string[] Known = ["smooth", "repeat", "mips", "readable", "border", "pivot"];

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
            IsReadable = IsReadable(sources, path),
        };
    }

    /// <summary>As much as it takes to turn the largest of some pictures into a bundle.</summary>
    public static long MemoryFor(IEnumerable<string> paths, SourceFolder folder) => paths
        .Where(static path => Path.GetExtension(path) is ".png" or ".jpg" && !BundlePlan.IsSideFile(path))
        .Select(path => Engine.PictureFile.SizeOf(folder.Read(path).Bytes) * Copies).DefaultIfEmpty().Max();

    public static bool IsReadable(SourceReader sources, string path) =>
        Settings(sources, path)?.Find("readable")?.Bool() ?? false;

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
        var bytes = sources.Bytes(path);
        CutFile.Check(path, bytes, sources);
        try
        {
            return Engine.PictureFile.Read(bytes, GraphicsDevice.LargestTexture);
        }
        catch (AssetFormatException exception)
        {
            var isPicture = Engine.PictureFile.SizeOf(bytes) > 0;
            throw new SourceException(path, 0, exception.Message + (isPicture ? "" : "; save it as PNG or JPEG"));
        }
    }
}
