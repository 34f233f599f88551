/*
 * Pairs an alpha with the time at which Gradient reaches it.
 */
namespace Kelmo.Engine;

public struct GradientAlphaKey(float alpha, float time)
{
    public float Alpha = alpha;
    public float Time = time;
}
