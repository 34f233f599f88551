using System.Numerics;

namespace Kelmo.Server;

internal sealed class Player(GameSession session, string name) : Actor(session.Connection, "hero", name, MostHealth)
{
    public const int MostHealth = 100;

    const float Running = 5;
    const float Riding = 8;

    public GameSession Session => session;

    /// <summary>False while the client still loads the scene.</summary>
    public bool IsThere { get; set; }

    /// <summary>
    /// The gate in which the player has arrived. It waits until he has left it, or is sent into it: else two such gates would
    /// send him back and forth.
    /// </summary>
    public Gate? Doorstep { get; set; }

    /// <summary>In seconds of the world, like <see cref="Actor.NextStrike"/>.</summary>
    public double NextSkill { get; set; }

    public SortedDictionary<string, int> Bag { get; private set; } = new() { ["coin"] = 5, ["flowers"] = 1, ["potion"] = 3 };

    public bool IsRiding
    {
        get;
        set
        {
            field = value;
            Speed = value ? Riding : Running;
        }
    }

    /// <summary>How many tasks of the world lie behind the player.</summary>
    public int Task { get; set; }

    /// <summary>How often the present task is done; null until somebody has asked for it.</summary>
    public int? TaskDone { get; set; }

    /// <summary>What is kept until the player comes back. It stays as it is now.</summary>
    public SavedPlayer Save() => new(Scene, Place.X, Place.Y, Health, IsRiding, new(Bag), Task, TaskDone);

    public void Restore(SavedPlayer saved)
    {
        (Scene, Place, IsRiding) = (saved.Scene, new Vector2(saved.X, saved.Z), saved.IsRiding);
        Bag = new(saved.Bag.Where(static item => item.Value > 0).ToDictionary());
        (Task, TaskDone) = (saved.Task, saved.TaskDone);
        Health = saved.Health > 0 ? Math.Min(saved.Health, MostHealth) : MostHealth;
    }
}
