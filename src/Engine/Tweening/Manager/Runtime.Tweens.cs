/*
 * Gives each Runtime one TweenSystem, created with it and never replaced.
 */
namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    public TweenSystem Tweens { get; } = new();
}
