namespace Kelmo.Engine;

/// <summary>A whole bundle, but packed for another version of the engine.</summary>
internal sealed class BundleVersionException(int version)
    : AssetFormatException($"packed as version {version}, this program reads version {BundleFormat.Version}");
