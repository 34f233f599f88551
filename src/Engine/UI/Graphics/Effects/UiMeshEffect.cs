namespace Kelmo.Engine;

/// <summary>Changes the mesh of the graphic on its object, each time it is filled.</summary>
public abstract class UiMeshEffect : UiComponent
{
    const int MostVertices = 65_000;

    bool isReported;

    protected Graphic? Graphic => OwnRect?.Graphic.OrNull();

    /// <summary>Runs the other form on a mesh of one's own and writes the result back.</summary>
    public virtual void ModifyMesh(Mesh mesh)
    {
        var stream = new VertexStream();
        stream.Read(mesh);
        ModifyMesh(stream);
        stream.Write(mesh);
    }

    public abstract void ModifyMesh(VertexStream stream);

    protected internal override void OnEnabled() => MarkGraphic();

    protected internal override void OnDisabled() => MarkGraphic();

    /// <summary>
    /// Whether a mesh may become so many times as large. Each effect copies what those before it have added, and a
    /// dozen of them would fill the memory. The log says once what was left out.
    /// </summary>
    protected bool MayGrow(VertexStream stream, int times)
    {
        if ((long)stream.VertexCount * times <= MostVertices)
            return true;
        if (!isReported)
            EngineLog.Write(
                $"{this} is left out: the mesh of {stream.VertexCount} vertices would grow too large", LogKind.Warning);
        isReported = true;
        return false;
    }

    private protected void MarkGraphic() => Graphic?.MarkVerticesDirty();
}
