using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Something that a canvas draws. Changes only mark it; the canvas update rebuilds what is marked, once.
/// </summary>
public abstract partial class Graphic : UiComponent, ICanvasElement
{
    [Stored("Colour")]
    Colour colour = Colour.White;

    [Stored("Material")]
    Material? material;

    [Stored("RaycastTarget")]
    bool raycastTarget = true;

    bool areVerticesDirty = true;
    bool isMaterialDirty = true;
    Action? layoutListeners;
    Action? verticesListeners;
    Action? materialListeners;
    CanvasRenderer? renderer;

    public virtual void MarkAllDirty()
    {
        MarkLayoutDirty();
        MarkVerticesDirty();
        MarkMaterialDirty();
    }

    public virtual void MarkLayoutDirty()
    {
        if (!IsActive())
            return;
        UiLayout.MarkForRebuild(UiRect);
        Guard.Tell(layoutListeners);
    }

    public virtual void MarkVerticesDirty()
    {
        areVerticesDirty = true;
        if (!IsActive())
            return;
        Runtime.Current.Canvases.Graphics.Add(this);
        Guard.Tell(verticesListeners);
    }

    public virtual void MarkMaterialDirty()
    {
        isMaterialDirty = true;
        if (!IsActive())
            return;
        Runtime.Current.Canvases.Graphics.Add(this);
        Guard.Tell(materialListeners);
    }

    /// <summary>A graphic that comes into sight catches up with its changes.</summary>
    public virtual void OnCullingChanged()
    {
        if (!CanvasRenderer.IsCulled && (areVerticesDirty || isMaterialDirty) && IsActive())
            Runtime.Current.Canvases.Graphics.Add(this);
    }

    /// <summary>Fills mesh and material in the stage before rendering, unless the graphic is out of sight.</summary>
    public virtual void Rebuild(CanvasStage stage)
    {
        if (stage != CanvasStage.PreRender || CanvasRenderer.IsCulled)
            return;
        if (areVerticesDirty)
        {
            areVerticesDirty = false;
            UpdateMesh();
        }

        if (!isMaterialDirty)
            return;
        isMaterialDirty = false;
        if (IsActive())
            CanvasRenderer.SetMaterial(RenderMaterial, MainTexture);
    }

    public virtual void LayoutComplete()
    {
    }

    public virtual void GraphicUpdateComplete()
    {
    }

    public virtual void SetNativeSize()
    {
    }

    /// <summary>Whether no filter on the object or above it refuses the point.</summary>
    public virtual bool RayCast(Vector2 screenPoint, Camera? camera)
    {
        if (!IsActive())
            return false;
        var ignoresGroups = false;
        for (Node? node = UiRect.Node; node != null; node = node.Parent)
        {
            foreach (var part in node.Owner.Parts)
            {
                if (part is not ILocationFilter filter || !part.IsRunning)
                    continue;
                if (filter is UiGroup group)
                {
                    if (ignoresGroups)
                        continue;
                    ignoresGroups = group.IgnoreParents;
                }

                if (!filter.IsLocationValid(screenPoint, camera))
                    return false;
            }

            if (node.Rect?.OwnCanvas is { IsRunning: true, IsRoot: false, OverrideSorting: true })
                break;
        }

        return true;
    }

    public Vector2 PixelAdjustPoint(Vector2 point) =>
        Canvas is { PixelPerfect: true } canvas ? UiRectUtility.PixelAdjustPoint(point, Transform, canvas) : point;

    /// <summary>The rectangle itself unless the canvas is pixel-perfect.</summary>
    public Rect PixelAdjustedRect() =>
        Canvas is { PixelPerfect: true } canvas ? UiRectUtility.PixelAdjustRect(UiRect, canvas) : UiRect.Rect;

    /// <summary>Tints the drawn mesh towards a colour; the graphic's own colour stays.</summary>
    public virtual void FadeColour(Colour target, float duration, bool ignoreTimeScale, bool useAlpha) =>
        FadeColour(target, duration, ignoreTimeScale, useAlpha, true);

    public virtual void FadeColour(Colour target, float duration, bool ignoreTimeScale, bool useAlpha, bool useRgb)
    {
        if (useAlpha || useRgb)
            Runtime.Current.Canvases.Fades.Start(CanvasRenderer, target, duration, ignoreTimeScale, useAlpha, useRgb);
    }

    public virtual void FadeAlpha(float target, float duration, bool ignoreTimeScale) =>
        FadeColour(new Colour(0, 0, 0, target), duration, ignoreTimeScale, true, false);

    public void AddLayoutListener(Action? listener) => layoutListeners += listener;

    public void RemoveLayoutListener(Action? listener) => layoutListeners -= listener;

    public void AddVerticesListener(Action? listener) => verticesListeners += listener;

    public void RemoveVerticesListener(Action? listener) => verticesListeners -= listener;

    public void AddMaterialListener(Action? listener) => materialListeners += listener;

    public void RemoveMaterialListener(Action? listener) => materialListeners -= listener;

    public static Material DefaultGraphicMaterial => Canvas.DefaultMaterial();

    public virtual Colour Colour
    {
        get => colour;
        set
        {
            if (colour == value)
                return;
            colour = value;
            MarkVerticesDirty();
        }
    }

    /// <summary>Whether the pointer can hit the graphic.</summary>
    public virtual bool RaycastTarget
    {
        get => raycastTarget;
        set => raycastTarget = value;
    }

    /// <summary>Place in the drawing order of the canvas, -1 when not drawn.</summary>
    public int Depth => CanvasRenderer.Depth;

    public UiRect UiRect => (UiRect)Transform;

    public Canvas? Canvas => UiRect.Canvas;

    public CanvasRenderer CanvasRenderer =>
        renderer ?? throw new InvalidOperationException($"{GetType().Name} is on no scene object");

    public virtual Material? DefaultMaterial => DefaultGraphicMaterial;

    /// <summary>None restores the default one.</summary>
    public virtual Material? Material
    {
        get => material.OrNull() ?? DefaultMaterial;
        set
        {
            if (ReferenceEquals(material, value))
                return;
            material = value;
            MarkMaterialDirty();

            // Effects may fill the mesh for one material alone.
            MarkVerticesDirty();
        }
    }

    /// <summary>The material after everything on the object that modifies it, masks for instance.</summary>
    public virtual Material? RenderMaterial
    {
        get
        {
            var result = Material;
            foreach (var part in SceneObject.Parts)
                if (part is IMaterialModifier modifier && part.IsRunning)
                    result = modifier.ModifiedMaterial(result);
            return result;
        }
    }

    public virtual Texture? MainTexture => GraphicDefaults.Texture;

    /// <summary>Moved to the nearest whole pixel where it is drawn.</summary>
    internal virtual bool SnapsToPixels => false;
}
