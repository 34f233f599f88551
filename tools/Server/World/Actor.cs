using System.Numerics;

namespace Kelmo.Server;

/// <summary>Somebody in a scene.</summary>
internal class Actor(uint number, string model, string name, int fullHealth)
{
    readonly Queue<Vector2> way = [];

    public uint Number => number;

    public string Model => model;

    public string Name => name;

    public int FullHealth { get; } = fullHealth;

    public int Health { get; set; } = fullHealth;

    public string Scene { get; set; } = "";

    public Vector2 Place { get; set; }

    /// <summary>Metres a second.</summary>
    public float Speed { get; set; }

    /// <summary>In seconds of the world.</summary>
    public double NextStrike { get; set; }

    /// <summary>When the next wound closes a little.</summary>
    public double NextHealing { get; set; }

    /// <summary>When the dead stand up again.</summary>
    public double RisesAt { get; set; }

    public IReadOnlyCollection<Vector2> Way => way;

    /// <summary>Villagers have no health to lose.</summary>
    public bool IsAlive => Health > 0 || FullHealth == 0;

    public void Walk(params ReadOnlySpan<Vector2> corners)
    {
        way.Clear();
        foreach (var corner in corners)
            way.Enqueue(corner);
    }

    public void Advance(float seconds)
    {
        var length = Speed * seconds;
        while (length > 0 && way.TryPeek(out var corner))
        {
            var distance = Vector2.Distance(Place, corner);
            if (distance > length)
            {
                Place += (corner - Place) / distance * length;
                return;
            }

            (Place, length) = (way.Dequeue(), length - distance);
        }
    }
}
