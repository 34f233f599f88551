/*
 * Builds a Lua program out of the declared bindings and lets it loose on a live engine, watching
 * for logged failures and for growth of memory. The public Run owns the engine thread and turns an
 * exception into the text of the result file. On that thread the private Run is called twice, with
 * Measure between and after, each time with a Lua state of its own. Classes describes the bindings
 * as a Lua table, with the help of Members and Counts, and the driver script receives that table
 * with the seed and the time.
 */
using System.Text;
using System.Text.Json;
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Lua;

namespace Kelmo.Tests;

/// <summary>
/// Scripts that pass whatever comes to hand to every member of the engine. No frame may fail, and memory stays level.
/// </summary>
static class RandomRun
{
    /// <summary>In megabytes. Graphics drivers keep what they once had, so the process may grow more than its objects.</summary>
    const int MostGrowth = 600, MostObjectGrowth = 50;

    /// <summary>They end the program or start another one.</summary>
    static readonly HashSet<string> Excluded = ["Application.Quit", "Application.Unload", "Application.OpenUrl"];

    /// <summary>Writes what went wrong, or nothing, to the file.</summary>
    public static void Run(string file, int seed, int seconds)
    {
        using var engine = new EngineThread();
        try
        {
            engine.Run(() =>
            {
                // This short run comes before the first measure, so what is loaded once and then
                // kept does not count as growth.
                Run(seed, 1);
                var before = Measure();
                Run(seed + 1, seconds);
                var after = Measure();
                // The lower bound is open: memory may shrink by whatever it likes, only growth
                // beyond the limit fails.
                Assert.InRange(after.Objects - before.Objects, int.MinValue, MostObjectGrowth);
                Assert.InRange(after.Process - before.Process, int.MinValue, MostGrowth);
            });
            File.WriteAllText(file, "");
        }
        catch (Exception exception)
        {
            File.WriteAllText(file, exception.ToString());
        }
    }

    static void Run(int seed, int seconds)
    {
        string? failure = null;
        Application.LogCallback listen = (text, stack, _) =>
        {
            // Only texts that begin with the full name of Runtime count. The first one is kept,
            // since later ones may merely follow from it.
            if (text.StartsWith(typeof(Runtime).FullName!))
                failure ??= $"{text}\n{stack}";
        };
        EngineLog.Written += listen;
        LuaDelegateFactory.Init();
        using var state = new LuaVmState();
        LuaBindingRegistrar.RegisterAll(state);
        state.BeginModule(null);
        // The listener only records. The failure is thrown here, after the frame, with the stack
        // that was logged.
        state.RegisterFunction("step", _ =>
        {
            Runtime.Current.Step();
            return failure == null ? 0 : throw new InvalidOperationException(failure);
        });
        state.RegisterFunction("restart", _ =>
        {
            Runtime.Reset();
            return 0;
        });
        state.EndModule();
        var driver = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Bindings", "Random", "random.lua"));
        // Wrapped in a function, the driver finds the class table, the seed and the seconds in its
        // "...". The line break before "end" keeps a comment on the driver's last line from
        // swallowing it.
        state.DoString($"local run = function(...) {driver}\nend run({Classes()}, {seed}, {seconds})");
        EngineLog.Written -= listen;
        Runtime.Reset();
    }

    static string Classes()
    {
        var text = new StringBuilder("{");
        foreach (var binding in DeclaredBindings.All)
        {
            if (binding.Surface is null || !(binding.Module.StartsWith("Engine") || binding.Module.StartsWith("Tweening")))
                continue;
            using var surface = JsonDocument.Parse(binding.Surface);
            text.Append($"{{name = '{binding.Name}', table = {binding.Module}.{binding.Name}, functions = {{");
            foreach (var member in Members(surface, "functions", binding.Name))
                text.Append($"{{name = '{member.GetProperty("name")}', counts = {Counts(member)}, ")
                    .Append($"isStatic = {member.GetProperty("static").GetRawText()}, hints = {{}}}},");
            // These three get no counts, so the driver reads nil there, as it does for members
            // whose args are not an array.
            foreach (var shared in (ReadOnlySpan<string>)["New", "Equal", "ToString"])
                text.Append($"{{name = '{shared}', isStatic = true, hints = {{}}}},");
            text.Append("}, variables = {");
            foreach (var member in Members(surface, "variables", binding.Name))
                text.Append($"'{member.GetProperty("name")}',");
            text.Append("}},\n");
        }

        return text.Append('}').ToString();
    }

    static IEnumerable<JsonElement> Members(JsonDocument surface, string kind, string owner) =>
        surface.RootElement.GetProperty(kind).EnumerateArray()
            .Where(member => !Excluded.Contains($"{owner}.{member.GetProperty("name")}"));

    /// <summary>
    /// Turns a JSON array into a Lua table by changing its brackets: [0,2] becomes {0,2} and []
    /// becomes {}.
    /// </summary>
    static string Counts(JsonElement member) =>
        member.GetProperty("args") is { ValueKind: JsonValueKind.Array } counts ? $"{{{counts.GetRawText()[1..^1]}}}" : "nil";

    /// <summary>
    /// The second collection frees what the finalizers of the first have let go. The shift by 20
    /// turns bytes into whole megabytes, rounded down.
    /// </summary>
    static (int Objects, int Process) Measure()
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        GraphicsDevice.Current!.FreeReleased();
        return ((int)(GC.GetTotalMemory(false) >> 20), (int)(Environment.WorkingSet >> 20));
    }
}
