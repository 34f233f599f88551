using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Puts meshes together from grids of points.</summary>
public sealed class MeshBuilder
{
    readonly List<Vector3> positions = [];
    readonly List<Vector3> normals = [];
    readonly List<Vector2> uvs = [];
    readonly List<Colour32> colours = [];
    readonly List<BoneWeight> weights = [];
    readonly List<int> triangles = [];

    /// <summary>Of what is added from now on.</summary>
    public Colour Colour { get; set; } = Colour.White;

    /// <summary>The bone that moves what is added from now on.</summary>
    public int Bone { get; set; }

    /// <summary>A surface over u and v from 0 to 1. Seen from its front, u grows to the right and v upward.</summary>
    public MeshBuilder AddGrid(int columns, int rows, Func<float, float, (Vector3 Position, Vector3 Normal)> surface)
    {
        var first = positions.Count;
        for (var row = 0; row <= rows; row++)
        {
            for (var column = 0; column <= columns; column++)
            {
                var (u, v) = ((float)column / columns, (float)row / rows);
                var (position, normal) = surface(u, v);
                positions.Add(position);
                normals.Add(normal);
                uvs.Add(new Vector2(u, v));
                colours.Add(Colour);
                weights.Add(new BoneWeight(Bone));
            }
        }

        for (var row = 0; row < rows; row++)
        {
            for (var column = 0; column < columns; column++)
            {
                var corner = first + row * (columns + 1) + column;
                var above = corner + columns + 1;
                triangles.AddRange([corner, above, above + 1, above + 1, corner + 1, corner]);
            }
        }

        return this;
    }

    /// <summary>A flat piece with its centre, and half its width and height as vectors.</summary>
    public MeshBuilder AddFace(Vector3 centre, Vector3 right, Vector3 up)
    {
        var normal = Maths.SafeNormalize(Vector3.Cross(up, right));
        return AddGrid(1, 1, (u, v) => (centre + right * (u * 2 - 1) + up * (v * 2 - 1), normal));
    }

    public MeshBuilder AddBox(Vector3 centre, Vector3 size)
    {
        var (x, y, z) = (new Vector3(size.X / 2, 0, 0), new Vector3(0, size.Y / 2, 0), new Vector3(0, 0, size.Z / 2));
        return AddFace(centre - z, x, y).AddFace(centre + z, -x, y)
            .AddFace(centre + x, z, y).AddFace(centre - x, -z, y)
            .AddFace(centre + y, x, z).AddFace(centre - y, x, -z);
    }

    /// <summary>Turns an outline of (radius, height) points, from the bottom up, about the y axis.</summary>
    public MeshBuilder AddLathe(Vector3 centre, int sides, params Vector2[] outline)
    {
        var steps = outline.Length - 1;
        return AddGrid(sides, steps, (u, v) =>
        {
            var point = (int)MathF.Round(v * steps);
            var along = outline[Math.Min(point + 1, steps)] - outline[Math.Max(point - 1, 0)];
            var (sine, cosine) = MathF.SinCos(u * MathF.Tau);
            var normal = new Vector3(along.Y * cosine, -along.X, along.Y * sine);
            var (radius, height) = (outline[point].X, outline[point].Y);
            return (centre + new Vector3(radius * cosine, height, radius * sine), Maths.SafeNormalize(normal));
        });
    }

    public Mesh Build(string name)
    {
        var mesh = new Mesh { Name = name, Vertices = [.. positions], Normals = [.. normals], Colours = [.. colours] };
        mesh.SetUvs(0, [.. uvs]);
        if (weights.Exists(static weight => weight.Bone0 != 0))
            mesh.BoneWeights = [.. weights];
        mesh.Triangles = [.. triangles];
        return mesh;
    }
}
