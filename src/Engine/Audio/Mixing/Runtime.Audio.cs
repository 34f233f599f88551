/*
 * Gives each runtime its own audio system, created with it.
 */
namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    public AudioSystem Audio { get; } = new();
}
