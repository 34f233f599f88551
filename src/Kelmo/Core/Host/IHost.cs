namespace Kelmo;

/// <summary>
/// What the program around the client does for it. Each program says what it can do; the answers here are those of a
/// tool, which knows nothing but the package's files.
/// </summary>
public interface IHost
{
    static IHost Current
    {
        get => ClientParts.Find<IHost>() ?? ClientParts.Of<Tool>();
        set => ClientParts.Set(value);
    }

    /// <summary>A file below the package's folder; null when there is none. Any thread.</summary>
    byte[]? ReadPackageFile(string path)
    {
        var file = PathGuard.StaysInside(path) ? PathGuard.Combine(ClientPaths.StreamingAssetsRoot, path) : null;
        return File.Exists(file) ? File.ReadAllBytes(file) : null;
    }

    /// <summary>Where the package says how it stores its resources.</summary>
    string GetResourceConfigPath() => PackageLayout.DecodingConfig;

    long GetFreeStorageBytes() => long.MaxValue;

    /// <summary>Megahertz of the processor.</summary>
    int GetDeviceInfoInt() => 0;

    /// <summary>The machine's memory.</summary>
    int GetDeviceSizeKB() => 0;

    /// <summary>Bytes that the program uses.</summary>
    long GetNativeMegabytes1() => 0;

    /// <summary>Bytes that the machine has, like the next one.</summary>
    long GetNativeMegabytes2() => 0;

    long GetNativeMegabytes3() => GetNativeMegabytes2();

    string GetClientUid() => "";

    /// <summary>What comes of it is the message "LoginResult".</summary>
    void Login()
    {
    }

    void LoginWithMode(int mode) => Login();

    void ShowAppUpdateDialog(string title, string message, string confirm, string cancel, string? argument)
    {
    }

    /// <summary>Ends the program, and starts it again.</summary>
    void RestartApplication()
    {
    }

    /// <summary>Empties it; 0 when nothing has stayed.</summary>
    int DeleteDirectory(string path) => -1;

    /// <summary>What comes of it is the message "ImagePicker_OnPickFinish".</summary>
    void PickImage1()
    {
    }

    void PickImage2() => PickImage1();

    /// <summary>Writes a copy of a picture that is no larger than the first two numbers say.</summary>
    bool ProcessImageFile(string source, string target, int maxWidth, int maxHeight, int number) => false;

    /// <summary>What no host does yet goes by name: who watches it from outside may know what to do.</summary>
    /// <param name="usual">The answer as long as nobody has a better one.</param>
    T Ask<T>(string question, T usual, params object?[] values) => usual;

    void Tell(string command, params object?[] values)
    {
    }

    sealed class Tool : IHost;
}
