using System.Runtime.InteropServices;
using Kelmo.Engine;

namespace Kelmo;

// What components of templates refer to in other bundles: the sprite of a pressed button, a texture, a sound.
public sealed partial class UIResManager
{
    /// <summary>How many templates in memory refer to a bundle. Its assets do not go before them.</summary>
    readonly Dictionary<string, int> needed = new(StringComparer.Ordinal);

    static string UrlOf(string bundle) => ClientPaths.ResourceUrl(bundle + PackageLayout.BundleExtension);

    /// <summary>Meanwhile everything that it refers to is open, as far as it is on this machine.</summary>
    object? ReadTemplate(Bundle bundle, string name)
    {
        var opened = BundleNeeds.Current.Of(bundle.Name).Select(OpenNeeded).ToArray();
        var template = bundle.Load(name, typeof(SceneObject));
        Array.ForEach(opened, static needed => needed?.Unload(false));
        return template;
    }

    /// <summary>None when the bundle is open already, or not there: no panel waits for its download.</summary>
    Bundle? OpenNeeded(string name)
    {
        DownloadManager.Current.RequestOnDemand(UrlOf(name), DownloadPriority.DownloadPRI_Layout);
        if (Bundle.IsAnyOpen(name) || BundleFile.Open(ResourceIndexManager.Current.Locate(UrlOf(name))) is not { } bundle)
            return null;
        if (name.StartsWith(UIFolder, StringComparison.Ordinal))
            Share(bundle, name[UIFolder.Length..]);
        return bundle;
    }

    /// <summary>What panels show of a bundle and what templates refer to is in memory once.</summary>
    void Share(Bundle bundle, string bundlePath)
    {
        if (bundlePath.StartsWith(AtlasFolder, StringComparison.Ordinal) && Find(bundlePath) == null
            && Load(bundle, bundlePath[AtlasFolder.Length..], typeof(UILib.UIAtlasHolder), bundlePath) is { } loaded)
        {
            Store(bundlePath, bundlePath, loaded).Retain();
            ReleaseAsset(bundlePath);
        }

        foreach (var cached in cache.Values.Where(cached => cached.BundlePath == bundlePath))
            bundle.Adopt(cached.Asset is UILib.UIAtlasHolder atlas ? [atlas.uiAtlas, .. atlas.spriteArray] : [cached.Asset]);
    }

    void HoldNeeds(UICachedAsset template)
    {
        template.Needs = BundleNeeds.Current.Of(UIFolder + template.BundlePath);
        foreach (var name in template.Needs)
            CollectionsMarshal.GetValueRefOrAddDefault(needed, name, out _)++;
    }

    void ReleaseNeeds(UICachedAsset template)
    {
        foreach (var name in template.Needs)
            if (--CollectionsMarshal.GetValueRefOrNullRef(needed, name) == 0)
                needed.Remove(name);
    }
}
