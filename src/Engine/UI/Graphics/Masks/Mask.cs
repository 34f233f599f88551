/*
 * Cuts what lies below an object through the stencil buffer. The object's graphic gets a material
 * that raises the stencil value by one where it draws, and Test gives the state that passes only
 * at a given depth. The depth is counted by walking up the parents, so nested masks add up. Each
 * time the mask is switched on or off, it marks its canvas and has the maskable graphics below
 * work out their masking again.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Limits everything below its object to the shape of the object's own graphic.</summary>
public class Mask : UiComponent, ILocationFilter, IMaterialModifier
{
    [Stored("ShowMaskGraphic")]
    bool showMaskGraphic = true;

    /// <summary>
    /// Kept for as long as the source material and the depth stay the same, so repeated requests
    /// get one and the same material.
    /// </summary>
    Material? writing;
    Material? writingFrom;
    int writingDepth;

    public virtual bool MaskEnabled() => IsActive() && Graphic is { IsRunning: true };

    public virtual bool IsLocationValid(Vector2 screenPoint, Camera? camera) =>
        !MaskEnabled() || UiRectUtility.Contains(UiRect, screenPoint, camera);

    /// <summary>The material with which the graphic leaves its shape in the stencil.</summary>
    public virtual Material? ModifiedMaterial(Material? material)
    {
        if (!MaskEnabled() || material == null)
            return material;
        var depth = DepthOf(UiRect);
        if (!ReferenceEquals(material, writingFrom) || depth != writingDepth || writing == null)
            (writing, writingFrom, writingDepth) = (material.Inside(Raise(depth)), material, depth);
        return writing;
    }

    public UiRect? UiRect => OwnRect;

    public bool ShowMaskGraphic
    {
        get => showMaskGraphic;
        set
        {
            if (showMaskGraphic == value)
                return;
            showMaskGraphic = value;
            OwnRect?.Canvas?.MarkJoin();
        }
    }

    public Graphic? Graphic => OwnRect?.Graphic.OrNull();

    /// <summary>Draws only where that many masks overlap.</summary>
    internal static StencilState Test(int depth) =>
        depth == 0 ? new StencilState(CompareMode.Always, 0) : new StencilState(CompareMode.Equal, (byte)depth);

    /// <summary>
    /// Passes only where the outer masks have drawn. A mask at depth 1 turns 1 into 2, and leaves 0
    /// alone.
    /// </summary>
    internal static StencilState Raise(int depth) =>
        new(CompareMode.Equal, (byte)depth, Pass: StencilOperation.Increase);

    /// <summary>
    /// Takes back what Raise did at the same depth: at depth 1 it looks for 2 and returns it to 1.
    /// </summary>
    internal static StencilState Lower(int depth) =>
        new(CompareMode.Equal, (byte)(depth + 1), Pass: StencilOperation.Decrease);

    /// <summary>How many masks above cut what is on the rectangle's object.</summary>
    internal static int DepthOf(UiRect? rect)
    {
        var depth = 0;
        if (rect == null)
            return depth;
        for (var node = rect.Node; node != null; node = node.Parent)
        {
            // A canvas that is its own sorter ends the count, so masks above it do not reach in.
            // This comes before the look at the parent. A mask on the starting object itself is
            // not counted.
            if (node.Rect?.OwnCanvas is { } canvas && ReferenceEquals(canvas.Sorter, canvas))
                break;
            if (node.Parent?.Rect?.Mask is { } mask && mask.MaskEnabled())
                depth++;
        }

        return depth;
    }

    protected internal override void OnEnabled() => TellChanged();

    protected internal override void OnDisabled() => TellChanged();

    private protected override void OnAttached()
    {
        RequireRect();
        OwnRect!.Mask = this;
    }

    private protected override void OnEnd()
    {
        base.OnEnd();
        // Another mask may hold the place by now, and must keep it.
        if (OwnRect is { } rect && ReferenceEquals(rect.Mask, this))
            rect.Mask = null;
    }

    /// <summary>What lies below is cut in another way now.</summary>
    internal void TellChanged()
    {
        if (OwnRect is not { } rect)
            return;
        rect.Canvas?.MarkJoin();
        UiHierarchy.Tell(rect.Node, static component => (component as MaskableGraphic)?.RecalculateMasking());
    }
}
