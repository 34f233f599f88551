/*
 * Turns each script in the Families folder, except the shared check.lua, into one test case. Each
 * case gets a new Lua state with all bindings and two more functions: step runs frames, and expect
 * passes a text to EngineEar.Expect.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Lua;

namespace Kelmo.Tests;

/// <summary>Scripts that use the engine as a game does and stop with an error where it does not behave.</summary>
[Collection("Engine")]
public sealed class FamilyTests(EngineThread engine)
{
    const string Tools = "check.lua";

    static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "Bindings", "Families");

    public static TheoryData<string> Families =>
        [.. Directory.GetFiles(Folder).Select(file => Path.GetFileName(file)).Where(name => name != Tools)];

    [Theory]
    [MemberData(nameof(Families))]
    public void Scripts_reach(string family) => engine.Run(() =>
    {
        LuaDelegateFactory.Init();
        using var state = new LuaVmState();
        LuaBindingRegistrar.RegisterAll(state);
        state.BeginModule(null);
        state.RegisterFunction("step", L =>
        {
            // A count of zero or less runs no frame.
            for (var left = LuaStackOps.CheckInt32(L, 1); left > 0; left--)
                Runtime.Current.Step();
            // The number returned to Lua is the count of results, here none.
            return 0;
        });
        state.RegisterFunction("expect", L =>
        {
            EngineEar.Expect(LuaStackOps.CheckString(L, 1)!);
            return 0;
        });
        state.EndModule();
        // The tools run first in the same state, so that the script finds what they define.
        Run(state, Tools);
        Run(state, family);
    });

    static void Run(LuaVmState state, string name) => state.DoBuffer(File.ReadAllBytes(Path.Combine(Folder, name)), name);
}
