/*
 * Holds the vertex and index buffers for one mesh and sends data only when Part is asked for a
 * range to draw. MarkNew requests a full upload, while MarkChanged collects small ranges that are
 * written into the existing buffers. A pending full upload outranks the ranges, and too many
 * ranges turn into one.
 */
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>The mesh of a canvas in graphics memory. What changed goes there when it is drawn next.</summary>
internal sealed class CanvasBuffers(VertexStream mesh) : IDisposable
{
    /// <summary>More small changes than this take longer than the whole.</summary>
    const int MostChanges = 64;

    readonly List<(int FirstVertex, int Vertices, int FirstIndex, int Indices)> changes = [];
    readonly List<UiVertex> whole = [];
    VertexStore? store;
    bool hadExtraUvs;
    bool isNew = true;

    public void MarkNew()
    {
        isNew = true;
        changes.Clear();
    }

    /// <summary>
    /// Ranges are counted in vertices and indices, not bytes. They are dropped while a full upload
    /// is due, as that covers them. The 65th range, or a mesh with extra UVs, switches to a full
    /// upload, because SendChanges writes only the CanvasVertex layout.
    /// </summary>
    public void MarkChanged(int firstVertex, int vertices, int firstIndex, int indices)
    {
        if (isNew)
            return;
        changes.Add((firstVertex, vertices, firstIndex, indices));
        if (changes.Count > MostChanges || mesh.HasExtraUvs)
            MarkNew();
    }

    /// <summary>
    /// The store exists by the time it is returned: isNew starts out true and Dispose sets it
    /// again, so SendAll creates the store first.
    /// </summary>
    public Geometry Part(GraphicsDevice device, int firstIndex, int indexCount)
    {
        if (isNew)
            SendAll(device);
        else if (changes.Count > 0)
            SendChanges(device);
        return new Geometry(store!, firstIndex, indexCount);
    }

    public void Dispose()
    {
        store?.Dispose();
        store = null;
        MarkNew();
    }

    void SendAll(GraphicsDevice device)
    {
        isNew = false;
        // The vertex layout is set only for a new store or when the mesh gained or lost extra UVs.
        if (store == null || hadExtraUvs != mesh.HasExtraUvs)
        {
            store ??= new VertexStore(device);
            hadExtraUvs = mesh.HasExtraUvs;
            store.SetLayout(hadExtraUvs ? StreamVertex.Channels : CanvasVertex.Channels);
        }

        if (hadExtraUvs)
        {
            whole.Clear();
            for (var i = 0; i < mesh.VertexCount; i++)
                whole.Add(mesh[i]);
            device.SetBuffer<UiVertex>(store.Vertices, CollectionsMarshal.AsSpan(whole), isStream: true);
        }
        else
        {
            device.SetBuffer<CanvasVertex>(store.Vertices, mesh.Vertices, isStream: true);
        }

        device.SetBuffer<int>(store.Indices, mesh.Indices, isStream: true);
    }

    void SendChanges(GraphicsDevice device)
    {
        foreach (var (firstVertex, vertices, firstIndex, indices) in changes)
        {
            // Offsets are in bytes: a range that starts at index 6 begins at byte 24.
            device.ChangeBuffer<CanvasVertex>(
                store!.Vertices, firstVertex * CanvasVertex.Size, mesh.Vertices.Slice(firstVertex, vertices));
            device.ChangeBuffer<int>(
                store.Indices, firstIndex * sizeof(int), mesh.Indices.Slice(firstIndex, indices));
        }

        changes.Clear();
    }
}
