using System.Numerics;

namespace Kelmo.Engine;

/// <summary>All points p with normal * p + distance = 0.</summary>
public struct Plane(Vector3 normal, float distance)
{
    public Vector3 Normal = normal;
    public float Distance = distance;

    public static Plane Through(Vector3 point, Vector3 normal)
    {
        var unit = Maths.SafeNormalize(normal);
        return new Plane(unit, -Vector3.Dot(unit, point));
    }

    /// <summary>Positive on the side to which the normal points.</summary>
    public readonly float DistanceTo(Vector3 point) => Vector3.Dot(Normal, point) + Distance;

    public readonly bool RayCast(Ray ray, out float distance)
    {
        var speed = Vector3.Dot(Normal, ray.Direction);
        distance = speed == 0 ? 0 : -DistanceTo(ray.Origin) / speed;
        return distance > 0;
    }

    public override readonly string ToString() => $"Normal: {Normal}, distance: {Distance}";
}
