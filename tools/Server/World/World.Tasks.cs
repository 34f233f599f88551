/*
 * Leads each player through the tasks of world.json in their order. Player.Task is the index of
 * the current one; TaskDone is null until its giver has been spoken to, then counts up to
 * task.Count. Talk begins and rewards a task, while CountBeaten, called from Strike, and
 * LookAround, called from Tick, move the count. SendTask reports each change with a goal to walk
 * to, which WaysFrom finds by searching the gates.
 */
using System.Numerics;
using System.Text;

namespace Kelmo.Server;

public sealed partial class World
{
    /// <summary>As near as one must come to a place that a task names.</summary>
    const float Arrival = 3;

    /// <summary>All later tasks wait for the first that nobody can do.</summary>
    void NameHopelessTask()
    {
        var scene = file.FirstScene;
        // Follows the path of a player: each task is heard of where the giver of the one before
        // gave the reward. It only warns, and the server runs on.
        foreach (var task in file.Tasks ?? [])
        {
            if (ObstacleTo(task, scene) is { } obstacle)
            {
                Console.Error.WriteLine($"world.json: players get no further than the task \"{task.Title}\": {obstacle}");
                return;
            }

            // Not null here: ObstacleTo has found a villager with this model, and GiverOf returns
            // one from any scene.
            scene = GiverOf(task, task.Scene)!.Scene;
        }
    }

    /// <param name="scene">Where players hear of it.</param>
    string? ObstacleTo(WorldTask task, string scene)
    {
        if (GiverOf(task, scene) is not { } giver)
            return $"no villager has the model \"{task.From}\"";
        if (task.Beat != null && !monsters.Exists(monster => !monster.IsVillager && IsWanted(monster, task)))
            return $"nobody who can be beaten in {task.Scene} has the model \"{task.Beat}\"";
        // Gates lead one way, so three stretches are tested: to the giver, on to the task's scene,
        // and from there to the giver nearest to it.
        return GapBetween(scene, giver.Scene) ?? GapBetween(giver.Scene, task.Scene)
            ?? GapBetween(task.Scene, GiverOf(task, task.Scene)!.Scene);
    }

    /// <summary>
    /// WaysFrom holds its own starting scene too, so a scene has no gap to itself.
    /// </summary>
    string? GapBetween(string scene, string other) =>
        WaysFrom(scene).ContainsKey(other) ? null : $"no gate leads from {scene} to {other}";

    static bool IsWanted(Actor victim, WorldTask task) => task.Beat == victim.Model && task.Scene == victim.Scene;

    /// <summary>Of several the nearest.</summary>
    Monster? GiverOf(WorldTask task, string scene)
    {
        // Villagers out of reach rank last but can still be returned; null means that no villager
        // has the model.
        var reached = WaysFrom(scene);
        return monsters.Where(monster => monster.IsVillager && monster.Model == task.From)
            .MinBy(villager => reached.TryGetValue(villager.Scene, out var way) ? way.Gates : int.MaxValue);
    }

    void Talk(Player player, MessageReader fields)
    {
        var number = fields.Read<uint>();
        if (monsters.Find(monster => monster.Number == number) is not { IsVillager: true } villager
            || villager.Scene != player.Scene)
            return;
        // Answer may begin or reward a task on the way, even though it reads like a lookup. A
        // villager without words stays silent.
        if (Answer(player, villager) is { } words)
            server.Send(player.Session, Speech(villager, Encoding.UTF8.GetBytes(words)).Message);
    }

    string? Answer(Player player, Monster villager)
    {
        if (TaskOf(player) is not { } task || task.From != villager.Model)
            return villager.Says;
        // Null is not >= anything, so a task not yet begun falls through. With a Count of 3: null
        // becomes 0 and brings Ask, 2 brings Ask again, 3 brings the reward and Thanks.
        if (player.TaskDone >= task.Count)
        {
            Reward(player, task);
            return task.Thanks;
        }

        if (player.TaskDone == null)
        {
            player.TaskDone = 0;
            SendTask(player);
        }

        return task.Ask;
    }

    /// <summary>
    /// Both messages go out after the change, so that SendTask already points to the next giver.
    /// Gifts of 0 or less are skipped and leave no empty entry in the bag.
    /// </summary>
    void Reward(Player player, WorldTask task)
    {
        foreach (var (item, count) in task.Reward.Where(static gift => gift.Value > 0))
            Give(player, item, count);
        (player.Task, player.TaskDone) = (player.Task + 1, null);
        SendBag(player);
        SendTask(player);
    }

    /// <summary>
    /// Null as well when all are done: with 4 tasks, a Task of 4 lies past the end.
    /// </summary>
    WorldTask? TaskOf(Player player) => file.Tasks is { } tasks && player.Task < tasks.Length ? tasks[player.Task] : null;

    void CountBeaten(Player player, Actor victim)
    {
        if (TaskOf(player) is { } task && IsWanted(victim, task))
            CountDone(player, task);
    }

    /// <summary>
    /// Tick calls this again and again, so a Count above 1 is filled tick by tick while the player
    /// stays near.
    /// </summary>
    void LookAround(Player player)
    {
        if (TaskOf(player) is { Beat: null } task && task.Scene == player.Scene
            && Vector2.Distance(player.Place, new Vector2(task.X, task.Z)) < Arrival)
            CountDone(player, task);
    }

    void CountDone(Player player, WorldTask task)
    {
        // A null TaskDone ends here too: nothing counts before the giver has asked for it.
        if (player.TaskDone is not { } done || done >= task.Count)
            return;
        player.TaskDone = done + 1;
        // The finished count, such as 3 of 3, goes out first; the second message then sends the
        // player back to the giver.
        if (player.TaskDone == task.Count)
            SendTask(player, task.Title, task.Count, task.Count, null);
        SendTask(player);
    }

    /// <summary>Whoever has no open task is sent to the villager who has the next one, or thanks for this one.</summary>
    void SendTask(Player player)
    {
        // An empty title with 0 of 0 stands for no task left.
        if (TaskOf(player) is not { } task)
            SendTask(player, "", 0, 0, null);
        else if (player.TaskDone is { } done && done < task.Count)
            SendTask(player, task.Title, done, task.Count, WayTo(player, task.Scene, new Vector2(task.X, task.Z)));
        else if (GiverOf(task, player.Scene) is { } villager)
            SendTask(player, $"Talk to {villager.Name}", 0, 0, WayTo(player, villager.Scene, villager.Home));
    }

    /// <summary>
    /// The vector is written even without a goal, so the message keeps one layout; the byte before
    /// it tells whether it counts.
    /// </summary>
    void SendTask(Player player, string title, int done, int count, Vector2? goal)
    {
        var message = Begin(WorldMessage.Task);
        message.WriteText(Encoding.UTF8.GetBytes(title), WorldFile.LongestTitle);
        message.Write((byte)done);
        message.Write((byte)count);
        message.Write(goal == null ? (byte)0 : (byte)1);
        message.Write(goal ?? default);
        server.Send(player.Session, message.Message);
    }

    /// <summary>The place, or the gate that leads towards its scene.</summary>
    Vector2? WayTo(Player player, string scene, Vector2 place) => scene == player.Scene ? place
        : WaysFrom(player.Scene).GetValueOrDefault(scene).First is { } gate ? new Vector2(gate.X, gate.Z)
        : null;

    /// <summary>The scenes that one can get to, with the first gate on the way there and how many there are at least.</summary>
    Dictionary<string, (Gate? First, int Gates)> WaysFrom(string scene)
    {
        // A breadth-first search: TryAdd keeps the first way found, which has the fewest gates,
        // and ends circles. If gate g leads from A to B and another from B to C, C gets (g, 2), as
        // later scenes inherit the first gate.
        var reached = new Dictionary<string, (Gate? First, int Gates)> { [scene] = (null, 0) };
        var next = new Queue<string>([scene]);
        while (next.TryDequeue(out var here))
            foreach (var gate in file.Scenes[here].Gates)
                if (reached.TryAdd(gate.Scene, (reached[here].First ?? gate, reached[here].Gates + 1)))
                    next.Enqueue(gate.Scene);
        return reached;
    }

    /// <summary>
    /// One message for each gate; a gate without a sign gets an empty text.
    /// </summary>
    void SendSigns(Player player)
    {
        foreach (var gate in file.Scenes[player.Scene].Gates)
        {
            var message = Begin(WorldMessage.Sign);
            message.WriteText(Encoding.UTF8.GetBytes(gate.Sign ?? ""), WorldFile.LongestSign);
            message.Write(new Vector2(gate.X, gate.Z));
            server.Send(player.Session, message.Message);
        }
    }
}
