/*
 * Lets NarrowPhase treat a triangle as a convex shape by naming its farthest corner, in whatever
 * space the corners are given.
 */
using System.Numerics;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Kelmo.Engine;

/// <summary>One triangle as the library's tests want it.</summary>
internal readonly struct TriangleSupport(Triangle triangle) : ISupportMappable
{
    readonly Triangle triangle = triangle;

    public void SupportMap(in JVector direction, out JVector result)
    {
        var (a, b, c) = (
            Vector3.Dot(triangle.A, direction), Vector3.Dot(triangle.B, direction), Vector3.Dot(triangle.C, direction));
        // On a tie the earlier corner wins: 2, 2 and 1 give A.
        result = a >= b && a >= c ? triangle.A : b >= c ? triangle.B : triangle.C;
    }

    public void GetCenter(out JVector point) => point = (triangle.A + triangle.B + triangle.C) / 3;
}
