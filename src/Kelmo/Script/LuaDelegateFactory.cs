using Kelmo.Lua;

namespace Kelmo;

/// <summary>Lets Lua functions stand for the delegates that the host calls.</summary>
public static class LuaDelegateFactory
{
    /// <summary>A second call registers the same types again.</summary>
    public static void Init() => DeclaredBindings.RegisterDelegates();

    public static Delegate CreateDelegate(Type type, LuaFunctionRef? function) => LuaDelegates.Create(type, function);

    public static Delegate CreateDelegateWithSelf(Type type, LuaFunctionRef? function, LuaTableRef? self) =>
        LuaDelegates.CreateWithSelf(type, function, self);

    /// <summary>
    /// Takes one entry for the function out of the list. The function itself lives on: other delegates may use it, and
    /// it goes with the last of them.
    /// </summary>
    public static Delegate? RemoveDelegate(Delegate list, LuaFunctionRef function) =>
        Remove(list, adapter => LuaReference.Same(adapter.Function, function));

    public static Delegate? RemoveDelegateEntry(Delegate list, Delegate entry) =>
        entry.Target is LuaBoundDelegate wanted && LuaReference.IsSet(wanted.Function)
            ? Remove(list, adapter => LuaReference.Same(adapter.Function, wanted.Function) && LuaReference.Same(adapter.Self, wanted.Self))
            : Delegate.Remove(list, entry);

    static Delegate? Remove(Delegate list, Func<LuaBoundDelegate, bool> isWanted)
    {
        foreach (var entry in list.GetInvocationList())
        {
            if (entry.Target is LuaBoundDelegate adapter && isWanted(adapter))
                return Delegate.Remove(list, entry);
        }

        return list;
    }
}
