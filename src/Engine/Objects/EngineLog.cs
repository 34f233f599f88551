namespace Kelmo.Engine;

public enum LogKind
{
    Error = 0,
    Assert = 1,
    Warning = 2,
    Log = 3,
    Exception = 4,
}

/// <summary>The engine's own log. Listeners hear every line on the thread that writes it.</summary>
public static class EngineLog
{
    /// <summary>Text, stack text, kind.</summary>
    public static event Action<string, string, LogKind>? Written;

    /// <summary>Also prints each line; the desktop program and tests switch it on.</summary>
    public static bool PrintsLines { get; set; }

    public static void Write(string text, LogKind kind = LogKind.Log, string stack = "")
    {
        if (PrintsLines)
            (kind == LogKind.Log ? Console.Out : Console.Error).WriteLine(stack.Length == 0 ? text : text + "\n" + stack);
        if (Written == null)
            return;
        foreach (var listener in Delegate.EnumerateInvocationList(Written))
        {
            try
            {
                listener(text, stack, kind);
            }
            catch (Exception exception)
            {
                Console.Error.WriteLine($"A log listener failed: {exception}");
            }
        }
    }

    public static void Write(Exception exception, object? source = null)
    {
        var text = $"{exception.GetType().Name}: {exception.Message}";
        Write(source == null ? text : $"{source}: {text}", LogKind.Exception, exception.StackTrace ?? "");
    }
}
