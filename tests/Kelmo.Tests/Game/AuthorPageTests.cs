/*
 * Holds two pages of the documents to the program: the first game must pack and play without
 * complaint, and the component table may list only fields that exist.
 */
using System.Text.RegularExpressions;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>What the documents tell people who make a game.</summary>
[LongTests]
public sealed partial class AuthorPageTests
{
    /// <summary>What the game looked like stays here; the page shows it.</summary>
    static readonly string Picture = Path.Combine(AppContext.BaseDirectory, "first-game.png");

    [Fact]
    public void Whoever_follows_the_first_page_has_a_game()
    {
        using var game = new FirstGame();
        Assert.Empty(game.Pack().Warnings);
        game.Play($"""
            wait log A new round
            frames 20
            click 320 180
            wait log 1 caught
            wait object sparkle
            frames 5
            picture {Picture}
            click 580 30
            wait log A new round
            quit
            """);
        // An error line always fails; a warning is let through only if it says "Scripts have no
        // function".
        Assert.DoesNotContain(game.Log.Split('\n'), static line => line.Contains(" ERROR ")
            || line.Contains(" WARNING ") && !line.Contains("Scripts have no function"));
    }

    [Fact]
    public void Components_have_the_fields_that_the_page_lists()
    {
        var rows = Components().Matches(File.ReadAllText(Path.Combine(FirstGame.Documents, "content.md")));
        // Without this, a changed table layout would match nothing and the test would pass
        // unchecked.
        Assert.NotEmpty(rows);
        foreach (Match row in rows)
            foreach (Capture name in row.Groups["type"].Captures)
            {
                var type = ComponentType.Find(name.Value);
                Assert.True(type != null, name.Value);
                // A field that the page leaves out is no failure, only one that the type lacks.
                // Where a row names several types, each must have all its fields.
                Assert.Empty(row.Groups["fields"].Value.Split(' ').Except(type.FieldNames));
            }
    }

    [GeneratedRegex(@"^\|( `(?<type>(UILib\.)?[A-Z]\w+)`,?)+ \| `(?<fields>[A-Z][\w ]+)` \|", RegexOptions.Multiline)]
    private static partial Regex Components();
}
