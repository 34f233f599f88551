using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>How scripts ask for the client's one component of a class.</summary>
static class ComponentEntries<T> where T : ScriptComponent, new()
{
    public static int Instance(nint L)
    {
        LuaStackOps.CheckArgCount(L, 0);
        LuaStackOps.PushObject(L, ClientParts.Component<T>());
        return 1;
    }
}
