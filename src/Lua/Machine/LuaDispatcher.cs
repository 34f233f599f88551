using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>The one door from Lua into managed code. Nothing is thrown through it: the shim raises what it returns.</summary>
static unsafe class LuaDispatcher
{
    const int RaiseWithPlace = -1;
    const int Raise = -2;

    static readonly ConcurrentDictionary<nint, string> Accessors = new();

    internal static delegate* unmanaged<nint, nint, int> Door => &Dispatch;

    /// <summary>The exception that became a Lua error last.</summary>
    internal static Exception? LastError { get; private set; }

    /// <summary>An accessor that fails for want of its object reports the variable instead of the exception.</summary>
    internal static void MarkAccessor(nint code, string variable) => Accessors[code] = variable;

    [UnmanagedCallersOnly]
    static int Dispatch(nint L, nint code)
    {
        try
        {
            return ((delegate*<nint, int>)code)(L);
        }
        catch (Exception exception)
        {
            return Report(L, code, exception);
        }
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    static int Report(nint L, nint code, Exception exception)
    {
        try
        {
            LastError = exception;
            if (exception is LuaScriptError { IsFromScript: true } script)
            {
                if (LuaReference.IsSet(script.Value))
                    lua_rawgeti(L, Registry, script.Value!.Number);
                else
                    LuaStackOps.PushString(L, script.Text);
                return Raise;
            }

            LuaStackOps.PushString(L, Describe(L, code, exception));
        }
        catch (Exception second)
        {
            LuaStackOps.PushString(L, second.GetType().Name);
        }

        return RaiseWithPlace;
    }

    static string Describe(nint L, nint code, Exception exception)
    {
        if (!Accessors.TryGetValue(code, out var variable))
            return $"{exception.Message}\n{new System.Diagnostics.StackTrace(exception, false)}";
        return LuaStackOps.IsMissing(LuaStackOps.ToObject(L, 1))
            ? $"{variable}: the object is missing"
            : exception.Message;
    }
}
