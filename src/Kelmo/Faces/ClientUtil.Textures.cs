using Kelmo.Engine;

namespace Kelmo;

// Textures from files, texts and bundles. What cannot be had is logged and gives null.
public partial class ClientUtil
{
    /// <summary>A picture file of the package.</summary>
    public static Texture2D? LoadTextureFromFile(string path) => TextureFiles.Load(path);

    public static Texture2D? LoadTextureFromBase64(string? text)
    {
        if (string.IsNullOrEmpty(text))
        {
            ClientLog.Info("There is no picture in an empty text.");
            return null;
        }

        try
        {
            return TextureFiles.Make(Convert.FromBase64String(text), "", makeUnreadable: false);
        }
        catch (FormatException exception)
        {
            ClientLog.Info("There is no picture in the text: {0}", exception.Message);
            return null;
        }
    }

    /// <summary>From a bundle that lies in the package under exactly this path.</summary>
    public static Texture2D? LoadTextureFromBundleFile(string path, string asset) =>
        TakeTexture(FileHelper.ReadPackageBytes(path) is { Length: > 0 } bytes ? Bundle.Open(bytes) : null, asset);

    /// <summary>From a bundle below the resource root. The flag comes back as it is.</summary>
    public static Texture2D? LoadTextureFromBundle(string path, string asset, ref bool flag) =>
        TakeTexture(BundleAssetHelper.LoadBundle(path), asset);

    /// <summary>In the frame after next: what was taken out of the bundle in this one is in use by then.</summary>
    public static void UnloadBundleDeferred(Bundle bundle, bool withAssets = false)
    {
        ArgumentNullException.ThrowIfNull(bundle);
        BundleAssetHelper.UnloadDeferred(bundle, withAssets);
    }

    static Texture2D? TakeTexture(Bundle? bundle, string asset)
    {
        if (bundle == null)
            return null;
        BundleAssetHelper.UnloadDeferred(bundle);
        return bundle.Load<Texture2D>(asset);
    }
}
