using System.Numerics;

namespace Kelmo.Engine;

// Where a canvas stands among the others, and what has to be drawn anew.
public sealed partial class Canvas
{
    readonly List<Canvas> nested = [];
    Canvas? parentCanvas;

    /// <summary>The nearest canvas above this one.</summary>
    internal Canvas? ParentCanvas
    {
        get => parentCanvas;
        set
        {
            parentCanvas?.nested.Remove(this);
            parentCanvas = value;
            value?.nested.Add(this);
            if (value == null)
                Place();
        }
    }

    internal UiRect Rect => (UiRect)Transform;

    /// <summary>The canvas whose mesh holds this one's graphics: itself, unless it is nested and sorts with its parent.</summary>
    internal Canvas Sorter => IsRoot || overrideSorting ? this : parentCanvas!.Sorter;

    /// <summary>Something has to be joined again: place, colour or mesh of a graphic.</summary>
    internal bool NeedsJoin { get; private set; } = true;

    internal void MarkJoin() => Sorter.NeedsJoin = true;

    /// <summary>Graphics came, went or changed their order.</summary>
    internal void MarkOrderChanged() => MarkJoin();

    /// <summary>A rectangle of this canvas moved, and with it everything below. A moving root changes one matrix only.</summary>
    internal void MarkMoved(UiRect rect)
    {
        if (IsRoot && ReferenceEquals(rect, Rect))
            return;
        MarkJoin();
        foreach (var canvas in nested)
            if (canvas.Rect.Node.IsWithin(rect.Node))
                canvas.MarkMoved(rect);
    }

    private protected override void OnAttached()
    {
        SceneObject.AddComponent(typeof(UiRect));
        Rect.OwnCanvas = this;
        UiHierarchy.RefreshCanvas(Rect.Node);
    }

    private protected override void OnActivated()
    {
        Runtime.Current.Canvases.Add(this);
        Place();
        MarkOrderChanged();
    }

    private protected override void OnDeactivated()
    {
        Runtime.Current.Canvases.Remove(this);
        MarkOrderChanged();
    }

    private protected override void OnEnd()
    {
        base.OnEnd();
        Rect.OwnCanvas = null;
        UiHierarchy.RefreshCanvas(Rect.Node);
        ParentCanvas = null;
    }

    void TellScaleChanged() => UiHierarchy.Tell(Rect.Node, static component => component.OnCanvasChanged());
}
