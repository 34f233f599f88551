/*
 * Checks timers, object snapshots and memory figures of StatManager, and the timing and flags of
 * StatHelper, by calling them from Lua and reading the log files they write. The constructor
 * points the persistent root at a temporary folder and opens the logs before it turns on the two
 * switches for statistics. Scripts share the global stats, and reports end up in
 * game_performance.log, read through Log. The runtime is not reset between tests, so scene objects
 * are counted as a difference from a figure taken beforehand.
 */
using System.Diagnostics;
using System.Text.RegularExpressions;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class StatisticsTests : IDisposable
{
    readonly TemporaryFolder folder = new();
    readonly ScriptHost host;

    public StatisticsTests()
    {
        _ = new Client();
        ClientPaths.PersistentRoot = folder.Root;
        ClientLog.Init(0);
        host = new ScriptHost();
        host.Start();
        LuaBindingRegistrar.RegisterAll(host.State);
        SettingsTable.UseSwitches(new(new Dictionary<string, IReadOnlyDictionary<string, object?>>
        {
            ["StatManager"] = new Dictionary<string, object?> { ["StatisticsLog"] = 1, ["TimingEnabled"] = 1 },
        }));
        // Has to follow UseSwitches, so that the log goes by the table just put in place.
        ClientLog.FollowSwitches();
        host.RunScript("stats = StatManager.StatManager.CurrentInstance");
    }

    /// <summary>
    /// Read anew at each access, and reports are added at the end. A regular expression therefore
    /// finds the first report of a test, even after a second one was written.
    /// </summary>
    string Log => File.ReadAllText(folder["game_performance.log"]);

    public void Dispose()
    {
        host.State.Dispose();
        // The logs lie in the temporary folder, so they are closed before it is removed.
        ClientLog.CloseFiles();
        folder.Dispose();
    }

    [Fact]
    public void Timers_count_the_outermost_pair_and_tell_frames_apart()
    {
        // Started before the first timer, so its reading is an upper limit for whatever the timers
        // can have measured.
        var clock = Stopwatch.StartNew();
        // An end without a beginning is ignored. The second BeginTimer only nests: the timer keeps
        // the name 'search', and the first EndTimer closes the inner pair without stopping it.
        host.RunScript("""
            stats:EndTimer(1)
            stats:BeginTimer(1, 'search', 0)
            stats:BeginTimer(1, 'other name')
            stats:EndTimer(1)
            """);
        // Falls between the inner and the outer end, so these 20,000 microseconds are counted only
        // if the outermost pair is the one measured.
        Thread.Sleep(20);
        host.RunScript("stats:EndTimer(1)");
        StatManager.RollFrame();
        StatManager.RollFrame();
        // Module timer 5 is ended and fed under the number 90000005. It gets two calls, one of
        // nearly no time and one sample of 3,000,000 microseconds, so its mean is at least
        // 1,500,000. The second commit of 'parts' has nothing new to add and must do no harm.
        host.RunScript("""
            stats:BeginModuleTimer(5, 'module')
            stats:EndTimer(90000005)
            stats:AddTimerSample(90000005, Host.UInt64.New(3000000))
            stats:BeginAccumulatedTimer(2, 'parts', 0)
            stats:EndTimer(2)
            stats:CommitAccumulatedTimer(2, nil, 0)
            stats:CommitAccumulatedTimer(2, nil, 0)
            """);
        StatManager.RollFrame();
        host.RunScript("stats:LogReport(true)");

        // Taken after the report, so it covers all measured time. Three frames were rolled, so the
        // 20,000 of 'search' come to at least 6,666 a frame; with a single call, the longest frame
        // and the longest call are the same.
        var most = (int)clock.Elapsed.TotalMicroseconds;
        var search = Regex.Match(Log, @"search: (\d+) a call, (\d+) a frame, longest frame (\d+), longest call (\d+)");
        Assert.InRange(int.Parse(search.Groups[1].Value), 20_000, most);
        Assert.InRange(int.Parse(search.Groups[2].Value), 20_000 / 3, most / 3);
        Assert.Equal(search.Groups[3].Value, search.Groups[4].Value);
        Assert.InRange(int.Parse(Regex.Match(Log, @"module: (\d+) a call").Groups[1].Value), 1_500_000, (3_000_000 + most) / 2);
        Assert.Contains("parts: ", Log);
        // Reporting with true also starts the figures afresh. The timer keeps its line, and its
        // means are 0 although there are no calls to divide by.
        host.RunScript("stats:LogReport(true)");
        Assert.Contains("search: 0 a call, 0 a frame, longest frame 0, longest call 0", Log);
    }

    [Fact]
    public void What_scripts_still_hold_is_found()
    {
        // Comparing before any snapshot exists must not fail. The snapshot taken next is the one
        // the new objects are measured against.
        host.RunScript("stats:CompareObjectSnapshot() stats:TakeObjectSnapshot()");
        // The global table keeps the five objects from being collected. Three have names and get a
        // line each, while the two requests have none and are summed up by type.
        host.RunScript("""
            held = { Engine.SceneObject.New('forgotten lamp'), Engine.Texture2D.New(84, 64), Engine.AnimationClip.New() }
            held[4], held[5] = HttpFormRequest.New(), HttpFormRequest.New()
            held[2].Name, held[3].Name = 'forgotten picture', 'forgotten clip'
            stats:TakeObjectSnapshot()
            stats:CompareObjectSnapshot()
            """);
        Assert.Contains("new: forgotten lamp\n", Log);
        Assert.Contains("new: forgotten picture, Texture2D", Log);
        Assert.Contains("new: forgotten clip, AnimationClip", Log);
        Assert.Contains("  2 more of Kelmo.HttpFormRequest", Log);

        // 84 x 64 pixels are just enough for a line of their own.
        host.RunScript("small = Engine.Texture2D.New(83, 64) small.Name = 'small picture' stats:LogReport(true)");
        // 84 x 64 pixels of 4 bytes are 21,504 bytes, exactly 21 KB; 83 x 64 come to 21,248, just
        // under it, and count only towards the total of their type.
        Assert.Contains("  forgotten picture: 21 KB, Rgba32", Log);
        Assert.DoesNotContain("small picture: ", Log);
        Assert.Matches(@"Kelmo\.Engine\.Texture2D: \d", Log);

        // No snapshot was taken since the last comparison, and LogReport is called without true;
        // neither may add to the file.
        var length = Log.Length;
        host.RunScript("stats:CompareObjectSnapshot() stats:LogReport()");
        Assert.Equal(length, Log.Length);
    }

    [Fact]
    public void Figures_are_those_of_what_is_loaded()
    {
        // The child must be counted as well as its parent, hence two more objects. Meshes need not
        // grow, as equal primitives may share one. A StatManager made by New tracks nothing of
        // what the current one does. Lua memory is in kilobytes, as collectgarbage('count') gives
        // it, with room for what is allocated between the two calls.
        host.RunScript("""
            local objects, meshes, memory = stats:GetSceneObjectCount(), stats:GetMeshCount(), stats:GetMeshMemory()
            local parent = Engine.SceneObject.CreatePrimitive(3)
            local child = Engine.SceneObject.CreatePrimitive(3)
            child.Transform:SetParent(parent.Transform)
            assert(stats:GetSceneObjectCount() == objects + 2 and stats:GetMeshCount() >= meshes)
            assert(stats:GetTrackedObjectCount() > 2 and StatManager.StatManager.New():GetTrackedObjectCount() == 0)
            assert(stats:GetObjectCount() > stats:GetSceneObjectCount() and stats:GetMeshMemory() > 0)
            assert(math.abs(stats:GetLuaMemory() - collectgarbage('count')) < 2000)
            assert(stats:GetDeviceMemoryUsage() == 0 and stats:GetDeltaA() == 0 and stats:GetDeltaB() == 0)
            stats:CountMeshGeometry()
            """);
        // Counts again independently of StatManager, one mesh for each filter even where filters
        // share it. Triangles holds three indices for each triangle, hence the division.
        var cube = Resources.FindAll(typeof(MeshFilter)).Cast<MeshFilter>().ToList();
        var geometry = StatManager.Current.Geometry;
        Assert.Equal(cube.Count, geometry.Meshes);
        Assert.Equal(cube.Sum(static filter => filter.SharedMesh!.Triangles.Length / 3), geometry.Triangles);
    }

    [Fact]
    public void Scripts_time_and_switch()
    {
        // Ending an unknown timing gives 0, but a nil name raises an error. Flag A staying off
        // while B is set shows that they are kept apart. Once the helper's scene object is
        // destroyed, CurrentInstance must make another rather than return the dead one.
        host.RunScript("""
            local helper = StatHelper.CurrentInstance()
            assert(helper == StatHelper.CreateInstance())
            assert(helper:EndTiming('never begun') == 0 and not pcall(helper.BeginTiming, helper, nil))
            helper:BeginTiming('work')
            assert(helper:EndTiming('work') >= 0 and helper:GetFps() == 0)
            helper:SetSwitchA(true)
            helper:SetScriptFlagB(true)
            assert(helper:GetSwitchA() and helper:GetScriptFlagB() and not helper:GetScriptFlagA())
            StatHelper.mPSCnt = 7
            assert(StatHelper.mPSCnt == 7 and helper.count_frame == 1)
            helper:DumpObjectStatistics()
            helper:DumpEffectStatistics()
            helper:DumpParkingRootA()
            helper:DumpParkingRootB()
            Engine.EngineObject.DestroyNow(helper.SceneObject)
            assert(StatHelper.CurrentInstance() ~= helper)
            """);
        Assert.Contains("Scripts hold ", File.ReadAllText(folder["client.log"]));
    }
}
