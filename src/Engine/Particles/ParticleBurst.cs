namespace Kelmo.Engine;

/// <summary>Particles that come all at once.</summary>
public struct ParticleBurst(float time, int count)
{
    /// <summary>Seconds from the start of a round.</summary>
    public float Time = time;

    public int Count = count;
}
