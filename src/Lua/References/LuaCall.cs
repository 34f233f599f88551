using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>
/// One call from managed code into a script: push the arguments on <see cref="L"/>, run, read the results from
/// <see cref="First"/> on. Its end drops whatever it left on the stack.
/// </summary>
public readonly ref struct LuaCall : IDisposable
{
    readonly LuaVmState state;
    readonly int top;

    public LuaCall(LuaFunctionRef function)
    {
        state = function.Owner;
        L = state.Running;
        top = state.BeginCall(L, function.Number);
    }

    /// <summary>The thread of Lua that takes the arguments.</summary>
    public nint L { get; }

    /// <summary>Where the first result stands.</summary>
    public int First => top + 2;

    public int ResultCount => lua_gettop(L) - top - 1;

    public void Run(int results = 0) => state.Call(L, top, results);

    public void Dispose() => lua_settop(L, top);
}
