namespace Kelmo.Lua;

/// <summary>
/// An error of a script, or one that the runtime raises into a script. An error value that is no text keeps its
/// identity when it passes through managed code.
/// </summary>
public sealed class LuaScriptError : Exception
{
    public LuaScriptError(string text, Exception? cause = null) : base(text, cause) => Text = text;

    internal LuaScriptError(string text, string? traceback, LuaReference? value) : base(text)
    {
        Text = text;
        Traceback = traceback;
        Value = value;
        IsFromScript = true;
    }

    /// <summary>The error as the script raised it, without the traceback.</summary>
    public string Text { get; }

    public string? Traceback { get; }

    internal bool IsFromScript { get; }

    internal LuaReference? Value { get; }

    public override string Message => Traceback is null ? Text : $"{Text}\n{Traceback}";

    /// <summary>Where the host called a script helps nobody who wrote it.</summary>
    public override string ToString() => Message;
}
