/*
 * Plays the sample game with Lua appended to its main script and judges it by what the clients
 * write to their logs. Friend makes a client play by itself, so that two of them can go through
 * the same tasks side by side. The other scripts make somebody speak and print the measures of the
 * speech from Game.Quit, so those logs can be read only once the game has ended. Each test owns
 * one SampleGame, whose clients share it until the test is over.
 */
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Kelmo.Tests;

/// <summary>
/// Friend wraps the game's functions, so the game still runs underneath. The last printed text
/// stays in wish and picks the next step: errands.GoOn(), unless the text has 'Beat' in it and the
/// place is the glade, where the hero attacks if he has no target. After a step or a talk, pause
/// holds the next step back for two seconds. lastTalk starts at -10, so that a talk at time 0 does
/// not count as one too soon after another.
/// </summary>
[LongTests]
public sealed class SampleGameFriendsTests
{
    /// <summary>
    /// Does whatever the game asks for, as a player would who clicks on its lines and its sword. He wants to read what he is
    /// told, and to see no scene before he is there.
    /// </summary>
    const string Friend = """
        local crowd, errands, hero, place = require 'world.crowd', require 'logic.errands', require 'logic.hero', require 'world.place'
        local effects, messages, server = require 'world.effects', require 'logic.messages', require 'logic.server'
        local wish, pause, say, update, send, sound = '', 0, print, Game.Update, server.Send, effects.Sound
        local lastTalk, scene = -10

        function server.Send(message, ...)
          if message == messages.Talk then
            local now = Engine.Time.Time
            if now - lastTalk < 1 then error('Nobody can read that') end
            lastTalk, pause = now, 2
          end
          send(message, ...)
        end

        function effects.Sound(name)
          sound(name)
          if name == 'whole' then say('A collection is whole') end
        end

        function print(text)
          wish = text
          say(text)
        end

        function Game.Update(seconds)
          update(seconds)
          local eye = Engine.Camera.Main
          if crowd.hero then
            scene = eye:InstanceId()
          elseif scene and eye and eye:InstanceId() ~= scene and not Engine.SceneObject.Find('curtain') then
            error('A scene without a hero')
          end
          pause = pause - seconds
          if pause > 0 or place.isChanging or not crowd.GetLivingHero() then
            return
          end
          pause = 2
          if not wish:find('Beat') or place.name ~= 'glade' then
            errands.GoOn()
          elseif not hero.target then
            hero.Attack(true)
          end
        end
        """;

    /// <summary>Ben misses one thing for his collection, which the first gloomcap leaves.</summary>
    [Fact]
    public void Two_friends_do_both_tasks_together()
    {
        // Skip(1) leaves the first of Finds out of Ben's bag and puts in one of each other, so a
        // single find makes his collection whole.
        var players = JsonSerializer.Serialize(new Dictionary<string, object>
        {
            ["Ben"] = new
            {
                Scene = "village", X = 34, Z = -31, Health = 100,
                Bag = SampleGame.Finds.Skip(1).ToDictionary(static find => find, static _ => 1),
            },
        });
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, Friend), players);
        // The client waits for these log lines one after the other and quits after the last. That
        // one comes from " 0/0", so the log must have two spaces after the colon, as for a task
        // with an empty name.
        var tasks = string.Join('\n', new[]
        {
            "Beat gloomcaps in the glade 0/2", "Beat gloomcaps in the glade 2/2", "Look into the chest among the old stones 0/1",
            "Look into the chest among the old stones 1/1", " 0/0",
        }.Select(static task => $"wait log To do: {task}")) + "\nquit";
        // Start returns while Ben's game is still running, so Ana's can play at the same time. His
        // end is waited for below, before his exit code and log are read.
        var ben = game.Start("ben", SampleGame.LogIn + tasks, SampleGame.Steady);
        game.Play("ana", SampleGame.LogIn.Replace("Ben", "Ana", StringComparison.Ordinal) + tasks, SampleGame.Steady);
        Assert.True(Patience.UntilEnd(ben), game.Log("ben"));
        Assert.Equal(0, ben.ExitCode);
        Assert.Single(Regex.Matches(game.Log("ben"), "A collection is whole"));
        // This also looks for the errors Friend raises itself: two talks within a second, or a new
        // camera without a hero and without a curtain.
        Assert.DoesNotContain(" ERROR ", game.Log("ana") + game.Log("ben"));
    }

    [Fact]
    public void What_neighbours_say_stands_one_above_the_other()
    {
        // Models that are not in speakers give nil, not false, and stay silent. What Say returns
        // replaces the false, so a speaker who got a true value is not asked again in the next
        // frame. The script adds the positions of plate and speech, because a speech lies inside
        // its plate and only the sum can be compared between neighbours.
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, """
            local crowd, overhead, update = require 'world.crowd', require 'ui.overhead', Game.Update
            local speakers = { hero = false, baker = false }

            function Game.Update(seconds)
              update(seconds)
              for number, actor in pairs(crowd.actors) do
                if speakers[actor.model] == false then
                  speakers[actor.model] = overhead.Say(number, ('Good morning to you all. '):rep(3))
                end
              end
            end

            function Game.Quit()
              local plates = Engine.SceneObject.Find('speech').Transform.Parent.Parent
              for i = 0, plates.ChildCount - 1 do
                local plate = plates:GetChild(i)
                local speech = plate:Find('speech')
                if speech and speech.SceneObject.Active then
                  local bottom = plate.AnchoredPosition.y + speech.AnchoredPosition.y
                  print(('Speech from %d to %d'):format(bottom, bottom + speech.SizeDelta.y))
                end
              end
            end
            """));
        game.Play("player", SampleGame.LogIn + "seconds 2\nquit", SampleGame.Steady);
        // Pairs are sorted by their bottom first, so the lower speech comes first whatever order
        // the plates have.
        var speech = Regex.Matches(game.Log("player"), @"Speech from (\d+) to (\d+)")
            .Select(static line => (Bottom: int.Parse(line.Groups[1].Value), Top: int.Parse(line.Groups[2].Value))).Order().ToArray();
        Assert.Equal(2, speech.Length);
        // The upper speech may start just where the lower one ends: 40 to 60 and 60 to 80 pass, 40
        // to 60 and 59 to 79 do not.
        Assert.True(speech[0].Top <= speech[1].Bottom, string.Join(", ", speech));
    }

    [Fact]
    public void Nobody_fills_the_picture_with_empty_lines()
    {
        // The text has 5 + 200 + 5 = 210 characters, which fit into the 240 of the field, so its
        // length alone is no reason to refuse it. It is sent once, a second after the hero is
        // there, since secondsLeft is then no longer above zero.
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, """
            local crowd, messages, server = require 'world.crowd', require 'logic.messages', require 'logic.server'
            local update, secondsLeft = Game.Update, 1

            function Game.Update(seconds)
              update(seconds)
              if crowd.hero and secondsLeft > 0 then
                secondsLeft = secondsLeft - seconds
                if secondsLeft <= 0 then
                  server.Send(messages.Say, 's240', 'Hello' .. ('\n'):rep(200) .. 'there')
                end
              end
            end

            function Game.Quit()
              print(('Speech of %d units'):format(Engine.SceneObject.Find('speech').Transform.SizeDelta.y))
            end
            """));
        game.Play("player", SampleGame.LogIn + "wait object speech\nquit", SampleGame.Steady);
        // 201 lines in 200 units would leave less than one unit for a line, so the upper bound
        // fails if the line breaks are kept. Without a line in the log, int.Parse throws on the
        // empty match.
        Assert.InRange(int.Parse(Regex.Match(game.Log("player"), @"Speech of (\d+) units").Groups[1].Value), 20, 200);
    }
}
