using Kelmo.Lua;

namespace Kelmo;

/// <summary>How scripts ask for the client's one object of a class that is no component.</summary>
static class SingletonEntries<T> where T : class, new()
{
    public static int Instance(nint L)
    {
        LuaStackOps.CheckArgCount(L, 0);
        LuaStackOps.PushObject(L, ClientParts.Of<T>());
        return 1;
    }
}
