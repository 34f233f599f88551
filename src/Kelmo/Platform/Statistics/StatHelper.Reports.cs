using System.Diagnostics;
using Kelmo.Engine;

namespace Kelmo;

// What scripts time, report and have written to the log.
public partial class StatHelper
{
    static readonly Setting<bool> printsErrors = new("StatHelper.ErrorPrint", false);
    static readonly Setting<bool> uploadsErrors = new("StatHelper.upload_lua_error", false);

    readonly Dictionary<string, long> timerStarts = [];
    readonly Dictionary<string, double> timerResults = [];

    /// <summary>Reported errors are shown.</summary>
    public static bool mErrorPrint
    {
        get => printsErrors;
        set => printsErrors.Value = value;
    }

    /// <summary>Reported errors are sent to the server that the game names for them.</summary>
    public static bool m_upload_lua_error
    {
        get => uploadsErrors;
        set => uploadsErrors.Value = value;
    }

    public void ReportError(string? tag, string? message, bool upload = true) =>
        ErrorReports.Current.Add(tag, message, upload);

    /// <summary>Each error once a run, whatever the switches say.</summary>
    public void UploadError(string? tag, string message) => ErrorReports.Current.Upload(tag, message);

    public string HashMessage(string message) => ErrorReports.Hash(message);

    public void BeginTiming(string name) => timerStarts[name] = Stopwatch.GetTimestamp();

    /// <summary>Seconds since the begin, which stays; 0 when there was none.</summary>
    public float EndTiming(string name)
    {
        var elapsed = timerStarts.TryGetValue(name, out var start) ? Stopwatch.GetElapsedTime(start) : TimeSpan.Zero;
        timerResults[name] = elapsed.TotalMilliseconds;
        ClientLog.Info("{0} took {1:F2} ms", name, elapsed.TotalMilliseconds);
        return (float)elapsed.TotalSeconds;
    }

    public void LogWithTime(string? text) => EngineLog.Write($"{DateTime.Now:HH:mm:ss.fff} {text}");

    public void LogWithDate(string? text) => EngineLog.Write($"{DateTime.Now:yyyy-MM-dd HH:mm:ss.fff} {text}");

    public void DumpTextureMemory() => StatManager.LogTextures();

    /// <summary>Everything that is loaded, and what scripts hold of it.</summary>
    public void DumpObjectStatistics()
    {
        StatManager.Current.LogReport(true);
        var held = ObjectSnapshot.CountHeldByScripts();
        ClientLog.Info(
            "Scripts hold {0} objects, {1} of them destroyed", held.Values.Sum(),
            ScriptHost.Current?.State.Translator.CountStaleObjects());
        foreach (var (type, count) in held)
            ClientLog.Info("{0}: {1}", type, count);
    }

    /// <summary>Models of entities, at debug level.</summary>
    public void DumpParkingRootA()
    {
        ClientLog.Info("Models of entities:");
        ObjectParkingRoots.Current.DumpRootA();
    }

    /// <summary>Templates, at debug level.</summary>
    public void DumpParkingRootB()
    {
        ClientLog.Info("Templates:");
        ObjectParkingRoots.Current.DumpRootB();
    }
}
