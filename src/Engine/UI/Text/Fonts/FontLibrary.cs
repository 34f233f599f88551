/*
 * Finds installed font files and opens them as FontFace objects on demand. Search lists the fonts
 * once, Find picks one by name, and Open reads its outlines and remembers the result in Faces. The
 * standard font is also chosen once; ReadAhead starts that on a pool thread, and whoever asks for
 * Standard meanwhile waits for the same result.
 */
namespace Kelmo.Engine;

/// <summary>The fonts installed on the machine. Files are read when a font is first used.</summary>
internal static class FontLibrary
{
    static readonly string[] Favourites = ["WenQuanYi Micro Hei", "DejaVu Sans"];
    static readonly Lazy<List<InstalledFont>> Found = new(Search);
    /// <summary>
    /// Guarded by its own lock. A null value marks a font that could not be read, so it is neither
    /// tried nor reported again.
    /// </summary>
    static readonly Dictionary<(string Path, int Index), FontFace?> Faces = [];
    static readonly Lazy<FontFace?> FoundStandard = new(FindStandard);

    public static IReadOnlyList<InstalledFont> Installed => Found.Value;

    /// <summary>
    /// Draws what a font lacks, and everything when a font is not installed. Null on a machine without fonts.
    /// </summary>
    public static FontFace? Standard => FoundStandard.Value;

    /// <summary>Every game soon shows a text; the standard font is read while the window opens.</summary>
    public static void ReadAhead() => Task.Run(() => Standard);

    /// <summary>
    /// Ignores case. The first font with the name decides: if it cannot be opened the result is
    /// null, and later ones with that name are not tried.
    /// </summary>
    public static FontFace? Find(string name)
    {
        foreach (var font in Installed)
            if (font.Names.Contains(name, StringComparer.OrdinalIgnoreCase))
                return Open(font);
        return null;
    }

    static FontFace? FindStandard()
    {
        // Both queries are lazy, so fonts are opened one at a time and only until one works.
        var standard = Favourites.Select(Find).FirstOrDefault(face => face != null)
            ?? Installed.Select(Open).FirstOrDefault(face => face != null);
        if (standard == null)
            EngineLog.Write(
                "No font is installed: texts stay invisible. On Debian: apt-get install fonts-wqy-microhei",
                LogKind.Warning);
        return standard;
    }

    static FontFace? Open(InstalledFont font)
    {
        // Held while the file is read, so two threads do not load the same font twice; a thread
        // that wants another font waits too.
        lock (Faces)
        {
            if (Faces.TryGetValue((font.Path, font.Index), out var face))
                return face;
            try
            {
                face = FontFace.Read(File.ReadAllBytes(font.Path), font.Index);
            }
            catch (Exception exception)
                when (exception is IOException or AssetFormatException or UnauthorizedAccessException)
            {
                EngineLog.Write($"The font {font.Path} cannot be used: {exception.Message}", LogKind.Warning);
            }

            // Reached after a failure as well, with face still null from the failed lookup.
            Faces[(font.Path, font.Index)] = face;
            return face;
        }
    }

    static List<InstalledFont> Search()
    {
        var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        string[] folders =
        [
            "/usr/share/fonts", "/usr/local/share/fonts",
            Path.Combine(home, ".fonts"), Path.Combine(home, ".local/share/fonts"),
            Environment.GetFolderPath(Environment.SpecialFolder.Fonts),
        ];
        var options = new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true };
        // Folders that do not exist drop out here. Sorting by path keeps the order independent of
        // the file system, which matters because Find and FindStandard take the first match.
        return folders.Where(Directory.Exists).Distinct()
            .SelectMany(folder => Directory.EnumerateFiles(folder, "*", options))
            .Where(path => Path.GetExtension(path).ToLowerInvariant() is ".ttf" or ".ttc" or ".otf")
            .Order(StringComparer.Ordinal)
            .SelectMany(InstalledFont.Read)
            .ToList();
    }
}
