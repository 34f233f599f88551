using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>All graphics of a canvas in one buffer, in the space of the root canvas, and how they are drawn.</summary>
internal sealed class CanvasMesh : IDisposable
{
    const int Queue = 3000;

    readonly StreamMesh stream = new();
    readonly List<CanvasBatch> batches = [];
    readonly List<PropertyBlock> textures = [];

    public IReadOnlyList<CanvasBatch> Batches => batches;

    /// <summary>Of all canvases that it holds.</summary>
    public int LayerBits { get; private set; }

    /// <summary>Around all vertices.</summary>
    public Bounds Bounds { get; private set; }

    public ReadOnlySpan<UiVertex> Vertices =>
        MemoryMarshal.Cast<StreamVertex, UiVertex>(CollectionsMarshal.AsSpan(stream.Vertices));

    public int VertexCount => stream.Vertices.Count;

    public int IndexCount => stream.Indices.Count;

    public void Clear()
    {
        stream.Clear();
        batches.Clear();
        Bounds = default;
        LayerBits = 0;
    }

    /// <summary>Room for more vertices, to be filled at once.</summary>
    public Span<UiVertex> AddVertices(int count)
    {
        var first = stream.Vertices.Count;
        CollectionsMarshal.SetCount(stream.Vertices, first + count);
        return MemoryMarshal.Cast<StreamVertex, UiVertex>(CollectionsMarshal.AsSpan(stream.Vertices)[first..]);
    }

    /// <summary>Triangles without an area, those of blanks for instance, are left out.</summary>
    public void AddTriangles(ReadOnlySpan<int> indices, int firstVertex)
    {
        var vertices = CollectionsMarshal.AsSpan(stream.Vertices);
        for (var i = 0; i + 2 < indices.Length; i += 3)
        {
            var (a, b, c) = (indices[i] + firstVertex, indices[i + 1] + firstVertex, indices[i + 2] + firstVertex);
            if (vertices[a].Position == vertices[b].Position && vertices[b].Position == vertices[c].Position)
                continue;
            stream.Indices.Add(a);
            stream.Indices.Add(b);
            stream.Indices.Add(c);
        }
    }

    /// <summary>Draws a run of triangles, together with the run before where nothing but the place differs.</summary>
    public void AddBatch(in CanvasBatch batch)
    {
        if (batch.IndexCount == 0)
            return;
        if (batches.Count > 0 && batches[^1].Takes(batch))
            batches[^1] = batches[^1] with { IndexCount = batches[^1].IndexCount + batch.IndexCount };
        else
            batches.Add(batch);
    }

    public void Finish()
    {
        stream.MarkChanged();
        Vector3 min = new(float.PositiveInfinity), max = new(float.NegativeInfinity);
        foreach (ref readonly var vertex in CollectionsMarshal.AsSpan(stream.Vertices))
            (min, max) = (Vector3.Min(min, vertex.Position), Vector3.Max(max, vertex.Position));
        Bounds = min.X <= max.X ? Bounds.MinMax(min, max) : default;
        while (textures.Count < batches.Count)
            textures.Add(new PropertyBlock());
        for (var i = 0; i < batches.Count; i++)
        {
            textures[i].SetTexture(PropertyIds.MainTexture, batches[i].Texture);
            LayerBits |= 1 << batches[i].Layer;
        }
    }

    /// <param name="place">The root canvas in the world, as the draw knows it.</param>
    public void Emit(CameraDraw draw, int place, uint sorting, float distance)
    {
        for (var i = 0; i < batches.Count; i++)
        {
            var batch = batches[i];
            if (draw.Camera != null && (draw.CullingMask & 1 << batch.Layer) == 0)
                continue;
            var item = new DrawItem
            {
                Geometry = stream.Part(draw.Device, batch.FirstIndex, batch.IndexCount),
                Material = batch.Material.OrNull() ?? Canvas.DefaultMaterial(),
                Block = textures[i],
                Object = place,
                Queue = Queue,
                Stencil = batch.Stencil,
                Clip = batch.Clip is { } clip
                    ? draw.AddClip(new Vector4(clip.X, clip.Y, clip.MaxX, clip.MaxY))
                    : (short)0,
            };
            draw.Add(ref item, sorting, distance);
        }
    }

    public void Dispose() => stream.Dispose();
}
