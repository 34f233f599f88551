using Kelmo.Engine;

namespace Kelmo;

/// <summary>Which bundles need which others: the current manifest says so, also after an update.</summary>
sealed class BundleNeeds
{
    const string ManifestName = "manifest";

    BundleManifest? manifest;
    string? md5;

    public static BundleNeeds Current => ClientParts.Of<BundleNeeds>();

    /// <summary>False when the package does not say.</summary>
    public bool AreKnown => FindManifest() != null;

    /// <summary>Direct and indirect ones, what is needed before what needs it.</summary>
    public string[] Of(string bundle) => FindManifest() is { } present ? present.AllDependencies(bundle) : [];

    BundleManifest? FindManifest()
    {
        const string file = ManifestName + PackageLayout.BundleExtension;
        var present = ResourceIndexManager.Current.GetLocalMd5(ClientPaths.ResourceUrl(file));
        if (md5 == present)
            return manifest;
        var bundle = BundleAssetHelper.LoadBundle(file);
        (manifest, md5) = (bundle?.Load<BundleManifest>(ManifestName), present);
        bundle?.Unload(false);
        return manifest;
    }
}
