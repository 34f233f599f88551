using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Opens bundles wherever the resource index finds them. Only the package masks them or has something before them.
/// </summary>
internal static class BundleFile
{
    /// <summary>
    /// Null when the resource is nowhere or no bundle. The package's copy stands in for a stored one that is damaged, the
    /// server's for one of the package as soon as it is there.
    /// </summary>
    public static Bundle? Open(ResourceLocation location, ResourceOrigin? origin = null)
    {
        if (OpenAt(location, origin) is { } bundle)
            return bundle;
        var index = ResourceIndexManager.Current;
        if (location.Kind == ResourceLocationKind.READ_PERSISTENTDATA)
        {
            index.ForgetDamaged(location.Path);
            if (index.FindPackageEntry(location.Path) != null && OpenPackaged(location.Path) is { } packaged)
                return packaged;
        }

        index.ReplaceDamagedInPackage(location.Path);
        return null;
    }

    /// <summary>The package's copy, whether it is the current one or not. Null when there is none, or it is no bundle.</summary>
    public static Bundle? OpenPackaged(string path) => OpenAt(new ResourceLocation(
        ResourceIndexManager.Current, ClientPaths.NormalizePath(path), ResourceLocationKind.READ_STREAMINGASSETS));

    /// <summary>Opens plain bundles only; a masked one comes out as null.</summary>
    public static BundleRequest? OpenAsync(ResourceLocation location, ResourceOrigin origin) =>
        location.FullPath is { } path ? Bundle.OpenAsync(path, OffsetIn(location), origin) : null;

    static Bundle? OpenAt(ResourceLocation location, ResourceOrigin? origin = null)
    {
        origin ??= BundleNeeds.Current.OriginOf(location.Path);
        if (!location.IsInPackage || ResourceCipherConfig.Current.BundleKey == 0)
            return location.FullPath is { } path ? Bundle.Open(path, OffsetIn(location), origin) : null;
        if (location.Bytes is not { } bytes)
            return null;
        ResourceCipherConfig.Current.DecodeBundleBytes(bytes);
        return Bundle.Open(bytes, origin);
    }

    static long OffsetIn(ResourceLocation location) => location.IsInPackage ? ResourceCipherConfig.Current.BundleOffset : 0;
}
