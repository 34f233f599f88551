namespace Kelmo.Engine;

/// <summary>Vertices and indices in graphics memory.</summary>
internal sealed class VertexStore(GraphicsDevice device) : IDisposable
{
    static int lastId;

    GpuHandle? array;

    /// <summary>Groups draws of the same vertices when they are sorted.</summary>
    public int Id { get; } = ++lastId;

    public GpuHandle Vertices { get; } = device.CreateBuffer();

    public GpuHandle Indices { get; } = device.CreateBuffer();

    public GpuHandle Array => array ?? throw new InvalidOperationException("the vertices have no layout yet");

    public void SetLayout(ReadOnlySpan<VertexChannel> channels)
    {
        array?.Dispose();
        array = device.CreateVertexArray(Vertices, Indices, channels);
    }

    public void Dispose()
    {
        array?.Dispose();
        Vertices.Dispose();
        Indices.Dispose();
    }
}
