/*
 * Gives each Lua value one registry number and counts the managed references that share it. Open
 * must run first, since Add looks values up in the Lua table made there, which maps value to
 * number. QueueRelease touches no Lua state, so finalizers can call it; ReleaseQueued does the Lua
 * work later.
 */
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>Counts how many references share one value of the registry.</summary>
sealed class LuaReferenceTable(LuaVmState state)
{
    readonly Dictionary<int, int> holders = [];
    readonly Queue<int> released = [];
    readonly Lock gate = new();
    int numbers;

    internal int Count => holders.Count;

    internal void Open(nint L)
    {
        lua_createtable(L, 0, 0);
        numbers = luaL_ref(L, Registry);
    }

    /// <summary>Takes the value on top of the stack.</summary>
    internal int Add(nint L)
    {
        lua_rawgeti(L, Registry, numbers);
        lua_pushvalue(L, -2);
        lua_rawget(L, -2);
        var number = (int)lua_tonumber(L, -1);
        lua_settop(L, -2);
        // A value not yet known reads as nil and so as 0. It then gets a registry slot and an
        // entry in the lookup table.
        if (number == 0)
        {
            lua_pushvalue(L, -2);
            number = luaL_ref(L, Registry);
            lua_pushvalue(L, -2);
            lua_pushnumber(L, number);
            lua_rawset(L, -3);
        }

        lua_settop(L, -3);
        System.Runtime.InteropServices.CollectionsMarshal.GetValueRefOrAddDefault(holders, number, out _)++;
        return number;
    }

    internal void QueueRelease(int number)
    {
        lock (gate)
            released.Enqueue(number);
    }

    internal void ReleaseQueued()
    {
        while (true)
        {
            int number;
            lock (gate)
            {
                if (!released.TryDequeue(out number))
                    return;
            }

            // Outside the lock, so a finalizer that queues a number waits only for a dequeue.
            Release(state.Running, number);
        }
    }

    void Release(nint L, int number)
    {
        if (!holders.TryGetValue(number, out var count))
            return;
        if (count > 1)
        {
            holders[number] = count - 1;
            return;
        }

        holders.Remove(number);
        // The lookup entry goes before the number is freed; left behind, it would give the old
        // value a number that may soon belong to another.
        lua_rawgeti(L, Registry, numbers);
        lua_rawgeti(L, Registry, number);
        lua_pushnil(L);
        lua_rawset(L, -3);
        lua_settop(L, -2);
        luaL_unref(L, Registry, number);
    }
}
