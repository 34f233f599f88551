/*
 * Adds hops to the Y that VectorTweener computes, each a parabola over an equal share of the time.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Moves evenly to the end and hops on the way.</summary>
internal sealed class JumpTweener : VectorTweener
{
    public float Height { get; set; }

    public int Jumps { get; set; }

    private protected override Vector4 At(double time, int loopsBefore)
    {
        var value = base.At(time, loopsBefore);
        var fraction = Duration > 0 ? time / Duration : 1;
        var jump = fraction * Math.Max(Jumps, 1) % 1;
        // With 2 jumps at a quarter of the time, jump is 0.5 and adds the full Height.
        if (fraction is > 0 and < 1)
            value.Y += (float)(Height * 4 * jump * (1 - jump));
        return value;
    }
}
