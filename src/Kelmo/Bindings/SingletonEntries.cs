using Kelmo.Lua;

namespace Kelmo;

/// <summary>For managers whose own <c>Instance</c> takes no argument, unlike that of their base.</summary>
static class SingletonEntries<T> where T : class, new()
{
    public static int Instance(nint L)
    {
        LuaStackOps.CheckArgCount(L, 0);
        LuaStackOps.PushObject(L, Singleton<T>.CurrentInstance);
        return 1;
    }
}
