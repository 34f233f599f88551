namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    public BundleSystem Bundles { get; } = new();
}
