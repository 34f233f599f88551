using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>Work on tables themselves: no metamethod takes part.</summary>
public static unsafe partial class LuaStackOps
{
    public static void PushTable(nint L) => lua_createtable(L, 0, 0);

    public static void PushFunction(nint L, LuaEntryFunction entry) => LuaVmState.PushFunction(L, entry);

    /// <summary>Takes values from the top.</summary>
    public static void Drop(nint L, int count) => lua_settop(L, -count - 1);

    /// <summary>Puts the value in place of the key on top.</summary>
    public static void GetRaw(nint L, int table) => lua_rawget(L, table);

    /// <summary>Takes the value on top and the key below it.</summary>
    public static void SetRaw(nint L, int table)
    {
        if (lua_type(L, -2) == LuaType.Nil || (lua_type(L, -2) == LuaType.Number && double.IsNaN(lua_tonumber(L, -2))))
            throw new LuaScriptError("nil and NaN are no keys");
        lua_rawset(L, table);
    }

    /// <summary>
    /// Puts the next key and its value in place of the key on top, nil to begin with. At the end nothing is left of it.
    /// </summary>
    public static bool Next(nint L, int table) => lua_next(L, table) != 0;

    public static bool IsSame(nint L, int first, int second) => lua_rawequal(L, first, second) != 0;

    /// <summary>Gives the metatable on top to the table below it.</summary>
    public static void SetMetatable(nint L) => _ = lua_setmetatable(L, -2);
}
