/*
 * Wraps the scaled points of a mesh in a convex hull that is known by its support points alone.
 * The constructor drops duplicates, thins large sets through Outermost and takes the centre from
 * the library's support map. Farthest and Measure then read that same map, so collisions and mass
 * agree on the shape.
 */
using System.Numerics;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Kelmo.Engine;

/// <summary>The tight skin around some points.</summary>
internal sealed class HullPart : ConvexPart
{
    /// <summary>Larger meshes keep only the outermost points in that many directions.</summary>
    const int MostPoints = 256;

    readonly VertexSupportMap points;

    public HullPart(Collider collider, ReadOnlySpan<Vector3> positions, Vector3 scale)
        : base(collider)
    {
        var used = new HashSet<Vector3>();
        foreach (var position in positions)
            used.Add(position * scale);
        points = new VertexSupportMap(Outermost([.. used]));
        points.GetCenter(out var centre);
        Centre = centre;
    }

    private protected override Vector3 Centre { get; }

    public override MassShape Measure()
    {
        ShapeHelper.CalculateMassInertia(points, out var inertia, out var centre, out var volume);
        // A flat hull has no volume, and a NaN fails the first test too; both get volume 0 and a
        // plain diagonal inertia.
        return volume > 0 && float.IsFinite(volume)
            ? MassShape.AboutOrigin(volume, centre, inertia.ToMatrix())
            : new MassShape(0, Centre, MassShape.Diagonal(1, 1, 1));
    }

    private protected override Vector3 Farthest(Vector3 direction)
    {
        points.SupportMap(direction, out var result);
        return result;
    }

    static JVector[] Outermost(Vector3[] points)
    {
        if (points.Length <= MostPoints)
            return Array.ConvertAll(points, static point => (JVector)point);
        // A point that wins in several directions is kept once, so fewer than 256 may remain. Each
        // is one of the given points, so the thinned hull cannot reach beyond the full one.
        var kept = new HashSet<Vector3>();
        for (var i = 0; i < MostPoints; i++)
        {
            // Directions spread evenly over a sphere, along a spiral.
            var y = 1 - (2 * i + 1f) / MostPoints;
            var (sine, cosine) = MathF.SinCos(i * 2.3999632f);
            var level = MathF.Sqrt(1 - y * y);
            var direction = new Vector3(cosine * level, y, sine * level);
            kept.Add(points.MaxBy(point => Vector3.Dot(point, direction)));
        }

        return [.. kept.Select(static point => (JVector)point)];
    }
}
