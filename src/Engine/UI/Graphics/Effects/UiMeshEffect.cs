namespace Kelmo.Engine;

/// <summary>Changes the mesh of the graphic on its object, each time it is filled.</summary>
public abstract class UiMeshEffect : UiComponent
{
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

    private protected Graphic? Graphic => OwnRect?.Graphic.OrNull();

    private protected void MarkGraphic() => Graphic?.MarkVerticesDirty();
}
