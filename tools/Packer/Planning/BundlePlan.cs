namespace Kelmo.Packer;

/// <summary>Which bundle each source file goes into. Everything without a bundle is copied as it is.</summary>
internal static class BundlePlan
{
    public const string ModelClips = "_anim";
    public const string SceneConfig = "_config";

    /// <summary>Folders whose files all go into one bundle.</summary>
    static readonly (string Folder, string Bundle)[] Shared =
    [
        ("shader/", "shaders"),
        ("material/", "common"),
        ("texture/", "common"),
        ("prop/", "props"),
        ("ui/loading_tex/", "ui/loading_tex"),
    ];

    /// <summary>Folders in which each folder is a bundle, together with the file of its name beside it.</summary>
    static readonly string[] ByFolder = ["ui/atlas/", "ui/texture/", "scene/", "weather/"];

    /// <summary>Folders in which each file is a bundle.</summary>
    static readonly string[] ByFile = ["model/", "effect/", "ui/view/", "ui/font/", "sound/"];

    /// <summary>Bundles in which the game looks for a picture, a sound or a font by its name alone.</summary>
    static readonly string[] Searched = ["ui/texture/", "ui/loading_tex", "ui/font/", "sound/"];

    public static string? BundleOf(string path)
    {
        foreach (var (folder, bundle) in Shared)
            if (path.StartsWith(folder, StringComparison.Ordinal))
                return bundle;
        foreach (var folder in ByFolder)
        {
            if (!path.StartsWith(folder, StringComparison.Ordinal))
                continue;
            var name = path[folder.Length..].Split('/')[0];
            return path.EndsWith(".map.txt", StringComparison.Ordinal)
                ? folder + name.Split('.')[0] + SceneConfig
                : folder + WithoutExtension(name);
        }

        if (path == "ui/loading.json"
            || Array.Exists(ByFile, folder => path.StartsWith(folder, StringComparison.Ordinal)))
            return path.StartsWith("sound/", StringComparison.Ordinal) ? WithoutExtension(path).ToLowerInvariant()
                : MotionFile.IsClip(path) || MotionFile.IsController(path) ? path[..path.IndexOf('.')]
                : WithoutExtension(path);
        return null;
    }

    /// <summary>Of a file of the output; null when it is no bundle.</summary>
    public static string? NameOf(string path) => path.EndsWith(PackageLayout.BundleExtension, StringComparison.Ordinal)
        && path.StartsWith(PackageLayout.ResourceRoot + "/", StringComparison.Ordinal)
        ? path[(PackageLayout.ResourceRoot.Length + 1)..^PackageLayout.BundleExtension.Length]
        : null;

    public static bool IsSearched(string bundle) =>
        Array.Exists(Searched, start => bundle.StartsWith(start, StringComparison.Ordinal));

    public static bool IsScene(string path) =>
        path.Split('/') is ["scene", var file] && file.EndsWith(".json", StringComparison.Ordinal) && file.Count('.') == 1;

    /// <summary>Settings of the file whose name they bear: no asset of their own.</summary>
    public static bool IsSideFile(string path) => path.EndsWith(".png.json", StringComparison.Ordinal)
        || path.EndsWith(".jpg.json", StringComparison.Ordinal);

    public static string WithoutExtension(string path) => path[..^Path.GetExtension(path).Length];
}
