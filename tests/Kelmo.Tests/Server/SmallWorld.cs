using System.Net;
using Kelmo.Server;

namespace Kelmo.Tests.Server;

/// <summary>The rules of the sample's server alone: a village of four, and a clock that the test winds.</summary>
sealed class SmallWorld : TimeProvider, IDisposable
{
    /// <summary>
    /// Residents have numbers in the order of the file. Who goes through the gate arrives in the one that leads back, which
    /// meets a third.
    /// </summary>
    const string File = """
        { "firstScene": "yard", "scenes": { "barn": {
          "start": [1, 0], "gates": [{ "x": 1, "z": 0, "scene": "yard" }, { "x": 1, "z": -3, "scene": "loft" }], "residents": [
            { "model": "ogre", "name": "Ogre", "x": 1, "z": 4, "range": 0, "health": 60000 } ] },
          "loft": { "start": [0, 0], "gates": [{ "x": 5, "z": 0, "scene": "barn" }], "residents": [] }, "yard": {
          "start": [0, 0], "gates": [{ "x": 4, "z": 0, "scene": "barn" }], "residents": [
            { "model": "smith", "name": "Smith", "x": 1, "z": 1, "range": 0, "health": 0 },
            { "model": "giant", "name": "Giant", "x": 1, "z": 0, "range": 0.4, "health": 60000 },
            { "model": "dwarf", "name": "Dwarf", "x": 0, "z": 1, "range": 0.5, "health": 1 },
            { "model": "troll", "name": "Troll", "x": 0, "z": 0, "range": 0.5, "health": 14 } ] } },
          "tasks": [{ "from": "smith", "title": "Beat dwarfs", "scene": "yard", "x": 0, "z": 1, "beat": "dwarf", "count": 2,
            "ask": "Please!", "thanks": "Thanks!", "reward": { "bread": 0, "coin": 1 } }],
          "finds": { "things": ["gem"], "colours": ["blue", "red"] } }
        """;

    readonly TemporaryFolder folder = new();
    readonly ConnectionManager client = new();
    readonly Dictionary<uint, SmallWorldPlayer> players = [];
    GameServer server;
    World world;
    long milliseconds;

    public SmallWorld()
    {
        ResourceWorld.Put(folder["package/res/world.json"], ResourceWorld.Bytes(File));
        client.Received = (connection, message) => players[connection].Hear(message);
        client.Start();
        (server, world) = Open();
    }

    public override long TimestampFrequency => 1000;

    public override long GetTimestamp() => Interlocked.Read(ref milliseconds);

    public void Dispose()
    {
        client.Stop();
        Close();
        folder.Dispose();
    }

    public void Restart()
    {
        players.Clear();
        Close();
        (server, world) = Open();
    }

    /// <summary>Comes back when the player stands in the yard.</summary>
    public SmallWorldPlayer Enter(string name)
    {
        var connection = client.Connect(IPAddress.Loopback, (ushort)server.Port, 5000);
        var player = new SmallWorldPlayer(name, message => client.Send(connection, message));
        players.Add(connection, player);
        player.LogIn();
        PumpUntil(() => player.Heard.Contains($"{name} appears"));
        return player;
    }

    /// <summary>Comes back when all others know it: there has to be one.</summary>
    public void Leave(SmallWorldPlayer player)
    {
        var connection = players.First(entry => entry.Value == player).Key;
        players.Remove(connection);
        client.Disconnect(connection);
        PumpUntil(() => players.Values.All(other => other.Heard.Contains($"{player.Name} vanishes")));
    }

    /// <summary>Everybody has heard what came of it.</summary>
    public void Wind(double seconds)
    {
        for (var left = seconds; left > 0; left -= 0.5)
        {
            Interlocked.Add(ref milliseconds, (long)(Math.Min(left, 0.5) * 1000));
            Settle();
        }
    }

    /// <summary>Everybody has heard what came of all that was sent, and of the time that has passed.</summary>
    public void Settle()
    {
        // One player's first answer may overtake what another has sent, and the world's look at the clock.
        for (var round = 0; round < 2; round++)
        {
            foreach (var player in players.Values)
                player.AskForEcho();
            PumpUntil(() => players.Values.All(static player => player.HasEcho));
        }
    }

    (GameServer Server, World World) Open()
    {
        var opened = new GameServer(port: 0);
        var rules = World.Open(opened, folder.Root, this)!;
        opened.Start();
        return (opened, rules);
    }

    void Close()
    {
        server.Dispose();
        world.Dispose();
    }

    void PumpUntil(Func<bool> condition) => Assert.True(Patience.Until(
        () =>
        {
            client.Update();
            return condition();
        }));
}
