namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    public BundleSystem Bundles { get; } = new();

    /// <summary>Bundles of the resource folder by file; null where a file is no bundle.</summary>
    public Dictionary<string, Bundle?> OpenResources { get; } = [];
}
