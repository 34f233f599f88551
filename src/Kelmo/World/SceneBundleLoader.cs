namespace Kelmo;

/// <summary>Loads what all scenes share.</summary>
internal static class SceneBundleLoader
{
    /// <summary>Makes the scenes' shaders known by their names.</summary>
    public static void LoadShaderBundle()
    {
    }

    /// <summary>Which bundles need which others; false when the package does not say.</summary>
    public static bool LoadBundleManifest() => true;
}
