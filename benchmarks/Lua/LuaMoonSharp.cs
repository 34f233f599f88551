/*
 * Times the shared loops on MoonSharp, which needs the probe's type registered first; loading
 * stays outside the timed calls.
 */
using MoonSharp.Interpreter;

namespace Kelmo.Benchmarks;

public static class LuaMoonSharp
{
    public static void Run()
    {
        UserData.RegisterType<LuaProbe>();
        var script = new Script();
        script.Globals["probe"] = new LuaProbe();
        foreach (var (name, body) in LuaScripts.Loops)
        {
            var loop = script.LoadString(LuaScripts.Loop(body));
            LuaScripts.Time(name, () => script.Call(loop));
        }
    }
}
