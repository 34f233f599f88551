/*
 * Gives the runtime the particle world where active systems enlist.
 */
namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    public ParticleWorld Particles { get; } = new();
}
