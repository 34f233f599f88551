using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

static class InputEntries
{
    const int AllPoints = 7;

    /// <summary>One touch by index. A second argument says which points it carries: 1 movement, 2 position, 4 raw position.</summary>
    public static int GetTouch(nint L)
    {
        var points = LuaStackOps.Count(L) > 1 ? LuaStackOps.CheckNullable<int>(L, 2) ?? AllPoints : AllPoints;
        LuaStackOps.PushTouch(L, Input.GetTouch(LuaStackOps.CheckInt32(L, 1)), points);
        return 1;
    }
}
