using Kelmo.Engine;

namespace Kelmo;

// What is in memory, and when it goes.
public sealed partial class UIResManager
{
    const float SecondsBetweenChecks = 1;

    readonly Dictionary<string, UICachedAsset> cache = new(StringComparer.Ordinal);
    readonly Dictionary<string, UIBundleRef> bundles = new(StringComparer.Ordinal);
    readonly HashSet<string> pinned = new(StringComparer.Ordinal);
    readonly List<UICachedAsset> unusedAssets = [];

    /// <summary>
    /// Templates that left the cache while scripts may still copy them: they are found again, not loaded twice.
    /// </summary>
    readonly Dictionary<string, UICachedAsset> handedOut = new(StringComparer.Ordinal);

    float lastCheck;

    /// <summary>Keys of all assets in memory.</summary>
    internal IReadOnlyCollection<string> CachedKeys => cache.Keys;

    internal int BundleCount => bundles.Count;

    public void ReleaseAssets(List<string> keys)
    {
        foreach (var key in keys)
            ReleaseAsset(key);
    }

    /// <summary>Gives back one use. Some seconds after the last one the asset is unloaded.</summary>
    public void ReleaseAsset(string key)
    {
        if (!pinned.Contains(key) && cache.TryGetValue(key, out var cached) && cached.Release(GameClock.RealTime)
            && !unusedAssets.Contains(cached))
            unusedAssets.Add(cached);
    }

    /// <summary>Keeps the asset of a request when its panel wants that, or when there is no panel.</summary>
    public void PinRequestAsset(UIResRequest request)
    {
        if (request.panel is not { KeepsAssets: false })
            PinAsset(request.key);
    }

    /// <summary>The asset stays from now on.</summary>
    public void PinAsset(string key) => pinned.Add(key);

    /// <summary>An atlas that was made here is found like one that was loaded, and stays.</summary>
    internal void AddAtlas(string atlasName, UILib.UIAtlasHolder atlas)
    {
        atlas.BuildIndex();
        PinAsset(Store(AtlasFolder + atlasName, AtlasFolder + atlasName, atlas).Key);
    }

    /// <summary>None as well when its files have given way to others: then it is loaded again.</summary>
    UICachedAsset? Find(string key) => cache.GetValueOrDefault(key) is { } cached && cached.Asset.IfCurrent() != null ? cached : null;

    /// <summary>The same for a bundle.</summary>
    UIBundleRef? FindBundle(string bundlePath)
    {
        if (!bundles.TryGetValue(bundlePath, out var bundle) || bundle.Loader.IsCurrent)
            return bundle;
        bundle.ReleaseAll();
        bundles.Remove(bundlePath);
        return null;
    }

    UICachedAsset? LoadInto(Bundle bundle, string name, Type type, string key, string bundlePath)
    {
        if (handedOut.Remove(key, out var known))
        {
            if (known.Asset.IfCurrent() != null)
            {
                cache.Add(key, known);
                return known;
            }

            ReleaseNeeds(known);
        }

        return Load(bundle, name, type, key) is { } asset ? Store(key, bundlePath, asset) : null;
    }

    UICachedAsset Store(string key, string bundlePath, EngineObject asset)
    {
        if (!cache.TryGetValue(key, out var cached))
            cache.Add(key, cached = new UICachedAsset(key, bundlePath, asset));
        else if (!ReferenceEquals(cached.Asset, asset))
            Replace(cached, asset);
        else
            // Several have waited for a bundle whose files gave way to others meanwhile.
            return cached;

        if (asset is SceneObject)
            HoldNeeds(cached);
        return cached;
    }

    /// <summary>Who shows the asset of before keeps it, and gives it back under the same key.</summary>
    void Replace(UICachedAsset cached, EngineObject asset)
    {
        if (cached.Asset is SceneObject template)
        {
            ReleaseNeeds(cached);
            if (!cached.IsHandedOut)
                DestroyNow(template, true);
        }

        cached.Asset = asset;
    }

    /// <summary>Unloads what nobody has used for long enough, in seconds since the start.</summary>
    internal void Expire(float now)
    {
        for (var i = unusedAssets.Count - 1; i >= 0; i--)
        {
            var cached = unusedAssets[i];
            if (cached.RefCount == 0 && !pinned.Contains(cached.Key))
            {
                if (!cached.IsExpired(now) || needed.ContainsKey(UIFolder + cached.BundlePath))
                    continue;
                Unload(cached);
            }

            unusedAssets.RemoveAt(i);
        }

        ExpireTextures(now);
        foreach (var (path, bundle) in bundles)
            if (bundle.ReleaseIfIdle(now))
                bundles.Remove(path);
    }

    void Unload(UICachedAsset cached)
    {
        cache.Remove(cached.Key);
        switch (cached.Asset)
        {
            case SceneObject _ when cached.IsHandedOut:
                handedOut[cached.Key] = cached;
                break;
            case SceneObject template:
                ReleaseNeeds(cached);
                DestroyNow(template, true);
                break;
            case UILib.UIAtlasHolder atlas:
                foreach (var sprite in atlas.spriteArray)
                    DestroyNow(sprite, true);
                DestroyNow(atlas.uiAtlas, true);
                DestroyNow(atlas, true);
                break;
            case Font { IsDynamic: false } font:
                DestroyNow(font.Material.OrNull()?.MainTexture, true);
                DestroyNow(font.Material, true);
                DestroyNow(font, true);
                break;
            default:
                DestroyNow(cached.Asset, true);
                break;
        }

        if (bundles.TryGetValue(cached.BundlePath, out var bundle) && bundle.Release())
            bundles.Remove(cached.BundlePath);
    }
}
