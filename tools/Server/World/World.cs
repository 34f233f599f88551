/*
 * Runs the game world on top of a GameServer, whose callbacks the constructor takes over. Join
 * restores or places a player and sends Enter; the client answers with Enter, and Arrive then sets
 * IsThere, before which its other messages are dropped. Tick moves players, handles gates and
 * rising, lets monsters act and puts the players into the store at intervals. Handlers and Tick
 * share the player and monster lists and the clock "now", which only Tick moves on.
 */
using System.Numerics;
using System.Text;

namespace Kelmo.Server;

/// <summary>
/// The rules of the sample game: who is where, who strikes whom, and what that brings. Everyone in a scene is told of all
/// others there; clients choose whom they show, and where their own players can walk.
/// </summary>
public sealed partial class World : IDisposable
{
    /// <summary>
    /// Also keeps the count of corners within the single byte that WayOf writes.
    /// </summary>
    const int MostCorners = 100;

    /// <summary>Players bear the numbers of their connections, which are lower.</summary>
    const uint FirstResident = 1_000_000;

    /// <summary>A server that is killed loses less than a second.</summary>
    const double SavePause = 0.7;

    readonly GameServer server;
    readonly WorldFile file;
    readonly PlayerStore store;
    /// <summary>
    /// By connection number, which is also Player.Number.
    /// </summary>
    readonly Dictionary<uint, Player> players = [];
    /// <summary>
    /// Villagers are in here too; IsVillager tells them apart.
    /// </summary>
    readonly List<Monster> monsters = [];
    readonly Dictionary<string, SceneWays> ways;
    readonly TimeProvider clock;
    readonly long start;
    /// <summary>
    /// Seconds since the start, as of the last tick that counted. Within a tick everyone sees the
    /// same time.
    /// </summary>
    double now;
    double nextSave = SavePause;

    World(GameServer server, WorldFile file, string folder, TimeProvider clock)
    {
        (this.server, this.file, this.clock) = (server, file, clock);
        store = new PlayerStore(Path.Combine(folder, "players.json"));
        ways = file.Scenes.Keys.ToDictionary(
            static scene => scene, scene => new SceneWays(Path.Combine(folder, $"server/res/scene/{scene}.ab")));
        start = clock.GetTimestamp();

        // Numbers run on across scenes: 1000000, 1000001 and so forth, in the order of the file.
        var number = FirstResident;
        foreach (var (scene, entry) in file.Scenes)
            foreach (var resident in entry.Residents)
                monsters.Add(new Monster(number++, scene, resident));
        // Needs the monsters above, among whom it looks for givers and victims.
        NameHopelessTask();

        server.Joined = Join;
        server.Left = Leave;
        server.Ticked = Tick;
        Handle(WorldMessage.Enter, (player, _) => Arrive(player));
        Handle(WorldMessage.Walk, Walk);
        Handle(WorldMessage.Strike, Strike);
        Handle(WorldMessage.Say, Say);
        Handle(WorldMessage.Ride, (player, fields) => Ride(player, fields.Read<byte>() != 0));
        Handle(WorldMessage.Use, Use);
        Handle(WorldMessage.Talk, Talk);
    }

    /// <summary>
    /// Leaves out players whose client has not yet answered with Enter.
    /// </summary>
    IEnumerable<Actor> Everyone => monsters.Concat<Actor>(players.Values.Where(static player => player.IsThere));

    /// <summary>To be called before the server starts. A game without a world.json plays without rules.</summary>
    /// <param name="folder">What the packer wrote. Players are kept in it.</param>
    public static World? Open(GameServer server, string folder, TimeProvider clock) =>
        WorldFile.Read(Path.Combine(folder, "package/res/world.json")) is { } file
            ? new World(server, file, folder, clock)
            : null;

    /// <summary>After the server has ended.</summary>
    public void Dispose()
    {
        // A last save, for what has changed since the last one in Tick.
        store.Put(players.Values);
        store.Dispose();
    }

    static string Text(ReadOnlySpan<byte> bytes) => Encoding.UTF8.GetString(bytes);

    void Handle(WorldMessage message, Action<Player, MessageReader> handler) => server.Handle((int)message, (session, fields) =>
    {
        // Enter is let through because it is the message that sets IsThere.
        if (players.TryGetValue(session.Connection, out var player) && (player.IsThere || message == WorldMessage.Enter))
            handler(player, fields);
    });

    void Join(GameSession session)
    {
        // A session may log in again, under another name too.
        Leave(session);
        var player = new Player(session, session.Name!) { IsRiding = false };
        players.Add(player.Number, player);
        // When world.json lacks the saved scene, nothing is restored and the player begins at the
        // start of the first scene.
        if (store.Find(player.Name) is { } saved && file.Scenes.ContainsKey(saved.Scene))
        {
            player.Restore(saved);
            // Someone who appears inside a gate is not sent through it at once; Tick and Walk
            // clear the doorstep.
            player.Doorstep = GateAt(player);
        }
        else
        {
            PutAtStart(player, file.FirstScene);
        }

        SendPlace(player);
        // Sent here and not in Arrive, since travelling leaves the bag as it is.
        SendBag(player);
    }

    void Leave(GameSession session)
    {
        // Does nothing for an unknown connection, so Join can call it for a first login as well.
        // Once removed, the player no longer gets the Vanish message.
        if (!players.Remove(session.Connection, out var player))
            return;
        store.Put([player]);
        Vanish(player);
    }

    void PutAtStart(Player player, string scene)
    {
        // The offsets below are 0, 0.5 or 1 on each axis, nine places in all. Number 5 stands at
        // (1, 0.5): 5 % 3 is 2, 5 / 3 % 3 is 1, and both are halved.
        var start = file.Scenes[scene].Start;
        // Those who come together stand beside each other.
        var aside = new Vector2(player.Number % 3, player.Number / 3 % 3) / 2;
        (player.Scene, player.Place) = (scene, new Vector2(start[0], start[1]) + aside);
        // Must follow the new scene and place, from which GateAt reads.
        player.Doorstep = GateAt(player);
        player.Walk();
    }

    void SendPlace(Player player)
    {
        // Until the client answers with Enter, Tell and Tick pass the player over.
        player.IsThere = false;
        var message = Begin(WorldMessage.Enter);
        message.Write(player.Number);
        message.WriteText(Encoding.UTF8.GetBytes(player.Scene), WorldFile.LongestKey);
        message.Write(player.Place);
        server.Send(player.Session, message.Message);
    }

    /// <summary>The scene stands: the player and all others there hear of each other.</summary>
    void Arrive(Player player)
    {
        // Set before the loop, so that living players find themselves in Everyone and get their
        // own Appearance. The Tell below then leaves them out.
        player.IsThere = true;
        foreach (var other in Everyone.Where(other => other.Scene == player.Scene && other.IsAlive))
        {
            server.Send(player.Session, Appearance(other).Message);
            // The way follows the Appearance it belongs to; those who stand still need none.
            if (other.Way.Count > 0)
                server.Send(player.Session, WayOf(other).Message);
        }

        Tell(player, Appearance(player).Message, except: player);
        SendClock(player);
        SendSigns(player);
        // The goal depends on the scene, so it is sent anew on each arrival.
        SendTask(player);
    }

    void SendClock(Player player)
    {
        var message = Begin(WorldMessage.Clock);
        message.Write((float)now);
        server.Send(player.Session, message.Message);
    }

    /// <summary>
    /// Reaches the scene the actor is in now, so it must run before the scene changes.
    /// </summary>
    void Vanish(Actor actor)
    {
        var message = Begin(WorldMessage.Vanish);
        message.Write(actor.Number);
        Tell(actor, message.Message);
    }

    void Walk(Player player, MessageReader fields)
    {
        // Of a longer way only the first 100 corners are read.
        var corners = new Vector2[Math.Min((int)fields.Read<byte>(), MostCorners)];
        foreach (ref var corner in corners.AsSpan())
        {
            corner = fields.Read<Vector2>();
            if (!float.IsFinite(corner.X) || !float.IsFinite(corner.Y))
                throw new InvalidDataException("A way leads nowhere.");
        }

        // Comes after reading, so a way with infinite or NaN corners raises an exception for the
        // fallen as well.
        if (!player.IsAlive)
            return;
        // Whoever stands on a doorstep and picks the gate itself as goal wants to go through:
        // without this they would have to step out first. The next tick then lets them travel.
        if (player.Doorstep is { } gate && corners is [.., var goal] && LeadsInto(gate, player, goal))
            player.Doorstep = null;
        player.Walk(corners);
        // The player's own client chose the way and needs no copy.
        Tell(player, WayOf(player).Message, except: player);
    }

    void Say(Player player, MessageReader fields) =>
        Tell(player, Speech(player, fields.ReadText(WorldFile.LongestSpeech)).Message);

    MessageWriter Speech(Actor speaker, ReadOnlySpan<byte> words)
    {
        var message = Begin(WorldMessage.Say);
        message.Write(speaker.Number);
        message.WriteText(Encoding.UTF8.GetBytes(speaker.Name), WorldFile.LongestName);
        message.WriteText(words, WorldFile.LongestSpeech);
        return message;
    }

    void Ride(Player player, bool isRiding)
    {
        if (!player.IsAlive)
            return;
        player.IsRiding = isRiding;
        var message = Begin(WorldMessage.Ride);
        message.Write(player.Number);
        message.Write(player.IsRiding ? (byte)1 : (byte)0);
        Tell(player, message.Message);
        // WayOf carries the speed, so clients get the one that holds after mounting or getting
        // off.
        if (player.Way.Count > 0)
            Tell(player, WayOf(player).Message);
    }

    void Tick()
    {
        // Measured from the start and not from the last call, so rounding errors do not add up.
        var seconds = (float)(clock.GetElapsedTime(start).TotalSeconds - now);
        // Time too short for a step is not lost: with calls every 0.03 seconds the first is
        // skipped and the second advances by 0.06.
        if (seconds < 0.05f)
            return;
        now += seconds;
        foreach (var player in players.Values.Where(static player => player.IsThere))
        {
            player.Advance(seconds);
            var gate = GateAt(player);
            // Having left the gate, or got into another, the player can be taken by a gate again.
            if (gate != player.Doorstep)
                player.Doorstep = null;
            // Rising comes before travelling, so a player due to rise in a gate goes to the start
            // of the same scene.
            if (!player.IsAlive && now >= player.RisesAt)
                Rise(player);
            else if (gate != null && player.Doorstep == null)
                Travel(player, gate.Scene);
            else
                LookAround(player);
            Heal(player);
        }

        // Monsters come after the players, so they chase them to where this tick has brought them.
        foreach (var monster in monsters)
            Live(monster, seconds);
        if (now < nextSave)
            return;
        nextSave = now + SavePause;
        store.Put(players.Values);
    }

    /// <summary>
    /// The first gate less than 2 away, or null.
    /// </summary>
    Gate? GateAt(Player player) => Array.Find(file.Scenes[player.Scene].Gates, gate => gate.Holds(player.Place));

    /// <summary>Who is sent to a gate comes as near to its middle as one can get.</summary>
    bool LeadsInto(Gate gate, Player player, Vector2 goal) =>
        ways[player.Scene].Find(player.Place, new Vector2(gate.X, gate.Z)) is [.., var end]
        && Vector2.Distance(goal, end) < 0.1f;

    /// <summary>
    /// The order matters: Vanish still goes to the old scene, PutAtStart changes it, and SendPlace
    /// then names the new one.
    /// </summary>
    void Travel(Player player, string scene)
    {
        Vanish(player);
        PutAtStart(player, scene);
        SendPlace(player);
    }

    MessageWriter Begin(WorldMessage message) => server.Begin((int)message);

    /// <summary>All players in the actor's scene.</summary>
    void Tell(Actor actor, ReadOnlySpan<byte> message, Player? except = null)
    {
        foreach (var player in players.Values)
            if (player.IsThere && player.Scene == actor.Scene && player != except)
                server.Send(player.Session, message);
    }

    MessageWriter Appearance(Actor actor)
    {
        var message = Begin(WorldMessage.Appear);
        message.Write(actor.Number);
        // Players are OtherRole even in the message about themselves.
        message.Write((byte)(actor is Monster monster ? monster.IsVillager ? EntityKind.NPC : EntityKind.Monster
            : EntityKind.OtherRole));
        message.WriteText(Encoding.UTF8.GetBytes(actor.Model), WorldFile.LongestKey);
        message.WriteText(Encoding.UTF8.GetBytes(actor.Name), WorldFile.LongestName);
        message.Write(actor.Place);
        message.Write((ushort)actor.Health);
        message.Write((ushort)actor.FullHealth);
        message.Write(actor is Player { IsRiding: true } ? (byte)1 : (byte)0);
        return message;
    }

    /// <summary>
    /// An empty way is sent too, with a count of 0, and so tells that the actor stands.
    /// </summary>
    MessageWriter WayOf(Actor actor)
    {
        var message = Begin(WorldMessage.Walk);
        message.Write(actor.Number);
        message.Write(actor.Speed);
        message.Write((byte)actor.Way.Count);
        foreach (var corner in actor.Way)
            message.Write(corner);
        return message;
    }
}
