using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A half line. The direction has length 1, or is zero.</summary>
public readonly struct Ray(Vector3 origin, Vector3 direction)
{
    public Vector3 Origin { get; } = origin;

    public Vector3 Direction { get; } = Maths.SafeNormalize(direction);

    public Vector3 PointAt(float distance) => Origin + Direction * distance;

    public override string ToString() => $"Origin: {Origin}, direction: {Direction}";
}
