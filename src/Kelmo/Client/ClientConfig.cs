namespace Kelmo;

/// <summary>The client's settings, with their defaults until the configuration is read.</summary>
public static class ClientConfig
{
    public static string? mDownloadUrl;
    public static string? mBackupDownloadUrl;
    public static bool mVersionedUrls;
    public static bool mOnDemandDownload;
    public static bool mSceneDownload;
    public static string? mVersionServerUrl;

    /// <summary>The newest version of the resources, as the version server answered.</summary>
    public static int mServerResVersion;

    public static string? mRequestTag;

    /// <summary>Bytes, for worker threads.</summary>
    public static int mWorkerStackSize = 8_192_000;

    /// <summary>The folder of all resources, in the package and in persistent storage.</summary>
    public static string GetResourceRoot() => "res";

    /// <summary>A missing switch, and one that is 0, leaves the value as it is.</summary>
    public static void ReadInt(string keyPath, ref int value)
    {
    }

    public static void SetResourceVersion(int level) => ResourceIndexManager.CurrentInstance.SetResourceVersion(level);
}
