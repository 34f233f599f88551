using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>What a host delegate points to when it calls a Lua function, with its self table if it was bound with one.</summary>
public abstract class LuaBoundDelegate(LuaFunctionRef function, LuaTableRef? self, bool withSelf)
{
    public LuaFunctionRef Function { get; } = function;

    public LuaTableRef? Self { get; } = self;

    /// <summary>The one delegate over this adapter.</summary>
    public abstract Delegate Delegate { get; }

    protected LuaCall Begin()
    {
        var call = new LuaCall(Function);
        if (withSelf)
            LuaStackOps.PushLuaReference(call.L, Self);
        return call;
    }

    protected static void Run(in LuaCall call, int results)
    {
        try
        {
            call.Run(results);
        }
        catch (LuaScriptError error)
        {
            LuaVmState.Of(call.L).Warning?.Invoke($"A Lua function that the host called failed: {error.Text}");
            throw;
        }
    }

    /// <summary>A result that must be there: nil is no answer.</summary>
    protected static bool ReadBoolean(in LuaCall call) => lua_type(call.L, call.First) == LuaType.Boolean
        ? lua_toboolean(call.L, call.First) != 0
        : throw LuaStackOps.WrongType(call.L, call.First, "boolean");
}
