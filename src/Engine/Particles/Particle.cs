using System.Numerics;

namespace Kelmo.Engine;

/// <summary>One living particle. Everything may be changed while it lives.</summary>
public struct Particle
{
    /// <summary>In the space of its system.</summary>
    public Vector3 Position;

    /// <summary>Metres a second, in the same space.</summary>
    public Vector3 Velocity;

    public float Size;
    public Colour32 Colour;

    /// <summary>Seconds that it lives in all.</summary>
    public float Lifetime;

    /// <summary>Seconds that it has left; at 0 it is gone.</summary>
    public float Remaining;
}
