using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Textures and materials by name, without a count of their users. One that was destroyed, or whose file has given way to
/// another one, makes room for the next.
/// </summary>
public sealed partial class ModelResourceManager
{
    readonly Dictionary<string, Texture2D> imageTextures = new(StringComparer.Ordinal);
    readonly Dictionary<string, Texture2D> bundleTextures = new(StringComparer.Ordinal);
    readonly Dictionary<string, Material> materials = new(StringComparer.Ordinal);

    /// <summary>Made of picture files, or taken from bundles at once; kept for the whole run.</summary>
    public Texture2D? GetImageTexture(string name) => Find(imageTextures, name);

    public void AddImageTexture(string name, Texture2D? texture) => Add(imageTextures, name, texture);

    /// <summary>Loaded for scripts; kept until the scene changes.</summary>
    public Texture2D? GetBundleTexture(string name) => Find(bundleTextures, name);

    public void AddBundleTexture(string name, Texture2D? texture) => Add(bundleTextures, name, texture);

    public Material? GetMaterial(string name) => Find(materials, name);

    public void AddMaterial(string name, Material? material) => Add(materials, name, material);

    public void ClearTextureCache()
    {
        foreach (var texture in bundleTextures.Values)
            EngineObject.DestroyNow(texture, assets: true);
        bundleTextures.Clear();
    }

    static T? Find<T>(Dictionary<string, T> assets, string name) where T : EngineObject =>
        assets.GetValueOrDefault(name).IfCurrent();

    static void Add<T>(Dictionary<string, T> assets, string name, T? asset) where T : EngineObject
    {
        if (asset != null && Find(assets, name) == null)
            assets[name] = asset;
    }
}
