/*
 * Cuts the end off every bundle of the installed game, plays it twice against a server whose own
 * bundles are left whole, and checks that the log is free of errors and no bundle is fetched
 * twice.
 */
namespace Kelmo.Tests;

/// <summary>A bad disk or an interrupted copy has cut off files of the installed game.</summary>
[LongTests]
public sealed class SampleGameDamageTests
{
    [Fact]
    public void A_game_without_one_whole_bundle_can_be_played_and_is_as_good_as_new_from_the_next_start_on()
    {
        using var game = new SampleGame();
        foreach (var file in Directory.GetFiles(game.Package, "*.ab", SearchOption.AllDirectories))
            File.WriteAllBytes(file, File.ReadAllBytes(file)[..^30]);
        for (var start = 0; start < 2; start++)
            game.Play("player", SampleGame.LogIn + "seconds 10\nquit", SampleGame.Steady);
        Assert.DoesNotContain("There is no bundle", game.Log("player"));
        Assert.DoesNotContain(" ERROR ", game.Log("player"));
        var fetched = game.Server.Web.Requests.Select(static request => request.Path).Where(static path => path.EndsWith(".ab"));
        // The list covers both starts: a, b, a would differ from its distinct a, b, so the second
        // start has to live on what the first one fetched.
        Assert.Equal(fetched.Distinct(), fetched);
    }
}
