/*
 * Puts mistakes into the documents' first game and checks that the messages name them. Script
 * mistakes show when the packed game is played, in its log and on the terminal; mistakes in scene
 * files show as warnings of the packer, without playing.
 */
namespace Kelmo.Tests;

/// <summary>What people read who make a mistake in their first game.</summary>
[LongTests]
public sealed class AuthorMistakeTests : IDisposable
{
    const string Main = "scripts/main.lua";

    /// <summary>
    /// xUnit creates the class anew for each test, so the changes of one test don't reach another.
    /// </summary>
    readonly FirstGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_terminal_names_what_is_wrong_in_scripts_once()
    {
        (string Right, string Wrong, string Said)[] mistakes =
        [
            ("'sparkle', place", "'sparcle', place", "There is no effect sparcle."),
            ("gem:SetBlobShadow(true)", "gem:SetBlobShadow(true) gem:PlayAnimation('spin', 1, 0, 0)", "it has no animation spin"),
            ("gem = entity\n", """
                gem = entity
                local place = EffectAttachInfo.New()
                place:Set(1, 'bind_hat', Vector3.New(0, 0, 0))
                gem:AttachNode(place, Engine.SceneObject.New('hat'))

                """, "it has no bone bind_hat"),
            ("view.again).onClick = begin", "view.again).onClick = function() error('no second round') end", "no second round"),
            ("view.score.Text = ", "nobody.Text = ", "attempt to index global 'nobody'"),
        ];
        // One pack and one play cover all the mistakes. They are applied in turn to the same file,
        // so each text to replace must survive the replacements before it.
        foreach (var (right, wrong, _) in mistakes)
            game.Change(Main, right, wrong);
        game.Pack();
        var terminal = game.Play("""
            wait log A new round
            frames 20
            click 320 180
            wait log 1 caught
            click 580 30
            frames 30
            quit
            """);
        foreach (var (_, _, said) in mistakes)
        {
            Assert.Contains(said, game.Log);
            // Split gives one piece more than there are matches, so 2 or 3 pieces mean that the
            // message appears once or twice.
            Assert.True(terminal.Split(said).Length is 2 or 3, $"{said}:\n{terminal}");
        }
    }

    [Fact]
    public void The_terminal_says_that_nothing_starts_the_game()
    {
        // Lua distinguishes case, so this defines another function and leaves Game.Start
        // undefined.
        game.Change(Main, "Game.Start", "Game.start");
        game.Pack();
        Assert.Contains("There is Game.start.", game.Play("wait log There is Game.start\nquit"));
    }

    [Fact]
    public void The_packer_names_what_is_wrong_in_files()
    {
        (string File, string Right, string Wrong, string Said)[] mistakes =
        [
            ("scene/meadow.json", "\"tag\": \"MainCamera\"", "\"tag\": \"Main\"", "no camera has the tag MainCamera"),
            ("scene/meadow.json", "\"layer\": \"LayerGround\", ", "", "nothing solid is on the layer LayerGround"),
            ("scene/meadow.json", "\"Kind\": \"Directional\"", "\"Kind\": \"Sun\"", "has no value \"Sun\", only Directional, Point, Spot"),
        ];
        foreach (var (file, right, wrong, _) in mistakes)
            game.Change(file, right, wrong);
        // All three changes are in before this single pack, so no mistake may keep the packer from
        // reporting the others.
        var warnings = game.Pack().Warnings;
        foreach (var (file, _, _, said) in mistakes)
            Assert.Contains(warnings, line => line.StartsWith(file, StringComparison.Ordinal) && line.Contains(said, StringComparison.Ordinal));
    }
}
