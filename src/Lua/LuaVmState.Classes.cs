/*
 * Builds the tables through which scripts see host types and functions, and finds the metatable
 * for a host object. BeginModule pushes a table's registry number on a stack, and the class and
 * library calls need such a module open. Between BeginClass or BeginStaticLibrary and its end, the
 * register calls write to the class held in open; outside, functions and constants go to the
 * innermost module. The Lua side of this work is done by functions in runtimeTable, called through
 * BeginRuntimeCall. MetatableOf later reads the classes gathered here.
 */
using System.Collections;
using System.Numerics;
using System.Text;
using Kelmo.Engine;
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

public sealed unsafe partial class LuaVmState
{
    /// <summary>
    /// Shared by the Lua states of the process. Closures keep an index into these lists, so entries
    /// may be neither removed nor reordered.
    /// </summary>
    static readonly List<LuaEntryFunction> Entries = [];
    static readonly List<Type> Types = [];

    readonly Dictionary<Type, LuaClass> classes = [];
    /// <summary>
    /// Remembers the answers of MetatableOf, including those borrowed from a base or a family.
    /// </summary>
    readonly Dictionary<Type, int> metatables = [];
    readonly Stack<int> modules = [];
    LuaClass? open;
    /// <summary>
    /// Registry number of the table that machine.lua returns; OpenClasses sets it before the first
    /// runtime call.
    /// </summary>
    int runtimeTable;

    /// <summary>Opens a module inside the open one; none means the global table. A class of that name is added to.</summary>
    public void BeginModule(string? name)
    {
        if (name is null)
        {
            lua_pushvalue(Handle, Globals);
        }
        else
        {
            lua_rawgeti(Handle, Registry, OpenModule());
            LuaStackOps.PushString(Handle, name);
            lua_rawget(Handle, -2);
            if (lua_type(Handle, -1) != LuaType.Table)
            {
                // Another value under this name is replaced by a new table.
                lua_settop(Handle, -2);
                LuaStackOps.PushString(Handle, name);
                lua_createtable(Handle, 0, 0);
                lua_pushvalue(Handle, -1);
                // Keeps one copy of the new table below the module: the stack goes from module,
                // name, table, table to table, module, name, table. After the rawset and the pop
                // only the new table is left for luaL_ref.
                lua_insert(Handle, -4);
                lua_rawset(Handle, -3);
                lua_settop(Handle, -2);
            }
            else
            {
                lua_remove(Handle, -2);
            }
        }

        modules.Push(luaL_ref(Handle, Registry));
    }

    /// <summary>
    /// Gives back only the registry number; a named module lives on in the table that holds it.
    /// </summary>
    public void EndModule() => luaL_unref(Handle, Registry, modules.Pop());

    /// <summary>A base may be named before its own registration: its tables are made here and filled later.</summary>
    public void BeginClass(Type type, Type? baseType, string name)
    {
        var module = OpenModule();
        var known = ClassOf(type, name);
        known.IsRegistered = true;
        // A type looked up earlier may have been answered with a base's metatable, which this
        // registration can make wrong.
        metatables.Clear();
        if (baseType is not null)
            Derive(known, ClassOf(baseType, baseType.Name));
        Place(module, name, known.Table);
        open = known;
        BindType(known, type);
    }

    public void EndClass() => open = null;

    public void BeginStaticLibrary(Type type, string name)
    {
        var module = OpenModule();
        // IsRegistered stays as it was, so a type known only as a static library is passed over
        // when NearestClass walks the bases.
        open = ClassOf(type, name);
        Place(module, name, open.Table);
        BindType(open, type);
    }

    public void EndStaticLibrary() => open = null;

    public void RegisterFunction(string name, delegate*<nint, int> entry)
    {
        if (open is null)
        {
            LuaDispatcher.MarkFunction((nint)entry, name);
            Register(OpenModule(), name, entry);
            return;
        }

        LuaDispatcher.MarkFunction((nint)entry, $"{open.Name}.{name}");
        Register(open.Table, name, entry);
        Register(open.Getters, name, null);
        Register(open.Setters, name, null);
        // A method named Equal is thus reached both by its name and through the == operator.
        if (MetamethodOf(name) is { } metamethod)
            Register(open.Metatable, metamethod, entry);
    }

    internal void RegisterMetamethod(string name, delegate*<nint, int> entry) => Register(open!.Metatable, name, entry);

    /// <summary>For functions that are only known as an object.</summary>
    public void RegisterFunction(string name, LuaEntryFunction entry)
    {
        // An open class takes precedence over the module.
        lua_rawgeti(Handle, Registry, open?.Table ?? OpenModule());
        LuaStackOps.PushString(Handle, name);
        PushFunction(Handle, entry);
        lua_rawset(Handle, -3);
        lua_settop(Handle, -2);
    }

    /// <summary>Without a setter scripts can only read the variable.</summary>
    public void RegisterVariable(string name, delegate*<nint, int> getter, delegate*<nint, int> setter, bool isStatic = false)
    {
        var owner = open ?? throw new InvalidOperationException($"the variable {name} needs an open class");
        Register(owner.Getters, name, getter);
        Register(owner.Setters, name, setter);
        if (isStatic)
            return;
        LuaDispatcher.MarkAccessor((nint)getter, name);
        if (setter != null)
            LuaDispatcher.MarkAccessor((nint)setter, name);
    }

    /// <summary>Adds the short way to a variable that is a number.</summary>
    public void RegisterReader(string name, delegate*<object?, double> reader) => AddReader(name, (nint)reader, null);

    /// <summary>Adds the short way to a variable that is a vector, a rotation or a colour.</summary>
    public void RegisterReader(string name, delegate*<object?, Vector4> reader, string kind) =>
        AddReader(name, (nint)reader, kind);

    void AddReader(string name, nint reader, string? kind)
    {
        var top = BeginRuntimeCall("addReader");
        // The getter is fetched by name as the first argument, so RegisterVariable must have run
        // for this name in the same open class.
        lua_rawgeti(Handle, Registry, open!.Getters);
        LuaStackOps.PushString(Handle, name);
        lua_rawget(Handle, -2);
        lua_remove(Handle, -2);
        lua_pushlightuserdata(Handle, reader);
        LuaStackOps.PushString(Handle, kind);
        Call(Handle, top, 0);
        lua_settop(Handle, top);
    }

    public void RegisterConstant(string name, double value)
    {
        lua_rawgeti(Handle, Registry, open?.Table ?? OpenModule());
        LuaStackOps.PushString(Handle, name);
        lua_pushnumber(Handle, value);
        lua_rawset(Handle, -3);
        lua_settop(Handle, -2);
    }

    internal static void PushFunction(nint L, LuaEntryFunction entry)
    {
        // The closure carries the entry's index, which CallEntry reads back from upvalue 2 to find
        // the function to run.
        host_push_entry(L, (nint)(delegate*<nint, int>)&CallEntry, IndexOf(Entries, entry), 1);
    }

    static int IndexOf<T>(List<T> known, T value)
    {
        lock (known)
        {
            // An equal value gets its old index back, so registering the same function or type in
            // a second state does not lengthen the list.
            var index = known.IndexOf(value);
            if (index >= 0)
                return index;
            known.Add(value);
            return known.Count - 1;
        }
    }

    /// <summary>The metatable for objects of a type: its own class, or that of its nearest bound base.</summary>
    internal int MetatableOf(Type type)
    {
        if (metatables.TryGetValue(type, out var metatable))
            return metatable;
        var nearest = NearestClass(type);
        // Caching also means that the warning in NearestClass comes once for a type, until the
        // next BeginClass empties the cache.
        metatables[type] = nearest.Metatable;
        return nearest.Metatable;
    }

    static int CallEntry(nint L) => Entries[(int)lua_tonumber(L, Upvalue(2))](L);

    static string? MetamethodOf(string name) => name switch
    {
        "Equal" => "__eq",
        "Multiply" => "__mul",
        _ => null,
    };

    LuaClass NearestClass(Type type)
    {
        // Stops short of object, so that a list or dictionary without a bound class gets its
        // family's class instead of the plain object one.
        for (var candidate = type; candidate is not null && candidate != typeof(object); candidate = candidate.BaseType)
        {
            // A class that was only named as a base has tables but no members yet, so the search
            // goes on to its parent.
            if (!classes.TryGetValue(candidate, out var known) || !known.IsRegistered)
                continue;
            if (candidate != type && typeof(EngineObject).IsAssignableFrom(type))
                Warning?.Invoke($"{LuaTypeNames.Of(type)} has no class of its own and appears as {known.Name}");
            return known;
        }

        // The family types and object need their entries in classes before the first lookup; a
        // missing one throws. An int[] with no class for Array ends at IList.
        return classes[FamilyOf(type)];
    }

    static Type FamilyOf(Type type)
    {
        // The first match wins: a type that is both a dictionary and a list counts as a
        // dictionary.
        foreach (var family in (ReadOnlySpan<Type>)[typeof(IDictionary), typeof(IList), typeof(IEnumerator)])
        {
            if (family.IsAssignableFrom(type))
                return family;
        }

        return typeof(object);
    }

    int OpenModule() =>
        modules.Count > 0 ? modules.Peek() : throw new InvalidOperationException("no module is open");

    void Register(int table, string name, delegate*<nint, int> entry)
    {
        // Room for the worst case, three bytes for each char and three more: "Multiply" reserves
        // 27 and uses 8. The length is passed along, so no closing zero is needed.
        Span<byte> bytes = stackalloc byte[Encoding.UTF8.GetMaxByteCount(name.Length)];
        var length = Encoding.UTF8.GetBytes(name, bytes);
        fixed (byte* start = bytes)
            host_register(Handle, table, start, (nuint)length, (nint)entry);
    }

    void Place(int module, string name, int table)
    {
        lua_rawgeti(Handle, Registry, module);
        LuaStackOps.PushString(Handle, name);
        lua_rawgeti(Handle, Registry, table);
        lua_rawset(Handle, -3);
        lua_settop(Handle, -2);
    }

    void BindType(LuaClass owner, Type type)
    {
        var index = IndexOf(Types, type);
        lua_rawgeti(Handle, Registry, owner.Table);
        LuaStackOps.PushString(Handle, "BoundType");
        // BoundType is a function, not a value: the type object is pushed only when a script calls
        // it.
        host_push_entry(Handle, (nint)(delegate*<nint, int>)&PushBoundType, index, 1);
        lua_rawset(Handle, -3);
        lua_settop(Handle, -2);
    }

    static int PushBoundType(nint L)
    {
        LuaStackOps.PushSealed(L, Types[(int)lua_tonumber(L, Upvalue(2))]);
        return 1;
    }

    LuaClass ClassOf(Type type, string name)
    {
        if (classes.TryGetValue(type, out var known))
        {
            // Derive may have made the class under the plain type name; its own registration then
            // puts the proper name here, while the tables stay the same.
            if (!known.IsRegistered)
                known.Name = name;
            return known;
        }

        var top = lua_gettop(Handle);
        var call = BeginRuntimeCall("newClass");
        LuaStackOps.PushString(Handle, name);
        Call(Handle, call, 4);
        // The results lie as table, getters, setters, metatable, and luaL_ref takes the top one,
        // so they are collected in reverse. Changing this order would swap the tables silently.
        var metatable = luaL_ref(Handle, Registry);
        var setters = luaL_ref(Handle, Registry);
        var getters = luaL_ref(Handle, Registry);
        known = new LuaClass
        {
            Name = name,
            Table = luaL_ref(Handle, Registry),
            Getters = getters,
            Setters = setters,
            Metatable = metatable,
        };
        lua_settop(Handle, top);
        return classes[type] = known;
    }

    void Derive(LuaClass derived, LuaClass parent)
    {
        var call = BeginRuntimeCall("derive");
        lua_rawgeti(Handle, Registry, derived.Table);
        lua_rawgeti(Handle, Registry, parent.Table);
        Call(Handle, call, 0);
        EndCall(Handle, call);
    }

    /// <summary>Begins a call of a function that the first support script returned.</summary>
    int BeginRuntimeCall(string function)
    {
        // Lays out the stack as Call expects it: handler, function, then the caller's arguments.
        // With a height of 5 they stand at 6 and 7, two arguments raise it to 9, and Call counts 9
        // - 5 - 2 = 2. The handler stays below the results, so callers must remove it.
        var L = Running;
        var top = lua_gettop(L);
        lua_rawgeti(L, Registry, host->Handler);
        PushRuntime(L, function);
        return top;
    }

    void PushRuntime(nint L, string function)
    {
        lua_rawgeti(L, Registry, runtimeTable);
        LuaStackOps.PushString(L, function);
        lua_rawget(L, -2);
        lua_remove(L, -2);
    }
}
