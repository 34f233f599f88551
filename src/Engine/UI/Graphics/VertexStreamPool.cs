namespace Kelmo.Engine;

/// <summary>Streams that wait for the next mesh; a fill inside another fill takes a second one.</summary>
internal sealed class VertexStreamPool
{
    readonly Stack<VertexStream> free = new();

    public VertexStream Take() => free.TryPop(out var stream) ? stream : new VertexStream();

    public void Return(VertexStream stream)
    {
        stream.Clear();
        free.Push(stream);
    }
}
