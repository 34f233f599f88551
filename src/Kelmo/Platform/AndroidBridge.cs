using Kelmo.Engine;

namespace Kelmo;

/// <summary>What the client asks of the host activity around it.</summary>
public static class AndroidBridge
{
    /// <summary>A file below the package's folder; null when there is none. Any thread.</summary>
    public static byte[]? ReadPackageFile(string path)
    {
        var file = PathGuard.StaysInside(path) ? PathGuard.Combine(ClientUtil.StreamingAssetsRoot, path) : null;
        return File.Exists(file) ? File.ReadAllBytes(file) : null;
    }

    /// <summary>Where the package says how it stores its resources.</summary>
    public static string GetResourceConfigPath() => PackageLayout.DecodingConfig;

    public static bool IsWifiNetwork() => Application.Reachability == Reachability.LocalNetwork;

    public static bool IsCarrierNetwork() => Application.Reachability == Reachability.CarrierData;
}
