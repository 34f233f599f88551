namespace Kelmo.Tests;

public sealed class SampleGameTests : IDisposable
{
    /// <summary>What a round looked like stays here, to be looked at.</summary>
    static readonly string Pictures = Path.Combine(AppContext.BaseDirectory, "round");

    readonly SampleGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Two_players_meet_and_a_round_goes_on_where_it_was_left()
    {
        var friend = game.Start("friend", SampleGame.LogIn + "frames 1000000");
        game.WaitUntil(() => game.Notes.Any(static note => note.Note == "Ben logged in"), "friend");
        Directory.CreateDirectory(Pictures);
        var round = File.ReadAllText(Path.Combine(SampleGame.SourceFolder(), "round.txt"))
            .Replace("wait object hud\n", $"wait object hud\nwait object m_hero {game.Notes.First().Session}\n", StringComparison.Ordinal)
            .Replace("picture ", $"picture {Pictures}/", StringComparison.Ordinal);
        game.Play("player", round);
        Assert.DoesNotContain(" ERROR ", game.Log("player"));
        friend.Kill();
        friend.WaitForExit();

        // The name is still there, and only the second scene has standing stones.
        game.Play("player", SampleGame.LogIn.Replace("text \"Ben\"\n", "") + "wait object menhir\nquit");
        Assert.DoesNotContain(" ERROR ", game.Log("player"));
        Assert.Contains(game.Server.Web.Requests, static request => request.Path.EndsWith("/scene/glade.ab", StringComparison.Ordinal));
    }
}
