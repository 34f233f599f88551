using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

public sealed unsafe partial class LuaVmState
{
    /// <summary>Less than a second's work.</summary>
    const int InstructionLimit = 100_000_000;

    bool isLimited;

    /// <summary>For scripts that should only fill tables: one that does not come to an end raises an error.</summary>
    public void RunBriefly(Action run) => RunLimited(isData: false, run);

    void RunLimited(bool isData, Action run)
    {
        if (isLimited)
        {
            run();
            return;
        }

        isLimited = true;
        var top = BeginRuntimeCall("beginLimit");
        lua_pushnumber(Running, InstructionLimit);
        lua_pushboolean(Running, isData ? 1 : 0);
        Call(Running, top, 0);
        lua_settop(Running, top);
        try
        {
            run();
        }
        finally
        {
            // The library's own function first: it takes none of the steps that fail once the time is up.
            CallRuntime("endCount");
            CallRuntime("endLimit");
            isLimited = false;
        }
    }

    void CallRuntime(string function)
    {
        var top = BeginRuntimeCall(function);
        Call(Running, top, 0);
        lua_settop(Running, top);
    }
}
