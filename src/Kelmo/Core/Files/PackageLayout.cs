namespace Kelmo;

/// <summary>
/// Where things lie in an installed package, and so on the resource server and in persistent storage: paths from the
/// package's folder. Bundles are named by their path below the resource root, without extension.
/// </summary>
public static class PackageLayout
{
    public const string ResourceRoot = "res";
    public const string BundleExtension = ".ab";

    /// <summary>Masked with <see cref="FixedKeys.PackageText"/>; a plain package has none.</summary>
    public const string DecodingConfig = "decoding.json";
    public const string DecodingOffset = "offset";
    public const string DecodingTextKey = "textKey";
    public const string DecodingBundleKey = "bundleKey";

    /// <summary>Free text for the scripts.</summary>
    public const string LaunchSettings = "launch.txt";

    public const string Settings = "res/settings.lua";
    public const string Switches = "res/switches.lua";
    public const string DebugSwitches = "res/switches_debug.lua";
    public const string LoadingText = "res/loading_text.lua";
    public const string AppVersion = "res/app_version.txt";
    public const string ResVersion = "res/res_version.txt";
    public const string PackageManifest = "res/package_manifest.json";
    public const string ServerManifest = "res/manifest_res.json";
    public const string ServerManifestArchive = "res/manifest_res.zip";
    public const string EffectDependencies = "res/effect_deps.json";
    public const string EffectExtras = "res/effect_extra.json";

    /// <summary>Opened in this order.</summary>
    public static IReadOnlyList<string> ScriptArchives { get; } = ["base", "core", "data", "logic", "ui", "world"];

    public static string ScriptArchive(string name) => $"res/script/{name}.zip";

    /// <summary>Not in packages: archives of all that has changed since a release.</summary>
    public static string UpdateFolder(int release) => $"{UpdateFolders}{release}";

    public const string UpdateFolders = "res/update/";

    public static string Bundle(string name) => $"res/{name}{BundleExtension}";

    public static string EffectTexture(string name) => $"effect/{name}.tex{BundleExtension}";

    /// <summary>A picture that scripts load by name, outside bundles.</summary>
    public static string Image(string name) => $"res/image/{name}.png";

    /// <summary>Stands in for a picture that is missing.</summary>
    public const string DefaultImage = "default";
}
