/*
 * Answers the client's questions to its host from the desktop's own system information, files and
 * dialogs. Some results are returned directly; login and picked pictures go back later or
 * separately as named messages through PlatformMsgHandler.
 */
using Kelmo.Engine;

namespace Kelmo.Desktop;

/// <summary>What a desktop does for the client in place of a phone.</summary>
internal sealed class DesktopActivity : IHost
{
    /// <summary>The client asks to be started again once it has ended.</summary>
    public bool WantsRestart { get; private set; }

    /// <summary>
    /// TakeIn turns a null or unreadable path into empty text, so the client gets its message even
    /// when no picture was taken.
    /// </summary>
    public static void SendPicture(string? path) =>
        PlatformMsgHandler.Send("ImagePicker_OnPickFinish", PlayerPictures.TakeIn(path));

    /// <summary>
    /// Asks about the nearest folder that exists, as the storage folder may not have been made yet.
    /// </summary>
    public long GetFreeStorageBytes() => new DriveInfo(Existing(Application.PersistentPath)).AvailableFreeSpace;

    public int GetDeviceInfoInt() => SystemInfo.ProcessorFrequency;

    public int GetDeviceSizeKB() => SystemInfo.SystemMemorySize * 1024;

    /// <summary>
    /// Counted in bytes, whatever the name says.
    /// </summary>
    public long GetNativeMegabytes1() => Environment.WorkingSet;

    /// <summary>
    /// The cast comes before the shift because an int would overflow from 2048 on: 2048 &lt;&lt; 20
    /// is 2^31.
    /// </summary>
    public long GetNativeMegabytes2() => (long)SystemInfo.SystemMemorySize << 20;

    public string GetClientUid() => SystemInfo.DeviceId;

    /// <summary>
    /// The device's id stands in for an account, the same one that GetClientUid returns.
    /// </summary>
    public void Login() => PlatformMsgHandler.Send("LoginResult", SystemInfo.DeviceId);

    public void ShowAppUpdateDialog(string title, string message, string confirm, string cancel, string? argument) =>
        Console.WriteLine($"{title} {message} {argument}".Trim());

    public void RestartApplication()
    {
        // Set before Quit, so that it can be read once the program is ending.
        WantsRestart = true;
        Application.Quit();
    }

    public int DeleteDirectory(string path) => ClientFolder.TryEmpty(path) ? 0 : -1;

    public void PickImage1() => FileDialog.ChoosePicture(SendPicture);

    /// <summary>
    /// The number has no effect here; only the paths and the greatest size count.
    /// </summary>
    public bool ProcessImageFile(string source, string target, int maxWidth, int maxHeight, int number) =>
        PlayerPictures.SaveFitting(source, target, maxWidth, maxHeight);

    /// <summary>The folder itself may not exist yet.</summary>
    static string Existing(string folder) =>
        Directory.Exists(folder) ? folder : Existing(Path.GetDirectoryName(Path.GetFullPath(folder))!);
}
