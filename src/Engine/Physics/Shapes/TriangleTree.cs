using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Kelmo.Engine;

/// <summary>
/// The triangles of a mesh, ordered so that rays and boxes find the few that matter. In the mesh's own space.
/// </summary>
internal sealed class TriangleTree
{
    const int LeafSize = 4;

    /// <summary>Rays through an edge that two triangles share must not slip between them.</summary>
    const float EdgeTolerance = 1e-5f;

    static readonly ConditionalWeakTable<Mesh, TriangleTree> Known = [];

    readonly TriangleNode[] nodes;
    readonly Triangle[] triangles;
    readonly int version;
    TriangleEdges? edges;

    TriangleTree(Mesh mesh)
    {
        version = mesh.Version;
        triangles = Read(mesh);
        nodes = new TriangleTreeBuilder(triangles, LeafSize).Build();
    }

    public int Count => triangles.Length;

    public Bounds Bounds => nodes.Length == 0 ? default : Bounds.MinMax(nodes[0].Min, nodes[0].Max);

    /// <summary>Who lies beside whom; only contacts of moving bodies ask.</summary>
    public TriangleEdges Edges => edges ??= new TriangleEdges(triangles);

    public ref readonly Triangle this[int index] => ref triangles[index];

    /// <summary>All colliders with one mesh share its tree until the mesh changes.</summary>
    public static TriangleTree Of(Mesh mesh)
    {
        if (Known.TryGetValue(mesh, out var tree) && tree.version == mesh.Version)
            return tree;
        tree = new TriangleTree(mesh);
        Known.AddOrUpdate(mesh, tree);
        return tree;
    }

    /// <summary>
    /// The nearest hit before <paramref name="distance"/>, counted in lengths of the direction; -1 for none.
    /// </summary>
    [SkipLocalsInit]
    public int RayCast(Vector3 origin, Vector3 direction, bool hitsBacks, ref float distance)
    {
        var found = -1;
        if (nodes.Length == 0)
            return found;
        var inverse = Slabs.Inverse(direction);
        Span<int> waiting = stackalloc int[TriangleTreeBuilder.MostDepth + 2];
        var count = 1;
        waiting[0] = 0;
        while (count > 0)
        {
            ref readonly var node = ref nodes[waiting[--count]];
            if (!Slabs.Crosses(node.Min, node.Max, origin, inverse, distance, out _))
                continue;
            if (node.Count > 0)
            {
                for (var i = node.First; i < node.First + node.Count; i++)
                    if (Hits(triangles[i], origin, direction, hitsBacks, ref distance))
                        found = i;
                continue;
            }

            // The nearer half comes off the stack first; most rays never open the other one.
            var (near, far) = (node.First, node.First + 1);
            if (direction[node.Axis] < 0)
                (near, far) = (far, near);
            waiting[count++] = far;
            waiting[count++] = near;
        }

        return found;
    }

    /// <summary>Triangles whose leaves touch the box; some of them may not.</summary>
    public void Find(Bounds box, List<int> into)
    {
        if (nodes.Length == 0)
            return;
        var (min, max) = (box.Min, box.Max);
        Span<int> waiting = stackalloc int[TriangleTreeBuilder.MostDepth + 2];
        var count = 1;
        waiting[0] = 0;
        while (count > 0)
        {
            ref readonly var node = ref nodes[waiting[--count]];
            if (Vector3.Min(node.Max, max) - Vector3.Max(node.Min, min) is var common
                && (common.X < 0 || common.Y < 0 || common.Z < 0))
                continue;
            if (node.Count == 0)
            {
                waiting[count++] = node.First;
                waiting[count++] = node.First + 1;
                continue;
            }

            for (var i = node.First; i < node.First + node.Count; i++)
                if (triangles[i].Touches(min, max))
                    into.Add(i);
        }
    }

    /// <summary>Triangles that a box may touch on its way, each with the distance from which on.</summary>
    public void FindAlong(Bounds box, Vector3 direction, float distance, List<(float Enter, int Triangle)> into)
    {
        if (nodes.Length == 0)
            return;
        var inverse = Slabs.Inverse(direction);
        Span<int> waiting = stackalloc int[TriangleTreeBuilder.MostDepth + 2];
        var count = 1;
        waiting[0] = 0;
        while (count > 0)
        {
            ref readonly var node = ref nodes[waiting[--count]];
            if (!Crosses(node.Min, node.Max, out _))
                continue;
            if (node.Count == 0)
            {
                waiting[count++] = node.First;
                waiting[count++] = node.First + 1;
                continue;
            }

            for (var i = node.First; i < node.First + node.Count; i++)
                if (Crosses(triangles[i].Min, triangles[i].Max, out var enter))
                    into.Add((enter, i));
        }

        bool Crosses(Vector3 min, Vector3 max, out float enter) =>
            Slabs.Crosses(min - box.Extents, max + box.Extents, box.Centre, inverse, distance, out enter);
    }

    /// <summary>In doubles: where a face lies along the ray, the rounding of floats alone would decide whether it is hit.</summary>
    static bool Hits(in Triangle triangle, Vector3 origin, Vector3 direction, bool hitsBacks, ref float distance)
    {
        var (corner, along) = (Wide(triangle.A), Wide(direction));
        var (first, second) = (Wide(triangle.B) - corner, Wide(triangle.C) - corner);
        var across = Cross(along, second);
        var volume = Vector256.Dot(first, across);
        if (volume == 0 || (!hitsBacks && volume < 0))
            return false;
        var inverse = 1 / volume;
        var toOrigin = Wide(origin) - corner;
        var u = Vector256.Dot(toOrigin, across) * inverse;
        if (u < -EdgeTolerance || u > 1 + EdgeTolerance)
            return false;
        var other = Cross(toOrigin, first);
        var v = Vector256.Dot(along, other) * inverse;
        if (v < -EdgeTolerance || u + v > 1 + EdgeTolerance)
            return false;

        // To the place in the triangle: the shorter way would lead anywhere when the ray lies in its very plane.
        var at = (float)(Vector256.Dot(u * first + v * second - toOrigin, along) / Vector256.Dot(along, along));
        if (!(at >= 0 && at < distance))
            return false;
        distance = at;
        return true;
    }

    static Vector256<double> Wide(Vector3 vector) => Vector256.WidenLower(vector.AsVector128().ToVector256());

    static Vector256<double> Cross(Vector256<double> a, Vector256<double> b) =>
        Vector256.Shuffle(a, Vector256.Create(1, 2, 0, 3)) * Vector256.Shuffle(b, Vector256.Create(2, 0, 1, 3))
        - Vector256.Shuffle(a, Vector256.Create(2, 0, 1, 3)) * Vector256.Shuffle(b, Vector256.Create(1, 2, 0, 3));

    static Triangle[] Read(Mesh mesh)
    {
        var positions = mesh.Positions;
        var found = new List<Triangle>(mesh.IndexCount / 3);
        for (var part = 0; part < mesh.PartCount; part++)
        {
            var indices = mesh.Part(part);
            for (var i = 0; i + 2 < indices.Length; i += 3)
            {
                if ((uint)indices[i] >= (uint)positions.Length || (uint)indices[i + 1] >= (uint)positions.Length
                    || (uint)indices[i + 2] >= (uint)positions.Length)
                    continue;
                var triangle =
                    new Triangle(positions[indices[i]], positions[indices[i + 1]], positions[indices[i + 2]]);
                if (triangle.IsUsable)
                    found.Add(triangle);
            }
        }

        return [.. found];
    }
}
