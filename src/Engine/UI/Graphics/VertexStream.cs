/*
 * Collects vertices and triangle indices in arrays that grow as needed and are used again after
 * Clear. What is added goes through AddRoom, which makes space, moves the counts on and returns
 * the number of the first new vertex. The second to fourth UV sets lie in an array of their own,
 * filled only once some vertex needs them. The spans handed out point into these arrays, so one
 * taken before an array grows no longer shows the current data. Read and Write carry the content
 * from and to a Mesh.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>Builds the mesh of a graphic: vertices, and triangles that name three of them each.</summary>
public sealed class VertexStream
{
    CanvasVertex[] vertices = [];
    ExtraUvs[] extraUvs = [];
    int[] indices = [];
    /// <summary>
    /// How many places of extraUvs hold values of this mesh. It may lag behind VertexCount;
    /// vertices from here on read as zero.
    /// </summary>
    int extraUvCount;

    public int VertexCount { get; private set; }

    /// <summary>Three for each triangle.</summary>
    public int IndexCount { get; private set; }

    public UiVertex this[int index]
    {
        get
        {
            ref readonly var vertex = ref Vertices[index];
            // Compared with the count and not with the array's length, since the array may still
            // hold values of an earlier mesh.
            var extra = index < extraUvCount ? extraUvs[index] : default;
            return new UiVertex
            {
                Position = vertex.Position, Colour = vertex.Colour, Uv0 = vertex.Uv0,
                Uv1 = extra.Uv1, Uv2 = extra.Uv2, Uv3 = extra.Uv3,
            };
        }

        set
        {
            Vertices[index] = new CanvasVertex { Position = value.Position, Colour = value.Colour, Uv0 = value.Uv0 };
            var extra = new ExtraUvs(value.Uv1, value.Uv2, value.Uv3);
            // Zeros are skipped only while no vertex has extra UVs. After that they must be
            // written too, or the vertex would keep its former values.
            if (HasExtraUvs || extra != default)
                ExtraUvs[index] = extra;
        }
    }

    /// <summary>Valid until vertices are added.</summary>
    public Span<CanvasVertex> Vertices => vertices.AsSpan(0, VertexCount);

    /// <summary>One for each vertex, zero at first. Valid until vertices are added.</summary>
    public Span<ExtraUvs> ExtraUvs
    {
        // Reading this changes the stream: if there are vertices, HasExtraUvs is true afterwards,
        // even when all values are zero.
        get
        {
            Reserve(ref extraUvs, VertexCount);
            var all = extraUvs.AsSpan(0, VertexCount);
            // Clears what an earlier mesh left behind. With 4 counted and 6 vertices, places 4 and
            // 5 are set to zero.
            all[extraUvCount..].Clear();
            extraUvCount = VertexCount;
            return all;
        }
    }

    public bool HasExtraUvs => extraUvCount > 0;

    public Span<int> Indices => indices.AsSpan(0, IndexCount);

    /// <summary>
    /// Only the counts go back to zero. The arrays keep their size and their old content.
    /// </summary>
    public void Clear() => VertexCount = IndexCount = extraUvCount = 0;

    public void Add(in UiVertex vertex)
    {
        var place = AddRoom(1, 0);
        this[place] = vertex;
    }

    public void Add(Vector3 position, Colour32 colour, Vector2 uv)
    {
        var place = AddRoom(1, 0);
        vertices[place] = new CanvasVertex { Position = position, Colour = colour, Uv0 = new Vector4(uv, 0, 0) };
    }

    public void AddTriangle(int first, int second, int third)
    {
        // The indices are not checked against the vertices, so the vertices may also be added
        // afterwards.
        AddRoom(0, 3);
        var added = Indices[^3..];
        (added[0], added[1], added[2]) = (first, second, third);
    }

    /// <summary>Lower left, upper left, upper right, lower right.</summary>
    public void AddQuad(Vector2 min, Vector2 max, Colour32 colour, Vector2 uvMin, Vector2 uvMax)
    {
        var corners = AddQuads(1);
        corners[0] = Corner(min.X, min.Y, colour, uvMin.X, uvMin.Y);
        corners[1] = Corner(min.X, max.Y, colour, uvMin.X, uvMax.Y);
        corners[2] = Corner(max.X, max.Y, colour, uvMax.X, uvMax.Y);
        corners[3] = Corner(max.X, min.Y, colour, uvMax.X, uvMin.Y);
    }

    /// <summary>Four vertices each, which the caller fills: they go round the quad.</summary>
    internal Span<CanvasVertex> AddQuads(int count)
    {
        // The room must be made before the spans are taken, because it may replace the arrays.
        // With 8 vertices present, the next quad gets the triangles 8, 9, 10 and 10, 11, 8.
        var first = AddRoom(count * 4, count * 6);
        var indices = Indices[^(count * 6)..];
        for (var i = 0; i < indices.Length; i += 6, first += 4)
        {
            var quad = indices.Slice(i, 6);
            (quad[0], quad[1], quad[2]) = (first, first + 1, first + 2);
            (quad[3], quad[4], quad[5]) = (first + 2, first + 3, first);
        }

        // These places may hold vertices of an earlier mesh, so the caller has to write all of
        // them.
        return Vertices[^(count * 4)..];
    }

    /// <summary>What is in it means nothing yet.</summary>
    /// <returns>The number of the first vertex.</returns>
    internal int AddRoom(int vertexCount, int indexCount)
    {
        var first = VertexCount;
        Reserve(ref vertices, VertexCount + vertexCount);
        Reserve(ref indices, IndexCount + indexCount);
        VertexCount += vertexCount;
        IndexCount += indexCount;
        return first;
    }

    internal static CanvasVertex Corner(float x, float y, Colour32 colour, float u, float v) =>
        new() { Position = new Vector3(x, y, 0), Colour = colour, Uv0 = new Vector4(u, v, 0, 0) };

    /// <summary>Appends three vertices for each triangle.</summary>
    public void CopyTriangles(List<UiVertex> into)
    {
        // Shared vertices are copied once for each use, so a quad of 4 vertices gives 6 entries.
        // The result fits AddTriangles, which appends: to replace the mesh, call Clear in between.
        foreach (var index in Indices)
            into.Add(this[index]);
    }

    /// <summary>Appends triangles whose vertices are not shared; what is left over at the end is dropped.</summary>
    public void AddTriangles(IReadOnlyList<UiVertex> corners)
    {
        // With 7 corners this runs at 0 and 3 and leaves out the last one.
        for (var i = 0; i + 2 < corners.Count; i += 3)
        {
            var first = VertexCount;
            Add(corners[i]);
            Add(corners[i + 1]);
            Add(corners[i + 2]);
            AddTriangle(first, first + 1, first + 2);
        }
    }

    /// <summary>Appends a mesh with its first part's triangles.</summary>
    internal void Read(Mesh mesh)
    {
        // The mesh counts its vertices from 0, so its indices are moved by what is already here:
        // after 4 vertices, 0, 1, 2 become 4, 5, 6.
        var first = VertexCount;
        var (positions, colours) = (mesh.Vertices, mesh.Colours);
        Vector4[][] uvs = [mesh.GetUvs4(0), mesh.GetUvs4(1), mesh.GetUvs4(2), mesh.GetUvs4(3)];
        // The positions decide the number of vertices. Where the other arrays are shorter, the
        // colour is white and the UVs are zero.
        for (var i = 0; i < positions.Length; i++)
            Add(new UiVertex
            {
                Position = positions[i], Colour = i < colours.Length ? colours[i] : Colour.White,
                Uv0 = uvs[0].ElementAtOrDefault(i), Uv1 = uvs[1].ElementAtOrDefault(i),
                Uv2 = uvs[2].ElementAtOrDefault(i), Uv3 = uvs[3].ElementAtOrDefault(i),
            });
        var triangles = mesh.GetTriangles(0);
        AddRoom(0, triangles.Length);
        var added = Indices[^triangles.Length..];
        for (var i = 0; i < added.Length; i++)
            added[i] = first + triangles[i];
    }

    internal void Write(Mesh mesh)
    {
        // Goes through the indexer, so that vertices without extra UVs give zeros and all four UV
        // sets come out as long as the positions.
        var all = Enumerable.Range(0, VertexCount).Select(i => this[i]).ToArray();
        mesh.Clear();
        mesh.Vertices = [.. all.Select(vertex => vertex.Position)];
        mesh.Colours = [.. all.Select(vertex => (Colour)vertex.Colour)];
        mesh.SetUvs(0, [.. all.Select(vertex => vertex.Uv0)]);
        mesh.SetUvs(1, [.. all.Select(vertex => vertex.Uv1)]);
        mesh.SetUvs(2, [.. all.Select(vertex => vertex.Uv2)]);
        mesh.SetUvs(3, [.. all.Select(vertex => vertex.Uv3)]);
        mesh.Triangles = [.. Indices];
        mesh.RecalculateBounds();
    }

    static void Reserve<T>(ref T[] places, int count)
    {
        // At least doubles, so that adding vertices one at a time seldom copies: a length of 4
        // grows to 8 for 5 places, but to 20 for 20. The content is kept.
        if (places.Length < count)
            Array.Resize(ref places, Math.Max(count, places.Length * 2));
    }
}
