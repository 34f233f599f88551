/*
 * Gives each Runtime its own AnimationSystem, made together with it.
 */
namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    public AnimationSystem Animations { get; } = new();
}
