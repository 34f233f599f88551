/*
 * Runs the sample server and a client in one process and measures the client's main thread while
 * the village is full, once with 100 and once with 1,000 added residents. Serve writes a world
 * with these residents, starts the server and packs a game that points to it. Play connects three
 * Walkers as other players, logs the client in through scripted input and then times its frames.
 * The Walkers have no thread of their own here: the local Frame updates them, so they only move
 * while Play runs frames.
 */
using System.Net;
using System.Runtime.CompilerServices;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Kelmo.Desktop;
using Kelmo.Engine;
using Kelmo.Packer;
using Kelmo.Server;

namespace Kelmo.Benchmarks;

/// <summary>The sample game with four players and many others in the village: what its main thread does in a frame, drawing
/// apart.</summary>
internal static class FullVillageBenchmark
{
    const int Frames = 1200;
    /// <summary>
    /// Side of the square over which the added residents are spread, however many there are.
    /// </summary>
    const float Side = 14;

    /// <summary>
    /// The clicks are in pixels of the 640 by 360 screen that Play sets, so the two have to change
    /// together.
    /// </summary>
    const string LogIn = """
        wait object login
        frames 10
        click 320 180
        text "Ana"
        click 320 137
        """;

    public static void Run()
    {
        Run(100);
        Run(1000);
    }

    static void Run(int others)
    {
        var folder = Directory.CreateTempSubdirectory("kelmo-village-").FullName;
        // The server is disposed at the end of this statement, before the folder it works in is
        // deleted.
        using (var server = Serve(folder, others))
            Play(folder, server);
        Directory.Delete(folder, recursive: true);
    }

    static void Play(string folder, SampleServer server)
    {
        // Three Walkers and the client make four players. ToArray connects them now; a lazy query
        // would make new ones each time it is walked.
        var friends = Enumerable.Range(1, 3).Select(number => new Walker($"Friend {number}", server.Game.Port)).ToArray();

        Runtime.Reset();
        _ = new Client();
        IHost.Current = new DesktopActivity();
        Runtime.Current.Program.Folders = new Folders
        {
            Data = Path.Combine(folder, "package"),
            Storage = Directory.CreateDirectory(Path.Combine(folder, "client")).FullName,
        };
        Runtime.Current.Rendering.ScreenSize = (640, 360);
        MainStart.BuildScene();
        File.WriteAllText(Path.Combine(folder, "input.txt"), LogIn);
        var input = new InputScript(Path.Combine(folder, "input.txt"), static _ => { });
        // The hud appears once the login has gone through. Until then the frames drive the script,
        // the client and the friends.
        while (SceneObject.Find("hud") == null)
            Frame();
        // About five seconds for the village to load and settle, not measured.
        for (var i = 0; i < 300; i++)
            Frame();

        // Sorted, so places in the array are ranks: 600 is the median, 1188 is exceeded by about
        // one frame in a hundred, and 1199 is the worst.
        var times = Enumerable.Range(0, Frames).Select(_ => Frame()).Order().ToArray();
        Console.WriteLine($"{EntityManager.Current.Count()} entities: {times.Average():f2} ms a frame, {times[Frames / 2]:f2} in "
            + $"the middle, {times[Frames * 99 / 100]:f2} for one in a hundred, {times[^1]:f2} at worst");
        foreach (var friend in friends)
            friend.Dispose();
        Runtime.Current.Shutdown();

        double Frame()
        {
            input.Play();
            // Only the engine's step is timed. Input and friends run on the same thread but
            // outside the measurement.
            var time = ThreadClock.Time(Runtime.Current.Step);
            foreach (var friend in friends)
                friend.Update();
            // Fills the frame up to about 16 ms, so that the client keeps pace with a server that
            // runs in real time. A step of 5.7 ms sleeps 11; one of 16 or more does not sleep.
            Thread.Sleep(Math.Max(0, 16 - (int)time));
            return time;
        }
    }

    static SampleServer Serve(string folder, int others, [CallerFilePath] string path = "")
    {
        var game = Path.Combine(Path.GetDirectoryName(path)!, "../game");
        // The world file may hold comments and trailing commas, which the parser rejects by
        // default.
        var rules = JsonNode.Parse(File.ReadAllText(Path.Combine(game, "world.json")),
            documentOptions: new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true })!;
        var residents = rules["scenes"]!["village"]!["residents"]!.AsArray();
        // The smallest square grid that holds them all: 10 to a row for 100 residents, 32 for
        // 1,000.
        var row = (int)MathF.Ceiling(MathF.Sqrt(others));
        // Column and row come from integer division and are scaled to the side of the square. With
        // 100 residents, number 25 is in column 5 of row 2, at x 33 and z -28.8.
        for (var i = 0; i < others; i++)
            residents.Add(JsonSerializer.SerializeToNode(new
            {
                model = i % 2 == 0 ? "farmer" : "baker", name = $"Villager {i}", x = 26 + i % row * Side / row, z = -26 - i / row * Side / row,
                range = 2, health = 0,
            }));
        var changes = Directory.CreateDirectory(Path.Combine(folder, "changes")).FullName;
        File.WriteAllText(Path.Combine(changes, "world.json"), rules.ToJsonString());
        Directory.CreateDirectory(Path.Combine(folder, "package/res"));
        // Copied by hand because the server is created before the game is packed, and packing has
        // to wait for the server's address.
        File.Copy(Path.Combine(changes, "world.json"), Path.Combine(folder, "package/res/world.json"));
        var server = new SampleServer(folder);
        var defaults = Path.Combine(AppContext.BaseDirectory, "Defaults");
        // The address is only known once the server runs, so it is written into a changed copy of
        // the settings here.
        File.WriteAllText(Path.Combine(changes, "settings.lua"),
            File.ReadAllText(Path.Combine(defaults, "settings.lua")).Replace("http://127.0.0.1:8680", server.Web.Url));
        // The folder of changes holds files with the same names as some in the other two, and is
        // given last.
        new GamePacker(new SourceFolder(defaults, game, changes), folder, new PackOptions()).Pack();
        return server;
    }

    /// <summary>Another player, who runs about.</summary>
    sealed class Walker : IDisposable
    {
        readonly ConnectionManager connections = new();
        /// <summary>
        /// Shared by all messages: one has to be finished and sent before Begin starts the next,
        /// which writes from the front again.
        /// </summary>
        readonly byte[] buffer = new byte[256];
        readonly uint connection;
        int frames;

        public Walker(string name, int port)
        {
            connections.Start();
            // Answers the server's Enter with an Enter of its own. Both handlers are set before
            // Connect, so that no event comes too early for them.
            connections.Received = (_, message) =>
            {
                if (new MessageReader(message).Read<int>() == (int)WorldMessage.Enter)
                    Send(Begin(WorldMessage.Enter));
            };
            connections.Connected = (_, _, _, _, _) =>
            {
                // The cast only satisfies the parameter of Begin, which writes the value as a
                // plain int.
                var message = Begin((WorldMessage)GameMessage.Login);
                message.WriteText(Encoding.UTF8.GetBytes(name), 32);
                Send(message);
            };
            connection = connections.Connect(IPAddress.Loopback, (ushort)port, 5000);
        }

        public void Update()
        {
            connections.Update();
            // The connection is served in each frame, but a new walk is sent only in every 120th,
            // about every two seconds.
            if (++frames % 120 != 0)
                return;
            var message = Begin(WorldMessage.Walk);
            message.Write((byte)1);
            // The target is random, with the first part from 30 to 37 and the second from -35 to
            // -28. That lies within the square of the added residents, so the Walkers stay in the
            // crowd.
            message.Write(new System.Numerics.Vector2(30 + Random.Shared.Next(8), -28 - Random.Shared.Next(8)));
            Send(message);
        }

        public void Dispose() => connections.Stop();

        MessageWriter Begin(WorldMessage message)
        {
            var writer = new MessageWriter(buffer);
            writer.Write((int)message);
            return writer;
        }

        void Send(MessageWriter message) => connections.Send(connection, message.Message);
    }
}
