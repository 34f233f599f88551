/*
 * Answers the same queries as a convex part for a mesh, whose triangles lie in a TriangleTree in
 * mesh space. A query is carried into that space to find candidates there; the exact tests of
 * shapes then run on triangles brought back by InWorld. Put places the mesh at rest, while Move
 * also remembers where it came from, which Stops needs to judge a body's way relative to a moving
 * mesh. The static lists are shared by all meshes, so a query must finish with them before the
 * next one starts.
 */
using System.Numerics;
using Jitter2.Collision;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>A collider made of triangles that are solid from their front only.</summary>
internal sealed class MeshPart(Collider collider, TriangleTree tree) : IColliderPart
{
    // Queries run on the main thread, one after the other.
    static readonly List<int> Found = [];
    static readonly List<(float Enter, int Triangle)> OnTheWay = [];

    Matrix toWorld;
    Matrix toMesh;
    /// <summary>
    /// Same as toMesh after Put; after Move, the inverse of the placement before it.
    /// </summary>
    Matrix toMeshBefore;
    bool isMirrored;

    public Collider Collider => collider;

    public TriangleTree Tree => tree;

    public RigidBody? Carrier { get; set; }

    /// <summary>Names the triangles in contacts, from this number on, and after them the mesh as a whole.</summary>
    public ulong FirstId { get; } = Jitter2.World.RequestId(tree.Count + 1).Item1;

    public int SetIndex { get; set; } = -1;

    public int NodePtr { get; set; }

    public JVector Velocity => Carrier?.Velocity ?? JVector.Zero;

    public JBoundingBox WorldBoundingBox { get; private set; }

    public void Put(in Matrix world)
    {
        toWorld = world;
        toMesh = toMeshBefore = Maths.Invert(world);
        // A scale of (-1, 1, 1) has determinant -1 and reverses the order of corners, so InWorld
        // must swap two of them to keep the fronts in front.
        isMirrored = world.GetDeterminant() < 0;
        var bounds = tree.Bounds.Transformed(world);
        WorldBoundingBox = new JBoundingBox(bounds.Min, bounds.Max);
    }

    /// <summary>Takes the mesh there within a part of a step: see <see cref="Stops"/>.</summary>
    public void Move(in Matrix world)
    {
        // Put overwrites both, so they are saved first. The merged box spans the old and the new
        // place, so the search tree also finds bodies that the mesh passes on its way.
        var (before, box) = (toMesh, WorldBoundingBox);
        Put(world);
        (toMeshBefore, WorldBoundingBox) = (before, JBoundingBox.CreateMerged(box, WorldBoundingBox));
    }

    public Triangle InWorld(int triangle) => tree[triangle].Transformed(toWorld, isMirrored);

    public void Find(Bounds box, List<int> into) => tree.Find(box.Transformed(toMesh), into);

    public bool RayCast(Vector3 origin, Vector3 direction, bool hitsBacks, ref float distance, out Vector3 normal)
    {
        // The direction is not normalized in mesh space, so distances keep their meaning. With the
        // mesh scaled by 2, a hit 6 along (1, 0, 0) becomes one 3 away along (0.5, 0, 0), which is
        // 6 lengths again.
        var found = tree.RayCast(
            Vector3.Transform(origin, toMesh), Vector3.TransformNormal(direction, toMesh), hitsBacks, ref distance);
        normal = found < 0 ? default : FacingNormal(InWorld(found), direction);
        return found >= 0;
    }

    /// <summary>
    /// Whether a body's way in this part of a step leads through the front, before <paramref name="share"/> of it.
    /// </summary>
    public bool Stops(Vector3 from, Vector3 to, ref float share, ref Vector3 place, ref Vector3 normal)
    {
        // Seen from the mesh, which may move itself. Each end by itself: the next way begins exactly where this one
        // ends, and no rounding lets a body slip through between them.
        var (start, end) = (Vector3.Transform(from, toMeshBefore), Vector3.Transform(to, toMesh));
        // The direction is the whole way, so share runs from 0 at the start to 1 at the end; the
        // caller's value is the limit.
        var found = tree.RayCast(start, end - start, hitsBacks: false, ref share);
        if (found < 0)
            return false;
        // Goes out through the new placement: the point lies where the mesh has arrived, not on
        // the straight line between the two world points.
        place = Vector3.Transform(Vector3.Lerp(start, end, share), toWorld);
        normal = InWorld(found).Normal;
        return true;
    }

    public bool Sweep<T>(
        in Probe<T> probe, Vector3 direction, bool hitsBacks, ref float distance, out Vector3 point, out Vector3 normal)
        where T : ISupportMappable
    {
        (point, normal) = (default, default);
        var start = probe.Bounds.Transformed(toMesh);
        OnTheWay.Clear();
        tree.FindAlong(start, Vector3.TransformNormal(direction, toMesh), distance, OnTheWay);
        // Nearest entry first, so that the loop can stop at the first triangle whose entry lies
        // behind the best hit so far.
        OnTheWay.Sort(static (a, b) => a.Enter.CompareTo(b.Enter));
        var isHit = false;
        foreach (var (enter, index) in OnTheWay)
        {
            if (enter > distance)
                break;
            var triangle = InWorld(index);
            // Triangles seen from behind or exactly edge-on are passed over unless backs count.
            if (!hitsBacks && Vector3.Dot(triangle.Normal, direction) >= 0)
                continue;
            if (!NarrowPhase.Sweep(
                probe.Shape, new TriangleSupport(triangle),
                probe.Rotation, JQuaternion.Identity, probe.Position, JVector.Zero,
                direction, JVector.Zero, out _, out var touched, out var towards, out var at))
                continue;
            // The limit shrinks with every hit taken, so a later triangle must be nearer to
            // replace it.
            if (!(at > 0 && at < distance) || towards == JVector.Zero)
                continue;
            (isHit, distance, point, normal) = (true, at, touched, -(Vector3)towards);
        }

        return isHit;
    }

    public bool Overlaps<T>(in Probe<T> probe) where T : ISupportMappable
    {
        Found.Clear();
        Find(probe.Bounds, Found);
        foreach (var index in Found)
            if (NarrowPhase.Overlap(
                probe.Shape, new TriangleSupport(InWorld(index)),
                probe.Rotation, JQuaternion.Identity, probe.Position, JVector.Zero))
                return true;
        return false;
    }

    public bool Penetrates<T>(in Probe<T> probe, out Vector3 direction, out float distance) where T : ISupportMappable
    {
        (direction, distance) = (default, 0);
        Found.Clear();
        Find(probe.Bounds, Found);
        foreach (var index in Found)
        {
            // Keeps the deepest contact: depths of 0.1, 0.3 and 0.2 leave 0.3 and its direction.
            // As distance starts at 0, a depth of 0 is no penetration.
            if (!NarrowPhase.MprEpa(
                probe.Shape, new TriangleSupport(InWorld(index)), probe.Rotation, JQuaternion.Identity, probe.Position,
                JVector.Zero, out _, out _, out var normal, out var depth) || depth <= distance)
                continue;
            (direction, distance) = (-(Vector3)normal, depth);
        }

        return distance > 0;
    }

    public Vector3 ClosestPoint(Vector3 point)
    {
        var (nearest, best) = (point, float.PositiveInfinity);
        // Goes through all triangles without help from the tree, so the cost grows with the mesh.
        // An empty mesh gives back the point itself.
        for (var i = 0; i < tree.Count; i++)
        {
            var candidate = InWorld(i).ClosestPoint(point);
            var distance = Vector3.DistanceSquared(candidate, point);
            if (distance < best)
                (nearest, best) = (candidate, distance);
        }

        return nearest;
    }

    /// <summary>
    /// Turns the normal against the ray, which matters for hits on a back.
    /// </summary>
    static Vector3 FacingNormal(in Triangle triangle, Vector3 direction)
    {
        var normal = triangle.Normal;
        return Vector3.Dot(normal, direction) > 0 ? -normal : normal;
    }
}
