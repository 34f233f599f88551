using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Shaders, materials and meshes that scenes, models and effects share: open for the whole run, and always those in force.
/// </summary>
sealed class SharedBundles
{
    internal static readonly string[] Names = ["shaders", "common", "props"];

    readonly Bundle?[] open = new Bundle?[Names.Length];

    public static SharedBundles Current => ClientParts.Of<SharedBundles>();

    /// <summary>Opens what is not open, or has given way to another file. False when something is missing.</summary>
    public bool Open()
    {
        var isWhole = true;
        for (var i = 0; i < open.Length; i++)
        {
            if (open[i] is { IsCurrent: true })
                continue;

            // The one of before is better than none.
            if (BundleAssetHelper.Open(Names[i] + PackageLayout.BundleExtension) is not { } opened)
            {
                isWhole = false;
                continue;
            }

            // What is shown keeps the assets that it has.
            open[i]?.Unload(false);
            open[i] = opened;
            ShaderRegistry.Current.RegisterAll(opened);
        }

        if (isWhole)
            ShaderRegistry.Current.ForgetOutdated();
        return isWhole;
    }

    /// <summary>Before another bundle is opened, so that it finds those of its own release.</summary>
    public void Refresh()
    {
        if (Array.Exists(open, static bundle => bundle is { IsCurrent: false }))
            Open();
    }
}
