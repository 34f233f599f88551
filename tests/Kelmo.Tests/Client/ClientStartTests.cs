/*
 * Runs the client as a whole against a game world made for each test, with its own package,
 * storage, host folder and server, and judges it by its log, its host calls and its exit code. The
 * usual pattern is to build a GameWorld, damage or extend it, start a ClientProcess, wait for a
 * line and then look at the rest. Waiting for a line comes before each look, because the client
 * runs at its own pace. Several tests start a second client on the same storage to see what the
 * first one left behind.
 */
namespace Kelmo.Tests;

/// <summary>Whole runs of the program, from its start to the game's scripts.</summary>
[LongTests]
public sealed class ClientStartTests
{
    /// <summary>
    /// Update raises an error in each frame, so "three frames" proves that the game goes on all the
    /// same. The counters are local and begin anew when the script is loaded again, whereas Game
    /// and isLeaving are global. OnHostMessage runs the text it gets as Lua, and this is how the
    /// tests reach into the game.
    /// </summary>
    const string Script = """
        Game, isLeaving = {}, false
        local frames, late = 0, 0
        function Game.Start() print('game started with ' .. LaunchParameter) end
        function Game.Update(seconds)
          frames = frames + 1
          if frames == 3 then print('three frames') end
          if isLeaving then print('a frame for nobody') end
          error('a broken frame')
        end
        function Game.LateUpdate() late = late + 1 if late == 5 then print('five late calls') end end
        function Game.Reconnect() print('reconnected') end
        function Game.OnHostMessage(text) load(text)() end
        function Game.Quit() print('bye') end
        """;

    [Fact]
    public void The_client_comes_up_in_its_order_and_goes_on_beside_broken_scripts()
    {
        using var game = new GameWorld(Script);
        using var client = new ClientProcess(game, "--launch=abc");
        client.WaitFor("game started with abc");
        client.WaitFor("three frames");
        client.WaitFor("five late calls");
        string[] order =
        [
            "The package lists", "PlatformMsgHandler Init", "Build 51457", "The loading screen is shown",
            "Platform: Linux",
            "HTTP workers: 2", "UpdateStartState begins", "The services are started", "LocalVersionState begins",
            "FileReleaseState begins", "VersionCheckState begins", "UpdateFinishState begins", "The game starts",
            "The main script begins", "The game begins", "game started",
        ];
        // Sorting by first place in the log changes nothing if the lines already came in this
        // order. A line that is absent has the place -1 and sorts before those that were found.
        Assert.Equal(order, order.OrderBy(line => client.Log.IndexOf(line, StringComparison.Ordinal)));
        string[] calls =
        [
            "GetResourceConfigPath", "GetDeviceInfoInt", "CallJava \"loading_panel\"", "NotifyLoadingShown",
            "CallJava \"client_start\" \"game\"",
        ];
        Assert.Equal(calls, calls.OrderBy(call => Array.FindIndex(client.Calls, line => line.StartsWith(call))));
        // Once the script's own line is taken out, no line may end in the launch parameter: the
        // client does not log it elsewhere in that form.
        Assert.DoesNotContain("abc\n", client.Log.Replace("game started with abc\n", ""));

        client.Send("QuitGame");
        Assert.Equal(0, client.WaitForEnd());
        Assert.Contains("bye", client.Log);
    }

    [Fact]
    public void What_the_engine_warns_of_stands_in_the_log_once_from_the_loading_screen_on()
    {
        using var game = new GameWorld(Script);
        var screen = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Defaults/ui/loading.json"));
        // Adds a component of an unknown type to the loading screen. The text to replace must
        // match the default file to the letter, or the screen stays as it was.
        game.Write("ui/loading.json", screen.Replace("\"name\": \"loading\",", """
            "name": "loading", "components": [{ "type": "Sparkle" }],
            """));
        // Released and installed before the client starts, so that the package already holds the
        // changed screen.
        game.Release(GameWorld.FirstVersion);
        game.Install();
        using var client = new ClientProcess(game);
        client.WaitFor("game started");
        // Two pieces mean exactly one occurrence, however many frames have shown the screen.
        Assert.Equal(2, client.Log.Split("loading has a component Sparkle").Length);
    }

    [Fact]
    public void A_polite_kill_ends_the_game_as_its_own_exit_does_and_only_one_client_has_a_folder()
    {
        using var game = new GameWorld(Script);
        // Two spaces in the middle show that the parameter arrives as one piece and unchanged.
        using var client = new ClientProcess(game, "--launch=a  b");
        client.WaitFor("game started with a  b");
        client.WaitFor("three frames");

        // The log goes with the rest.
        File.WriteAllText(Path.Combine(game.Storage, "waste"), "");
        client.Send("CallScriptFunc PlatformInfo.Instance():ClearCacheDirectories()");
        client.WaitUntil(() => !File.Exists(Path.Combine(game.Storage, "waste")), "an empty folder");
        // The first client still runs on this storage, so the second has to give up, with exit
        // code 2. Its end is awaited before the first is touched.
        using (var second = new ClientProcess(game))
            Assert.Equal(2, second.WaitForEnd());

        client.Terminate();
        // 143 is 128 plus 15, the number of the TERM signal. That "bye" is in the log shows that
        // the script's Quit still ran.
        Assert.Equal(143, client.WaitForEnd());
        Assert.Contains("bye", client.Log);
    }

    [Fact]
    public void A_script_restarts_the_client_in_place_and_as_a_whole()
    {
        using var game = new GameWorld(Script);
        var speaker = Path.Combine(game.Host, "speaker.wav");
        // A file of silence stands in for the microphone, so the test needs no device.
        WavFileWriter.Save(speaker, new float[16000], 1, 16000);
        using var client = new ClientProcess(game, "--microphone", speaker);
        client.WaitFor("five late calls");
        client.Send("CallScriptFunc print('recording', VoiceRecorder.Instance():StartRecording(nil, nil))");
        // Lua's print puts a tab between its values.
        client.WaitFor("recording\ttrue");

        // On a slow machine a start asks more than once.
        var asked = game.Questions.Length;
        // The flag is set before the restart is asked for. A further frame of the old game would
        // therefore betray itself in the log before "reconnected" comes.
        client.Send("CallScriptFunc isLeaving = true PlatformSdkBridge.Instance():Restart()");
        client.WaitFor("reconnected");
        Assert.DoesNotContain("a frame for nobody", client.Log);
        client.Send("CallScriptFunc print('recorded', VoiceRecorder.Instance():StopRecording())");
        // The recording does not outlive the restart, so there is nothing left to stop.
        client.WaitFor("recorded\tfalse");
        Assert.InRange(game.Questions.Length, asked + 1, int.MaxValue);
        // The second occurrence comes from the script loaded anew, with its counters back at zero.
        client.WaitFor("three frames", 2);
        client.WaitFor("five late calls", 2);
        // A restart in place calls Reconnect and not Start, so "game started" still stands there
        // only once.
        Assert.Equal(2, client.Log.Split("game started").Length);

        asked = game.Questions.Length;
        client.Send(
            "CallScriptFunc PlatformInfo.Instance():ClearCacheDirectories() "
                + "PlatformInfo.Instance():RestartApplication()");
        // The log was cleared with the storage, so the lines awaited next are those of the new run
        // and are counted from one again.
        client.WaitUntil(() => game.Questions.Length > asked, "another question");
        client.WaitFor("This is the first run.");
        client.WaitFor("game started");
    }

    /// <summary>
    /// The first case asks from within Game.Start, the second while the main script itself is still
    /// being read.
    /// </summary>
    [Theory]
    [InlineData("", "PlatformSdkBridge.Instance():Restart()")]
    [InlineData("if not hasRestarted then hasRestarted = true PlatformSdkBridge.Instance():Restart() end", "")]
    public void A_game_that_asks_for_a_restart_while_it_starts_comes_up_once_after_the_update(string main, string start)
    {
        // The global hasRestarted outlives the restart in place. Without it the second case would
        // ask again on each loading and never come up.
        using var game = new GameWorld($$"""
            Game = {}
            function Game.Start() {{start}} end
            function Game.Update() print('a frame') end
            function Game.Reconnect() print('reconnected') end
            {{main}}
            """);
        using var client = new ClientProcess(game);
        // Twenty frames leave room for a second, unwanted restart to show itself before the count
        // is taken.
        client.WaitFor("a frame", 20);
        Assert.Equal(2, client.Log.Split("reconnected").Length);
        // The piece before "reconnected" is all that came earlier: no frame may run while the
        // restart is pending.
        Assert.DoesNotContain("a frame", client.Log.Split("reconnected")[0]);
    }

    [Fact]
    public void Scripts_that_were_damaged_on_the_disk_are_fetched_again()
    {
        using var game = new GameWorld(Script);
        game.Write("scripts/ui/new.lua", "return 1");
        // The new version contains a script that the installed package lacks, so the first start
        // has to fetch ui.zip.
        game.Release(13);
        Start("game started", 1);
        // Loses the last 30 bytes of each stored file whose name begins with ui.zip, while the
        // first client is already dead.
        foreach (var file in Directory.GetFiles(Path.Combine(game.Storage, "res/script"), "ui.zip*"))
            File.WriteAllBytes(file, File.ReadAllBytes(file)[..^30]);
        Start("game started", 2);

        void Start(string line, int fetched)
        {
            using var client = new ClientProcess(game);
            client.WaitFor(line);
            // The server counts over both starts: 1 after the first, and 2 after the second if the
            // damaged file was fetched once more.
            Assert.Equal(fetched, game.Server.Web.Requests.Count(static request => request.Path == "/res/script/ui.zip"));
            client.Kill();
            // Without this the next start would find "game started" in the old log and not wait at
            // all.
            File.Delete(Path.Combine(game.Storage, "client.log"));
        }
    }

    [Theory]
    [InlineData("res/script/base.zip", "is damaged in the package")]
    [InlineData("res/package_manifest.json", "cannot be read")]
    [InlineData("res/ui/loading.ab", "there is a plain one")]
    [InlineData("res/shaders.ab", "is damaged in the package")]
    public void A_package_with_a_damaged_file_starts_all_the_same(string file, string line)
    {
        using var game = new GameWorld(Script);
        var path = Path.Combine(game.Package, file);
        File.WriteAllBytes(path, File.ReadAllBytes(path)[..^30]);
        using var client = new ClientProcess(game);
        client.WaitFor("game started");
        Assert.Contains(line, client.Log);
        client.Kill();
        // The second start is only tried for the other files. There the first start must have left
        // something whole in the storage, so that the complaint does not come back.
        if (file.EndsWith("json"))
            return;
        File.Delete(Path.Combine(game.Storage, "client.log"));
        using var next = new ClientProcess(game);
        next.WaitFor("game started");
        Assert.DoesNotContain(line, next.Log);
    }

    [Fact]
    public void What_the_server_has_damaged_too_keeps_nobody_from_playing()
    {
        using var game = new GameWorld(Script);
        var path = Path.Combine(game.Package, "res/manifest.ab");
        File.WriteAllBytes(path, File.ReadAllBytes(path)[..^30]);
        // The server hands out the same shortened file, so fetching it again cannot mend it. The
        // game has to start without it and say so.
        game.Serve("res/manifest.ab", File.ReadAllBytes(path));
        using var client = new ClientProcess(game);
        client.WaitFor("game started");
        Assert.Contains("There is no bundle manifest.ab", client.Log);
    }

    /// <summary>
    /// With 0 the update may fetch the file that was deleted from the package. With 1 there is no
    /// update to bring it, and the player sees an error.
    /// </summary>
    [Theory]
    [InlineData(0, "game started")]
    [InlineData(1, "Error 500 Please install the game again.")]
    public void Shaders_that_the_package_lacks_are_fetched_unless_there_is_no_update(int skipsUpdate, string line)
    {
        using var game = new GameWorld(Script);
        File.Delete(Path.Combine(game.Package, "res/shaders.ab"));
        game.Server.Version.Settings["SkipUpdate"] = skipsUpdate;
        using var client = new ClientProcess(game);
        client.WaitFor(line);
    }

    [Fact]
    public void Scripts_that_cannot_start_end_a_program_without_a_window()
    {
        // A syntax error, so the main script cannot even be loaded.
        using var game = new GameWorld("local = 1");
        using var client = new ClientProcess(game);
        Assert.Equal(1, client.WaitForEnd());
        Assert.Contains("The game's scripts cannot start. Error 800", client.Log);
    }

    /// <summary>
    /// After the restart the main script fails, or Reconnect fails, or there is no Reconnect at
    /// all. The three must end alike.
    /// </summary>
    [Theory]
    [InlineData("error('no main script')", "function Game.Reconnect() end")]
    [InlineData("", "function Game.Reconnect() error('no game') end")]
    [InlineData("", "")]
    public void A_restart_in_place_that_leads_to_no_game_ends_as_a_first_start_does(string main, string reconnect)
    {
        // The first reading skips the part under hasRun and sets it. Start then asks for the
        // restart, and the second reading finds the global set and runs that part.
        using var game = new GameWorld($$"""
            Game = { Start = function() PlatformSdkBridge.Instance():Restart() end }
            {{reconnect}}
            if hasRun then {{main}} end
            hasRun = true
            """);
        using var client = new ClientProcess(game);
        Assert.Equal(1, client.WaitForEnd());
        Assert.Contains("The game's scripts cannot start. Error 800", client.Log);
    }

    [Theory]
    [InlineData("LocalVersionState begins")]
    [InlineData("VersionCheckState begins")]
    [InlineData("DownloadState begins")]
    [InlineData("UpdateFinishState begins")]
    [InlineData("Scripts are there")]
    public void A_client_killed_anywhere_starts_again(string state)
    {
        using var game = new GameWorld(Script);
        game.Write("scripts/ui/new.lua", "return 1");
        // Gives the client something to download, so that it passes through the states in which it
        // is to be killed.
        game.Release(13);
        // The block ends before the next client starts, since only one at a time may have the
        // folder.
        using (var client = new ClientProcess(game))
        {
            client.WaitFor(state);
            client.Kill();
        }

        using var next = new ClientProcess(game);
        next.WaitFor("game started");
        Assert.True(File.Exists(Path.Combine(game.Storage, "res/script/ui.zip")));
        // Only the part before the start is searched, because the script raises an error of its
        // own in each frame after it.
        Assert.DoesNotContain("ERROR", next.Log.Split("game started")[0]);
    }
}
