using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>Builds the mesh of a graphic: vertices, and triangles that name three of them each.</summary>
public sealed class VertexStream
{
    readonly List<UiVertex> vertices = [];
    readonly List<int> triangles = [];

    public int VertexCount => vertices.Count;

    /// <summary>Three for each triangle.</summary>
    public int IndexCount => triangles.Count;

    public UiVertex this[int index]
    {
        get => vertices[index];
        set => vertices[index] = value;
    }

    /// <summary>Valid until vertices are added.</summary>
    public Span<UiVertex> Vertices => CollectionsMarshal.AsSpan(vertices);

    public Span<int> Indices => CollectionsMarshal.AsSpan(triangles);

    public void Clear()
    {
        vertices.Clear();
        triangles.Clear();
    }

    public void Add(in UiVertex vertex) => vertices.Add(vertex);

    public void Add(Vector3 position, Colour32 colour, Vector2 uv) =>
        vertices.Add(new UiVertex { Position = position, Colour = colour, Uv0 = new Vector4(uv, 0, 0) });

    public void AddTriangle(int first, int second, int third)
    {
        triangles.Add(first);
        triangles.Add(second);
        triangles.Add(third);
    }

    /// <summary>Lower left, upper left, upper right, lower right.</summary>
    public void AddQuad(Vector2 min, Vector2 max, Colour32 colour, Vector2 uvMin, Vector2 uvMax)
    {
        var first = vertices.Count;
        Add(new Vector3(min, 0), colour, uvMin);
        Add(new Vector3(min.X, max.Y, 0), colour, new Vector2(uvMin.X, uvMax.Y));
        Add(new Vector3(max, 0), colour, uvMax);
        Add(new Vector3(max.X, min.Y, 0), colour, new Vector2(uvMax.X, uvMin.Y));
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first + 2, first + 3, first);
    }

    /// <summary>Appends three vertices for each triangle.</summary>
    public void CopyTriangles(List<UiVertex> into)
    {
        foreach (var index in triangles)
            into.Add(vertices[index]);
    }

    /// <summary>Appends triangles whose vertices are not shared; what is left over at the end is dropped.</summary>
    public void AddTriangles(IReadOnlyList<UiVertex> corners)
    {
        for (var i = 0; i + 2 < corners.Count; i += 3)
        {
            var first = vertices.Count;
            vertices.Add(corners[i]);
            vertices.Add(corners[i + 1]);
            vertices.Add(corners[i + 2]);
            AddTriangle(first, first + 1, first + 2);
        }
    }

    /// <summary>Appends a mesh with its first part's triangles.</summary>
    internal void Read(Mesh mesh)
    {
        var colours = mesh.Colours;
        var first = vertices.Count;
        foreach (var position in mesh.Vertices)
            vertices.Add(new UiVertex { Position = position, Colour = Colour.White });
        var added = Vertices[first..];
        for (var i = 0; i < Math.Min(colours.Length, added.Length); i++)
            added[i].Colour = colours[i];
        for (var channel = 0; channel < 4; channel++)
        {
            var uvs = mesh.GetUvs4(channel);
            for (var i = 0; i < Math.Min(uvs.Length, added.Length); i++)
                Uv(ref added[i], channel) = uvs[i];
        }

        foreach (var index in mesh.GetTriangles(0))
            triangles.Add(first + index);
    }

    internal void Write(Mesh mesh)
    {
        mesh.Clear();
        mesh.Vertices = vertices.ConvertAll(vertex => vertex.Position).ToArray();
        mesh.Colours = vertices.ConvertAll(vertex => vertex.Colour).ToArray();
        for (var channel = 0; channel < 4; channel++)
            mesh.SetUvs(channel, vertices.ConvertAll(vertex => Uv(ref vertex, channel)).ToArray());
        mesh.Triangles = triangles.ToArray();
        mesh.RecalculateBounds();
    }

    static ref Vector4 Uv(ref UiVertex vertex, int channel)
    {
        switch (channel)
        {
            case 1:
                return ref vertex.Uv1;
            case 2:
                return ref vertex.Uv2;
            case 3:
                return ref vertex.Uv3;
            default:
                return ref vertex.Uv0;
        }
    }
}
