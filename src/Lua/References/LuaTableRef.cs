/*
 * Reads, lists and clears a script table by pushing it from the registry, working on the stack and
 * popping it again; access by key goes through the owning state. Owner throws once the reference
 * is released or the state closed.
 */
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>A Lua table held by managed code.</summary>
public sealed class LuaTableRef : LuaReference
{
    internal LuaTableRef(LuaVmState state, int number) : base(state, number)
    {
    }

    public int Length
    {
        get
        {
            var L = Owner.Running;
            lua_rawgeti(L, Registry, Number);
            // The raw length: a metamethod has no say in it.
            var length = (int)lua_objlen(L, -1);
            lua_settop(L, -2);
            return length;
        }
    }

    /// <summary>A field by name or a number; metamethods take part.</summary>
    public object? this[object key]
    {
        get => Get<object>(key);
        set => Owner.SetField(this, key, value);
    }

    /// <summary>The fields that have a name, in no order.</summary>
    public List<string> FieldNames()
    {
        var names = new List<string>();
        var L = Owner.Running;
        lua_rawgeti(L, Registry, Number);
        lua_pushnil(L);
        while (lua_next(L, -2) != 0)
        {
            // Drops the value but leaves the key, from which lua_next goes on.
            lua_settop(L, -2);
            if (lua_type(L, -1) == LuaType.String)
                names.Add(LuaStackOps.ToText(L, -1)!);
        }

        lua_settop(L, -2);
        return names;
    }

    public void Clear()
    {
        var L = Owner.Running;
        lua_rawgeti(L, Registry, Number);
        lua_pushnil(L);
        while (lua_next(L, -2) != 0)
        {
            lua_settop(L, -2);
            // lua_rawset consumes a key, so it gets a copy and the walk keeps its own. Setting an
            // existing field to nil is allowed during a walk.
            lua_pushvalue(L, -1);
            lua_pushnil(L);
            lua_rawset(L, -4);
        }

        lua_settop(L, -2);
    }

    public T? Get<T>(object key) => Owner.GetField<T>(this, key);
}
