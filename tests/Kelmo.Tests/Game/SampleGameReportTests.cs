/*
 * Starts the sample game with changed files and checks what it reports about itself. One test
 * takes pictures before an error, during it and after a click, and compares how bright the same
 * part of them is. The other breaks an effect and reads the lists that a run with --check-effects
 * leaves in a folder.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>What the sample game says about itself, over its own picture and in files.</summary>
[LongTests]
public sealed class SampleGameReportTests
{
    /// <summary>The pictures stay here, to be looked at.</summary>
    static readonly string Pictures = Path.Combine(AppContext.BaseDirectory, "reports");

    [Fact]
    public void Figures_graph_and_errors_lie_over_the_game()
    {
        using var game = new SampleGame(static changes =>
        {
            // The switches turn the display on, and the wrapped Game.Start gives it a timing to
            // show. The f5 key indexes a nil local, which raises a Lua error at a moment the test
            // chooses.
            SampleGame.Change(changes, "switches.lua", static text => text + """

                Switches.StatHelper = {
                  ErrorPrint = 1, display_stats_performance = 1, enable_gui = 1, enable_gui_detail = 1, ShowMemory = 1,
                }
                """);
            SampleGame.Change(changes, "scripts/main.lua", static text => text + """

                local begin, helper = Game.Start, StatHelper.CurrentInstance()
                function Game.Start()
                  helper:BeginTiming('start')
                  begin()
                  helper:EndTiming('start')
                  helper:SetFpsPanelEnabled(true)
                end
                function Game.LateUpdate()
                  if Engine.Input.WasKeyPressed('f5') then
                    local nobody
                    nobody.name = 'x'
                  end
                end
                """);
        });
        Directory.CreateDirectory(Pictures);
        game.Play("player", SampleGame.LogIn + $"""
            frames 400
            picture {Pictures}/overlay.png
            frames 1
            key f5 down
            frames 5
            picture {Pictures}/error.png
            click 513 28
            frames 5
            picture {Pictures}/dismissed.png
            quit
            """);
        // Lua names the variable in its message, so the name of the local shows that this error
        // was logged and not some other.
        Assert.Contains("nobody", game.Log("player"));
        // Brightness is compared between pictures of one run, not with fixed values. If the
        // overlay had 100, the error would need less than 70, and at 60 the dismissed picture more
        // than 84.
        Assert.True(BrightnessOfWindow("error") < 0.7f * BrightnessOfWindow("overlay"));
        Assert.True(BrightnessOfWindow("dismissed") > 1.4f * BrightnessOfWindow("error"));
    }

    [Fact]
    public void Broken_effects_are_found()
    {
        // Replace changes nothing if the text is not found. The effect would then stay whole, and
        // the expected list below would not match.
        using var game = new SampleGame(static changes => SampleGame.Change(changes, "effect/hit.json", static text => text.Replace(
            "\"Materials\": [\"@effect/spark.mat.json\"]", "\"Materials\": []")));
        // The script has no quit, so the check itself has to end the game, with exit code 1 for
        // the broken effect.
        var client = game.Start("player", "frames 100000", "--check-effects", game.Storage("lists"));
        Assert.True(Patience.UntilEnd(client), game.Log("player"));
        Assert.Equal(1, client.ExitCode);
        Assert.Equal(["hit"], File.ReadAllLines(Path.Combine(game.Storage("lists"), "broken_effects.txt")));
        var inactive = File.ReadAllLines(Path.Combine(game.Storage("lists"), "inactive_effects.txt"));
        Assert.Contains("hail", inactive);
        Assert.DoesNotContain("hit", inactive);
    }

    static float BrightnessOfWindow(string picture) =>
        SampleGame.BrightnessOf(Path.Combine(Pictures, picture + ".png"), 200, 40, 300, 80);
}
