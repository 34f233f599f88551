using System.Reflection;

namespace Kelmo.Engine;

/// <summary>The running program: its paths, its texts and what happens to it.</summary>
public static class Application
{
    static readonly string ProductVersion =
        typeof(Application).Assembly.GetCustomAttribute<AssemblyInformationalVersionAttribute>()!.InformationalVersion;

    static string[] buildTags = [];

    public delegate void LowMemoryCallback();

    public delegate void LogCallback(string text, string stack, LogKind kind);

    /// <summary>Identifier, whether tracking is allowed, error text.</summary>
    public delegate void AdvertisingIdCallback(string id, bool isTrackingAllowed, string error);

    /// <summary>The system runs out of memory.</summary>
    public static event LowMemoryCallback LowMemory
    {
        add => State.LowMemory += value;
        remove => State.LowMemory -= value;
    }

    /// <summary>On the main thread; lines of other threads come with the next frame.</summary>
    public static event LogCallback LogWritten
    {
        add => State.LogWritten += value;
        remove => State.LogWritten -= value;
    }

    /// <summary>On the thread that writes the line.</summary>
    public static event LogCallback LogWrittenThreaded
    {
        add => EngineLog.Written += value;
        remove => EngineLog.Written -= value;
    }

    public static event Action BeforeRender
    {
        add => State.BeforeRender += value;
        remove => State.BeforeRender -= value;
    }

    public static event Action<bool> FocusChanged
    {
        add => State.FocusChanged += value;
        remove => State.FocusChanged -= value;
    }

    /// <summary>False from any handler keeps the program running.</summary>
    public static event Func<bool> QuitRequested
    {
        add => State.QuitRequested += value;
        remove => State.QuitRequested -= value;
    }

    public static event Action Quitting
    {
        add => State.Quitting += value;
        remove => State.Quitting -= value;
    }

    public static bool IsPlaying => true;

    public static bool HasFocus => State.HasFocus;

    public static RuntimePlatform Platform =>
        OperatingSystem.IsWindows() ? RuntimePlatform.Windows
        : OperatingSystem.IsMacOS() ? RuntimePlatform.MacOs
        : RuntimePlatform.Linux;

    /// <summary>Differs between any two builds.</summary>
    public static string BuildId => typeof(Application).Module.ModuleVersionId.ToString("N");

    public static bool IsMobile => false;

    public static bool IsConsole => false;

    /// <summary>Whether the frame loop goes on while the window is in the background.</summary>
    public static bool RunInBackground
    {
        get => State.RunInBackground;
        set => State.RunInBackground = value;
    }

    /// <summary>True without a window that anybody can see.</summary>
    public static bool BatchMode => State.IsOffscreen;

    public static string DataPath => State.Folders.Data;

    /// <summary>Assets that came with the installed game, read only: on a desktop they lie in its folder.</summary>
    public static string PackagePath => State.Folders.Data;

    public static string PersistentPath => State.Folders.Storage;

    public static string TemporaryPath => State.Folders.Temporary;

    public static string AbsoluteUrl => "";

    public static string EngineVersion => ProductVersion;

    public static string Version => ProductVersion;

    public static string InstallerName => "";

    public static string Identifier => "kelmo";

    public static InstallMode InstallMode => InstallMode.Unknown;

    public static SandboxType SandboxType => SandboxType.None;

    public static string ProductName => "Kelmo";

    public static string CompanyName => "Kelmo";

    public static string CloudProjectId => "";

    /// <summary>0 or below: as fast as the screen.</summary>
    public static int TargetFrameRate
    {
        get => State.TargetFrameRate;
        set => State.TargetFrameRate = value;
    }

    public static SystemLanguage SystemLanguage => LanguageOf(Environment.GetEnvironmentVariable("LANG"));

    /// <summary>The engine writes no log file of its own.</summary>
    public static string ConsoleLogPath => "";

    public static LoadingPriority LoadingPriority { get; set; } = LoadingPriority.Normal;

    public static Reachability Reachability => State.Reachability;

    public static bool IsEditor => false;

    /// <summary>At the end of the frame, unless a handler of <see cref="QuitRequested"/> refuses.</summary>
    public static void Quit() => State.AskToQuit();

    public static void Quit(int code) => State.AskToQuit(code);

    /// <summary>Ends the engine without asking anybody.</summary>
    public static void Unload() => State.AskToQuit(mayRefuse: false);

    public static bool CanLoadScene(int index) => Runtime.Current.Scenes.CanLoad(index);

    public static bool CanLoadScene(string? name) => Runtime.Current.Scenes.CanLoad(name);

    public static bool BelongsToPlayer(EngineObject? target) => target != null;

    public static string[] BuildTags() => [.. buildTags];

    public static void SetBuildTags(string[]? tags) => buildTags = tags == null ? [] : [.. tags];

    /// <summary>False: this platform has no such identifier, and nobody is called.</summary>
    public static bool RequestAdvertisingId(AdvertisingIdCallback? callback) => false;

    /// <summary>
    /// Web and mail addresses only: scripts come from outside, and the desktop would start whatever it is given.
    /// </summary>
    public static void OpenUrl(string url) => Browser.Open(url);

    public static StackTraceLogging StackTraceKind(LogKind log) => EngineLog.StackKind(log);

    public static void SetStackTraceKind(LogKind log, StackTraceLogging kind) => EngineLog.SetStackKind(log, kind);

    /// <summary>The desktop asks nobody: the operation is done at once.</summary>
    public static AsyncOperation RequestAuthorisation(Authorisation kind)
    {
        var operation = new AsyncOperation();
        operation.Finish();
        return operation;
    }

    public static bool HasAuthorisation(Authorisation kind) => true;

    static ProgramState State => Runtime.Current.Program;

    static SystemLanguage LanguageOf(string? locale) => locale?.Split('_', '.')[0] switch
    {
        "en" => SystemLanguage.English,
        "zh" => SystemLanguage.Chinese,
        "fr" => SystemLanguage.French,
        "de" => SystemLanguage.German,
        "it" => SystemLanguage.Italian,
        "ja" => SystemLanguage.Japanese,
        "ko" => SystemLanguage.Korean,
        "pt" => SystemLanguage.Portuguese,
        "ru" => SystemLanguage.Russian,
        "es" => SystemLanguage.Spanish,
        _ => SystemLanguage.Unknown,
    };
}
