using System.Diagnostics;

namespace Kelmo.Benchmarks;

/// <summary>Cookies: how long a frame stands still for a save, and a start for a load.</summary>
public static class ScriptFiles
{
    const int Rounds = 10;

    public static void Run()
    {
        ClientUtil.PersistentRoot = Directory.CreateTempSubdirectory("kelmo-benchmark-").FullName;
        var host = new ScriptHost();
        LuaBindingRegistrar.RegisterAll(host.State);
        host.RunScript("""
            manager = CookieManagerSpace.CookieManager.Instance()
            Cookies.bag = {}
            for i = 1, 100000 do Cookies.bag['item' .. i] = i * 1.5 end
            """);
        Measure("saving 100,000 entries", () => host.RunScript("manager:SaveCookie('bag', 'bag', '')"));
        Measure("loading them", () => host.RunScript("manager:LoadCookie('bag', '')"));
        Directory.Delete(ClientUtil.PersistentRoot, recursive: true);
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

        Array.Sort(times);
        Console.WriteLine($"{what,-34} best {times[0]:F1} ms, median {times[Rounds / 2]:F1} ms, worst {times[^1]:F1} ms");
    }
}
