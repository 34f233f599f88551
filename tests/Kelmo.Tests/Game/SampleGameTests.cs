using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Kelmo.Packer;
using Kelmo.Server;

namespace Kelmo.Tests;

/// <summary>The sample game as people play it: packed, served, each player in a process of their own.</summary>
public sealed class SampleGameTests : IDisposable
{
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(4);

    /// <summary>What a round looked like stays here, to be looked at.</summary>
    static readonly string Pictures = Path.Combine(AppContext.BaseDirectory, "round");

    readonly TemporaryFolder folder = new();
    readonly ConcurrentQueue<(uint Session, string Note)> notes = new();
    readonly SampleServer server;

    public SampleGameTests()
    {
        var source = Path.Combine(SourceFolderOfTests(), "../../../game");

        // The server reads its rules when it is made, and the game is packed with the server's address.
        ResourceWorld.Put(folder["out/package/res/world.json"], File.ReadAllBytes(Path.Combine(source, "world.json")));
        server = new SampleServer(folder["out"]);
        server.Game.Noted = (session, what) => notes.Enqueue((session.Connection, $"{session.Name} {what}"));
        var settings = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Defaults/settings.lua"));
        ResourceWorld.Put(
            folder["settings/settings.lua"], ResourceWorld.Bytes(settings.Replace("http://127.0.0.1:8680", server.Web.Url)));
        var sources = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), source, folder["settings"]);
        new GamePacker(sources, folder["out"], new PackOptions()).Pack();
    }

    public void Dispose()
    {
        server.Dispose();
        folder.Dispose();
    }

    [Fact]
    public void Two_players_meet_and_a_round_goes_on_where_it_was_left()
    {
        const string logIn = """
            wait object login
            frames 10
            click 320 180
            text "Ben"
            click 320 137

            """;
        using var friend = Start("friend", logIn + "frames 1000000");
        Assert.True(SpinWait.SpinUntil(() => notes.Any(static note => note.Note == "Ben logged in"), Patience), Log("friend"));
        Directory.CreateDirectory(Pictures);
        var round = File.ReadAllText(Path.Combine(SourceFolderOfTests(), "round.txt"))
            .Replace("wait object hud\n", $"wait object hud\nwait object m_hero {notes.First().Session}\n", StringComparison.Ordinal)
            .Replace("picture ", $"picture {Pictures}/", StringComparison.Ordinal);
        Play("player", round);
        friend.Kill();
        friend.WaitForExit();

        // The name is still there, and only the second scene has standing stones.
        Play("player", logIn.Replace("text \"Ben\"\n", "") + "wait object menhir\nquit");
        Assert.Contains(server.Web.Requests, static request => request.Path.EndsWith("/scene/glade.ab", StringComparison.Ordinal));
    }

    static string SourceFolderOfTests([CallerFilePath] string path = "") => Path.GetDirectoryName(path)!;

    void Play(string player, string input)
    {
        using var client = Start(player, input);
        Assert.True(client.WaitForExit(Patience), Log(player));
        Assert.True(client.ExitCode == 0, Log(player));
        Assert.DoesNotContain(" ERROR ", Log(player));
    }

    System.Diagnostics.Process Start(string player, string input)
    {
        ResourceWorld.Put(folder[player + ".txt"], ResourceWorld.Bytes(input));
        return ChildProcess.Start(
            "client", "--offscreen", "--size", "640x360", "--package", folder["out/package"], "--storage", folder[player],
            "--input", folder[player + ".txt"]);
    }

    string Log(string player) => File.ReadAllText(folder[player + "/client.log"]);
}
