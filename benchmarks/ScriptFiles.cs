/*
 * Times a Lua host at opening a pack of 2,000 generated modules, requiring them all, and saving
 * and loading a table of 100,000 entries. Run first makes the table, then calls LoadModules, then
 * measures the saving and loading. All steps share one host, so the globals manager and
 * Cookies.bag from the first script must still be there after LoadModules has unloaded scripts.
 * Times are from the clock on the wall, so waiting for the disk counts.
 */
using System.Diagnostics;
using Kelmo.Tests;

namespace Kelmo.Benchmarks;

/// <summary>The start of a large game's scripts, and how long a frame stands still while their tables are saved.</summary>
public static class ScriptFiles
{
    const int Rounds = 10;
    const int Modules = 2000;

    public static void Run()
    {
        ClientPaths.PersistentRoot = Directory.CreateTempSubdirectory("kelmo-benchmark-").FullName;
        var host = new ScriptHost();
        LuaBindingRegistrar.RegisterAll(host.State);
        // The name manager is left global because the scripts measured later are separate chunks
        // and could not see a local.
        host.RunScript("""
            manager = CookieManagerSpace.CookieManager.Instance()
            Cookies.bag = {}
            for i = 1, 100000 do Cookies.bag['item' .. i] = i * 1.5 end
            """);
        LoadModules(host);
        Measure("saving 100,000 entries", () => host.RunScript("manager:SaveCookie('bag', 'bag', '')"));
        Measure("loading them", () => host.RunScript("manager:LoadCookie('bag', '')"));
        Directory.Delete(ClientPaths.PersistentRoot, recursive: true);
    }

    static void LoadModules(ScriptHost host)
    {
        // Module 41 becomes part1/module41.lua. The require loop below builds its names by the
        // same rule, so the two have to change together.
        var scripts = Enumerable.Range(0, Modules).Select(static i => ($"part{i % 40}/module{i}.lua", $"local M = {{ id = {i} }} "
            + "function M.add(a, b) return a + b + M.id end function M.name() return 'module' .. M.id end return M")).ToArray();
        FileHelper.WriteBytes(ScriptPacks.Pack(scripts), ClientPaths.PersistentPath("scripts.pack"));
        var files = ScriptFileSystem.Current;
        host.SetPathResolver(ScriptFileSystem.Find);
        host.SetBufferReader(files.ReadFile);
        var start = Stopwatch.GetTimestamp();
        files.OpenPack("scripts.pack");
        Console.WriteLine($"opening a pack of {Modules} scripts: {Stopwatch.GetElapsedTime(start).TotalMilliseconds:F1} ms");
        Measure("requiring all of them", () =>
        {
            // Without this, require would hand back the modules it already holds, and the rounds
            // after the first would measure next to nothing.
            host.UnloadAllScripts();
            host.RunScript($"for i = 0, {Modules - 1} do require('part' .. i % 40 .. '.module' .. i) end");
        });
    }

    static void Measure(string what, Action work)
    {
        var times = new double[Rounds];
        for (var i = 0; i < Rounds; i++)
        {
            var start = Stopwatch.GetTimestamp();
            work();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        // Sorted so that the ends are best and worst; with ten rounds the median printed is the
        // sixth value.
        Array.Sort(times);
        Console.WriteLine($"{what,-34} best {times[0]:F1} ms, median {times[Rounds / 2]:F1} ms, worst {times[^1]:F1} ms");
    }
}
