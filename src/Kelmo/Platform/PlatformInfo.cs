using Kelmo.Engine;

namespace Kelmo;

/// <summary>What scripts and the host ask about device and platform.</summary>
public partial class PlatformInfo : Singleton<PlatformInfo>
{
    const string SmallDeviceTag = "small";
    const int SmallMemory = 512;

    static readonly ClientValue<bool?> isLowMemoryDevice = new(default(bool?));

    /// <summary>Scripts know the client as that of a phone, also on a desktop.</summary>
    public static PlatformType GetPlatformType() => PlatformType.ANDROID;

    public bool Is64BitRuntime() => Environment.Is64BitProcess;

    public bool Is64Bit() => Environment.Is64BitProcess;

    public string GetClientUid() => AndroidBridge.GetClientUid();

    /// <summary>Not measured here: always 0.</summary>
    public int GetMemoryUsage() => 0;

    public float GetNativeMegabytes1() => AndroidBridge.GetNativeMegabytes1();

    public float GetNativeMegabytes2() => AndroidBridge.GetNativeMegabytes2();

    public float GetNativeMegabytes3() => AndroidBridge.GetNativeMegabytes3();

    public bool IsWifiNetwork() => AndroidBridge.IsWifiNetwork();

    public bool Is2GNetwork() => AndroidBridge.Is2GNetwork();

    public bool Is3GNetwork() => AndroidBridge.Is3GNetwork();

    public bool Is4GNetwork() => AndroidBridge.Is4GNetwork();

    public string GetBridgePlatformTag() => AndroidBridge.GetPlatformTag();

    public string GetDeviceModel() => SystemInfo.DeviceModel;

    public string GetTempSubdirectory() => Application.TemporaryPath + "/";

    public string PersistentPath(string relativePath) => ClientPaths.PersistentPath(relativePath);

    /// <summary>Of files that scripts may read. Others do not exist for them.</summary>
    public bool FileExists(string? path) => ScriptFolders.Exists(path);

    public string GetPlatformTag() => AndroidBridge.GetPlatformTag();

    public int GetAppVersion() => StoredVersions.Current.GetAppVersion();

    public int GetResourceVersion() => StoredVersions.Current.GetResourceVersion();

    /// <summary>At most once a run.</summary>
    public void UploadLastLog(string? userName) => PlatformMsgHandler.Current!.StartPostUpload(userName);

    /// <summary>
    /// Decided at the first call. Only one kind of device can be one, and this platform is none of them.
    /// </summary>
    public bool IsLowMemoryDevice()
    {
        if (isLowMemoryDevice.Value is { } known)
            return known;
        var isLow = GetPlatformTag() == SmallDeviceTag && GraphicsQuality.Current.mSystemMemoryMB <= SmallMemory;
        if (isLow)
            ClientLog.Info("{0} has only {1} MB of memory", GetPlatformTag(), GraphicsQuality.Current.mSystemMemoryMB);
        isLowMemoryDevice.Value = isLow;
        return isLow;
    }

    /// <summary>For a file in persistent storage. False when the folder cannot be made.</summary>
    public bool EnsureFileDirectory(string relativePath)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(ClientPaths.PersistentPath(relativePath))!);
            return true;
        }
        catch (Exception exception)
        {
            ClientLog.Info("No folder for {0}: {1}", relativePath, exception.Message);
            return false;
        }
    }

    public void ClearCacheDirectories() => AndroidBridge.ClearCacheDirectories();

    public void RestartApplication() => AndroidBridge.RestartApplication();

    internal string GetSdkValue() => PlatformSdkBridge.Current.CallJava("GetSdkValue", "", "");
}
