using System.Numerics;
using Jitter2;
using Jitter2.Collision;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Kelmo.Engine;

/// <summary>Contacts of bodies with the single triangles of a mesh.</summary>
internal sealed class MeshContacts(World world)
{
    /// <summary>Contacts that lean away from their triangle by less are as good as upright.</summary>
    const float Upright = 0.999f;

    /// <summary>How near to an edge a point counts as on it, as a share of the triangle.</summary>
    const float EdgeWidth = 0.01f;

    const float RidgeLean = 0.01f;

    readonly List<int> found = [];

    public void Find(ConvexPart part, MeshPart mesh)
    {
        if (part.RigidBody is not { MotionType: MotionType.Dynamic } body
            || mesh.Carrier is not { MotionType: not MotionType.Dynamic } carrier)
            return;
        found.Clear();
        mesh.Find(Bounds.MinMax(part.WorldBoundingBox.Min, part.WorldBoundingBox.Max), found);
        var centre = part.MiddleAt(body.Position, body.Orientation);
        foreach (var index in found)
        {
            var triangle = mesh.InWorld(index);
            var upright = triangle.Normal;

            if (upright == default)
                continue;

            // A body that is more than half through is on its way out of the other side.
            if (Vector3.Dot(centre - triangle.A, upright) < 0)
                continue;
            if (!NarrowPhase.MprEpa(
                new TriangleSupport(triangle), part,
                JQuaternion.Identity, body.Orientation, JVector.Zero, body.Position,
                out var onMesh, out var onBody, out var normal, out _))
                continue;
            var direction = Corrected(mesh, index, triangle, upright, normal, onMesh);
            JVector push = direction;
            var manifold = default(CollisionManifold);
            manifold.BuildManifold(
                new TriangleSupport(triangle), part,
                JQuaternion.Identity, body.Orientation, JVector.Zero, body.Position,
                onMesh, onBody, push);
            world.RegisterContact(mesh.FirstId + (ulong)index, part.ShapeId, carrier, body, push, ref manifold);
        }
    }

    /// <summary>
    /// A body that slides over a smooth floor must not catch on the edges inside it: there only the directions between
    /// the two triangles count.
    /// </summary>
    static Vector3 Corrected(
        MeshPart mesh, int index, in Triangle triangle, Vector3 upright, Vector3 normal, Vector3 point)
    {
        if (Vector3.Dot(normal, upright) > Upright)
            return normal;
        var edge = EdgeAt(triangle, point, upright);
        if (edge < 0)
            return upright;
        var neighbour = mesh.Tree.Edges.Across(index, edge);
        if (neighbour < 0)
            return normal;
        var other = mesh.InWorld(neighbour).Normal;
        var (from, to) = edge switch
        {
            0 => (triangle.A, triangle.B),
            1 => (triangle.B, triangle.C),
            _ => (triangle.C, triangle.A),
        };

        // The neighbour behind a ridge leans outward. On a flat floor and in a valley there is nothing to catch on.
        var outward = Vector3.Cross(to - from, upright);
        return Vector3.Dot(other, outward) > RidgeLean * outward.Length() && Vector3.Dot(normal, outward) >= 0
            && Vector3.Dot(normal, upright) >= Vector3.Dot(other, upright)
            ? normal
            : upright;
    }

    /// <summary>-1 inside.</summary>
    static int EdgeAt(in Triangle triangle, Vector3 point, Vector3 upright)
    {
        var height = Vector3.Dot(Vector3.Cross(triangle.B - triangle.A, triangle.C - triangle.A), upright);
        if (Share(triangle.A, triangle.B) < EdgeWidth)
            return 0;
        if (Share(triangle.B, triangle.C) < EdgeWidth)
            return 1;
        return Share(triangle.C, triangle.A) < EdgeWidth ? 2 : -1;

        float Share(Vector3 from, Vector3 to) => Vector3.Dot(Vector3.Cross(to - from, point - from), upright) / height;
    }
}
