using System.Diagnostics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

// The scripts' own host, their objects, and odds and ends that only they use.
public partial class ClientUtil
{
    /// <summary>The place of a script in the open packs, with its extension; empty when none has it.</summary>
    public static string LuaFileExists(string path) => ScriptFileSystem.Find(path);

    public static void RunLuaScript(string text) => ScriptHost.Current!.RunScript(text);

    /// <summary>Lets scripts require the core of the socket library.</summary>
    public static void OpenLuaSocket() => ScriptHost.Current!.OpenSocketLibrary();

    public static int GetLuaObjectCount() => ScriptHost.Current?.State.Translator.ObjectCount ?? 0;

    /// <summary>Starts to note what scripts hold; only then the two dumps below write files.</summary>
    public static void ResetLuaObjectMap() => LuaObjectTranslator.ResetObjectTracking();

    public static void DumpLuaObjects() => ScriptHost.Current?.State.Translator.DumpObjects();

    public static void DumpLuaObjectCounts() => ScriptHost.Current?.State.Translator.DumpObjectCounts();

    /// <summary>
    /// Every function is asked when the player wants to quit, and one that answers false refuses. They go when the scripts
    /// are loaded anew.
    /// </summary>
    public static void SetQuitHandler(LuaFunctionRef? function)
    {
        if (LuaReference.IsSet(function))
            Application.QuitRequested += (Func<bool>)LuaDelegateFactory.CreateDelegate(typeof(Func<bool>), function);
    }

    public static void CollectGarbage() => MemoryPolicy.CollectGarbage();

    /// <summary>Whether there is such an entry: scripts for several releases of the client ask.</summary>
    public static bool IsListedName(string? name) => name != null && ListedNames.All.Contains(name);

    public static void LogIf(bool condition, string format, params object?[] arguments)
    {
        if (condition)
            ClientLog.Info(format, arguments);
    }

    /// <summary>Tells servers and reports which build this is.</summary>
    public static int GetFixedCode() => ClientConfig.BuildCode;

    public static string GetCommandLine() => Environment.CommandLine;

    public static string GetStackTrace() => Environment.StackTrace;

    public static void DebugBreak()
    {
        // Without a debugger it would end the process.
        if (Debugger.IsAttached)
            Debugger.Break();
    }
}
