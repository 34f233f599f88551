using System.Numerics;

namespace Kelmo.Server;

/// <summary>Also a villager: one who cannot be hurt.</summary>
internal sealed class Monster : Actor
{
    const float Strolling = 1.2f;
    const float Chasing = 3.2f;

    readonly Resident resident;

    public Monster(uint number, string scene, Resident resident)
        : base(number, resident.Model, resident.Name, resident.Health)
    {
        this.resident = resident;
        (Scene, Place, Speed) = (scene, Home, Strolling);
    }

    public Vector2 Home => new(resident.X, resident.Z);

    public bool IsVillager => resident.Health == 0;

    public string? Says => resident.Says;

    public Player? Enemy
    {
        get;
        set
        {
            field = value;
            Speed = value == null ? Strolling : Chasing;
        }
    }

    public double NextStroll { get; set; }

    /// <summary>Everybody who has struck it since it last was at peace.</summary>
    public HashSet<Player> Strikers { get; } = [];

    /// <summary>Somewhere around home.</summary>
    public Vector2 NextPlace()
    {
        var (sin, cos) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
        return Home + new Vector2(cos, sin) * resident.Range * Random.Shared.NextSingle();
    }

    /// <summary>It gives up chasing there.</summary>
    public bool IsFarFromHome => Vector2.Distance(Place, Home) > resident.Range * 2 + 2;
}
