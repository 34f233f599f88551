using Kelmo.Engine;
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>
/// The objects that scripts hold. A live object has one place here and one userdata; the place is free again when the
/// last userdata for it has been collected.
/// </summary>
public sealed unsafe partial class LuaObjectTranslator
{
    const int FirstSize = 256;

    static object?[]?[] tables = new object?[]?[4];

    readonly LuaVmState state;
    readonly LuaHost* host;
    readonly Dictionary<object, int> slots = new(ReferenceEqualityComparer.Instance);
    readonly Stack<int> free = [];
    object?[] objects = new object?[FirstSize];
    int[] holders = new int[FirstSize];
    int count;

    internal LuaObjectTranslator(LuaVmState state, LuaHost* host)
    {
        this.state = state;
        this.host = host;
        var L = state.Handle;
        lua_createtable(L, FirstSize, 0);
        lua_createtable(L, 0, 1);
        LuaStackOps.PushString(L, "__mode");
        LuaStackOps.PushString(L, "v");
        lua_rawset(L, -3);
        LuaStackOps.SetMetatable(L);
        host->Objects = luaL_ref(L, Registry);
        Publish();
    }

    /// <summary>Objects that scripts hold, destroyed ones included.</summary>
    public int ObjectCount => count - free.Count;

    /// <summary>Objects that scripts hold although the engine has destroyed them.</summary>
    public int CountStaleObjects()
    {
        ReleaseCollected();
        return objects.AsSpan(0, count).ToArray().Count(static held => held is EngineObject target && target == null);
    }

    /// <summary>The object behind a userdata; none for other values and for destroyed engine objects.</summary>
    public static object? GetObject(nint L, int index)
    {
        var target = LuaStackOps.ToObject(L, index);
        return LuaStackOps.IsMissing(target) ? null : target;
    }

    internal static object? At(int stateId, int slot) => tables[stateId]![slot];

    /// <summary>Pushes the one userdata of an object, under the class of <paramref name="type"/> when it is new.</summary>
    internal void Push(nint L, object target, Type type)
    {
        if (slots.TryGetValue(target, out var slot))
        {
            if (host_push_known(host, L, slot) != 0)
                return;
        }
        else
        {
            state.Pace.Follow(L);
            slot = TakeSlot(target);
            slots.Add(target, slot);
            (target as EngineObject)?.HandOut();
            Track(slot, target);
        }

        holders[slot]++;
        host_push_new(host, L, slot, state.MetatableOf(type));
    }

    /// <summary>A structure travels as a copy: every push makes a value of its own.</summary>
    internal void PushCopy(nint L, object boxed)
    {
        var slot = TakeSlot(boxed);
        holders[slot]++;
        host_push_new(host, L, slot, state.MetatableOf(boxed.GetType()));
    }

    internal void Replace(int slot, object boxed) => objects[slot] = boxed;

    internal void ReleaseCollected()
    {
        for (var i = 0; i < host->FreedCount; i++)
        {
            var slot = host->Freed[i];
            if (--holders[slot] > 0)
                continue;
            if (objects[slot] is { } target && slots.TryGetValue(target, out var known) && known == slot)
                slots.Remove(target);
            objects[slot] = null;
            free.Push(slot);
        }

        host->FreedCount = 0;
    }

    internal void Clear()
    {
        slots.Clear();
        (objects, holders) = ([], []);
        tables[host->Id] = null;
    }

    int TakeSlot(object target)
    {
        if (free.Count == 0)
            ReleaseCollected();
        if (!free.TryPop(out var slot))
            slot = count++;
        if (slot == objects.Length)
        {
            Array.Resize(ref objects, slot * 2);
            Array.Resize(ref holders, slot * 2);
            Publish();
        }

        objects[slot] = target;
        return slot;
    }

    void Publish()
    {
        lock (LuaVmState.Gate)
        {
            if (host->Id >= tables.Length)
                Array.Resize(ref tables, Math.Max(host->Id + 1, tables.Length * 2));
            tables[host->Id] = objects;
        }
    }
}
