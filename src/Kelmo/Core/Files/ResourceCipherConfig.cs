using System.Text;
using System.Text.Json;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// How the package stores its resources: names, keys, offsets. Persistent storage holds everything plain.
/// </summary>
public sealed class ResourceCipherConfig
{
    Dictionary<string, string> storedNames = [];

    public static ResourceCipherConfig Current => ClientParts.Of<ResourceCipherConfig>();

    /// <summary>Where a bundle begins inside its file of the package.</summary>
    public long BundleOffset { get; private set; }

    /// <summary>0 for plain bundles.</summary>
    internal uint BundleKey { get; private set; }

    /// <summary>0 for plain texts.</summary>
    internal uint TextKey { get; private set; }

    /// <summary>Resource paths that the package stores under other names.</summary>
    internal IReadOnlyCollection<string> RemappedPaths => storedNames.Keys;

    /// <summary>Bundles of such a package are copied out before they are used.</summary>
    internal bool IsRemapped => BundleKey != 0 && storedNames.Count > 0;

    /// <summary>Bundles then load within the call.</summary>
    public bool BundlesEncrypted => BundleKey != 0 && ReviewModeSettings.ReviewMethod != ReviewMethod.NoAudit;

    /// <summary>
    /// Once a run, before anything else is read. A package without configuration is a plain one; with one, the engine's
    /// lines are no longer printed.
    /// </summary>
    public void Load()
    {
        (storedNames, BundleOffset, TextKey, BundleKey) = ([], 0, 0, 0);
        var path = AndroidBridge.GetResourceConfigPath();
        try
        {
            var text = FileHelper.ReadPackageBytes(path) ?? throw new FileNotFoundException("The package has none.");
            BlockScrambler.MaskInPlace(text, FixedKeys.PackageText);
            var members = JsonSerializer.Deserialize<Dictionary<string, string>>(text) ?? [];
            var offset = long.Parse(members[PackageLayout.DecodingOffset]);
            var textKey = uint.Parse(members[PackageLayout.DecodingTextKey]);
            var bundleKey = uint.Parse(members[PackageLayout.DecodingBundleKey]);
            (storedNames, BundleOffset, TextKey, BundleKey) = (members, offset, textKey, bundleKey);
            EngineLog.PrintsLines = false;
            ClientLog.Info("{0}: {1} entries", path, members.Count);
        }
        catch (Exception exception)
        {
            ClientLog.Info("{0} is not used: {1}", path, exception.Message);
        }
    }

    /// <summary>In place.</summary>
    public void DecodeBundleBytes(byte[] bytes) => BlockScrambler.MaskInPlace(bytes, BundleKey);

    /// <summary>The text of a package file; unmasks the bytes in place.</summary>
    public string DecodeText(byte[] bytes)
    {
        UnmaskText(bytes);
        return Encoding.UTF8.GetString(bytes);
    }

    /// <summary>The name under which the package stores a path.</summary>
    public string RemapPath(string path) =>
        storedNames.Count == 0 ? path : storedNames.GetValueOrDefault(path.StartsWith('/') ? path : "/" + path, path);

    /// <summary>Masking with key 0 changes nothing.</summary>
    internal void UnmaskText(Span<byte> bytes) => BlockScrambler.MaskInPlace(bytes, TextKey);
}
