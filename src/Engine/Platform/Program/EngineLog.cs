namespace Kelmo.Engine;

/// <summary>The engine's own log. Listeners hear every line on the thread that writes it.</summary>
public static class EngineLog
{
    static readonly StackTraceLogging[] StackKinds = new StackTraceLogging[5];

    [ThreadStatic]
    static bool isTelling;

    static EngineLog() => StackKinds[(int)LogKind.Exception] = StackTraceLogging.ScriptOnly;

    /// <summary>Text, stack text, kind.</summary>
    public static event Application.LogCallback? Written;

    /// <summary>Each line of this log and of those that others keep, on the thread that writes it.</summary>
    internal static event Application.LogCallback? Heard;

    /// <summary>Also prints each line; the desktop program and tests switch it on.</summary>
    public static bool PrintsLines { get; set; }

    public static void Write(string text, LogKind kind = LogKind.Log, string stack = "")
    {
        var detail = StackKind(kind);
        if (detail == StackTraceLogging.None)
            stack = "";
        else if (stack.Length == 0)
            stack = Environment.StackTrace;
        Print(stack.Length == 0 ? text : text + "\n" + stack, kind);
        Hear(text, kind, stack);

        // What a listener writes is printed only, else two of them could keep each other busy for ever.
        if (isTelling)
            return;
        isTelling = true;
        Tell(text, stack, kind);
        isTelling = false;
    }

    /// <summary>For what stands in a log of its own: no listener hears of it.</summary>
    public static void Print(string? text, LogKind kind)
    {
        if (PrintsLines)
            (kind == LogKind.Log ? Console.Out : Console.Error).WriteLine(text);
    }

    /// <summary>A line of another log, for whoever waits for it.</summary>
    public static void Hear(string text, LogKind kind, string stack = "") => Heard?.Invoke(text, stack, kind);

    public static void Write(Exception exception, object? source = null)
    {
        var text = $"{exception.GetType().Name}: {exception.Message}";
        Write(source == null ? text : $"{source}: {text}", LogKind.Exception, exception.StackTrace ?? "");
    }

    internal static StackTraceLogging StackKind(LogKind kind) =>
        (uint)kind < (uint)StackKinds.Length ? StackKinds[(int)kind] : StackTraceLogging.None;

    internal static void SetStackKind(LogKind kind, StackTraceLogging detail)
    {
        if ((uint)kind < (uint)StackKinds.Length)
            StackKinds[(int)kind] = detail;
    }

    static void Tell(string text, string stack, LogKind kind)
    {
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

        Runtime.Existing?.Program.TakeLogLine(text, stack, kind);
    }
}
