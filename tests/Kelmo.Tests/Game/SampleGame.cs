using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.CompilerServices;
using Kelmo.Engine;
using Kelmo.Server;

namespace Kelmo.Tests;

/// <summary>The sample game as people play it: packed, served, each player in a process of their own.</summary>
sealed class SampleGame : IDisposable
{
    /// <summary>Plays until the panel of the game is there.</summary>
    public const string LogIn = """
        wait object login
        frames 10
        click 320 180
        text "Ben"
        click 320 137
        wait object hud

        """;

    /// <summary>Who moves comes as far between two clicks on a slow machine as on a fast one.</summary>
    public static readonly string[] Steady = ["--fixed-fps", "30"];

    readonly TemporaryFolder folder = new();
    readonly int port = FreePorts.Find();
    readonly List<Process> clients = [];
    readonly PlayersClock clock;

    /// <param name="change">Changes the game's files before they are packed.</param>
    /// <param name="players">What the server has kept from earlier days.</param>
    public SampleGame(Action<string>? change = null, string? players = null)
    {
        if (players != null)
            ResourceWorld.Put(folder["out/players.json"], ResourceWorld.Bytes(players));

        clock = new PlayersClock(folder.Root);

        // The server reads its rules when it is made, and the game is packed with the server's address.
        PackedSample.CopyTo(folder["out"]);
        Server = Serve();
        var settings = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Defaults/settings.lua"));
        ResourceWorld.Put(
            folder["changes/settings.lua"], ResourceWorld.Bytes(settings.Replace("http://127.0.0.1:8680", Server.Web.Url)));
        Release(change);
        PackedSample.Copy(folder["out/package"], folder["installed"]);
    }

    public SampleServer Server { get; private set; }

    /// <summary>Who logged in and who left, with the number of the session.</summary>
    public ConcurrentQueue<(uint Session, string Note)> Notes { get; } = new();

    /// <summary>The messages that have come from players.</summary>
    public ConcurrentQueue<int> Messages { get; } = new();

    /// <summary>What there is to collect.</summary>
    public static IEnumerable<string> Finds =>
        WorldFile.Read(Path.Combine(SourceFolder(), "../../../game/world.json"))!.Finds!.All;

    public static string SourceFolder([CallerFilePath] string path = "") => Path.GetDirectoryName(path)!;

    /// <summary>Of a part of a picture, from 0 to 3.</summary>
    public static float BrightnessOf(string picture, int x, int y, int width, int height)
    {
        var texture = new Texture2D(2, 2);
        Assert.True(texture.LoadImage(File.ReadAllBytes(picture)));
        return texture.GetPixels(x, y, width, height).Average(static pixel => pixel.R + pixel.G + pixel.B);
    }

    /// <summary>Lets more scripts run after the game's own, in a game that is to be packed.</summary>
    public static void AddToMain(string changes, string script) =>
        Change(changes, "scripts/main.lua", main => $"{main}\n{script}");

    /// <summary>Changes one of the game's own files, in a game that is to be packed.</summary>
    public static void Change(string changes, string file, Func<string, string> change)
    {
        var text = File.ReadAllText(Path.Combine(SourceFolder(), "../../../game", file));
        Assert.NotEqual(text, change(text));
        ResourceWorld.Put(Path.Combine(changes, file), ResourceWorld.Bytes(change(text)));
    }

    /// <summary>The server has the changed game from here on; players have it once they update.</summary>
    public void Release(Action<string>? change)
    {
        change?.Invoke(folder["changes"]);
        PackedSample.Pack(folder["out"], folder["changes"]);
    }

    /// <summary>Where all players have installed it.</summary>
    public string Package => folder["installed"];

    public string Storage(string player) => folder[player];

    public string Log(string player) => File.Exists(folder[player + "/client.log"])
        ? File.ReadAllText(folder[player + "/client.log"])
        : "The client has not even begun a log.";

    public Process Start(string player, string input, params string[] options)
    {
        ResourceWorld.Put(folder[player + ".txt"], ResourceWorld.Bytes(input));
        var client = options.Contains("--fixed-fps")
            ? clock.Follow(path => Run("hurried client", path))
            : Run("client");
        clients.Add(client);
        return client;

        Process Run(params string[] kind) => ChildProcess.Start(
            [
                .. kind, "--offscreen", "--size", "640x360", "--package", folder["installed"],
                "--storage", folder[player], "--input", folder[player + ".txt"], .. options,
            ]);
    }

    /// <summary>Plays an input script to its end.</summary>
    public void Play(string player, string input, params string[] options)
    {
        var client = Start(player, input, options);
        Assert.True(Patience.UntilEnd(client), Log(player));
        Assert.True(client.ExitCode == 0, Log(player));
    }

    public void WaitUntil(Func<bool> isSo, string player)
    {
        // When the last player is gone, the server hears of it in a moment, and then nothing more happens.
        var (patience, hasCome) = (new Patience(Patience.LongestProgram), false);
        Patience? last = null;
        SpinWait.SpinUntil(() => (hasCome = isSo()) || patience.IsOver
            || (clients.TrueForAll(static client => client.HasExited) && (last ??= new Patience(2)).IsOver));
        Assert.True(hasCome, Log(player));
    }

    /// <summary>The server goes away and another takes its place, where the players expect it.</summary>
    public void RestartServer()
    {
        Server.Dispose();
        Server = Serve();
    }

    public void Dispose()
    {
        foreach (var client in clients)
        {
            client.Kill();
            client.WaitForExit();
        }

        // Its clock looks at the clients.
        Server.Dispose();
        clients.ForEach(static client => client.Dispose());
        clock.Dispose();
        folder.Dispose();
    }

    SampleServer Serve()
    {
        var server = new SampleServer(folder["out"], port, port + 1, clock);
        server.Game.Noted = (session, what) => Notes.Enqueue((session.Connection, $"{session.Name} {what}"));
        server.Game.Arrived = (_, message) => Messages.Enqueue(message);
        return server;
    }
}
