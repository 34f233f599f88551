/*
 * Holds three corners and the geometry that the mesh queries build on: bounds, normal, transform
 * and nearest point. The order of the corners decides which side is the front, so code that
 * reorders them turns the triangle over.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Seen from its front, the corners run clockwise.</summary>
internal readonly struct Triangle(Vector3 a, Vector3 b, Vector3 c)
{
    public readonly Vector3 A = a, B = b, C = c;

    public Vector3 Min => Vector3.Min(A, Vector3.Min(B, C));

    public Vector3 Max => Vector3.Max(A, Vector3.Max(B, C));

    public Vector3 Normal => Maths.SafeNormalize(Vector3.Cross(B - A, C - A));

    /// <summary>Finite, and with an area.</summary>
    public bool IsUsable => Vector3.Cross(B - A, C - A).LengthSquared() is > 0 and < float.PositiveInfinity;

    /// <summary>
    /// Compares bounding boxes, not the triangle itself, so a box near a slanted face may pass.
    /// Touching borders count.
    /// </summary>
    public bool Touches(Vector3 min, Vector3 max)
    {
        var common = Vector3.Min(Max, max) - Vector3.Max(Min, min);
        return common.X >= 0 && common.Y >= 0 && common.Z >= 0;
    }

    public Triangle Transformed(in System.Numerics.Matrix4x4 matrix, bool isMirrored)
    {
        var (a, b, c) = (Vector3.Transform(A, matrix), Vector3.Transform(B, matrix), Vector3.Transform(C, matrix));
        // A mirroring matrix reverses the winding; swapping B and C restores it.
        return isMirrored ? new Triangle(a, c, b) : new Triangle(a, b, c);
    }

    public Vector3 ClosestPoint(Vector3 point)
    {
        var normal = Vector3.Cross(B - A, C - A);
        // Drops the point onto the plane. The division needs a triangle with an area, as IsUsable
        // demands.
        var inPlane = point - normal * (Vector3.Dot(point - A, normal) / normal.LengthSquared());
        if (IsInside(A, B) && IsInside(B, C) && IsInside(C, A))
            return inPlane;
        var (onA, onB, onC) = (OnEdge(A, B, point), OnEdge(B, C, point), OnEdge(C, A, point));
        var nearest = Vector3.DistanceSquared(onA, point) <= Vector3.DistanceSquared(onB, point) ? onA : onB;
        return Vector3.DistanceSquared(nearest, point) <= Vector3.DistanceSquared(onC, point) ? nearest : onC;

        bool IsInside(Vector3 from, Vector3 to) => Vector3.Dot(Vector3.Cross(to - from, inPlane - from), normal) >= 0;
    }

    static Vector3 OnEdge(Vector3 from, Vector3 to, Vector3 point)
    {
        var edge = to - from;
        // The clamp keeps the result between the ends: for an edge from (0, 0, 0) to (2, 0, 0),
        // the point (3, 1, 0) gives 6 / 4 = 1.5, cut to 1, hence (2, 0, 0).
        return from + edge * Math.Clamp(Vector3.Dot(point - from, edge) / edge.LengthSquared(), 0, 1);
    }
}
