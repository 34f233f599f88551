using Kelmo.Engine;

namespace Kelmo;

/// <summary>Which bundles need which others: the current manifest says so, also after an update.</summary>
sealed class BundleNeeds
{
    const string ManifestName = "manifest";

    static readonly string Folder = ClientPaths.ResourceUrl("");

    BundleManifest? manifest;
    ResourceOrigin? origin;

    public static BundleNeeds Current => ClientParts.Of<BundleNeeds>();

    /// <summary>False when the package does not say.</summary>
    public bool AreKnown => FindManifest() != null;

    /// <summary>Direct and indirect ones, what is needed before what needs it.</summary>
    public string[] Of(string bundle) => FindManifest() is { } present ? present.AllDependencies(bundle) : [];

    /// <summary>Of the bundle with this file: what is taken out of it shows assets of those that it needs.</summary>
    public ResourceOrigin OriginOf(string path)
    {
        var name = path.StartsWith(Folder, StringComparison.Ordinal) ? path[Folder.Length..] : path;
        return new ResourceOrigin(Of(Path.ChangeExtension(name, null)).Select(PathOf).Prepend(path));
    }

    static string PathOf(string bundle) => ClientPaths.ResourceUrl(bundle + PackageLayout.BundleExtension);

    BundleManifest? FindManifest()
    {
        if (origin is { IsCurrent: true })
            return manifest;

        // The manifest itself needs nothing: whoever asks while it is being opened gets that answer.
        (manifest, origin) = (null, new ResourceOrigin(PathOf(ManifestName)));
        var bundle = BundleAssetHelper.Open(ManifestName + PackageLayout.BundleExtension);
        manifest = bundle?.Load<BundleManifest>(ManifestName);
        bundle?.Unload(false);
        return manifest;
    }
}
