namespace Kelmo;

/// <summary>What the script host and the code around it write. Errors carry the call chain of the scripts.</summary>
public static class ScriptLog
{
    const int ErrorLevel = 1;

    public static void Info(string format, params object?[] args) => ClientLog.Info(format, args);

    public static void Warning(string format, params object?[] args) => ClientLog.Warning(format, args);

    public static void Error(string format, params object?[] args)
    {
        var stack = ScriptHost.StackText();
        if (args.Length > 0)
            stack = stack.Replace("{", "{{").Replace("}", "}}");
        ClientLog.Error(stack.Length == 0 ? format : $"{format}\n{stack}", args);
    }

    public static void Log(int level, string text)
    {
        var stack = level == ErrorLevel ? ScriptHost.StackText() : "";
        ClientLog.LuaLog(level, stack.Length == 0 ? text : $"{text}\n{stack}");
    }
}
