using System.Globalization;
using System.Numerics;
using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// What the client asks of the host activity. Each operation calls the host's method of its own name.
/// </summary>
public static class AndroidBridge
{
    static readonly ClientValue<string> clientUid = new("");
    static readonly ClientValue<string> cachedString = new("");

    /// <summary>A file below the package's folder; null when there is none. Any thread.</summary>
    public static byte[]? ReadPackageFile(string path) =>
        (byte[]?)HostActivity.Current.Call(nameof(ReadPackageFile), path);

    /// <summary>Where the package says how it stores its resources.</summary>
    public static string GetResourceConfigPath() => Ask<string>();

    public static bool IsExternalStorageMounted() => Ask<bool>();

    public static long GetFreeStorageBytes() => Ask<long>();

    public static int GetDeviceInfoInt() => Ask<int>();

    public static int GetDeviceSizeKB() => Ask<int>();

    public static float GetNativeMegabytes1() => Megabytes(Ask<long>());

    public static float GetNativeMegabytes2() => Megabytes(Ask<long>());

    public static float GetNativeMegabytes3() => Megabytes(Ask<long>());

    public static float GetNativeMegabytes4() => Megabytes(Ask<long>());

    public static int GetNativeInt1() => Ask<int>();

    public static int GetNativeInt2() => Ask<int>();

    public static float GetNativeFloat1() => Ask<float>();

    public static string GetNativeString1() => Ask<string>();

    public static string GetNativeString2() => Ask<string>();

    public static string GetNativeString3() => Ask<string>();

    public static string GetNativeString4() => Ask<string>();

    public static Vector2 GetNativePoint1() => new(Ask<float>("GetNativePoint1X"), Ask<float>("GetNativePoint1Y"));

    public static Vector2 GetNativePoint2() => new(Ask<float>("GetNativePoint2X"), Ask<float>("GetNativePoint2Y"));

    /// <summary>Asked for until it is not empty.</summary>
    public static string GetCachedNativeString() =>
        cachedString.Value.Length > 0 ? cachedString.Value : cachedString.Value = Ask<string>();

    /// <summary>Empty until the player has accepted the privacy terms.</summary>
    public static string GetClientUid()
    {
        if (clientUid.Value.Length == 0 && PlatformMsgHandler.privacyConfirm)
            clientUid.Value = Ask<string>();
        return clientUid.Value;
    }

    public static string GetPlatformTag() => "desktop";

    public static void SendNativeText1(string? text) => Tell(text);

    public static void SendNativeText2(string? text) => Tell(text);

    public static void SendNativeText3(string? text) => Tell(text);

    public static void SendNativeText4(string? text) => Tell(text);

    public static void ShowAppUpdateDialog(
        string title, string message, string confirm, string cancel, string? argument) =>
        HostActivity.Current.Call(nameof(ShowAppUpdateDialog), title, message, confirm, cancel, argument);

    public static void NotifyLoadingShown(string text) => Tell(text);

    public static void NotifyLoadingHidden() => HostActivity.Current.Call(nameof(NotifyLoadingHidden));

    public static void StartCrashReport() => HostActivity.Current.Call(nameof(StartCrashReport));

    public static void RestartApplication()
    {
        ClientLog.Info(nameof(RestartApplication));
        HostActivity.Current.Call(nameof(RestartApplication));
    }

    public static int DeleteDirectory(string path) => To<int>(HostActivity.Current.Call(nameof(DeleteDirectory), path));

    /// <summary>Everything that the client has written, its index and log included: they are closed first.</summary>
    public static void ClearCacheDirectories()
    {
        ClientLog.Info(nameof(ClearCacheDirectories));
        UnzipWorker.Current.SetCancel(true);
        ResourceIndexManager.Current.Shutdown();
        ClientLog.CloseFiles();
        DeleteDirectory(Application.PersistentPath);
        DeleteDirectory(Application.TemporaryPath);
    }

    public static bool QueryOtherClass(string text) =>
        To<bool>(HostActivity.Current.Call(nameof(QueryOtherClass), text));

    public static void PickImage1() => HostActivity.Current.Call(nameof(PickImage1));

    public static void PickImage2() => HostActivity.Current.Call(nameof(PickImage2));

    public static bool ProcessImageFile(string source, string target, int number1, int number2, int number3) =>
        To<bool>(HostActivity.Current.Call(nameof(ProcessImageFile), source, target, number1, number2, number3));

    public static float GetCoordinateX() => Ask<float>();

    public static float GetCoordinateY() => Ask<float>();

    public static float GetDistance(Vector2 from, Vector2 to) =>
        To<float>(HostActivity.Current.Call(nameof(GetDistance), from.X, from.Y, to.X, to.Y));

    public static bool IsWifiNetwork() => Application.Reachability == Reachability.LocalNetwork;

    /// <summary>Nobody tells the generations of mobile data apart: like the next two true on any of them.</summary>
    public static bool Is2GNetwork() => IsCarrierNetwork();

    public static bool Is3GNetwork() => IsCarrierNetwork();

    public static bool Is4GNetwork() => IsCarrierNetwork();

    public static bool IsCarrierNetwork() => Application.Reachability == Reachability.CarrierData;

    static T Ask<T>([CallerMemberName] string method = "") => To<T>(HostActivity.Current.Call(method));

    /// <summary>The host may answer with text.</summary>
    static T To<T>(object? answer) => (T)Convert.ChangeType(answer!, typeof(T), CultureInfo.InvariantCulture);

    static void Tell(string? text, [CallerMemberName] string method = "") => HostActivity.Current.Call(method, text);

    static float Megabytes(long bytes) => (float)bytes * (1 / 1024f) * (1 / 1024f);
}
