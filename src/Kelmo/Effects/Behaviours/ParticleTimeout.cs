using Kelmo.Engine;

namespace Kelmo;

/// <summary>Gives an effect a play time of its own, whatever its parts need and however fast it plays.</summary>
public sealed class ParticleTimeout : ScriptComponent
{
    /// <summary>Seconds; below 0 there is none.</summary>
    public float Timeout = -1;
}
