using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Kelmo.Engine;
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>The one door from Lua into managed code. Nothing is thrown through it: the shim raises what it returns.</summary>
static unsafe class LuaDispatcher
{
    const int RaiseWithPlace = -1;
    const int Raise = -2;

    /// <summary>What the framework says of missing objects names nothing that scripts know.</summary>
    static readonly string[] NullTexts = [new NullReferenceException().Message, new ArgumentNullException().Message];

    static readonly ConcurrentDictionary<nint, (string Name, bool IsAccessor)> Members = new();

    internal static delegate* unmanaged<nint, nint, int> Door => &Dispatch;

    /// <summary>The exception that became a Lua error last.</summary>
    internal static Exception? LastError { get; private set; }

    /// <summary>An accessor that fails for want of its object reports the variable instead of the exception.</summary>
    internal static void MarkAccessor(nint code, string variable) => Members[code] = (variable, true);

    internal static void MarkFunction(nint code, string name) => Members[code] = (name, false);

    [UnmanagedCallersOnly]
    static int Dispatch(nint L, nint code)
    {
        try
        {
            if (HostMemory.IsFull)
                HostMemory.CheckCall();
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
        var (name, isAccessor) = Members.GetValueOrDefault(code, ("a host function", false));
        if (isAccessor && LuaStackOps.IsMissing(LuaStackOps.ToObject(L, 1)))
            return $"{name}: the object is missing";
        var isUnexplained = NullTexts.Any(text => exception.Message.StartsWith(text, StringComparison.Ordinal));
        var reason = isUnexplained && FirstMissing(L) is > 0 and var slot
            ? $"{name}: argument {slot} is missing"
            : exception.Message;
        return isAccessor ? reason : $"{reason}\n{new System.Diagnostics.StackTrace(exception, false)}";
    }

    /// <summary>The first argument that is nil or a destroyed object; 0 when there is none.</summary>
    static int FirstMissing(nint L)
    {
        for (var slot = 1; slot <= lua_gettop(L); slot++)
        {
            if (lua_type(L, slot) == LuaType.Nil || (LuaStackOps.ToObject(L, slot) is EngineObject target && target == null))
                return slot;
        }

        return 0;
    }
}
