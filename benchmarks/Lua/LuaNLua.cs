/*
 * Times the shared loops on NLua, loading each chunk once so that only its calls are timed.
 */
namespace Kelmo.Benchmarks;

public static class LuaNLua
{
    public static void Run()
    {
        using var state = new NLua.Lua();
        state["probe"] = new LuaProbe();
        foreach (var (name, body) in LuaScripts.Loops)
        {
            var loop = state.LoadString(LuaScripts.Loop(body), name);
            LuaScripts.Time(name, () => loop.Call());
        }
    }
}
