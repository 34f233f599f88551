namespace Kelmo;

public delegate void QLog(string log, params object?[] args);

public delegate void LuaLogDG(int level, string log);

/// <summary>
/// Where the script host and the code around it write messages. The client log installs its writers here; until then
/// nothing is written. Errors carry the call chain of the scripts.
/// </summary>
public static class ScriptLog
{
    const int ErrorLevel = 1;

    public static QLog? InfoWriter { get; set; }

    public static QLog? WarningWriter { get; set; }

    public static QLog? ErrorWriter { get; set; }

    public static LuaLogDG? LuaLogWriter { get; set; }

    public static void Info(string format, params object?[] args) => InfoWriter?.Invoke(format, args);

    public static void Warning(string format, params object?[] args) => WarningWriter?.Invoke(format, args);

    public static void Error(string format, params object?[] args)
    {
        if (ErrorWriter is null)
            return;
        var stack = ScriptHost.StackText();
        if (args.Length > 0)
            stack = stack.Replace("{", "{{").Replace("}", "}}");
        ErrorWriter(stack.Length == 0 ? format : $"{format}\n{stack}", args);
    }

    public static void Log(int level, string text)
    {
        if (LuaLogWriter is null)
            return;
        var stack = level == ErrorLevel ? ScriptHost.StackText() : "";
        LuaLogWriter(level, stack.Length == 0 ? text : $"{text}\n{stack}");
    }
}
