using Kelmo.Lua;

namespace Kelmo;

/// <summary>Calls of functions that scripts left with the host. One that is missing or released is skipped.</summary>
static class ScriptCalls
{
    public static void Run(this LuaFunctionRef? function)
    {
        if (LuaReference.IsSet(function))
            function!.Call();
    }

    public static void Run<T>(this LuaFunctionRef? function, T argument)
    {
        if (!LuaReference.IsSet(function))
            return;
        using var call = new LuaCall(function!);
        LuaConvert<T>.Push(call.L, argument);
        call.Run();
    }

    public static void Run<TFirst, TSecond>(this LuaFunctionRef? function, TFirst first, TSecond second)
    {
        if (!LuaReference.IsSet(function))
            return;
        using var call = new LuaCall(function!);
        LuaConvert<TFirst>.Push(call.L, first);
        LuaConvert<TSecond>.Push(call.L, second);
        call.Run();
    }

    /// <summary>For functions that hear one answer only: released even when they fail.</summary>
    public static void RunOnce<T>(this LuaFunctionRef? function, T argument)
    {
        using (function)
            function.Run(argument);
    }

    public static void RunOnce(this LuaFunctionRef? function)
    {
        using (function)
            function.Run();
    }

    public static void Release(params ReadOnlySpan<LuaFunctionRef?> functions)
    {
        foreach (var function in functions)
            function?.Dispose();
    }
}
