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

    /// <summary>What is kept until the player comes back.</summary>
    public SavedPlayer Save() => new(Scene, Place.X, Place.Y, Health, IsRiding, Bag);

    public void Restore(SavedPlayer saved)
    {
        (Scene, Place, IsRiding, Bag) = (saved.Scene, new Vector2(saved.X, saved.Z), saved.IsRiding, saved.Bag);
        Health = saved.Health > 0 ? Math.Min(saved.Health, MostHealth) : MostHealth;
    }
}
