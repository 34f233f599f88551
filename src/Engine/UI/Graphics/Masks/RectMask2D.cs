/*
 * Clips by plain rectangles instead of by stencil. Graphics enter and leave through AddClippable
 * and RemoveClippable, and PerformClipping hands each of them the overlap of this mask's padded
 * rectangle with those of the active masks above, in root canvas space. While enabled, the mask is
 * listed with the runtime's canvases. Switching it on or off has the clippables below recalculate
 * their clipping.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Clips the graphics below its object to its own rectangle, and to those of the masks further up.</summary>
public class RectMask2D : UiComponent, ILocationFilter
{
    readonly IndexedSet<IClippable> clipped = new();

    [Stored("Padding")]
    Vector4 padding;

    public virtual bool IsLocationValid(Vector2 screenPoint, Camera? camera)
    {
        // A mask that is not in force lets every point through.
        if (!IsActive() || UiRect is not { } rect)
            return true;
        return UiRectUtility.ScreenToLocal(rect, screenPoint, camera, out var point) && Inner(rect).Contains(point);
    }

    public virtual void PerformClipping()
    {
        if (UiRect is not { } own)
            return;
        var clip = InRoot(own, Inner(own));
        var valid = clip is { Width: > 0, Height: > 0 };
        // Narrows the area mask by mask and stops once nothing is left. On one axis, 0 to 100 and
        // 60 to 150 leave 60 to 100, while 0 to 50 and 80 to 120 give a minimum of 80 above a
        // maximum of 50, which is not valid.
        for (var above = Above(own); above != null && valid; above = Above(above.OwnRect!))
        {
            var other = InRoot(above.OwnRect!, above.Inner(above.OwnRect!));
            clip = Rect.MinMax(
                Math.Max(clip.X, other.X), Math.Max(clip.Y, other.Y),
                Math.Min(clip.MaxX, other.MaxX), Math.Min(clip.MaxY, other.MaxY));
            valid = clip is { Width: > 0, Height: > 0 };
        }

        // From the end, since those that hear of it may take themselves out.
        for (var i = clipped.Count - 1; i >= 0; i--)
        {
            // One call may take out several entries, which leaves the index beyond the new end.
            if (i >= clipped.Count)
                continue;
            var target = clipped[i];
            target.SetClipRect(clip, valid);
            target.Cull(clip, valid);
        }
    }

    public void AddClippable(IClippable? clippable)
    {
        if (clippable == null)
            return;
        clipped.Add(clippable);
        OwnRect?.Canvas?.MarkJoin();
    }

    public void RemoveClippable(IClippable? clippable)
    {
        if (clippable == null)
            return;
        // Undoes the clip first, then culls against everywhere, so that a graphic that was culled
        // here does not stay hidden after it leaves.
        clippable.SetClipRect(default, false);
        clippable.Cull(CanvasMesh.Everywhere, true);
        clipped.Remove(clippable);
    }

    public Rect CanvasRect => UiRect is { } rect ? InRoot(rect, rect.Rect) : default;

    public UiRect? UiRect => OwnRect;

    /// <summary>Left, bottom, right, top.</summary>
    internal Vector4 Padding
    {
        get => padding;
        set
        {
            padding = value;
            OwnRect?.Canvas?.MarkJoin();
        }
    }

    /// <summary>The nearest mask above an object that is in force there.</summary>
    internal static RectMask2D? Above(UiRect rect)
    {
        // Looks at parents only, so a mask never finds itself, and PerformClipping can climb by
        // calling this again from each mask it finds. A canvas that is its own sorter ends the
        // search.
        for (var node = rect.Node; node != null; node = node.Parent)
        {
            if (node.Rect?.OwnCanvas is { } canvas && ReferenceEquals(canvas.Sorter, canvas))
                return null;
            if (node.Parent is not { } parent)
                return null;
            foreach (var part in parent.Owner.Parts)
                if (part is RectMask2D mask && mask.IsActive())
                    return mask;
        }

        return null;
    }

    /// <summary>The smallest upright rectangle around an area, in the space of the root canvas.</summary>
    internal static Rect InRoot(UiRect rect, Rect area) =>
        rect.Canvas is { } canvas ? UiRectUtility.Around(area, canvas.ToRoot(rect)) : area;

    protected internal override void OnEnabled()
    {
        Runtime.Current.Canvases.Masks.Add(this);
        TellChanged();
    }

    protected internal override void OnDisabled()
    {
        Runtime.Current.Canvases.Masks.Remove(this);
        TellChanged();
    }

    private protected override void OnAttached() => RequireRect();

    /// <summary>
    /// Positive padding shrinks the area and negative padding widens it: 0 to 100 with 10 on the
    /// left and 20 on the right becomes 10 to 80.
    /// </summary>
    Rect Inner(UiRect rect)
    {
        var area = rect.Rect;
        return Rect.MinMax(area.X + Padding.X, area.Y + Padding.Y, area.MaxX - Padding.Z, area.MaxY - Padding.W);
    }

    void TellChanged()
    {
        if (OwnRect is not { } rect)
            return;
        rect.Canvas?.MarkJoin();
        UiHierarchy.Tell(rect.Node, static component => (component as IClippable)?.RecalculateClipping());
    }
}
