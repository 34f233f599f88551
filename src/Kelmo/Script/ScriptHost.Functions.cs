using Kelmo.Lua;

namespace Kelmo;

public sealed partial class ScriptHost
{
    static readonly ClientValue<bool> isReadingStack = new(false);

    /// <summary>None, after a warning, when there is no function at the dotted path.</summary>
    public LuaFunctionRef? GetFunction(string path)
    {
        var function = State.GetFunction(path);
        if (function is null)
            ScriptLog.Warning("Scripts have no function {0}", path);
        return function;
    }

    public object?[]? CallFunction(string path, params ReadOnlySpan<object?> arguments)
    {
        using var function = GetFunction(path);
        return function?.Call(arguments);
    }

    public LuaTableRef? GetTable(string path)
    {
        var table = State.GetTable(path);
        if (table is null)
            ScriptLog.Warning("Scripts have no table {0}", path);
        return table;
    }

    public bool FunctionExists(string path)
    {
        using var function = State.GetFunction(path);
        return function is not null;
    }

    /// <summary>Called every frame from now on; an empty path ends that.</summary>
    public void SetUpdateFunction(string? path) => update = string.IsNullOrEmpty(path) ? null : GetFunction(path);

    public void SetLateUpdateFunction(string? path) => lateUpdate = string.IsNullOrEmpty(path) ? null : GetFunction(path);

    /// <summary>Runs the scripts' frame function, then releases what the host no longer refers to.</summary>
    public void Tick(float seconds)
    {
        try
        {
            update.Run(seconds);
        }
        finally
        {
            State.Collect();
        }
    }

    public void LateTick(float seconds) => lateUpdate.Run(seconds);

    /// <summary>The call chain of the running scripts; empty on other threads, and while a failing call asks for its own.</summary>
    internal static string StackText()
    {
        if (Current is not { State.IsClosed: false } host || host.thread != Environment.CurrentManagedThreadId || isReadingStack.Value)
            return "";
        isReadingStack.Value = true;
        try
        {
            using var function = host.State.GetFunction("Host.StackText");
            return function?.Call("") is [string text, ..] ? text : "";
        }
        catch (LuaScriptError)
        {
            return "";
        }
        finally
        {
            isReadingStack.Value = false;
        }
    }
}
