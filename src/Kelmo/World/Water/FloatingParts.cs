using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The points of a body that water carries.</summary>
static class FloatingParts
{
    public const int MostSlices = 10;

    const float Outside = 1000;

    static readonly Vector3[] Sides =
        [Vector3.UnitY, -Vector3.UnitY, -Vector3.UnitX, Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ];

    /// <summary>The middles of equal boxes.</summary>
    public static List<Vector3> Slice(Bounds bounds, int slices)
    {
        var points = new List<Vector3>();
        var step = bounds.Size / slices;
        for (var x = 0; x < slices; x++)
            for (var y = 0; y < slices; y++)
                for (var z = 0; z < slices; z++)
                    points.Add(bounds.Min + (new Vector3(x, y, z) + new Vector3(0.5f)) * step);
        return points;
    }

    /// <summary>Leaves the points within a closed mesh, or the middle when there are none.</summary>
    public static void KeepInside(List<Vector3> points, MeshCollider mesh, Vector3 middle)
    {
        var wasConvex = mesh.IsConvex;
        mesh.IsConvex = false;
        points.RemoveAll(point => !Array.TrueForAll(
            Sides, side => mesh.RayCast(new Ray(point - side * Outside, side), out _, Outside)));
        mesh.IsConvex = wasConvex;
        if (points.Count == 0)
            points.Add(middle);
    }

    /// <summary>Joins the two nearest points until there are no more than that. A limit below 2 joins none.</summary>
    public static void Weld(List<Vector3> points, int limit)
    {
        while (limit > 1 && points.Count > Math.Max(limit, 2))
        {
            var (first, second) = Nearest(points);
            var middle = (points[first] + points[second]) / 2;
            points.RemoveAt(second);
            points.RemoveAt(first);
            points.Add(middle);
        }
    }

    static (int First, int Second) Nearest(List<Vector3> points)
    {
        var (nearest, best) = ((0, 1), float.MaxValue);
        for (var i = 0; i < points.Count; i++)
        {
            for (var j = i + 1; j < points.Count; j++)
            {
                if (Vector3.DistanceSquared(points[i], points[j]) is var distance && distance < best)
                    (nearest, best) = ((i, j), distance);
            }
        }

        return nearest;
    }
}
