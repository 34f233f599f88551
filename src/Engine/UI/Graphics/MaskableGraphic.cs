/*
 * Connects a graphic to the two sorts of mask above it. For stencil masks, ModifiedMaterial takes
 * part in RenderMaterial and swaps in a masked material. For rectangle masks, RecalculateClipping
 * keeps the graphic registered with the RectMask2D found above it, and has to run again when
 * activity, parent, canvas or the maskable flag changes.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A graphic that masks above it cut.</summary>
public abstract class MaskableGraphic : Graphic, IMaterialModifier, IClippable
{
    [Stored("Maskable")]
    bool maskable = true;

    /// <summary>
    /// The mask with which this graphic is registered now; it is needed to sign off there when
    /// another takes over.
    /// </summary>
    RectMask2D? clippedBy;
    Material? masked;
    Material? maskedFrom;
    int maskedDepth;

    /// <summary>Inside masks the same material under a stencil test; live changes of the original reach it.</summary>
    public virtual Material? ModifiedMaterial(Material? material)
    {
        var depth = maskable ? Mask.DepthOf(UiRect) : 0;
        // A graphic whose own object has a running mask keeps its material here.
        if (depth == 0 || material == null || UiRect.Mask is { IsRunning: true })
            return material;
        // The masked material is reused until the source or the depth changes, or
        // RecalculateMasking drops it.
        if (!ReferenceEquals(material, maskedFrom) || depth != maskedDepth || masked == null)
            (masked, maskedFrom, maskedDepth) = (material.Inside(Mask.Test(depth)), material, depth);
        return masked;
    }

    public virtual void Cull(Rect clip, bool valid)
    {
        // Without a valid clip area nothing can be seen, so the graphic counts as culled.
        var culled = !valid || !clip.Overlaps(RectMask2D.InRoot(UiRect, UiRect.Rect), true);
        if (CanvasRenderer.IsCulled == culled)
            return;
        // Set before the calls below, because OnCullingChanged reads it to decide whether to queue
        // missed changes.
        CanvasRenderer.IsCulled = culled;
        CullStateChanged?.Invoke(culled);
        OnCullingChanged();
    }

    public virtual void SetClipRect(Rect clip, bool valid)
    {
        if (valid)
            CanvasRenderer.Clip(clip);
        else
            CanvasRenderer.StopClipping();
    }

    public virtual void RecalculateClipping()
    {
        // An inactive or unmaskable graphic gets no mask, and so leaves the one it had.
        var mask = maskable && IsActive() ? RectMask2D.Above(UiRect) : null;
        if (ReferenceEquals(clippedBy, mask))
            return;
        clippedBy?.RemoveClippable(this);
        clippedBy = mask;
        mask?.AddClippable(this);
    }

    public virtual void RecalculateMasking()
    {
        masked = null;
        MarkMaterialDirty();
    }

    public ValueEvent<bool>? CullStateChanged { get; set; } = new();

    public bool Maskable
    {
        get => maskable;
        set
        {
            if (maskable == value)
                return;
            // Stored first, as both recalculations read it.
            maskable = value;
            RecalculateClipping();
            RecalculateMasking();
            UiRect.Canvas?.MarkJoin();
        }
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        RecalculateClipping();
    }

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        RecalculateClipping();
    }

    protected internal override void OnParentChanged()
    {
        base.OnParentChanged();
        RecalculateClipping();
    }

    protected internal override void OnCanvasChanged()
    {
        base.OnCanvasChanged();
        RecalculateClipping();
    }
}
