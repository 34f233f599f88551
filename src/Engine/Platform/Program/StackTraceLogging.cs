namespace Kelmo.Engine;

/// <summary>How much of the call stack a line of the log carries.</summary>
public enum StackTraceLogging
{
    None = 0,
    ScriptOnly = 1,
    Full = 2,
}
