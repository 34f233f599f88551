/*
 * Calls a script function held by number, with LuaCall bracketing each call so that the stack
 * returns to its old height even when the script fails.
 */
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>A Lua function held by managed code. <see cref="LuaCall"/> calls it without making arrays.</summary>
public sealed class LuaFunctionRef : LuaReference
{
    internal LuaFunctionRef(LuaVmState state, int number) : base(state, number)
    {
    }

    public void Call()
    {
        using var call = new LuaCall(this);
        call.Run();
    }

    public object?[] Call(params ReadOnlySpan<object?> arguments)
    {
        using var call = new LuaCall(this);
        LuaStackOps.Reserve(call.L, arguments.Length + 8);
        foreach (var argument in arguments)
            LuaStackOps.PushAnyValue(call.L, argument);
        call.Run(Multiple);
        // Results must be copied before the call is disposed. With top 3 and a stack height of 6
        // there are 6 - 3 - 1 = 2, at slots 5 and 6.
        var results = new object?[call.ResultCount];
        for (var i = 0; i < results.Length; i++)
            results[i] = LuaStackOps.ToAnyValue(call.L, call.First + i);
        return results;
    }
}
