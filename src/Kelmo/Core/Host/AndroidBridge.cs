using Kelmo.Engine;

namespace Kelmo;

/// <summary>What the client asks of its host, in the client's own terms.</summary>
public static partial class AndroidBridge
{
    static readonly ClientValue<string> clientUid = new("");

    static readonly ClientValue<bool> mayKnowPlayer = new(false);

    /// <summary>The player has accepted the privacy terms.</summary>
    internal static bool MayKnowPlayer
    {
        get => mayKnowPlayer.Value;
        set => mayKnowPlayer.Value = value;
    }

    static IHost Host => IHost.Current;

    /// <inheritdoc cref="IHost.ReadPackageFile"/>
    public static byte[]? ReadPackageFile(string path) => Host.ReadPackageFile(path);

    public static string GetResourceConfigPath() => Host.GetResourceConfigPath();

    public static bool IsExternalStorageMounted() => Host.Ask(nameof(IsExternalStorageMounted), true);

    public static long GetFreeStorageBytes() => Host.GetFreeStorageBytes();

    public static int GetDeviceInfoInt() => Host.GetDeviceInfoInt();

    public static int GetDeviceSizeKB() => Host.GetDeviceSizeKB();

    public static float GetNativeMegabytes1() => Megabytes(Host.GetNativeMegabytes1());

    public static float GetNativeMegabytes2() => Megabytes(Host.GetNativeMegabytes2());

    public static float GetNativeMegabytes3() => Megabytes(Host.GetNativeMegabytes3());

    /// <summary>Empty until the player has accepted the privacy terms.</summary>
    public static string GetClientUid()
    {
        if (clientUid.Value.Length == 0 && MayKnowPlayer)
            clientUid.Value = Host.GetClientUid();
        return clientUid.Value;
    }

    public static string GetPlatformTag() => "desktop";

    public static void ShowAppUpdateDialog(
        string title, string message, string confirm, string cancel, string? argument) =>
        Host.ShowAppUpdateDialog(title, message, confirm, cancel, argument);

    public static void NotifyLoadingShown(string text) => Host.Tell(nameof(NotifyLoadingShown), text);

    public static void NotifyLoadingHidden() => Host.Tell(nameof(NotifyLoadingHidden));

    public static void StartCrashReport() => Host.Tell(nameof(StartCrashReport));

    public static void RestartApplication()
    {
        ClientLog.Info(nameof(RestartApplication));
        Host.RestartApplication();
    }

    public static int DeleteDirectory(string path) => Host.DeleteDirectory(path);

    /// <summary>Everything that the client has written, its index and log included: they are closed first.</summary>
    public static void ClearCacheDirectories()
    {
        ClientLog.Info(nameof(ClearCacheDirectories));
        UnzipWorker.Current.SetCancel(true);
        ResourceIndexManager.Current.Shutdown();
        ClientLog.CloseFiles();
        DeleteDirectory(Application.PersistentPath);
        DeleteDirectory(Application.TemporaryPath);

        // Somebody may have logged meanwhile, into a file that is gone.
        ClientLog.CloseFiles();
    }

    public static bool IsWifiNetwork() => Application.Reachability == Reachability.LocalNetwork;

    /// <summary>Nobody tells the generations of mobile data apart: like the next two true on any of them.</summary>
    public static bool Is2GNetwork() => IsCarrierNetwork();

    public static bool Is3GNetwork() => IsCarrierNetwork();

    public static bool Is4GNetwork() => IsCarrierNetwork();

    public static bool IsCarrierNetwork() => Application.Reachability == Reachability.CarrierData;

    static float Megabytes(long bytes) => bytes * (1 / 1024f) * (1 / 1024f);
}
