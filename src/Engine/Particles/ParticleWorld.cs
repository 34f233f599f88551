namespace Kelmo.Engine;

/// <summary>All particle systems on active objects.</summary>
internal sealed class ParticleWorld
{
    /// <summary>Of all systems together: no file may want all memory, nor frames that never end.</summary>
    const int Most = 500_000;

    readonly List<ParticleSystem> systems = [];
    int room = Most;

    public int LiveCount
    {
        get
        {
            var count = 0;
            foreach (var system in systems)
                count += system.Count;
            return count;
        }
    }

    public void Add(ParticleSystem system) => systems.Add(system);

    public void Remove(ParticleSystem system) => systems.Remove(system);

    /// <summary>How many of so many new particles may come.</summary>
    public int Take(int count)
    {
        count = Math.Min(count, room);
        room -= count;
        return count;
    }

    /// <summary>No foreign code runs here, so the list stays as it is.</summary>
    public void Advance()
    {
        room = Math.Max(0, Most - LiveCount);
        var clock = Runtime.Current.Clock;
        foreach (var system in systems)
            system.Advance(clock.FrameTime, clock.MaxParticleStep);
    }
}
