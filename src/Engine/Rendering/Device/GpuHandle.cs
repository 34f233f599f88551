namespace Kelmo.Engine;

internal enum GpuKind
{
    Texture,
    Buffer,
    VertexArray,
}

/// <summary>
/// One object in graphics memory. When nobody holds it any more it is freed after the frame, on the engine's thread.
/// </summary>
internal sealed class GpuHandle(GraphicsDevice device, GpuKind kind, uint id) : IDisposable
{
    long size;
    bool isReleased;

    ~GpuHandle() => Release();

    public uint Id => isReleased ? throw new ObjectDisposedException(nameof(GpuHandle)) : id;

    /// <summary>Bytes in graphics memory, which the collector cannot see by itself.</summary>
    public long Size
    {
        get => size;
        set
        {
            if (value > size)
                GC.AddMemoryPressure(value - size);
            else if (value < size)
                GC.RemoveMemoryPressure(size - value);
            device.CountMemory(value - size);
            size = value;
        }
    }

    public void Dispose()
    {
        Release();
        GC.SuppressFinalize(this);
    }

    void Release()
    {
        if (isReleased)
            return;
        isReleased = true;
        if (size > 0)
            GC.RemoveMemoryPressure(size);
        device.Release(kind, id, size);
    }
}
