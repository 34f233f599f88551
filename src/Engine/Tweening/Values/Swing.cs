using System.Numerics;

namespace Kelmo.Engine;

/// <summary>One stretch of <see cref="Swings"/>, and how long it has been going on.</summary>
internal readonly record struct Swing(Vector4 From, Vector4 To, double Time, double Duration)
{
    public Vector4 Between(float fraction) => fraction == 1 ? To : From + (To - From) * fraction;
}
