using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>The copy of a mesh in graphics memory.</summary>
internal sealed class MeshUpload(Mesh mesh, GraphicsDevice device) : IDisposable
{
    /// <summary>In bytes.</summary>
    const int Apart = 4096;

    readonly VertexStore store = new(device);
    readonly List<VertexChannel> layout = [];
    readonly List<VertexChannel> newLayout = [];
    int[] partStarts = [];
    bool isChecked;
    bool isWhole;

    /// <summary>Bytes in graphics memory.</summary>
    public long Size => store.Vertices.Size + store.Indices.Size;

    /// <summary>Positions or triangles have changed: look again whether they fit together.</summary>
    public void Check() => isChecked = false;

    public Geometry Part(int part) => new(store, partStarts[part], mesh.Part(part).Length);

    public bool Refresh()
    {
        if (!isChecked)
        {
            isChecked = true;
            var fault = Fault();
            isWhole = fault == null;
            if (fault != null)
                EngineLog.Write($"Mesh {mesh.Name} cannot be drawn: {fault}", LogKind.Error);
            else
                SendIndices();
        }

        if (isWhole)
            SendVertices();
        return isWhole;
    }

    public void Dispose() => store.Dispose();

    string? Fault()
    {
        for (var part = 0; part < mesh.PartCount; part++)
        {
            if (mesh.Part(part).Length % 3 != 0)
                return $"part {part} ends within a triangle";
            foreach (var index in mesh.Part(part))
                if ((uint)index >= (uint)mesh.VertexCount)
                    return $"part {part} names vertex {index} of {mesh.VertexCount}";
        }

        return null;
    }

    void SendIndices()
    {
        partStarts = new int[mesh.PartCount];
        var indices = new int[mesh.IndexCount];
        var start = 0;
        for (var part = 0; part < mesh.PartCount; part++)
        {
            partStarts[part] = start;
            mesh.Part(part).CopyTo(indices.AsSpan(start));
            start += mesh.Part(part).Length;
        }

        device.SetBuffer<int>(store.Indices, indices, isStream: false);
    }

    /// <summary>Only the changed channels, unless the layout differs. A channel of another length is left out.</summary>
    void SendVertices()
    {
        var isOld = false;
        foreach (var channel in mesh.Channels)
            isOld |= channel.IsOld;
        if (!isOld)
            return;
        newLayout.Clear();
        var size = 0;
        foreach (var channel in mesh.Channels)
        {
            if (channel.Count != mesh.VertexCount || channel.Count == 0)
                continue;
            channel.Describe(size, newLayout);
            size += RoomFor(channel);
        }

        var isNew = !newLayout.SequenceEqual(layout) || store.Vertices.Size != size;
        if (isNew)
        {
            device.SetBuffer<byte>(store.Vertices, new byte[size], isStream: false);
            store.SetLayout(CollectionsMarshal.AsSpan(newLayout));
            layout.Clear();
            layout.AddRange(newLayout);
        }

        var offset = 0;
        foreach (var channel in mesh.Channels)
        {
            var isUsed = channel.Count == mesh.VertexCount;
            if (isUsed && (isNew || channel.IsOld))
                device.ChangeBuffer(store.Vertices, offset, channel.Bytes);
            offset += isUsed ? RoomFor(channel) : 0;
            channel.IsOld = false;
        }
    }

    /// <summary>
    /// Drivers join channels that lie close together to one layout, and some compile the shader anew for each: meshes of few
    /// vertices would each have their own.
    /// </summary>
    static int RoomFor(MeshChannel channel) => Math.Max(channel.Bytes.Length, Apart);
}
