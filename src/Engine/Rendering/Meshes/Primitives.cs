/*
 * Builds the basic shapes on first request and keeps them by kind, beside one material made just
 * as late. The indexer calls Make on a miss. Make describes round shapes as profiles of radius and
 * height, partly from Arc, which the builder turns about the upright axis.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Simple shapes, each made once.</summary>
internal sealed class Primitives
{
    const int Sides = 24;

    readonly Dictionary<PrimitiveKind, Mesh> meshes = [];
    Material? material;

    public Material Material => material ??=
        new Material(Runtime.Current.Rendering.Shaders.Own("Standard")) { Name = "Primitive" }.ForAll();

    public Mesh this[PrimitiveKind kind]
    {
        get
        {
            // An entry that compares equal to null is made again and replaced.
            if (!meshes.TryGetValue(kind, out var mesh) || mesh == null)
                meshes[kind] = mesh = Make(kind);
            return mesh;
        }
    }

    static Mesh Make(PrimitiveKind kind)
    {
        var builder = new MeshBuilder();
        switch (kind)
        {
            case PrimitiveKind.Sphere:
                builder.AddLathe(default, Sides, Arc(0, -90, 90));
                break;
            case PrimitiveKind.Capsule:
                // The lower arc ends at (0.5, -0.5) and the upper one starts at (0.5, 0.5); the
                // step between them is the straight wall.
                builder.AddLathe(default, Sides, [.. Arc(-0.5f, -90, 0), .. Arc(0.5f, 0, 90)]);
                break;
            case PrimitiveKind.Cylinder:
                builder.AddLathe(default, Sides, new(0.5f, -1), new(0.5f, 1));
                // Both caps follow the wall's direction: out from the axis below, back to it
                // above.
                builder.AddLathe(default, Sides, new(0, -1), new(0.5f, -1));
                builder.AddLathe(default, Sides, new(0.5f, 1), new(0, 1));
                break;
            case PrimitiveKind.Plane:
                builder.AddGrid(10, 10, (u, v) => (new Vector3(u * 10 - 5, 0, v * 10 - 5), Vector3.UnitY));
                break;
            case PrimitiveKind.Quad:
                builder.AddFace(default, new Vector3(0.5f, 0, 0), new Vector3(0, 0.5f, 0));
                break;
            default:
                builder.AddBox(default, Vector3.One);
                break;
        }

        return builder.Build(kind.ToString()).ForAll();
    }

    /// <summary>
    /// Gives nine points of radius 0.5, angles in degrees: Arc(0, -90, 90) starts at (0, -0.5),
    /// passes (0.5, 0) at i = 4 and ends at (0, 0.5).
    /// </summary>
    static Vector2[] Arc(float height, float from, float to)
    {
        const int steps = 8;
        var points = new Vector2[steps + 1];
        for (var i = 0; i <= steps; i++)
        {
            var (sine, cosine) = MathF.SinCos(float.Lerp(from, to, (float)i / steps) * Maths.DegreesToRadians);
            points[i] = new Vector2(cosine * 0.5f, height + sine * 0.5f);
        }

        return points;
    }
}
