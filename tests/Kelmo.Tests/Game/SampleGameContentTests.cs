/*
 * Plays the sample game with its scenes, its world or its scripts changed and checks the client's
 * log for what must and must not be there. Each test hands SampleGame a function that writes the
 * changed files before they are packed, then plays an input script to its end. Where world.json
 * has changed, the server is restarted before the play: SampleGame makes its first server before
 * it packs the changes, and a server reads its rules when it is made.
 */
namespace Kelmo.Tests;

/// <summary>What somebody adds to the sample first: a scene, an item and a monster of their own.</summary>
[LongTests]
public sealed class SampleGameContentTests
{
    [Fact]
    public void Scenes_items_and_monsters_that_no_script_knows_can_be_played()
    {
        using var game = new SampleGame(static changes =>
        {
            // Change starts from the game's own file on each call, so a second call for the same
            // file would drop the first one's work. Replacements for one file have to be chained
            // in one call.
            SampleGame.Change(changes, "scene/village.json",
                static text => text.Replace("Sun", "star").Replace("\"lamp\"", "\"post\"").Replace("\"flame\"", "\"light\""));
            SampleGame.Change(changes, "world.json", static text => text.Replace("\"mushroom\"", "\"coin\""));
            // Wraps Actor.Hide so that the log says 'is gone' when somebody who is no longer alive
            // is hidden. The input script waits for these words before it quits.
            SampleGame.AddToMain(changes, """
                local Actor = require 'world.actor'
                local hide = Actor.Hide
                function Actor:Hide()
                  hide(self)
                  print(self.name, self:IsAlive() and 'leaves' or 'is gone')
                end
                """);
        }, """{ "Ben": { "Scene": "village", "X": 37, "Z": -11, "Health": 100, "Bag": { "cake": 3, "potion": 1 } } }""");
        game.RestartServer();
        game.Play("player", SampleGame.LogIn + """
            wait log To do:
            frames 10
            click 614 334
            wait log has no sprite cake
            click 614 334
            click 594 46
            wait log has no sprite face_coin
            wait log is gone
            quit
            """, SampleGame.Steady);
        Assert.DoesNotContain("failed", game.Log("player"));
    }

    [Fact]
    public void A_scene_without_a_gate_has_no_line_that_leads_out()
    {
        using var game = new SampleGame(static changes =>
        {
            SampleGame.Change(changes, "world.json", static text => text.Replace(
                """[{ "x": 32.5, "z": -59.5, "scene": "village", "sign": "To the village" }]""", "[]"));
            // Lua's print puts a tab between its arguments and writes nil for an object that is
            // not found, hence the tab in the text expected below.
            SampleGame.AddToMain(changes, """
                function Game.Quit()
                  print('way out', Engine.SceneObject.Find('way'))
                end
                """);
        });
        game.RestartServer();
        game.Play("player", SampleGame.LogIn + """
            wait log To do:
            frames 10
            click 60 267
            wait object menhir
            wait log To do:
            frames 10
            quit
            """, SampleGame.Steady);
        Assert.Contains("way out\tnil", game.Log("player"));
    }

    /// <summary>On the way to the baker one comes into the glade, from where the line of the task leads back.</summary>
    [Fact]
    public void A_villager_behind_a_gate_sends_nobody_back_and_forth_for_ever()
    {
        using var game = new SampleGame(static changes => SampleGame.Change(
            changes, "world.json", static text => text.Replace("\"x\": 36, \"z\": -29.5", "\"x\": 32, \"z\": -12")
                .Replace("\"x\": 32, \"z\": -4.5", "\"x\": 33, \"z\": -20")));
        game.RestartServer();
        game.Play("player", SampleGame.LogIn + """
            wait log To do:
            frames 10
            click 60 288
            wait object menhir
            wait object well
            seconds 12
            quit
            """, SampleGame.Steady);
        // A second arrival in the glade, within the 12 seconds after the well is there, would
        // write this line again and fail the test, as would no arrival at all.
        Assert.Single(game.Log("player").Split('\n'), static line => line.Contains("Scene glade is there"));
    }

    [Fact]
    public void A_scene_whose_camera_lacks_its_tag_can_be_played()
    {
        using var game = new SampleGame(static changes => SampleGame.Change(
            changes, "scene/village.json", static text => text.Replace("\"tag\": \"MainCamera\", ", "")));
        game.Play("player", SampleGame.LogIn + "seconds 1\nquit", SampleGame.Steady);
        Assert.DoesNotContain("failed", game.Log("player"));
    }
}
