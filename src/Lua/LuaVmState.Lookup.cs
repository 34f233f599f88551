/*
 * Reads and writes script values from the host by path, global name or table key. GetFunction and
 * GetTable let PushPath leave the value on the running thread's stack and then wrap it in a
 * reference. GetField and SetField go through the runtime functions get and set instead of raw
 * access, so a failure there arrives as an exception from Call.
 */
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

public sealed unsafe partial class LuaVmState
{
    /// <summary>The function at a dotted path such as "Game.Start", or none.</summary>
    public LuaFunctionRef? GetFunction(string path) =>
        PushPath(path, LuaType.Function) ? new LuaFunctionRef(this, References.Add(Running)) : null;

    public LuaTableRef? GetTable(string path) =>
        PushPath(path, LuaType.Table) ? new LuaTableRef(this, References.Add(Running)) : null;

    public void SetGlobal(string name, object? value)
    {
        var L = Running;
        LuaStackOps.PushString(L, name);
        LuaStackOps.PushAnyValue(L, value);
        // A raw write, so a metatable on the globals is not consulted.
        lua_rawset(L, Globals);
    }

    /// <summary>Walks tables only, so no script runs. Pushes the value when it has the wanted type, else nothing.</summary>
    internal bool PushPath(string path, LuaType type)
    {
        var L = Running;
        var top = lua_gettop(L);
        lua_pushvalue(L, Globals);
        foreach (var range in path.AsSpan().Split('.'))
        {
            // Checked before each step: for "Game.Start" first the globals, then Game, must be a
            // table.
            if (lua_type(L, -1) != LuaType.Table)
            {
                lua_settop(L, top);
                return false;
            }

            LuaStackOps.PushString(L, path[range]);
            lua_rawget(L, -2);
            // Drops the parent, so that one value stands above top at each turn.
            lua_remove(L, -2);
        }

        if (lua_type(L, -1) == type)
            return true;
        lua_settop(L, top);
        return false;
    }

    internal void PushIndexer(nint L, nint getter, nint setter)
    {
        var top = BeginRuntimeCall("bindIndexer");
        // Stack index 1 is the first argument of the entry that called this.
        lua_pushvalue(L, 1);
        host_push_entry(L, getter, 0, 0);
        if (setter != 0)
            host_push_entry(L, setter, 0, 0);
        Call(L, top, 1);
        // Takes out the handler beneath the result: from a height of 3 they stand at 4 and 5, and
        // the result moves down to 4.
        lua_remove(L, top + 1);
    }

    internal T? GetField<T>(LuaTableRef table, object key)
    {
        var top = BeginRuntimeCall("get");
        var L = Running;
        lua_rawgeti(L, Registry, table.Number);
        LuaStackOps.PushAnyValue(L, key);
        // Stands outside the try because Call restores the stack itself before it throws.
        Call(L, top, 1);
        try
        {
            // The conversion can throw too, and the finally then still clears handler and result.
            return LuaConvert<T>.Read(L, -1);
        }
        finally
        {
            lua_settop(L, top);
        }
    }

    internal void SetField(LuaTableRef table, object key, object? value)
    {
        var top = BeginRuntimeCall("set");
        var L = Running;
        lua_rawgeti(L, Registry, table.Number);
        LuaStackOps.PushAnyValue(L, key);
        LuaStackOps.PushAnyValue(L, value);
        Call(L, top, 0);
        lua_settop(L, top);
    }
}
