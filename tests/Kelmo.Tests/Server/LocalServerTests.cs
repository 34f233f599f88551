/*
 * Starts the sample server with dotnet as a separate process and watches its output, its exit and
 * its answers. Pack builds a tiny game whose settings name the server's address, Serve starts a
 * server for it on behalf of a player's process and reads the first line it prints, and the tests
 * end players to see when the server follows. Each process goes through Run, which records it so
 * that Dispose can end it before the folder is removed.
 */
using System.Diagnostics;
using Kelmo.Packer;
using Kelmo.Server;

namespace Kelmo.Tests.Server;

/// <summary>The server beside a game that is played on this machine, in a process of its own.</summary>
public sealed class LocalServerTests : IDisposable
{
    readonly TemporaryFolder folder = new();
    readonly List<Process> processes = [];
    readonly int port = FreePorts.Find();

    public void Dispose()
    {
        foreach (var process in processes)
            End(process);
        folder.Dispose();
    }

    static void End(Process process)
    {
        // A test may have ended the process already; Kill does nothing to one that has exited.
        process.Kill();
        process.WaitForExit();
    }

    Process Run(string program, params string[] arguments)
    {
        var process = Process.Start(new ProcessStartInfo(program, arguments)
        {
            RedirectStandardOutput = true, RedirectStandardError = true,

            // Wherever a proxy leads, the server is on this machine.
            Environment = { ["http_proxy"] = "http://127.0.0.1:9", ["no_proxy"] = "" },
        })!;
        processes.Add(process);
        return process;
    }

    /// <summary>
    /// The address decides what the server does with the game: this machine's address is served
    /// here, another host is left to its own server, and an empty one names none. The main script
    /// is empty because no test here plays the game.
    /// </summary>
    string Pack(string name, string address)
    {
        ResourceWorld.Put(folder[name + "/settings.lua"], ResourceWorld.Bytes(
            $"Settings = {{ VersionServerUrl = '{address}/version' }}"));
        ResourceWorld.Put(folder[name + "/scripts/main.lua"], []);
        var source = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), folder[name]);
        new GamePacker(source, folder["out/" + name], new PackOptions()).Pack();
        return folder["out/" + name];
    }

    /// <summary>The server as ./run starts it, and what it says.</summary>
    (Process Server, string? Line) Serve(string game, Process player)
    {
        var server = Start(game, player);
        return (server, Patience.Await(server.StandardOutput.ReadLineAsync()));
    }

    /// <summary>
    /// The server is told the player's process id, by which it can notice that the player has
    /// ended.
    /// </summary>
    Process Start(string game, Process player) =>
        Run("dotnet", typeof(SampleServer).Assembly.Location, game, "--for", $"{player.Id}");

    [Fact]
    public void One_server_serves_all_players_of_a_game_and_goes_with_the_last()
    {
        var game = Pack("game", $"http://127.0.0.1:{port}");
        // A sleeping process will do as a player, since what counts is whether it still runs.
        var (first, second) = (Run("sleep", "600"), Run("sleep", "600"));
        var (server, line) = Serve(game, first);
        Assert.Equal($"The server is at http://127.0.0.1:{port}", line);
        // The second start finds the first server, leaves its player there and says so. That is
        // why the server outlives the first player and ends with code 0 after the second.
        Assert.Equal("The server runs already", Serve(game, second).Line);

        // Nobody who reads the first player's terminal to its end waits for the second.
        End(first);
        // This read ends when no process holds the error stream open any more, so the server must
        // have let go of it although it still runs.
        Assert.Equal("", Patience.Await(server.StandardError.ReadToEndAsync()));
        Assert.False(server.HasExited);

        End(second);
        Assert.True(Patience.Until(() => server.HasExited));
        Assert.Equal(0, server.ExitCode);
    }

    [Fact]
    public void A_server_whose_terminal_is_gone_serves_on()
    {
        // Nothing can be written there either.
        Run("bash", "-c", "exec \"$@\" >/dev/full 2>&1", "bash",
            "dotnet", typeof(SampleServer).Assembly.Location, Pack("game", ""), "--port", $"{port}");
        using var player = new HttpClient(new SocketsHttpHandler { UseProxy = false });
        // The wait covers the start, and the second request shows that the server still answers
        // after the first.
        Assert.True(Patience.Until(Answers));
        Assert.True(Answers());

        bool Answers()
        {
            try
            {
                // Result wraps a refused connection in an AggregateException, which counts as not
                // yet answering.
                return player.GetAsync($"http://127.0.0.1:{port}/version").Result.IsSuccessStatusCode;
            }
            catch (AggregateException)
            {
                return false;
            }
        }
    }

    [Fact]
    public void Whoever_has_ended_is_no_player_although_nobody_has_asked_for_it_yet()
    {
        // The shell becomes a program that never asks for the end of its child.
        var parent = Run("bash", "-c", "sleep 0.2 & echo $!; exec sleep 600");
        // The child ends after 0.2 seconds, but its process id stays in the system until the
        // parent asks for it. A check for the id alone would keep this guest for as long as the
        // parent runs.
        var guests = new GuestList();
        guests.Add(int.Parse(parent.StandardOutput.ReadLine()!));
        Assert.True(Patience.Until(() => guests.IsEmpty));
    }

    [Fact]
    public void Another_game_at_the_same_address_waits_until_the_first_is_over()
    {
        var (game, other) = (Pack("game", $"http://127.0.0.1:{port}"), Pack("other", $"http://127.0.0.1:{port}"));
        Process server;
        using (var first = SampleServer.TryOpen(game, port, out _)!)
        {
            // Requests have to be recorded for the count of /guest below.
            first.Web.Remembers = true;
            server = Start(other, Run("sleep", "600"));
            // When it asks again it has had its answer.
            Assert.True(Patience.Until(
                () => server.HasExited || first.Web.Requests.Count(static request => request.Path == "/guest") > 1));
            // The other game's player was turned away and must not keep the first server alive.
            // Leaving this block frees the port that the waiting server then takes.
            Assert.True(first.Guests.IsEmpty);
        }

        Assert.Equal($"The server is at http://127.0.0.1:{port}", Patience.Await(server.StandardOutput.ReadLineAsync()));
    }

    [Fact]
    public void Games_with_a_server_elsewhere_get_none()
    {
        // Such a server prints the host without its port and ends by itself.
        var (server, line) = Serve(Pack("game", "http://games.example:8000"), Run("sleep", "600"));
        Assert.Equal("The game has its own server, games.example", line);
        Assert.True(Patience.Until(() => server.HasExited));
    }
}
