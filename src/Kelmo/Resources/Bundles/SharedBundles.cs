using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Shaders, materials and meshes that scenes, models and effects share: open for the whole run, and always those in force.
/// </summary>
sealed class SharedBundles
{
    static readonly string[] Names = ["shaders", "common", "props"];

    readonly Bundle?[] open = new Bundle?[Names.Length];

    public static SharedBundles Current => ClientParts.Of<SharedBundles>();

    /// <summary>Opens what is not open, or has given way to another file. False when something is missing.</summary>
    public bool Open()
    {
        for (var i = 0; i < open.Length; i++)
        {
            if (open[i] is { IsCurrent: true })
                continue;

            // What is shown keeps the assets that it has.
            var former = open[i];
            open[i] = BundleAssetHelper.Open(Names[i] + PackageLayout.BundleExtension);
            if (open[i] is { } opened)
                ShaderRegistry.Current.TakeAll(opened);
            former?.Unload(false);
        }

        return !Array.Exists(open, static bundle => bundle == null);
    }

    /// <summary>Before another bundle is opened, so that it finds those of its own release.</summary>
    public void Refresh()
    {
        if (Array.Exists(open, static bundle => bundle is { IsCurrent: false }))
            Open();
    }
}
