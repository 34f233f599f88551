/*
 * Keeps an axis-aligned box as centre and half size, from which size and corners are computed on
 * each read. Around and both Encapsulate methods work on corners and turn them back through
 * MinMax. Contains rests on ClosestPoint, so points on the surface count as inside.
 */
using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>A box along the axes.</summary>
public struct Bounds(Vector3 centre, Vector3 size) : IEquatable<Bounds>
{
    public Vector3 Centre = centre;

    /// <summary>Half the size.</summary>
    public Vector3 Extents = size / 2;

    public Vector3 Size
    {
        readonly get => Extents * 2;
        set => Extents = value / 2;
    }

    public readonly Vector3 Min => Centre - Extents;

    public readonly Vector3 Max => Centre + Extents;

    public static Bounds MinMax(Vector3 min, Vector3 max) => new((min + max) / 2, max - min);

    /// <summary>
    /// No points give a box of size 0 at the origin.
    /// </summary>
    public static Bounds Around(ReadOnlySpan<Vector3> points)
    {
        if (points.IsEmpty)
            return default;
        var (min, max) = (points[0], points[0]);
        foreach (var point in points)
            (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
        return MinMax(min, max);
    }

    /// <summary>
    /// A default box already holds the origin: adding (4, 0, 0) to it gives centre x 2 and half
    /// size 2. Start from Around to enclose points alone.
    /// </summary>
    public void Encapsulate(Vector3 point) => this = MinMax(Vector3.Min(Min, point), Vector3.Max(Max, point));

    public void Encapsulate(Bounds other) => this = MinMax(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    public readonly bool Contains(Vector3 point) => ClosestPoint(point) == point;

    public readonly Vector3 ClosestPoint(Vector3 point) => Vector3.Min(Vector3.Max(point, Min), Max);

    /// <summary>Distance is 0 when the ray starts inside.</summary>
    public readonly bool RayCast(Ray ray, out float distance)
    {
        // Keeps the stretch of the ray that lies between the face pairs of all axes so far.
        // Starting near at 0 cuts off what lies behind the origin.
        float near = 0, far = float.PositiveInfinity;
        for (var axis = 0; axis < 3; axis++)
        {
            var offset = Centre[axis] - ray.Origin[axis];
            var speed = ray.Direction[axis];
            // Parallel to these faces the ray never crosses them: it runs between them all the way
            // or misses the box.
            if (speed == 0)
            {
                if (Math.Abs(offset) <= Extents[axis])
                    continue;
                distance = 0;
                return false;
            }

            var middle = offset / speed;
            // Abs puts entry before exit whichever way the ray runs. Offset 5, half size 1 and
            // speed 2 give 2.5 and 0.5, so it is inside from 2 to 3.
            var half = Math.Abs(Extents[axis] / speed);
            near = Math.Max(near, middle - half);
            far = Math.Min(far, middle + half);
        }

        distance = near <= far ? near : 0;
        return near <= far;
    }

    /// <summary>The smallest box around this one after the matrix has moved it.</summary>
    public readonly Bounds Transformed(in Matrix matrix)
    {
        // Each matrix row is where one axis goes; absolute values add up the furthest reach. A
        // unit cube turned 45 degrees about z grows from 0.5 to about 0.707 in x and y.
        var extents = Vector3.Abs(new Vector3(matrix.M11, matrix.M12, matrix.M13)) * Extents.X
            + Vector3.Abs(new Vector3(matrix.M21, matrix.M22, matrix.M23)) * Extents.Y
            + Vector3.Abs(new Vector3(matrix.M31, matrix.M32, matrix.M33)) * Extents.Z;
        return new Bounds { Centre = Vector3.Transform(Centre, matrix), Extents = extents };
    }

    public readonly bool Equals(Bounds other) => this == other;

    public override readonly bool Equals(object? other) => other is Bounds bounds && this == bounds;

    public override readonly int GetHashCode() => HashCode.Combine(Centre, Extents);

    public override readonly string ToString() => $"Centre: {Centre}, size: {Size}";

    public static bool operator ==(Bounds left, Bounds right) =>
        left.Centre == right.Centre && left.Extents == right.Extents;

    public static bool operator !=(Bounds left, Bounds right) => !(left == right);
}
