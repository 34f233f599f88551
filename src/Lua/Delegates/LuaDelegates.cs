using System.Collections.Concurrent;

namespace Kelmo.Lua;

/// <summary>Makes the adapter of one delegate type.</summary>
public delegate LuaBoundDelegate LuaDelegateCreate(LuaFunctionRef function, LuaTableRef? self, bool withSelf);

/// <summary>
/// The delegate types that Lua functions can stand for. The same function, with the same self table, always gets the
/// same adapter while it lives: only then does removing a handler find what adding it installed.
/// </summary>
public static class LuaDelegates
{
    static readonly ConcurrentDictionary<Type, (LuaDelegateCreate Create, Delegate Default)> Types = new();

    /// <summary>The default stands for a missing function: it does nothing and answers zero.</summary>
    public static void Register(Type type, LuaDelegateCreate creator, Delegate defaultHandler) =>
        Types[type] = (creator, defaultHandler);

    public static bool IsRegistered(Type type) => Types.ContainsKey(type);

    public static Delegate Create(Type type, LuaFunctionRef? function) => Create(type, function, null, false);

    public static Delegate CreateWithSelf(Type type, LuaFunctionRef? function, LuaTableRef? self) =>
        Create(type, function, self, true);

    /// <summary>For a reference that nobody else uses: it goes when the function has an adapter already.</summary>
    internal static Delegate CreateOnce(Type type, LuaFunctionRef function)
    {
        var made = Create(type, function);
        if ((made.Target as LuaBoundDelegate)?.Function != (object)function)
            function.Dispose();
        return made;
    }

    /// <summary>The entry of a delegate constructor: a function, and perhaps the table that it gets as its first argument.</summary>
    public static int Construct<T>(nint L) where T : Delegate
    {
        var function = LuaStackOps.CheckLuaFunction(L, 1);
        LuaStackOps.PushSealed(L, LuaStackOps.Count(L) == 1
            ? Create(typeof(T), function)
            : CreateWithSelf(typeof(T), function, LuaStackOps.CheckLuaTable(L, 2)));
        return 1;
    }

    static Delegate Create(Type type, LuaFunctionRef? function, LuaTableRef? self, bool withSelf)
    {
        if (!Types.TryGetValue(type, out var known))
            throw new LuaScriptError($"a Lua function cannot stand for {LuaTypeNames.Of(type)}");
        if (!LuaReference.IsSet(function))
            return known.Default;

        var adapters = function!.Owner.Adapters;
        var key = (type, KeyOf(function, self, withSelf));
        if (adapters.TryGetValue(key, out var record)
            && record.TryGetTarget(out var adapter)
            && LuaReference.Same(adapter.Function, function))
            return adapter.Delegate;

        adapter = known.Create(function, self, withSelf);
        if (adapters.Count == adapters.Capacity)
            DropCollected(adapters);
        adapters[key] = new WeakReference<LuaBoundDelegate>(adapter);
        return adapter.Delegate;
    }

    /// <summary>Leaves so much room that the next time is far away.</summary>
    static void DropCollected(Dictionary<(Type, long), WeakReference<LuaBoundDelegate>> adapters)
    {
        foreach (var (key, record) in adapters)
        {
            if (!record.TryGetTarget(out _))
                adapters.Remove(key);
        }

        adapters.EnsureCapacity(adapters.Count * 2);
    }

    static long KeyOf(LuaFunctionRef function, LuaTableRef? self, bool withSelf) =>
        withSelf ? ((long)function.Number << 32) | (uint)Math.Max(self?.Number ?? 0, 0) : function.Number;
}
