/*
 * Brings the client up in three stages and takes it down in one, each stage being a table of steps
 * run from top to bottom. The first runs when the client is created, the next two in the second
 * and third frame that is not paused, and the last when the program ends. Step.Run catches and
 * records what a step throws and the next one still runs, so no step may count on the success of
 * those above it. The log opens before the engine's lines are led into it, and closes last.
 */
using System.Text.RegularExpressions;
using Kelmo.Engine;

namespace Kelmo;

public sealed partial class Client
{
    const string LaunchKey = "launch";
    /// <summary>
    /// Looked for in the engine's message, case included: an error that holds it is handed to
    /// KeepError as one of the scripts.
    /// </summary>
    const string LuaErrorMark = "LuaScriptError";
    const int PathCorners = 128;

    /// <summary>Errors that the engine meets, those of scripts among them, are reported like the client's own.</summary>
    static readonly Setting<bool> uploadsHostErrors = new("KelmoProxy.upload_host_error", false);

    /// <summary>When the driver is created.</summary>
    static readonly Step[] Creation =
    [
        new("paths", static _ => ClientPaths.InitPaths()),
        new("log", static _ => ClientLog.Init((int)LogLevel.LL_DEBUG)),
        new("engine log", static _ => WatchEngineLog()),
        new("error reports", static _ => BeginErrorReports()),
        new("decoding configuration", static _ => ResourceCipherConfig.Current.Load()),
        new("device information", static _ => GraphicsQuality.Current.ReadDeviceInfo()),
        new("shader look-up", static _ => ShaderRegistry.Current.InstallLookupHook()),
        new("UI resources", static _ => UIResManager.Current.Init()),
        new("UI root", static _ => UIRoot.Current.Init()),
        new("platform bridge", static _ => PlatformSdkBridge.Current.Init()),
        new("settings", static _ => ApplyStartupSettings()),
        new("resource index", static _ => OpenResourceIndex()),
        new("navigator", static _ => NavMeshNavigator.Current.Init(PathCorners)),
        new("message handler", static _ => PlatformMsgHandler.Init()),
        new("loading screen", static _ => UILoadPanel.Current.Build()),
        new("debug build", static _ => LogDebugBuild()),
        new("orientation", static _ => ClientParts.Of<ScreenOrientationManager>()),
    ];

    /// <summary>In the second frame.</summary>
    static readonly Step[] ScriptLayer =
    [
        new("script classes", static _ => ScriptFileSystem.Current.InstallLuaHooks()),
        new("build", static _ => ClientLog.Info("Build {0}", ClientConfig.BuildCode)),
        new("named methods", static _ => ClientParts.Of<NamedMethodInvoker>()),
        new("loading screen", static _ => UILoadPanel.Current.Init()),
        new("shown", static _ => ClientLog.Info("The loading screen is shown.")),
    ];

    /// <summary>In the third frame.</summary>
    static readonly Step[] Services =
    [
        new("device lines", static _ => GraphicsQuality.Current.DumpSettings()),
        new("launch parameter", static _ => ReadLaunchParameter()),
        new("HTTP workers", static _ => HttpWorkerPool.Current.StartWorkers()),
        new("update flow", static _ => UpdateFlow.Current.Start()),
        new("update", static _ => UpdateFlow.Current.Restart()),
        new("effect configuration", static _ => EffectManager.Current.LoadEffectConfig()),
        new("model manifest", static _ => EntityManager.Current.LoadModelManifest()),
        new("scene shaders", static _ => SceneBundleLoader.Current.LoadShaderBundle()),
        new("shaders", static _ => LoadShaders()),
        new("service mark", static _ => ServiceStub.Current.StartUp()),
        new("memory policy", static _ => MemoryPolicy.Begin()),
        new("started", static _ => ClientLog.Info("The services are started.")),
    ];

    /// <summary>When the program ends.</summary>
    static readonly Step[] Ending =
    [
        new("begin", static _ => ClientLog.Info("The client ends.")),
        new("scripts", static _ => ScriptHost.Current?.CallFunction("Game.Quit")),
        new("HTTP workers", static _ => HttpWorkerPool.Current.StopWorkers()),
        new("resource index", static _ => ResourceIndexManager.Current.Shutdown()),
        new("path worker", static _ => NavigationManager.StopPathWorker()),
        new("navigator", static _ => NavMeshNavigator.Current.Shutdown()),
        new("scattered quads", static _ => CellQuadScatter.Current.Dispose()),
        new("platform bridge", static _ => PlatformSdkBridge.Current.Shutdown()),
        new("errors", static _ => RepeatedErrors.Current.EndAll()),
        new("end", static _ => ClientLog.Info("The client has ended.")),
        new("log", static _ => ClientLog.Shutdown()),
    ];

    static void BeginErrorReports()
    {
        ErrorReports.Begin();
        // A function, not a number: whoever calls it gets mMsgId as it is at that moment, where a
        // plain value would stay what it was at the start.
        ErrorReports.Current.MessageNumber = static () => MessageCodec.Current.mMsgId;
    }

    static void ApplyStartupSettings()
    {
        Screen.SleepTimeout = SleepTimeout.Never;
        // Only logged: the stored quality is not applied here.
        ClientLog.Info("Preferred quality of the last run: {0}", Preferences.GetInt("quality"));
        SettingsScripts.Load();
        // Holds for this process and those it starts later; nothing is stored on the machine.
        Environment.SetEnvironmentVariable("KELMO_CLIENT", "1");
    }

    /// <summary>False when the disk has no room for it.</summary>
    internal static bool OpenResourceIndex()
    {
        // Init comes first, since the next call depends on what the index knows. The table of
        // creation steps drops the result, so the start goes on even when the index is closed.
        ResourceIndexManager.Current.Init();
        SettingsScripts.StopDownloadsOfFullClient();
        return ResourceIndexManager.Current.IsOpen;
    }

    static void LogDebugBuild()
    {
        if (ClientConfig.IsDebugBuild)
            ClientLog.Info("This is a debug build.");
    }

    static void LoadShaders() => ShaderRegistry.Current.LoadShaders(ShaderBundle, null);

    /// <summary>
    /// A file beside the installed game, else an argument of the command line. Their texts are not logged.
    /// </summary>
    static void ReadLaunchParameter()
    {
        ClientLog.Info("Platform: {0}", Application.Platform);
        var file = Path.Combine(ClientPaths.DataRoot, PackageLayout.LaunchSettings);
        string parameter;
        // The file wins even when it is empty, and its text is taken as it stands, a line break at
        // the end included. If reading it fails, the step ends there and the scripts get no
        // parameter.
        if (File.Exists(file))
        {
            parameter = File.ReadAllText(file);
            ClientLog.Info("The launch parameter comes from {0}", file);
        }
        else
        {
            parameter = LaunchArguments.Get(LaunchKey);
            ClientLog.Info("There is no {0}: the command line counts.", file);
        }

        ClientLog.Info("The launch parameter has {0} characters", parameter.Length);
        // Needs a script host by the third frame. Without one this throws, and the step is
        // recorded as failed while the later ones go on.
        ScriptHost.Current!.SetLaunchParameter(parameter);
    }

    /// <summary>
    /// Comes after the log step, for the handler writes into ClientLog. A second subscription would
    /// write each line twice.
    /// </summary>
    static void WatchEngineLog() => Application.LogWritten += OnEngineLog;

    static void OnEngineLog(string message, string stack, LogKind kind)
    {
        var line = LineEnds().Replace(message, " | ");
        // Warnings pass even when they are empty. In the next test "or" belongs to the pattern, so
        // the length counts for errors and exceptions alike. Plain log lines match neither branch
        // and are dropped.
        if (kind == LogKind.Warning)
            ClientLog.WarnLocally(line);
        else if (kind is LogKind.Error or LogKind.Exception && message.Length > 0)
            ClientLog.KeepError(
                message.Contains(LuaErrorMark, StringComparison.Ordinal), $"{kind}: {line}\n{stack}", uploadsHostErrors);
    }

    /// <summary>
    /// Takes a run of line breaks and the blanks around it as one match: "a \r\n\r\n  b" becomes "a
    /// | b", with a single bar.
    /// </summary>
    [GeneratedRegex(@"\s*[\r\n]+\s*")]
    private static partial Regex LineEnds();
}
