using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The client's log, open to every thread and to scripts. Errors also go to the error report, and with the remote
/// switch on everything is streamed to a listener. A format that does not fit its arguments raises an exception:
/// pass data as arguments, never inside the format.
/// </summary>
public class ClientLog
{
    const string FileName = "client.log";
    const string HostTag = "Client";
    const string ScriptTag = "Lua";
    const int MaxLevel = (int)LogLevel.LL_DEBUG;

    static readonly string Date = LogLine.DateOf(DateTime.Now);

    static readonly Setting<bool> scriptSwitch = new("ClientLog.ScriptSwitch", false);
    static readonly Setting<bool> logEnabled = new("ClientLog.LogEnabled", true);
    static readonly Setting<bool> remoteLogEnabled = new("ClientLog.RemoteLogEnabled", false);
    static readonly Setting<bool> fileLogEnabled = new("ClientLog.FileLogEnabled", false);
    static readonly Setting<bool> agentLogEnabled = new("ClientLog.AgentLogEnabled", true);
    static readonly Setting<bool> statisticsEnabled = new("StatManager.StatisticsLog", false);
    static readonly Setting<string> remoteAddress = new("RemoteLogClient.Address", "");
    static readonly Setting<int> remotePort = new("RemoteLogClient.Port", 0);

    static readonly ClientValue<Channels> channels = new(new Channels());
    static readonly ClientValue<bool> debugEnabled = new(false);
    static readonly ClientValue<Action<string, string?>?> errorReporter = new(default(Action<string, string?>?));

    /// <summary>For scripts alone.</summary>
    public static bool ScriptSwitch
    {
        get => scriptSwitch;
        set => scriptSwitch.Value = value;
    }

    /// <summary>While off, nothing reaches a file; remote copies and error reports go on.</summary>
    public static bool LogEnabled
    {
        get => logEnabled;
        set => logEnabled.Value = value;
    }

    public static bool RemoteLogEnabled
    {
        get => remoteLogEnabled;
        set => remoteLogEnabled.Value = value;
    }

    /// <summary>Lines bear date, time and level, and those of all channels go to the one client log file.</summary>
    public static bool FileLogEnabled
    {
        get => fileLogEnabled;
        set => fileLogEnabled.Value = value;
    }

    /// <summary>Each channel writes its own file.</summary>
    public static bool AgentLogEnabled
    {
        get => agentLogEnabled;
        set => agentLogEnabled.Value = value;
    }

    /// <summary>The statistics have a file of their own, and the longer reports are written.</summary>
    internal static bool StatisticsEnabled => statisticsEnabled;

    /// <summary>Debug lines are written only while this is on.</summary>
    internal static bool DebugEnabled
    {
        get => debugEnabled.Value;
        set => debugEnabled.Value = value;
    }

    /// <summary>Hears of every error line, with the name of its channel. Any thread.</summary>
    internal static Action<string, string?>? ErrorReporter
    {
        get => errorReporter.Value;
        set => errorReporter.Value = value;
    }

    /// <summary>Forgets the agents for the rest of the run; the client log file stays open.</summary>
    public static void Shutdown() => channels.Value = channels.Value with { Host = null, Lua = null, Statistics = null, Debug = null };

    /// <summary>After the switches were loaded.</summary>
    internal static void FollowSwitches()
    {
        if (RemoteLogEnabled)
            RemoteLogClient.Current.Connect(remoteAddress, remotePort);
        if (channels.Value is { Host: not null, Statistics: null })
            channels.Value = channels.Value with { Statistics = MakeStatisticsAgent() };
    }

    /// <summary>Before the client's folder is emptied. The next line starts its file anew.</summary>
    internal static void CloseFiles() => LogFile.CloseAll();

    /// <summary>Once a run: keeps the last run's log beside the new one. The level is not used.</summary>
    public static void Init(int level)
    {
        if (channels.Value.File != null)
            throw new InvalidOperationException("The log is already initialised.");
        var folder = ClientPaths.PersistentPath("");
        var path = Path.Combine(folder, FileName);
        LogFile.Keep(path, Path.Combine(folder, "last_client.log"));
        var file = LogFile.At(path);
        channels.Value = new Channels
        {
            File = file,
            Host = new LogAgent(file),
            Lua = new LogAgent(file),
            Statistics = MakeStatisticsAgent(),
            Debug = new LogAgent(LogFile.At(Path.Combine(folder, "debug.log"))),
        };
    }

    /// <summary>The statistics channel: lines without date, remote copy or report.</summary>
    public static void StatLog(string? text) => WriteLine(channels.Value.Statistics, (int)LogLevel.LL_INFO, text);

    public static void StatLog(int level, string? format, params object?[] arguments) =>
        WriteLine(channels.Value.Statistics, level, LogLine.Expand(format, arguments));

    public static void StatLog(string? format, params object?[] arguments) =>
        StatLog((int)LogLevel.LL_INFO, format, arguments);

    /// <summary>An exception that ends here is an argument itself; of one that was expected the message is enough.</summary>
    public static void Write(int level, string? format, params object?[] arguments)
    {
        var kind = Array.Exists(arguments, static argument => argument is Exception) ? LogKind.Exception : KindOf(level);
        Write(channels.Value.Host, HostTag, level, LogLine.Expand(format, arguments), kind);
    }

    /// <summary>The scripts' channel; the text is never expanded.</summary>
    public static void LuaLog(int level, string? text) =>
        Write(channels.Value.Lua, ScriptTag, level, text, KindOf(level));

    /// <summary>
    /// The debug channel. Behind a format that holds "LuaLog" the arguments are listed, so that texts of scripts need
    /// no placeholders.
    /// </summary>
    public static void DebugFormat(int level, string format, params object?[] arguments)
    {
        var text = format.Contains("LuaLog", StringComparison.Ordinal)
            ? LogFormatter.Build(line =>
                line.Append(format).AppendJoin("", arguments.Select(static argument => " " + argument)))
            : LogLine.Expand(format, arguments);
        WriteLine(channels.Value.Debug, level, text);
    }

    public static void Info(string? format, params object?[] arguments) =>
        Write((int)LogLevel.LL_INFO, format, arguments);

    public static void Warning(string? format, params object?[] arguments) =>
        Write((int)LogLevel.LL_WARNING, format, arguments);

    public static void Error(string? format, params object?[] arguments) =>
        Write((int)LogLevel.LL_ERROR, format, arguments);

    public static void Debug(string format, params object?[] arguments)
    {
        if (DebugEnabled)
            DebugFormat((int)LogLevel.LL_DEBUG, format, arguments);
    }

    /// <summary>
    /// A warning that whoever writes the game also sees in the terminal: a name that does not exist, for instance.
    /// </summary>
    internal static void TellAuthor(string format, params object?[] arguments)
    {
        var text = LogLine.Expand(format, arguments);
        Write(channels.Value.Host, HostTag, (int)LogLevel.LL_WARNING, text, LogKind.Warning);
        EngineLog.Print(text, LogKind.Warning);
    }

    /// <summary>An error that the engine has met, and printed already.</summary>
    internal static void KeepError(bool isOfScript, string text, bool report)
    {
        const int Level = (int)LogLevel.LL_ERROR;
        if (RemoteLogEnabled)
            RemoteLogClient.Current.Enqueue(KindOf(Level), text);
        if (report)
            ReportError(isOfScript ? ScriptTag : HostTag, text);
        WriteLine(isOfScript ? channels.Value.Lua : channels.Value.Host, Level, Decorated(Level, text));
    }

    /// <summary>
    /// A warning that the engine has printed already, or one of the remote log itself: forwarding that would only make more.
    /// </summary>
    internal static void WarnLocally(string text) =>
        WriteLine(channels.Value.Host, (int)LogLevel.LL_WARNING, Decorated((int)LogLevel.LL_WARNING, text));

    internal static void ReportError(string tag, string? text) => ErrorReporter?.Invoke(tag, text);

    static void Write(LogAgent? agent, string reportTag, int level, string? text, LogKind kind)
    {
        if (RemoteLogEnabled)
            RemoteLogClient.Current.Enqueue(KindOf(level), text);
        if (level == (int)LogLevel.LL_ERROR)
            ReportError(reportTag, text);
        EngineLog.Hear(text ?? "", kind);
        if (reportTag == ScriptTag || level == (int)LogLevel.LL_ERROR)
            EngineLog.Print(text, KindOf(level));
        WriteLine(agent, level, Decorated(level, text));
    }

    static string? Decorated(int level, string? text) =>
        FileLogEnabled ? LogLine.Compose(Date, level, text) : text;

    static void WriteLine(LogAgent? agent, int level, string? line)
    {
        if (!LogEnabled || level > MaxLevel || string.IsNullOrEmpty(line))
            return;
        var file = channels.Value.File;
        if (FileLogEnabled)
            file?.WriteLine(line);
        // An agent of the very file that has just got the line would write it twice.
        if (agent != null && AgentLogEnabled && !(FileLogEnabled && agent.Output == file))
            agent.Print(line);
    }

    static LogAgent? MakeStatisticsAgent() => statisticsEnabled
        ? new LogAgent(LogFile.At(ClientPaths.PersistentPath("game_performance.log")))
        : null;

    static LogKind KindOf(int level) => level switch
    {
        (int)LogLevel.LL_ERROR => LogKind.Error,
        (int)LogLevel.LL_WARNING => LogKind.Warning,
        _ => LogKind.Log,
    };

    sealed record Channels
    {
        public LogFile? File { get; init; }

        public LogAgent? Host { get; init; }

        public LogAgent? Lua { get; init; }

        public LogAgent? Statistics { get; init; }

        public LogAgent? Debug { get; init; }
    }
}
