/*
 * Turns a view-projection matrix into six planes and tests boxes and points against them. The four
 * side planes are stored by component, so that one vector expression handles them together, while
 * near and far are tested singly. RenderScene culls with Sees, and LampChoice fades lamps by
 * Depth.
 */
using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>The six planes around what a camera sees. Normals point inward.</summary>
internal readonly struct Frustum
{
    readonly Vector4 xs, ys, zs, offsets;
    readonly Vector4 sizeXs, sizeYs, sizeZs;
    readonly Vector4 nearPlane, farPlane;

    public Frustum(in Matrix viewProjection)
    {
        // Numerics multiplies row vectors, so clip coordinates come from the matrix's columns;
        // transposing lets Row read them.
        var m = Matrix.Transpose(viewProjection);
        var (x, y, z, w) = (Row(m, 0), Row(m, 1), Row(m, 2), Row(m, 3));
        // Inside means -w <= x <= w, and the same for y, so each of these four must be at least 0.
        var sides = Matrix.Transpose(FromRows(w + x, w - x, w + y, w - y));
        (xs, ys, zs, offsets) = (Row(sides, 0), Row(sides, 1), Row(sides, 2), Row(sides, 3));
        (sizeXs, sizeYs, sizeZs) = (Vector4.Abs(xs), Vector4.Abs(ys), Vector4.Abs(zs));
        (nearPlane, farPlane) = (w + z, w - z);
    }

    public bool Sees(Vector3 centre, Vector3 extents)
    {
        // Adds the box's reach along each normal, which gives its farthest inward corner. Normal
        // (1, 0, 0), offset 5, centre -6 and extent 2 give 1: seen. The planes' scale does not
        // matter, as only the sign counts.
        var distances = xs * centre.X + ys * centre.Y + zs * centre.Z + offsets
            + sizeXs * extents.X + sizeYs * extents.Y + sizeZs * extents.Z;
        return Vector4.GreaterThanOrEqualAll(distances, Vector4.Zero)
            && IsInside(nearPlane, centre, extents)
            && IsInside(farPlane, centre, extents);
    }

    /// <summary>Metres to the nearest plane, less than 0 outside.</summary>
    public float Depth(Vector3 point)
    {
        // The planes are not of unit length, so dividing by the normals' lengths makes these
        // metres.
        var sides = (xs * point.X + ys * point.Y + zs * point.Z + offsets) / Vector4.SquareRoot(xs * xs + ys * ys + zs * zs);
        return Math.Min(
            Math.Min(Math.Min(sides.X, sides.Y), Math.Min(sides.Z, sides.W)),
            Math.Min(Depth(nearPlane, point), Depth(farPlane, point)));
    }

    static float Depth(Vector4 plane, Vector3 point) =>
        Vector4.Dot(plane, new Vector4(point, 1)) / new Vector3(plane.X, plane.Y, plane.Z).Length();

    static bool IsInside(Vector4 plane, Vector3 centre, Vector3 extents)
    {
        var normal = new Vector3(plane.X, plane.Y, plane.Z);
        return Vector3.Dot(normal, centre) + plane.W + Vector3.Dot(Vector3.Abs(normal), extents) >= 0;
    }

    static Vector4 Row(in Matrix matrix, int row) => new(matrix[row, 0], matrix[row, 1], matrix[row, 2], matrix[row, 3]);

    static Matrix FromRows(Vector4 a, Vector4 b, Vector4 c, Vector4 d) => new(
        a.X, a.Y, a.Z, a.W, b.X, b.Y, b.Z, b.W, c.X, c.Y, c.Z, c.W, d.X, d.Y, d.Z, d.W);
}
