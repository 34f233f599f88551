using System.Diagnostics;
using System.Text.Json;
using Kelmo.Server;

namespace Kelmo.Tests;

[LongTests]
public sealed class SampleGameTests : IDisposable
{
    /// <summary>What a round looked like stays here, to be looked at.</summary>
    internal static readonly string Pictures = Path.Combine(AppContext.BaseDirectory, "round");

    readonly SampleGame game = new(players: Collector());

    public void Dispose() => game.Dispose();

    /// <summary>Somebody who is wounded, stands near the baker and owns one of everything.</summary>
    static string Collector()
    {
        var bag = SampleGame.Finds.Concat(["bread", "coin", "flowers", "potion", "toadstool"]).ToDictionary(item => item, item => item.Length * 17);
        return JsonSerializer.Serialize(new Dictionary<string, object>
        {
            ["Ana 安娜"] = new { Scene = "village", X = 33.5, Z = -30.5, Health = 50, IsRiding = false, Bag = bag },
        });
    }

    [Fact]
    public void Two_players_meet_and_a_round_goes_on_where_it_was_left()
    {
        var friend = game.Start("friend", SampleGame.LogIn + "frames 1000000");
        game.WaitUntil(() => game.Notes.Any(static note => note.Note == "Ben logged in"), "friend");
        Directory.CreateDirectory(Pictures);
        var round = File.ReadAllText(Path.Combine(SampleGame.SourceFolder(), "round.txt"))
            .Replace("wait object hud\n", $"wait object hud\nwait object m_hero {game.Notes.First().Session}\n",
                StringComparison.Ordinal)
            .Replace("picture ", $"picture {Pictures}/", StringComparison.Ordinal);
        game.Play("player", round, SampleGame.Steady);
        Assert.DoesNotContain(" ERROR ", game.Log("player"));
        Assert.Contains((int)WorldMessage.Use, game.Messages);
        friend.Kill();
        friend.WaitForExit();

        // The name is still there, and only the second scene has standing stones.
        game.Play("player", SampleGame.LogIn.Replace("text \"Ben\"\n", "") + "wait object menhir\nquit");
        Assert.DoesNotContain(" ERROR ", game.Log("player"));
        Assert.Contains(game.Server.Web.Requests,
            static request => request.Path.EndsWith("/scene/glade.ab", StringComparison.Ordinal));
    }

    [Fact]
    public void A_long_game_needs_no_more_memory_than_a_short_one()
    {
        // On the first moves most of the game is still loaded.
        var (first, later, growth) = Endurance.Choose((25, 25, 1.5), (825, 2475, 1.1));

        // Garbage gathers for some seconds before any goes. After that it does not matter how late somebody looks.
        const string rest = "frames 4000\n";
        string[] marks = [game.Storage("first.png"), game.Storage("second.png"), game.Storage("third.png")];
        var random = new Random(7);
        var rounds = marks.Select((mark, i) => $"{RandomMoves(random, i == 0 ? first : later)}{rest}picture {mark}\n");
        var client = game.Start("player", $"{SampleGame.LogIn}{string.Concat(rounds)}frames 1000000", SampleGame.Steady);

        // On a busy machine more is in use at once, and stays with the game. That happens once, but a leak goes on.
        var before = MemoryAt(marks[0]);
        var most = (growth - 1) * before;
        Assert.Contains(marks[1..], mark =>
        {
            var (last, now) = (before, MemoryAt(mark));
            before = now;
            return now - last < most;
        });

        long MemoryAt(string mark)
        {
            while (!File.Exists(mark))
                if (client.WaitForExit(50))
                    Assert.Fail(game.Log("player"));
            return OwnMemoryOf(client);
        }
    }

    /// <summary>In kilobytes, without the pages of files, which the system gives and takes as it likes.</summary>
    static long OwnMemoryOf(Process process)
    {
        var line = File.ReadLines($"/proc/{process.Id}/status").First(static line => line.StartsWith("RssAnon:"));
        return long.Parse(line.Split(' ', StringSplitOptions.RemoveEmptyEntries)[1]);
    }

    /// <summary>Walks, fights and rides about, with a look into the bag now and then.</summary>
    static string RandomMoves(Random random, int count) =>
        string.Concat(Enumerable.Range(0, count).Select(_ => random.Next(20) switch
        {
            < 12 => $"click {random.Next(60, 560)} {random.Next(60, 300)}\n",
            < 17 => "click 594 46\n",
            < 18 => "click 605 100\n",
            < 19 => "click 537 35\n",
            _ => "click 614 334\nframes 20\nclick 614 334\n",
        } + $"frames {random.Next(5, 60)}\n"));
}
