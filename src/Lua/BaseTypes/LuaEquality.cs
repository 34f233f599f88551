using Kelmo.Engine;

namespace Kelmo.Lua;

/// <summary>The comparison of engine objects, for classes that have it without having objects.</summary>
public static class LuaEquality
{
    /// <summary>Nil equals a destroyed object, which Lua's own comparison cannot know.</summary>
    public static int Equal(nint L)
    {
        LuaStackOps.CheckArgCount(L, 2);
        LuaStackOps.PushBoolean(L, (EngineObject?)LuaStackOps.ToObject(L, 1) == (EngineObject?)LuaStackOps.ToObject(L, 2));
        return 1;
    }
}
