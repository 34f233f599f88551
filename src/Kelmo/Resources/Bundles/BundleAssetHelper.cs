using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Loads single assets of bundles below the resource root within the call. What cannot be had gives a warning and null.
/// </summary>
public class BundleAssetHelper
{
    /// <summary>The caller unloads it. One that the server has otherwise is fetched on demand, and found by later calls.</summary>
    public static Bundle? LoadBundle(string path)
    {
        SharedBundles.Current.Refresh();
        var bundle = Open(path);
        DownloadManager.Current.RequestOnDemand(ClientPaths.ResourceUrl(path), DownloadPriority.DownloadPRI_High);
        return bundle;
    }

    /// <summary>The object that bears the name of the bundle's file.</summary>
    public static SceneObject? LoadObjectAsset(string path)
    {
        if (string.IsNullOrEmpty(path) || LoadBundle(path) is not { } bundle)
            return null;
        UnloadDeferred(bundle);
        return bundle.Load<SceneObject>(Path.GetFileNameWithoutExtension(path));
    }

    public static Texture2D? LoadTexture(string path)
    {
        var cache = ModelResourceManager.Current;
        if (cache.GetImageTexture(path) is { } known)
            return known;
        if (LoadBundle(path) is not { } bundle)
            return null;
        UnloadDeferred(bundle);
        var texture = bundle.LoadMain(typeof(Texture2D)) as Texture2D;
        cache.AddImageTexture(path, texture);
        return texture;
    }

    /// <summary>Decodes a picture file, or another one when there is none of that name.</summary>
    public static Texture2D? LoadImageTexture(
        string imageName, bool alpha = false, string fallbackName = PackageLayout.DefaultImage)
    {
        var cache = ModelResourceManager.Current;
        if (cache.GetImageTexture(imageName) is { } known)
            return known;
        var index = ResourceIndexManager.Current;
        var name = HasImage(imageName) ? imageName : fallbackName;
        if (cache.GetImageTexture(name) is { } standIn)
            return standIn;
        var origin = new ResourceOrigin(PackageLayout.Image(name));
        if (index.ReadBytes(PackageLayout.Image(name)) is not { Length: > 0 } bytes)
        {
            ClientLog.Warning("There is no picture {0}.", name);
            return null;
        }

        var texture = alpha ? new Texture2D(1, 1) : new Texture2D(1, 1, TextureFormat.Rgb565, mipChain: false);
        texture.Name = name;
        texture.SetOrigin(origin);
        texture.LoadImage(bytes, makeUnreadable: true);
        cache.AddImageTexture(name, texture);
        return texture;
    }

    /// <param name="copy">Gives a material of the caller's own instead of the shared one.</param>
    public static Material? LoadMaterial(string path, bool copy = false)
    {
        var cache = ModelResourceManager.Current;
        var material = cache.GetMaterial(path);
        if (material == null && LoadBundle(path) is { } bundle)
        {
            material = bundle.LoadMain(typeof(Material)) as Material;
            bundle.Unload(false);
            cache.AddMaterial(path, material);
        }

        return copy && material != null ? new Material(material) : material;
    }

    public static AnimationClip? LoadAnimationClip(string clipName, string path)
    {
        var bundle = LoadBundle(path);
        var clip = bundle?.Load<AnimationClip>(clipName);
        bundle?.Unload(false);
        return clip;
    }

    /// <summary>
    /// Gives the animator another controller. False, after a warning, when there is none of that name.
    /// </summary>
    public static bool LoadAnimatorController(string controllerName, string path, ref Animator animator)
    {
        var bundle = LoadBundle(path);
        var controller = bundle?.Load<Controller>(controllerName);
        bundle?.Unload(false);
        if (controller == null)
            ClientLog.Warning("There is no animator controller {0} in {1}.", controllerName, path);
        else
            animator.Controller = controller;
        return controller != null;
    }

    /// <summary>A picture file that a game may bring or not.</summary>
    internal static Texture2D? LoadOptionalImage(string imageName) => HasImage(imageName) ? LoadImageTexture(imageName) : null;

    /// <summary>For those that need no others.</summary>
    internal static Bundle? Open(string path)
    {
        var bundle = BundleFile.Open(ResourceIndexManager.Current.Locate(ClientPaths.ResourceUrl(path)));
        if (bundle == null)
            ClientLog.Warning("There is no bundle {0}.", path);
        return bundle;
    }

    internal static void UnloadDeferred(Bundle bundle, bool withAssets = false) =>
        ClientRoutines.Start(UnloadSoon(bundle, withAssets));

    static bool HasImage(string imageName) =>
        ResourceIndexManager.Current.GetLocation(PackageLayout.Image(imageName))
            != ResourceLocationKind.RESOURCE_NOT_FOUND;

    static IEnumerator UnloadSoon(Bundle bundle, bool withAssets)
    {
        yield return null;
        yield return null;
        bundle.Unload(withAssets);
    }
}
