/*
 * Gives scripts a print and a printError that join their arguments into one message and hand it to
 * ScriptLog. Start installs them after the support scripts have run. Both handlers return 0, which
 * tells Lua that they leave no results.
 */
using System.Text;
using Kelmo.Lua;

namespace Kelmo;

public sealed partial class ScriptHost
{
    /// <summary>
    /// At this level ScriptLog.Log adds the call chain of the scripts.
    /// </summary>
    const int ErrorLevel = 1;
    const int PrintLevel = 4;

    unsafe void InstallPrintHandlers()
    {
        State.BeginModule(null);
        State.RegisterFunction("print", &PrintHandler);
        State.RegisterFunction("printError", &ErrorPrintHandler);
        State.EndModule();
        // Asked for only so that a missing function is warned of at the start; the reference
        // itself is not kept.
        GetFunction("Host.StackText")?.Dispose();
    }

    static int PrintHandler(nint L)
    {
        if (IsPrintOn() && TextOfArguments(L) is { } message)
            ScriptLog.Log(PrintLevel, message);
        return 0;
    }

    static int ErrorPrintHandler(nint L)
    {
        if (TextOfArguments(L) is { } message)
            ScriptLog.Log(ErrorLevel, message);
        return 0;
    }

    static bool IsPrintOn()
    {
        // Printing is on when there is no host or no such table; a table turns it off unless its
        // "on" reads as true.
        using var settings = Current?.State.GetTable("Host.Print");
        return settings is null || settings["on"]?.ToString() is "true" or "True";
    }

    /// <summary>The arguments as the scripts' own tostring writes them, or null when it answers no text.</summary>
    static string? TextOfArguments(nint L)
    {
        using var convert = LuaVmState.Of(L).GetFunction("tostring");
        var message = new StringBuilder();
        for (var i = 1; i <= LuaStackOps.Count(L) && convert is not null; i++)
        {
            using var call = new LuaCall(convert);
            LuaStackOps.PushCopyOf(L, i);
            call.Run(1);
            if (LuaStackOps.TypeAt(L, call.First) != LuaType.String)
            {
                ScriptLog.Log(ErrorLevel, "tostring must return a text to print");
                return null;
            }

            message.Append(i > 1 ? "\t" : "").Append(LuaStackOps.ToText(L, call.First));
        }

        return message.ToString();
    }
}
