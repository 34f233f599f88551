/*
 * Calls a Lua script round after round for a set time and checks that only a lack of memory stops
 * a round, and that memory, host objects and open files stay within bounds. The script gets
 * functions that call back into Lua and collect the host's garbage. Each round receives the seed
 * plus its number, so KELMO_SEED chooses where the series begins.
 */
using System.Diagnostics;

namespace Kelmo.Lua.Tests;

/// <summary>Host calls, files, errors, coroutines, memory that runs out and collections in any order.</summary>
public sealed class MixTests
{
    /// <summary>What scripts may keep between two rounds; the rest is for the collector.</summary>
    const long MostGrowth = 8 << 20;

    [Fact]
    public void Any_mix_runs_on_with_level_memory()
    {
        var seconds = Endurance.Choose(3, 3600);
        var seed = int.Parse(Environment.GetEnvironmentVariable("KELMO_SEED") ?? "1");
        using var state = BoundState.Create(memoryLimit: 40 << 20);
        state.BeginModule(null);
        state.RegisterFunction("call", static L =>
        {
            using var function = LuaStackOps.CheckLuaFunction(L, 1);
            var results = function!.Call(LuaStackOps.CheckTail<object>(L, 2));
            foreach (var result in results)
                LuaStackOps.PushAnyValue(L, result);
            return results.Length;
        });
        state.RegisterFunction("collectHost", static L =>
        {
            GC.Collect(LuaStackOps.CheckInt32(L, 1));
            return 0;
        });
        state.EndModule();
        state.OpenSocketLibrary();
        state.Folders = new LuaFolders(static () => AppContext.BaseDirectory, static () => "");
        state.SetGlobal("own", typeof(MixTests).Assembly.Location);
        using var round = state.DoString<LuaFunctionRef>(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Machine", "mix.lua")), "mix.lua")!;
        var clock = Stopwatch.StartNew();
        long settled = 0;
        for (int i = 0, whole = 0; clock.Elapsed.TotalSeconds < seconds; i++)
        {
            var error = Record.Exception(() => round.Call(seed + i));
            Assert.True(error is null or LuaScriptError { Text: "not enough memory" }, error?.ToString());
            state.Collect();
            // The count of whole rounds is not reached after an error, so the costly checks run on
            // the clean rounds 0, 50, 100 and so on.
            if (error is not null || whole++ % 50 != 0)
                continue;
            // The host goes first: Lua can free what host objects held only after their finalizers
            // have run.
            GC.Collect();
            GC.WaitForPendingFinalizers();
            state.CollectGarbage();
            state.CollectGarbage();
            // The first measurement becomes the base, and later ones may exceed it by 8 MiB.
            settled = settled == 0 ? state.UsedMemory : settled;
            Assert.InRange(state.UsedMemory, 0, settled + MostGrowth);
            Assert.InRange(state.Translator.ObjectCount, 0, 1000);
            Assert.InRange(Directory.GetFileSystemEntries("/proc/self/fd").Length, 0, 300);
        }
    }
}
