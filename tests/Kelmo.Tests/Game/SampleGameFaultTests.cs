/*
 * Brings trouble on the sample game while it runs and checks that the player can go on or start
 * again. The trouble comes from the server, whose Web.Fault and Game.Arrived are swapped during
 * play, from Lua that is added to main.lua and wraps the game's own functions, from a second
 * player of the same name, or from killing the client. Where a test has to step in from outside
 * during a run, it uses Start and WaitUntil, with a picture file or a message as the signal; Play
 * returns only when the client has ended.
 */
using Kelmo.Server;

namespace Kelmo.Tests;

/// <summary>What may befall a player: the game goes on, or at least its next start works.</summary>
[LongTests]
public sealed class SampleGameFaultTests
{
    /// <summary>Game time runs ahead of the clock, so that nobody waits for what lasts long in the game.</summary>
    static readonly string[] Fast = ["--fixed-fps", "10"];

    /// <summary>On the line that says what leads out of the scene. It comes with the server's answer.</summary>
    const string ToTheGate = "wait log To do:\nframes 10\nclick 60 267";

    [Fact]
    public void Players_come_back_after_the_server_was_restarted_and_after_it_was_silent()
    {
        using var game = new SampleGame();
        var notice = game.Storage("notice.png");
        // The script ends with a million frames, so that the client is still there for all the
        // steps below; disposing of the game kills it.
        game.Start("player", SampleGame.LogIn
            + $"seconds 1\nwait object notice\nframes 5\npicture {notice}\nframes 1000000", Fast);
        WaitForEntries(1);
        // The new server reports to the same Messages queue, so the count of entries goes on: 1
        // from the login, 2 after this restart, 3 after the silence.
        game.RestartServer();
        WaitForEntries(2);

        using var silence = new ManualResetEventSlim();
        // The handler holds up whoever calls it until the event is set, and that is what makes the
        // server silent.
        game.Server.Game.Arrived = (_, _) => silence.Wait();
        // Three occurrences split the log into four parts, so this waits for the third connection:
        // the first came with the login, the second after the restart.
        game.WaitUntil(() => game.Log("player").Split("Network: connected True").Length > 3, "player");
        // This has to come before the Set, as messages that arrive once the silence is over must
        // be counted again, or the third entry would not be seen.
        game.Server.Game.Arrived = (_, message) => game.Messages.Enqueue(message);
        silence.Set();
        WaitForEntries(3);
        Assert.True(File.Exists(notice), "Nobody told the player");

        void WaitForEntries(int count) =>
            game.WaitUntil(() => game.Messages.Count(static message => message == (int)WorldMessage.Enter) >= count, "player");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_plays_when_the_scene_behind_a_gate_changes_gets_there(bool hasNewNumber)
    {
        using var game = new SampleGame();
        game.Server.Web.Fault = request =>
        {
            // The new release is packed from within the request for the scene, when the client has
            // already begun to play the old one. Returning null then lets the request pass without
            // a fault.
            if (request is { Path: "/res/scene/glade.ab", Number: 1 })
                game.Release(changes =>
                {
                    if (hasNewNumber)
                        SampleGame.Change(changes, "game.json", static text => text.Replace("12", "13"));
                    SampleGame.Change(changes, "scene/glade.json", static text => text.Replace("\"glade\",", "\"glade\", \"tag\": \"new\","));
                });
            return null;
        };
        game.Play("player", SampleGame.LogIn + $"""
            {ToTheGate}
            wait object login
            frames 10
            click 320 137
            wait object menhir
            quit
            """, SampleGame.Steady);
    }

    [Fact]
    public void Whoever_finds_the_file_server_gone_waits_at_the_gate_until_it_is_back()
    {
        using var game = new SampleGame();
        game.Server.Web.Fault = request => request.Path == "/version" && request.Number == 1 ? null : new WebFault { CutAfter = -1 };
        var waits = game.Storage("waits.png");
        var client = game.Start("player", SampleGame.LogIn + $"""
            {ToTheGate}
            wait log to glade
            wait log to glade
            wait log to glade
            wait log to glade
            picture {waits}
            wait object menhir
            quit
            """, Fast);
        // The fault may be lifted only after the picture is there, which shows that the client has
        // got through its waits at the gate while the files were out of reach.
        game.WaitUntil(() => File.Exists(waits), "player");
        game.Server.Web.Fault = null;
        Assert.True(Patience.UntilEnd(client), game.Log("player"));
        Assert.Equal(0, client.ExitCode);
    }

    [Fact]
    public void Whoever_cannot_download_the_first_scene_is_told_so_until_it_is_there()
    {
        using var game = new SampleGame(static changes => SampleGame.Change(
            changes, "game.json", static text => text.Replace("\"scene/glade\"", "\"scene/glade\", \"scene/village\"")));
        game.Server.Web.Fault = static request =>
            request.Path.EndsWith("village.ab", StringComparison.Ordinal) ? new WebFault { Status = 500 } : null;
        var told = game.Storage("told.png");
        var client = game.Start("player", $"wait object notice\npicture {told}\n{SampleGame.LogIn}quit", Fast);
        game.WaitUntil(() => File.Exists(told), "player");
        game.Server.Web.Fault = null;
        Assert.True(Patience.UntilEnd(client), game.Log("player"));
        Assert.Equal(0, client.ExitCode);
    }

    [Fact]
    public void A_restart_in_place_leaves_nothing_of_the_old_scripts_not_even_in_the_evening()
    {
        // HasRestarted is a Lua global that has to outlive the restart. At first it is unset, so
        // the time is held at 340 until the lamplight is there; then a number, a speech and a gain
        // are shown and the game restarts at once. The second time, 'HasRestarted and 0 or 340'
        // gives 0, since 0 counts as true in Lua, and no further restart follows. Quit prints
        // whether lamplight or numbers can still be found.
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, """
            local sky = require 'world.sky'
            local setTime, now = sky.SetTime, HasRestarted and 0 or 340
            function sky.SetTime() setTime(now) end

            local update = Game.Update
            function Game.Update(seconds)
              update(seconds)
              if not HasRestarted and Engine.SceneObject.Find('lamplight') then
                HasRestarted = true
                local hero = require('world.crowd').hero
                require('ui.numbers').Show(12, 'g', hero.position)
                require('ui.overhead').Say(hero.number, 'Good night')
                require('ui.hud').ShowGain('potion', 1)
                PlatformSdkBridge.Instance():Restart()
              end
            end

            function Game.Quit()
              for _, name in ipairs { 'lamplight', 'Numbers' } do
                print(name, Engine.SceneObject.Find(name))
              end
            end
            """));
        game.Play("player", SampleGame.LogIn + """
            wait object login
            frames 10
            click 320 137
            wait object hud
            seconds 5
            quit
            """, SampleGame.Steady);
        Assert.Contains("lamplight\tnil", game.Log("player"));
        Assert.Contains("Numbers\tnil", game.Log("player"));
        Assert.DoesNotContain(" ERROR ", game.Log("player"));
    }

    [Fact]
    public void A_game_whose_callbacks_all_fail_can_still_be_played()
    {
        // Each function does its work before it raises its error, so the game loses nothing but
        // the clean return of its callbacks.
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, """
            for name, call in pairs(Game) do
              Game[name] = function(...)
                call(...)
                error('broken ' .. name)
              end
            end
            """));
        game.Play("player", SampleGame.LogIn + "seconds 2\nquit");
        Assert.Contains("broken Start", game.Log("player"));
        Assert.Contains("broken Update", game.Log("player"));
    }

    [Fact]
    public void Panels_may_be_closed_before_they_are_loaded_and_opened_before_the_hero_is_there()
    {
        // Show and Hide follow each other within one call of Start, before the panel can have been
        // loaded, and the bag is toggled before anybody has logged in.
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, """
            local start = Game.Start
            function Game.Start()
              start()
              local notice = require 'ui.notice'
              notice.Show('Nobody will see this')
              notice.Hide()
              require('ui.bag').Toggle(function() end)
            end

            function Game.Quit()
              print('notices: ' .. UI.UIRoot.Instance:GetLayerPanels(8).Count)
            end
            """));
        game.Play("player", SampleGame.LogIn + "wait object m_hero 0\nquit", Fast);
        Assert.Contains("notices: 0", game.Log("player"));
        Assert.DoesNotContain(" ERROR ", game.Log("player"));
    }

    [Fact]
    public void Whoever_loses_his_name_on_the_way_to_a_scene_can_log_in_again()
    {
        // The wrapper plays a refusal as soon as Enter has been called, then reports progress as a
        // download still under way would. That late report must not leave a notice behind, hence
        // the count of 0 at the end.
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, """
            local place, server = require 'world.place', require 'logic.server'
            local enter = place.Enter
            function place.Enter(name, done, show)
              enter(name, done, show)
              if show then
                server.isPlaying = false
                server.onState('refused')
                show(0.5, 'Downloading')
              end
            end

            function Game.Quit()
              print('notices: ' .. UI.UIRoot.Instance:GetLayerPanels(8).Count)
            end
            """), """{ "Ben": { "Scene": "glade", "X": 31, "Z": -50, "Health": 50, "Bag": {} } }""");
        game.Play("player", SampleGame.LogIn + "wait object login\nquit", Fast);
        Assert.Contains("notices: 0", game.Log("player"));
    }

    /// <summary>The server takes no name of wide spaces.</summary>
    [Fact]
    public void Whoever_has_lost_his_name_writes_others_until_one_is_free_and_his_hero_does_not_follow_these_keys()
    {
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, """
            local crowd, server = require 'world.crowd', require 'logic.server'
            local hear = server.onState
            function server.onState(state)
              hear(state)
              print('state ' .. state)
            end

            function Game.Quit()
              print('hero', crowd.hero)
              print('logins: ' .. UI.UIRoot.Instance:GetLayerPanels(4).Count)
            end
            """));
        var former = game.Start("former", SampleGame.LogIn + $"""
            wait log state refused
            wait object login
            frames 2
            text "{'\u3000'}"
            frames 2
            click 320 137
            wait log state refused
            frames 10
            quit
            """);
        // The next player logs in as Ben too, which is what costs the former one his name, so the
        // former has to have entered the world before the other starts.
        game.WaitUntil(() => game.Messages.Contains((int)WorldMessage.Enter), "former");
        game.Play("next", SampleGame.LogIn + "quit");
        Assert.True(Patience.UntilEnd(former), game.Log("former"));
        Assert.Contains("hero\tnil", game.Log("former"));
        Assert.Contains("logins: 1", game.Log("former"));
    }

    [Fact]
    public void A_player_who_is_killed_at_any_moment_can_start_again()
    {
        var kills = Endurance.Choose(3, 60);
        var random = new Random(5);
        using var game = new SampleGame();
        game.Play("player", SampleGame.LogIn + "quit");
        var login = SampleGame.LogIn.Replace("text \"Ben\"\n", "");
        var round = Round(login);
        // Each kill falls into its own stretch of the round: with 30 lines and 3 kills, the line
        // is 0 to 9, then 10 to 19, then 20 to 29. It is never past the last line, so the picture
        // always comes before the closing million frames.
        for (var i = 0; i < kills; i++)
        {
            // Each run comes a little further.
            var line = (i * round.Length + random.Next(round.Length)) / kills;
            var mark = game.Storage($"mark{i}.png");
            var client = game.Start(
                "player", string.Join('\n', [.. round[..line], "picture " + mark, .. round[line..]]), Fast);
            game.WaitUntil(() => File.Exists(mark) || client.HasExited, "player");
            // WaitForExit returns false when its time runs out, here 0 to 999 ms. This delays the
            // kill by a chance amount and also checks that the client has not ended by itself.
            Assert.False(client.WaitForExit(random.Next(1000)), game.Log("player"));
            client.Kill();
            client.WaitForExit();
        }

        // Otherwise the login notes of the earlier runs would satisfy the check below.
        game.Notes.Clear();
        game.Play("player", login + "quit");
        Assert.Contains(game.Notes, static note => note.Note == "Ben logged in");
        Assert.DoesNotContain(" ERROR ", game.Log("player"));
    }

    /// <summary>From the login through all that the round shows, wherever the last run has ended.</summary>
    static string[] Round(string login)
    {
        var lines = File.ReadAllLines(Path.Combine(SampleGame.SourceFolder(), "round.txt"));
        // The login already ends with the wait for the hud, so the round is taken up after that
        // line. Waits become 3 seconds, because what they wait for may not come where the last run
        // has ended.
        return
        [
            .. login.Split('\n', StringSplitOptions.RemoveEmptyEntries),
            .. lines.SkipWhile(static line => line != "wait object hud").Skip(1)
                .Where(static line => !line.StartsWith("picture") && line != "quit")
                .Select(static line => line.StartsWith("wait") ? "seconds 3" : line),
            "frames 1000000",
        ];
    }
}
