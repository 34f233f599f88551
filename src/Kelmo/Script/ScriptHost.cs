using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>The path under which a script can be read, or the empty text.</summary>
public delegate string LuaPathDelegate(string name);

/// <summary>The bytes of the script at a path.</summary>
public delegate byte[]? LuaGetBuffDelegate(string path);

/// <summary>Owns the one Lua state in which all game scripts run. Main thread only.</summary>
public sealed partial class ScriptHost
{
    const string MainScript = "main.lua";
    const string ModuleTable = "package.loaded";
    const string SourceName = "source";

    readonly HashSet<string> loadedFiles = new(StringComparer.Ordinal);
    readonly int thread = Environment.CurrentManagedThreadId;
    LuaPathDelegate? pathResolver;
    LuaGetBuffDelegate? bufferReader;
    LuaFunctionRef? update;
    LuaFunctionRef? lateUpdate;

    public ScriptHost()
    {
        Current = this;
        State = new LuaVmState
        {
            Warning = static message => ScriptLog.Warning("{0}", message),
            ReadScript = ReadScriptBytes,
            Folders = ScriptFolders.Rule,
        };
        State.SetGlobal("HostState", 0);
    }

    /// <summary>Null as well once its state is closed.</summary>
    public static ScriptHost? Current
    {
        get => ClientParts.Find<ScriptHost>() is { State.IsClosed: false } host ? host : null;
        private set => ClientParts.Set(value);
    }

    static readonly ClientValue<string> launchParameter = new("");

    /// <summary>What the client was started with; scripts find it as a global of this name.</summary>
    public static string LaunchParameter
    {
        get => launchParameter.Value;
        private set => launchParameter.Value = value;
    }

    public LuaVmState State { get; }

    /// <summary>The first resolver stays.</summary>
    public void SetPathResolver(LuaPathDelegate resolver) => pathResolver ??= resolver;

    /// <summary>The first reader stays.</summary>
    public void SetBufferReader(LuaGetBuffDelegate reader) => bufferReader ??= reader;

    /// <summary>Runs the support scripts and replaces the print functions. Harmless after a soft restart.</summary>
    public void Start()
    {
        // Most games have none of the support scripts: that is no error.
        State.ReadScript = FindScript;
        State.Start();
        State.ReadScript = ReadScriptBytes;
        InstallPrintHandlers();
    }

    /// <summary>Runs a file unless it has run under exactly this name; only the full name with its extension is remembered.</summary>
    public void DoFileOnce(string name)
    {
        if (!loadedFiles.Contains(name))
            State.DoFile(name);
    }

    public void DoBufferOnce(byte[]? chunk, string name)
    {
        if (chunk is not null && !loadedFiles.Contains(name))
            State.DoBuffer(chunk, name);
    }

    public T? DoBufferOnce<T>(byte[]? chunk, string name) =>
        chunk is null || loadedFiles.Contains(name) ? default : State.DoBuffer<T>(chunk, name);

    public void RunScript(string text) => State.DoString(text, SourceName);

    public T? RunScript<T>(string text) => State.DoString<T>(text, SourceName);

    /// <summary>Runs a chunk that came from outside. It reaches no function and no table but the one that it fills.</summary>
    public LuaTableRef ReadData(ReadOnlySpan<byte> chunk, string name) => State.DoData(chunk, name);

    /// <summary>Runs the main script from an empty table of modules.</summary>
    public void ReloadScripts()
    {
        DoFileOnce(MainScript);
        UnloadAllScripts();
        DoFileOnce(MainScript);
    }

    public void UnloadAllScripts()
    {
        loadedFiles.Clear();
        using var modules = State.GetTable(ModuleTable);
        modules?.Clear();
        MonoVisible.ReleaseFunctions();
        EngineListeners.Remove(static listener => listener.Target is LuaBoundDelegate);
        ScriptLog.Info("All scripts unloaded");
    }

    public void UnloadModule(string? name)
    {
        if (!string.IsNullOrEmpty(name))
            CallFunction("Host.UnloadModule", name);
    }

    public void SetLaunchParameter(string text)
    {
        LaunchParameter = text;
        State.SetGlobal(nameof(LaunchParameter), text);
    }

    public byte[]? ReadScriptBytes(string name)
    {
        var bytes = FindScript(name);
        if (bytes is null)
            ScriptLog.Log(ErrorLevel, $"Script {name} not found");
        return bytes;
    }

    public bool SetGlobalBoolean(string? name, bool value)
    {
        if (string.IsNullOrEmpty(name))
            return false;
        State.SetGlobal(name, value);
        return true;
    }

    public void OpenSocketLibrary() => State.OpenSocketLibrary();

    /// <summary>Adds functions to the table at a dotted path; what is missing of the path is made.</summary>
    public void RegisterLibrary(string path, params ReadOnlySpan<(string Name, LuaEntryFunction Function)> methods)
    {
        var parts = path.Split('.');
        State.BeginModule(null);
        foreach (var part in parts)
            State.BeginModule(part);
        foreach (var (name, function) in methods)
            State.RegisterFunction(name, function);
        for (var i = 0; i <= parts.Length; i++)
            State.EndModule();
    }

    /// <summary>Lets scripts require modules from one more folder on disk.</summary>
    public void AddSearchPath(string folder)
    {
        using var package = State.GetTable("package")!;
        package["path"] = $"{package["path"]};{folder}/?.lua";
    }

    byte[]? FindScript(string name)
    {
        var path = pathResolver is null ? name : pathResolver(name);
        if (path.Length == 0 || bufferReader?.Invoke(path) is not { } bytes)
            return null;
        loadedFiles.Add(name);
        return bytes;
    }
}
