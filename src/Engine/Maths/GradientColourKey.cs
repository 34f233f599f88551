/*
 * Pairs a colour with the time at which Gradient reaches it.
 */
namespace Kelmo.Engine;

public struct GradientColourKey(Colour colour, float time)
{
    public Colour Colour = colour;
    public float Time = time;
}
