using System.Numerics;

namespace Kelmo.Engine;

// The steps that a graphic runs by itself.
public abstract partial class Graphic
{
    Canvas? registeredAt;

    Transform ICanvasElement.Transform => Transform;

    /// <summary>
    /// Writes the mesh in the space of the own rectangle. By default one quad in the graphic's colour.
    /// </summary>
    protected internal virtual void FillMesh(VertexStream stream)
    {
        var rect = PixelAdjustedRect();
        stream.AddQuad(rect.MinCorner, rect.MaxCorner, Colour, Vector2.Zero, Vector2.One);
    }

    protected internal override void OnEnabled()
    {
        Register();
        MarkAllDirty();
        UiRect.Canvas?.MarkOrderChanged();
        UiRect.Mask?.TellChanged();
    }

    protected internal override void OnDisabled()
    {
        Unregister();
        Runtime.Current.Canvases.Graphics.Remove(this);
        CanvasRenderer.Depth = -1;
        UiRect.Canvas?.MarkOrderChanged();
        UiRect.Mask?.TellChanged();
        UiLayout.MarkForRebuild(UiRect);
    }

    protected internal override void OnRectChanged()
    {
        MarkVerticesDirty();
        MarkLayoutDirty();
    }

    protected internal override void OnParentChanged() => MarkAllDirty();

    protected internal override void OnCanvasChanged()
    {
        Register();
        MarkAllDirty();
    }

    private protected override void OnAttached()
    {
        RequireRect();
        renderer = new CanvasRenderer();
        renderer.Attach(SceneObject);
        UiRect.Graphic = this;
    }

    private protected override void OnEnd()
    {
        base.OnEnd();
        if (renderer == null)
            return;
        if (ReferenceEquals(UiRect.Graphic, this))
            UiRect.Graphic = null;
        renderer.End();
    }

    /// <summary>Puts the graphic on the hit list of its present canvas.</summary>
    void Register()
    {
        var canvas = UiRect.Canvas;
        if (!ReferenceEquals(registeredAt, canvas))
            Unregister();
        registeredAt = canvas;
        canvas?.HitList.Add(this);
    }

    void Unregister()
    {
        registeredAt?.HitList.Remove(this);
        registeredAt = null;
    }

    /// <summary>Fills the mesh now, unless the graphic is out of sight and will do so when it is seen.</summary>
    private protected void RefreshMesh()
    {
        areVerticesDirty = CanvasRenderer.IsCulled;
        if (!areVerticesDirty)
            UpdateMesh();
    }

    void UpdateMesh()
    {
        var mesh = CanvasRenderer.Mesh;
        mesh.Clear();
        try
        {
            if (UiRect.Size is { X: >= 0, Y: >= 0 })
                FillMesh(mesh);
            foreach (var part in SceneObject.Parts)
                if (part is UiMeshEffect effect && part.IsRunning)
                    Guard.Run((effect, mesh), static work => work.effect.ModifyMesh(work.mesh));
        }
        finally
        {
            CanvasRenderer.TakeMesh();
            Runtime.Current.Canvases.Fills++;
        }
    }
}
