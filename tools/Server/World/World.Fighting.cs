/*
 * Settles blows, wounds, loot and the conduct of monsters. A player's Strike provokes the victim
 * and wounds it through Hurt; if it falls, its strikers get loot and task progress. Tick calls
 * Live for each monster, which chases its enemy or strolls, and Chase strikes back through the
 * same Hurt. Deadlines such as NextStrike, NextStroll, NextHealing and RisesAt are all seconds on
 * the shared clock "now".
 */
using System.Numerics;
using System.Text;

namespace Kelmo.Server;

public sealed partial class World
{
    /// <summary>
    /// A player's blow lands up to here; a monster first closes in to 0.7 of it, which is 2.1.
    /// </summary>
    const float Reach = 3;
    const double StrikePause = 0.6;
    const double SkillRest = 4.5;
    const double MonsterPause = 1.6;
    const double PlayerRest = 4;
    const double MonsterRest = 12;
    const int Potion = 40;

    /// <summary>Monsters stand so long from their blow on, also when it has felled the enemy.</summary>
    const double MonsterBlow = 0.5;

    /// <summary>Wounds begin to close so long after the last blow, and go on every second.</summary>
    const double HealingRest = 6;
    const int Healing = 3;

    /// <summary>
    /// Next leaves out its upper bound, hence the + 1: Roll(1, 3) gives 1, 2 or 3.
    /// </summary>
    static int Roll(int least, int most) => Random.Shared.Next(least, most + 1);

    /// <summary>Who stands too far away, or strikes again too soon, misses without a word. Riders get off to strike.</summary>
    void Strike(Player player, MessageReader fields)
    {
        var number = fields.Read<uint>();
        var hasSkill = fields.Read<byte>() != 0;
        if (monsters.Find(monster => monster.Number == number) is not { IsVillager: false } victim
            || !player.IsAlive || !victim.IsAlive || victim.Scene != player.Scene
            || Vector2.Distance(victim.Place, player.Place) > Reach || now < player.NextStrike
            || (hasSkill && now < player.NextSkill))
            return;
        if (player.IsRiding)
            Ride(player, false);
        // A skill blow starts both rests: struck at 10, the next plain blow may come at 10.6, the
        // next skill at 14.5.
        player.NextStrike = now + StrikePause;
        if (hasSkill)
            player.NextSkill = now + SkillRest;
        Provoke(victim, player);
        victim.Strikers.Add(player);
        Hurt(player, victim, hasSkill ? Roll(18, 26) : Roll(8, 13), hasSkill);
        if (victim.IsAlive)
            return;
        victim.RisesAt = now + MonsterRest;
        // Everyone who struck since it was last calm gets full loot, not just the one who felled
        // it.
        foreach (var striker in victim.Strikers.Where(striker => IsNear(striker, victim)))
        {
            Loot(striker);
            CountBeaten(striker, victim);
        }

        // Comes after the loop, because it empties the Strikers that the loop reads.
        CalmDown(victim);
    }

    /// <summary>It breaks off its stroll.</summary>
    void Provoke(Monster monster, Player enemy)
    {
        // Only the first blow halts it. With no pause, Chase may choose a way on the next tick; a
        // later striker becomes the enemy without stopping a chase under way.
        if (monster.Enemy == null)
            Go(monster, [], pause: 0);
        monster.Enemy = enemy;
    }

    /// <summary>The fallen count as well: they have fought.</summary>
    bool IsNear(Player player, Monster monster) =>
        player.IsThere && player.Scene == monster.Scene && players.ContainsKey(player.Number);

    static void CalmDown(Monster monster)
    {
        monster.Enemy = null;
        monster.Strikers.Clear();
    }

    void Loot(Player player)
    {
        Give(player, "coin", Roll(1, 5));
        Give(player, Roll(1, 3) == 1 ? "potion" : "toadstool", 1);
        // Next gives null once the bag holds every find, and then nothing is added.
        if (file.Finds?.Next(player.Bag) is { } find)
            Give(player, find, 1);
        SendBag(player);
    }

    void Hurt(Actor striker, Actor victim, int damage, bool hasSkill)
    {
        // Stopping at 0 keeps the cast to ushort below from wrapping: 5 health less 8 damage gives
        // 0, while the message still tells of 8.
        victim.Health = Math.Max(0, victim.Health - damage);
        victim.NextHealing = now + HealingRest;
        if (!victim.IsAlive)
            victim.Walk();
        var message = Begin(WorldMessage.Strike);
        message.Write(striker.Number);
        message.Write(victim.Number);
        message.Write(hasSkill ? (byte)1 : (byte)0);
        message.Write((ushort)damage);
        message.Write((ushort)victim.Health);
        Tell(victim, message.Message);
    }

    /// <summary>
    /// The scene stays the same, so the client needs no Enter message and IsThere stays true; a new
    /// Appearance is enough.
    /// </summary>
    void Rise(Player player)
    {
        player.Health = player.FullHealth;
        PutAtStart(player, player.Scene);
        Tell(player, Appearance(player).Message);
    }

    void Live(Monster monster, float seconds)
    {
        if (!monster.IsAlive)
        {
            if (now < monster.RisesAt)
                return;
            (monster.Health, monster.Place) = (monster.FullHealth, monster.Home);
            // Arrive leaves out the fallen, so some players there may not have heard of it yet.
            Tell(monster, Appearance(monster).Message);
        }

        // Moves first, so that Chase measures from where the monster stands now.
        monster.Advance(seconds);
        Heal(monster);
        if (monster.Enemy is { } enemy)
            Chase(monster, enemy);
        else if (now >= monster.NextStroll)
            Go(monster, monster.NextPlace(), pause: Roll(4, 9));
    }

    void Chase(Monster monster, Player enemy)
    {
        if (!enemy.IsAlive || !enemy.IsThere || enemy.Scene != monster.Scene || !players.ContainsKey(enemy.Number)
            || monster.IsFarFromHome)
        {
            // NextStroll still holds the stand after its last blow, so it turns home only when
            // that is over.
            if (now < monster.NextStroll)
                return;
            CalmDown(monster);
            Go(monster, monster.Home, pause: 3);
            return;
        }

        var distance = enemy.Place - monster.Place;
        if (distance.Length() > Reach * 0.7f)
        {
            // The way is chosen anew every 0.4 seconds at most and ends 1.4 short of the enemy:
            // from 5 away it walks 3.6. Normalize gets no zero vector, as the distance is above
            // 2.1 here.
            if (now >= monster.NextStroll)
                Go(monster, enemy.Place - Vector2.Normalize(distance) * 1.4f, pause: 0.4);
        }
        else if (now >= monster.NextStrike)
        {
            monster.NextStrike = now + MonsterPause;
            Go(monster, [], pause: MonsterBlow);
            Hurt(monster, enemy, Roll(3, 8), hasSkill: false);
            // Set directly, since Ride does nothing for the fallen. Tick raises the player once
            // RisesAt has passed.
            if (!enemy.IsAlive)
                (enemy.IsRiding, enemy.RisesAt) = (false, now + PlayerRest);
        }
    }

    void Go(Monster monster, Vector2 place, double pause) =>
        Go(monster, ways[monster.Scene].Find(monster.Place, place), pause);

    /// <summary>Without a way it stands.</summary>
    void Go(Monster monster, Vector2[] way, double pause)
    {
        // Counts from setting out, not from arrival. Strolls, chases and the stand after a blow
        // share this one deadline.
        monster.NextStroll = now + pause;
        monster.Walk(way);
        Tell(monster, WayOf(monster).Message);
    }

    void Use(Player player, MessageReader fields)
    {
        var item = Text(fields.ReadText(16));
        // At full health nothing is used up. Bread heals as much as a potion.
        if (item is not ("potion" or "bread") || !player.IsAlive || player.Health == player.FullHealth
            || !player.Bag.TryGetValue(item, out var count))
            return;
        // Used-up items leave the bag altogether, because this method and Finds.Next go by whether
        // the key is there.
        player.Bag[item] = count - 1;
        if (count == 1)
            player.Bag.Remove(item);
        SendBag(player);
        Recover(player, Potion, isPotion: true);
    }

    void Heal(Actor actor)
    {
        if (now < actor.NextHealing || !actor.IsAlive || actor.Health == actor.FullHealth)
            return;
        // Hurt puts this off by six seconds: after a blow at 10 the first 3 points come at 16, the
        // next at 17.
        actor.NextHealing = now + 1;
        Recover(actor, Healing, isPotion: false);
    }

    void Recover(Actor actor, int health, bool isPotion)
    {
        actor.Health = Math.Min(actor.FullHealth, actor.Health + health);
        var message = Begin(WorldMessage.Recover);
        message.Write(actor.Number);
        message.Write((ushort)actor.Health);
        message.Write(isPotion ? (byte)1 : (byte)0);
        Tell(actor, message.Message);
    }

    /// <summary>
    /// An item not yet in the bag counts as 0. The cap is the most that the ushort in SendBag can
    /// hold.
    /// </summary>
    static void Give(Player player, string item, int count) =>
        player.Bag[item] = Math.Min(ushort.MaxValue, player.Bag.GetValueOrDefault(item) + count);

    void SendBag(Player player)
    {
        var message = Begin(WorldMessage.Bag);
        message.Write((byte)player.Bag.Count);
        foreach (var (item, count) in player.Bag)
        {
            message.WriteText(Encoding.UTF8.GetBytes(item), WorldFile.LongestKey);
            message.Write((ushort)count);
        }

        server.Send(player.Session, message.Message);
    }
}
