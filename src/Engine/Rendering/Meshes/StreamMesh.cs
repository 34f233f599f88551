/*
 * Holds vertices and indices in lists and copies them to graphics memory only when geometry is
 * asked for and they are marked as changed. Clear marks them by itself, but lists filled or
 * altered without it need MarkChanged before the next All or Part.
 */
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>Triangles that are made anew again and again. Fill the lists, then mark them as changed.</summary>
internal sealed class StreamMesh : IDisposable
{
    VertexStore? store;
    bool isChanged;

    public List<StreamVertex> Vertices { get; } = [];

    public List<int> Indices { get; } = [];

    public void MarkChanged() => isChanged = true;

    public void Clear()
    {
        Vertices.Clear();
        Indices.Clear();
        MarkChanged();
    }

    /// <summary>Two triangles around the last four vertices, which go round the quad.</summary>
    public void AddQuad()
    {
        // With four vertices in the list, first is 0 and the indices are 0, 1, 2, 2, 3, 0.
        var first = Vertices.Count - 4;
        Indices.AddRange([first, first + 1, first + 2, first + 2, first + 3, first]);
    }

    public Geometry All(GraphicsDevice device) => Part(device, 0, Indices.Count);

    public Geometry Part(GraphicsDevice device, int firstIndex, int indexCount)
    {
        if (store == null)
        {
            store = new VertexStore(device);
            store.SetLayout(StreamVertex.Channels);
        }

        if (isChanged)
        {
            isChanged = false;
            device.SetBuffer<StreamVertex>(store.Vertices, CollectionsMarshal.AsSpan(Vertices), isStream: true);
            device.SetBuffer<int>(store.Indices, CollectionsMarshal.AsSpan(Indices), isStream: true);
        }

        return new Geometry(store, firstIndex, indexCount);
    }

    public void Dispose()
    {
        // The lists stay and count as changed, so a later Part makes a new store and fills it.
        store?.Dispose();
        store = null;
        isChanged = true;
    }
}
