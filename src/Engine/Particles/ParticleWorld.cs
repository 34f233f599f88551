namespace Kelmo.Engine;

/// <summary>All particle systems on active objects.</summary>
internal sealed class ParticleWorld
{
    readonly List<ParticleSystem> systems = [];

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

    /// <summary>No foreign code runs here, so the list stays as it is.</summary>
    public void Advance()
    {
        var clock = Runtime.Current.Clock;
        foreach (var system in systems)
            system.Advance(clock.FrameTime, clock.MaxParticleStep);
    }
}
