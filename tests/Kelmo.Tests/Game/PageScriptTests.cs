/*
 * Gathers the Lua examples from the documents, puts them as a table into the sample game's main
 * script and plays it. The script in pages.lua follows the table, and the lines in the player's
 * log then tell which examples ran or failed.
 */
using System.Text.RegularExpressions;

namespace Kelmo.Tests;

[LongTests]
public sealed partial class PageScriptTests
{
    /// <summary>In the sample's village, with what each example takes for granted. Readers fill in what "..." stands for.</summary>
    [Fact]
    public void The_examples_of_all_pages_run()
    {
        // The first game has a test of its own. What changes the scene comes last.
        var examples = Directory.GetFiles(FirstGame.Documents, "*.md").Order(StringComparer.Ordinal)
            .Where(static page => !page.EndsWith("first-game.md", StringComparison.Ordinal))
            .SelectMany(static page => Examples().Matches(File.ReadAllText(page)).Select((match, number) =>
                (Name: $"{Path.GetFileName(page)} {number + 1}", Text: match.Groups[1].Value.Replace(") ... end", ") end"))))
            .OrderBy(static example => example.Text.Contains("ChangeScene", StringComparison.Ordinal)).ToList();
        // An entry reads { 'content.md 2', [==[...]==] }. The long brackets take quotes and line
        // breaks as they are, and even ]] inside an example; only ]==] would end one early.
        var pages = string.Concat(examples.Select(static example => $"{{ '{example.Name}', [==[{example.Text}]==] }},\n"));
        var context = File.ReadAllText(Path.Combine(SampleGame.SourceFolder(), "pages.lua"));
        // The table is a Lua local, so it has to stand before the code that uses it.
        using var game = new SampleGame(changes => SampleGame.AddToMain(changes, $"local pages = {{\n{pages}}}\n{context}"));
        game.Play("player", SampleGame.LogIn + """
            wait log all examples have run
            frames 60
            mouse 320 180
            press left
            frames 2
            mouse 350 180
            frames 2
            mouse 420 180
            frames 2
            release left
            wait log the coin is in the purse
            quit
            """, SampleGame.Steady);
        var log = game.Log("player").Split('\n');
        // Checked before the count, so that a failure shows the names of the examples and not just
        // a number.
        var failed = string.Join('\n', log.Where(static line => line.Contains("example fails", StringComparison.Ordinal)));
        Assert.True(failed.Length == 0, failed);
        Assert.DoesNotContain(log, static line => line.Contains(" ERROR ", StringComparison.Ordinal));
        // Catches examples that neither failed nor ran.
        Assert.Equal(examples.Count, log.Count(static line => line.Contains("example runs", StringComparison.Ordinal)));
    }

    [GeneratedRegex("^```lua\n(.*?)^```$", RegexOptions.Multiline | RegexOptions.Singleline)]
    private static partial Regex Examples();
}
