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

    /// <summary>The canvas's own graphics that the pointer may hit.</summary>
    internal IndexedSet<Graphic> HitList { get; } = new();

    /// <summary>Switched on, and all canvases above too.</summary>
    internal bool IsShown => IsRunning && (parentCanvas == null || parentCanvas.IsShown);

    /// <summary>
    /// The canvas whose mesh holds this one's graphics: itself, unless it is nested and sorts with its parent.
    /// </summary>
    internal Canvas Sorter => IsRoot || overrideSorting ? this : parentCanvas!.Sorter;

    /// <summary>Something has to be joined again: place, colour or mesh of a graphic.</summary>
    internal bool NeedsJoin { get; private set; } = true;

    /// <summary>Place among all active canvases as they lie in the tree.</summary>
    internal int TreePlace
    {
        get
        {
            Runtime.Current.Canvases.Order.Refresh();
            return treePlace;
        }
    }

    bool isNumberingOld = true;
    int treePlace;

    internal void SetTreePlace(int place) => treePlace = place;

    internal void MarkJoin() => Sorter.NeedsJoin = true;

    /// <summary>Takes over mesh and colour of a graphic that finds room where it was before.</summary>
    internal void Refresh(CanvasRenderer renderer)
    {
        var sorter = Sorter;
        if (!sorter.NeedsJoin)
            sorter.NeedsJoin = !sorter.mesh.Refresh(renderer);
    }

    /// <summary>Graphics came, went or changed their order.</summary>
    internal void MarkOrderChanged()
    {
        var sorter = Sorter;
        sorter.NeedsJoin = sorter.isNumberingOld = true;
    }

    /// <summary>
    /// Gives each graphic its place in the drawing order, for hits that come before the next join too.
    /// </summary>
    internal void Number()
    {
        if (!isNumberingOld || !IsShown)
            return;
        isNumberingOld = false;
        var next = 0;
        Number(Rect.Node, ref next);
    }

    /// <summary>
    /// A rectangle of this canvas moved, and with it everything below. A moving root changes one matrix only.
    /// </summary>
    internal void MarkMoved(UiRect rect)
    {
        if (!IsRoot || !ReferenceEquals(rect, Rect))
            MarkBelow(rect);
    }

    /// <summary>Everything on and below the rectangle is joined again.</summary>
    internal void MarkBelow(UiRect rect)
    {
        MarkJoin();
        foreach (var canvas in nested)
            if (canvas.Rect.Node.IsWithin(rect.Node))
                canvas.MarkBelow(rect);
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
        Scaler = (CanvasScaler?)SceneObject.FindComponent(typeof(CanvasScaler));
        Place();
        MarkOrderChanged();
        MarkBelow(Rect);
    }

    private protected override void OnDeactivated()
    {
        Runtime.Current.Canvases.Remove(this);
        MarkBelow(Rect);
        UpdateSlot();
        UiHierarchy.Tell(Rect.Node, static component => component.OnCanvasHidden());

        // Nobody writes into what is out of sight, or moves it with the keys.
        if (SceneObject.Active && EventSystem.Current is { SelectedObject: { } selected } events
            && selected.Node.IsWithin(Rect.Node))
            events.Select(null);
    }

    private protected override void OnEnd()
    {
        base.OnEnd();
        if (Owner != null)
        {
            Rect.OwnCanvas = null;
            UiHierarchy.RefreshCanvas(Rect.Node);
        }

        ParentCanvas = null;
        mesh.Dispose();
    }

    void Number(Node node, ref int next)
    {
        var isOther = node.Rect?.OwnCanvas is { } canvas
            && canvas != this
            && (!canvas.IsRunning || canvas.overrideSorting);
        if (isOther || !node.Owner.Active)
            return;
        if (node.Rect is { Graphic: { IsRunning: true } graphic })
            graphic.CanvasRenderer.Depth = next++;
        for (var i = 0; i < node.Children.Count; i++)
            Number(node.Children[i], ref next);
    }

    void TellChanged()
    {
        MarkBelow(Rect);
        UiHierarchy.Tell(Rect.Node, static component => component.OnCanvasChanged());
    }
}
