/*
 * Times the project's own script runtime: the shared loops first, then some that use vectors and
 * objects, and last calls from C# into a script function. LuaRivals matches results by position,
 * so the shared loops must stay in front.
 */
using Kelmo.Lua;

namespace Kelmo.Benchmarks;

public static class LuaKelmo
{
    public static void Run()
    {
        using var state = new LuaVmState();
        state.BeginModule(null);
        LuaProbeBinding.Register(state);
        state.EndModule();
        state.SetGlobal("probe", new LuaProbe { Other = new LuaProbe() });
        foreach (var (name, body) in LuaScripts.Loops)
            Time(state, name, body);
        Time(state, "read a vector", "local v = probe.Position");
        Time(state, "keep a vector", "kept[i % 1000] = probe.Position", "local kept = {} ");
        Time(state, "write a vector", "probe.Position = position", "local position = Vector3.New(1, 2, 3) ");
        Time(state, "read an object", "local o = probe.Other");

        using var function = state.DoString<LuaFunctionRef>("return function(a, b) return a + b end")!;
        var garbage = GC.GetAllocatedBytesForCurrentThread();
        LuaScripts.Time("call a script function", () =>
        {
            for (var i = 0; i < LuaScripts.Rounds; i++)
            {
                // The arguments are pushed between opening the call and Run, and the result is
                // read at First before the call is disposed.
                using var call = new LuaCall(function);
                LuaStackOps.PushNumber(call.L, i);
                LuaStackOps.PushNumber(call.L, 1);
                call.Run(1);
                _ = LuaStackOps.ToNumber(call.L, call.First);
            }
        });
        Console.WriteLine($"garbage of it all: {GC.GetAllocatedBytesForCurrentThread() - garbage} bytes");
    }

    /// <summary>
    /// The code in before runs once per call, ahead of the loop. The first call takes the one-off
    /// allocations, so the second shows the garbage of a million rounds, which goes into the
    /// printed name.
    /// </summary>
    internal static void Time(LuaVmState state, string name, string body, string before = "")
    {
        using var loop = state.DoString<LuaFunctionRef>($"return function() {before}{LuaScripts.Loop(body)} end")!;
        loop.Call();
        var garbage = GC.GetAllocatedBytesForCurrentThread();
        loop.Call();
        garbage = GC.GetAllocatedBytesForCurrentThread() - garbage;
        LuaScripts.Time($"{name} ({garbage} bytes of garbage)", loop.Call);
    }
}
