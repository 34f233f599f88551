/*
 * Runs Lua scripts through a ScriptHost whose script files exist only in a dictionary. The
 * constructor puts the client's persistent root and log in a temporary folder and gives the host a
 * path resolver and a buffer reader that both look in Files. A test then fills Files, loads
 * scripts by name or runs text directly, and judges the outcome by Lua globals or by the lines of
 * client.log. Dispose gives up the Lua state, the log and the folder in that order.
 */
using System.Text;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class ScriptHostTests : IDisposable
{
    /// <summary>
    /// Static because the host's static lambdas read it. Entries therefore outlive a test, and the
    /// constructor has to empty it.
    /// </summary>
    static readonly Dictionary<string, string> Files = [];

    readonly TemporaryFolder folder = new();
    readonly ScriptHost host;

    public ScriptHostTests()
    {
        _ = new Client();
        // Set before the log is opened, since Log looks for client.log in this folder.
        ClientPaths.PersistentRoot = folder.Root;
        ClientLog.Init(0);
        host = new ScriptHost();
        // An empty path tells the host that there is no such script.
        host.SetPathResolver(static name => Files.ContainsKey(name) ? name : "");
        host.SetBufferReader(static path => Encoding.UTF8.GetBytes(Files[path]));
        Files.Clear();
    }

    string[] Log => File.ReadAllLines(folder["client.log"]);

    public void Dispose()
    {
        host.State.Dispose();
        ClientLog.CloseFiles();
        folder.Dispose();
    }

    /// <summary>
    /// The count lives in the Lua state and shows each run. The same name twice gives 1, the dotted
    /// spelling runs the same file again and gives 2, and after unloading the first name runs once
    /// more and gives 3, so unloading keeps the globals. A missing script is logged with .lua
    /// added, not thrown.
    /// </summary>
    [Fact]
    public void Files_run_once_under_their_full_name()
    {
        Files["game/start.lua"] = "count = (count or 0) + 1";
        host.DoFileOnce("game/start.lua");
        host.DoFileOnce("game/start.lua");
        Assert.Equal(1, host.RunScript<double>("return count"));
        host.DoFileOnce("game.start");
        Assert.Equal(2, host.RunScript<double>("return count"));
        host.UnloadAllScripts();
        host.DoFileOnce("game/start.lua");
        Assert.Equal(3, host.RunScript<double>("return count"));
        host.DoFileOnce("missing");
        Assert.Contains(Log, line => line.StartsWith("Script missing.lua not found"));
    }

    [Fact]
    public void Scripts_move_their_folders_within_what_is_theirs()
    {
        LuaBindingRegistrar.RegisterAll(host.State);
        // A root may move below itself and back. Another place is refused for each of the three
        // roots, and the refused value leaves PersistentRoot as it was. Outside files fail in two
        // ways: io.open returns nil, while Md5OfFile raises an error.
        host.RunScript("""
            ClientUtil.PersistentRoot = ClientUtil.PersistentRoot -- from here on with its links followed
            local usual = ClientUtil.PersistentRoot
            ClientUtil.PersistentRoot = usual .. '/below'
            assert(ClientUtil.PersistentPath('x') == usual .. '/below/x')
            ClientUtil.PersistentRoot = usual
            for _, root in ipairs { 'PersistentRoot', 'StreamingAssetsRoot', 'TempCacheRoot' } do
                assert(not pcall(function() ClientUtil[root] = '/etc' end), root)
            end
            assert(not io.open('/etc/hostname') and not pcall(ClientUtil.Md5OfFile, '/etc/hostname'))
            assert(ClientUtil.PersistentRoot == usual)
            """);
    }

    [Fact]
    public void Modules_come_from_the_game_and_can_be_unloaded()
    {
        Files["game/part.lua"] = "loads = (loads or 0) + 1 return loads";
        // The second require gets the kept result, so loads stays 1; after UnloadModule the file
        // runs again and returns 2.
        Assert.Equal(1, host.RunScript<double>("require 'game.part' return require 'game.part'"));
        host.UnloadModule("game.part");
        host.UnloadModule("");
        Assert.Equal(2, host.RunScript<double>("return require 'game.part'"));
        Assert.Contains("module 'game.gone' not found", Assert.Throws<LuaScriptError>(() => host.RunScript("require 'game.gone'")).Text);
        Files["game/broken.lua"] = "this is no Lua";
        Assert.Contains("game/broken.lua:1:", Assert.Throws<LuaScriptError>(() => host.RunScript("require 'game.broken'")).Text);
    }

    [Fact]
    public void Reloading_runs_the_main_script_from_empty_modules()
    {
        // Both files run twice, which gives 2 * 10 + 2 = 22. Had the reload kept the module
        // 'part', the result would be 21.
        Files["main.lua"] = "runs = (runs or 0) + 1 require 'part'";
        Files["part.lua"] = "parts = (parts or 0) + 1";
        host.DoFileOnce("main.lua");
        host.ReloadScripts();
        Assert.Equal(22, host.RunScript<double>("return runs * 10 + parts"));
    }

    [Fact]
    public void Old_scripts_hear_nothing_after_a_reload()
    {
        LuaDelegateFactory.Init();
        LuaBindingRegistrar.RegisterAll(host.State);
        Files["main.lua"] = "Engine.Canvas.WillRender = Engine.Canvas.WillRender + function() end";
        host.DoFileOnce("main.lua");
        host.ReloadScripts();
        // main.lua has run twice and added a handler each time, so a single one left means that
        // the reload took away the first.
        Assert.Single(Runtime.Current.Canvases.WillRender!.GetInvocationList());
        host.UnloadAllScripts();
        Assert.Null(Runtime.Current.Canvases.WillRender);
    }

    [Fact]
    public void Printing_goes_to_the_log_unless_switched_off()
    {
        host.Start();
        host.Start();
        host.RunScript("print('a', 1, nil, true)");
        Assert.Equal("a\t1\tnil\ttrue", Log[^1]);
        host.RunScript("printError('bad')");
        Assert.Contains("bad", Log);
        Assert.Contains(Log, static line => line.Contains("stack traceback"));
        var lines = Log.Length;
        // The switch is the text 'false', not a boolean. An unchanged number of lines shows that
        // nothing was written.
        host.RunScript("Host.Print.on = 'false' print('quiet')");
        Assert.Equal(lines, Log.Length);
    }

    [Fact]
    public void The_frame_function_is_called_and_references_are_released_even_when_it_fails()
    {
        host.RunScript("Game = {} function Game.Update(seconds) total = (total or 0) + seconds if total > 1 then error('late') end end");
        host.SetUpdateFunction("Game.Update");
        host.Tick(0.5f);
        Assert.Equal(0.5, host.RunScript<double>("return total"));

        // The table has weak keys, so it does not keep the function alive. Once Game.Held is nil,
        // just a reference held from C# could still do so.
        host.RunScript("watched = setmetatable({}, {__mode = 'k'}) do local held = function() end watched[held] = true Game.Held = held end");
        host.State.GetFunction("Game.Held")!.Dispose();
        host.RunScript("Game.Held = nil");
        // The total becomes 0.5 + 1 = 1.5, so Update raises its error. The collection below must
        // find the function gone all the same.
        Assert.Throws<LuaScriptError>(() => host.Tick(1));
        Assert.True(host.RunScript<bool>("collectgarbage() collectgarbage() return next(watched) == nil"));

        // An empty name takes the frame function away. The total is still above 1, so another call
        // of Update would throw here.
        host.SetUpdateFunction("");
        host.Tick(1);
        host.SetUpdateFunction("Game.Missing");
        Assert.Equal("Scripts have no function Game.Missing", Log[^1]);
    }

    [Fact]
    public void Scripts_hear_how_long_a_frame_was_after_days_as_well()
    {
        host.RunScript("""
            Game, least, most = {}, 1, 0
            function Game.Update(seconds) least, most = math.min(least, seconds), math.max(most, seconds) end
            """);
        // At one frame a second the loop adds 288,000 seconds, or 80 hours. A float of that size
        // moves in steps of 1/32 second, too coarse for a frame of 1/60, so a frame's length taken
        // from two such floats would be wrong.
        GameClock.CaptureFrameRate = 1;
        for (var second = 0; second < 80 * 60 * 60; second++)
            Runtime.Current.Clock.BeginFrame();
        GameClock.CaptureFrameRate = 60;
        // Ticked before the frame function is set, so that Game.Update does not hear of the long
        // run above.
        Client.Current.TickScripts();
        host.SetUpdateFunction("Game.Update");
        for (var frame = 0; frame < 10; frame++)
        {
            Runtime.Current.Clock.BeginFrame();
            Client.Current.TickScripts();
        }

        Assert.InRange(host.RunScript<double>("return least"), 0.0166, 0.0167);
        Assert.InRange(host.RunScript<double>("return most"), 0.0166, 0.0167);
    }

    [Fact]
    public void Received_data_reaches_nothing_but_its_own_table()
    {
        // The text's globals land in the returned table and not in the host's own, and print is
        // out of its reach, so calling it fails.
        using var data = host.ReadData("ServerAnswer = { Version = 7 }"u8, "answer");
        Assert.Equal(7, ((LuaTableRef)data["ServerAnswer"]!).Get<double>("Version"));
        Assert.Null(host.GetTable("ServerAnswer"));
        Assert.Throws<LuaScriptError>(() => host.ReadData("print('x')"u8, "answer"));
    }

    [Fact]
    public void Scripts_that_make_objects_without_end_leave_the_client_some_memory()
    {
        // Memory is filled in a process of its own, so that running out cannot take the test run
        // with it.
        using var run = ChildProcess.Start("full memory");
        Assert.True(Patience.UntilEnd(run));
        Assert.Equal(0, run.ExitCode);
    }

    [Fact]
    public void Libraries_and_flags_are_set_by_name()
    {
        // The dotted name becomes nested tables. The function pushes its result and returns 1, the
        // number of results on the stack.
        host.RegisterLibrary("Tools.Text", ("Twice", L =>
        {
            LuaStackOps.PushString(L, ScriptHost.ValueToString(L, 1) + ScriptHost.ValueToString(L, 1));
            return 1;
        }));
        Assert.Equal("xx", host.RunScript<string>("return Tools.Text.Twice('x')"));
        Assert.True(host.SetGlobalBoolean("HostFlag1", true));
        Assert.False(host.SetGlobalBoolean("", true));
        Assert.Equal("true0", host.RunScript<string>("return tostring(HostFlag1) .. HostState"));
    }
}
