using System.Numerics;

namespace Kelmo.Engine;

// How a rectangle follows its parent, and whom it tells.
public sealed partial class UiRect
{
    /// <summary>The canvas on this object, whether it is on or off.</summary>
    internal Canvas? OwnCanvas { get; set; }

    /// <summary>What the object shows.</summary>
    internal Graphic? Graphic { get; set; }

    internal UiGroup? Group { get; set; }

    internal Mask? Mask { get; set; }

    /// <summary>The nearest canvas, on this object or above.</summary>
    internal Canvas? Canvas { get; set; }

    internal LayoutRoot LayoutRoot => field ??= new LayoutRoot(this);

    internal Vector2 Size => size;

    /// <summary>The rectangle of the parent object, if it has one.</summary>
    internal UiRect? ParentRect => Node.Parent?.Rect;

    /// <summary>The node was moved by its local position: the distance from the anchors follows.</summary>
    internal void TakeLocalPosition()
    {
        var position = Node.LocalPosition;
        anchoredPosition = new Vector2(position.X, position.Y) - AnchorPoint();
        MarkPoseChanged();
    }

    internal void MarkPoseChanged() => Canvas?.MarkMoved(this);

    /// <summary>
    /// Works out size and place from the parent, and goes on below when the size or the pivot changed.
    /// </summary>
    internal void Place()
    {
        var newSize = ParentSize() * (anchorMax - anchorMin) + sizeDelta;
        var place = AnchorPoint() + anchoredPosition;
        var position = Node.LocalPosition;
        if (position.X != place.X || position.Y != place.Y)
        {
            Node.PlaceByRect(new Vector3(place, position.Z));
            MarkPoseChanged();
        }

        if (newSize == size)
            return;
        size = newSize;
        TellChanged();
    }

    internal void MarkChildrenChanged()
    {
        Canvas?.MarkOrderChanged();
        Runtime.Current.Canvases.Order.MarkOld();
        UiHierarchy.TellHere(Node, static component => component.OnChildrenChanged());
    }

    /// <summary>A canvas that follows the screen has a size whatever stands above it.</summary>
    internal void SetRootSize(Vector2 wanted)
    {
        if (anchorMin != Vector2.Zero || anchorMax != Vector2.Zero)
            (anchorMin, anchorMax) = (Vector2.Zero, Vector2.Zero);
        if (sizeDelta == wanted && size == wanted)
            return;
        sizeDelta = wanted;
        Place();

        // Whole pixels lie elsewhere now.
        Canvas?.MarkBelow(this);
    }

    /// <summary>A layout group sets one axis, counted from the upper left corner of the parent.</summary>
    internal void DriveAxis(UiAxis axis, float distance, float? newSize)
    {
        var i = (int)axis;
        var corner = new Vector2(0, 1);
        if (anchorMin != corner || anchorMax != corner)
        {
            (anchorMin, anchorMax) = (corner, corner);
            sizeDelta = size;
        }

        var extent = newSize ?? sizeDelta[i];
        sizeDelta[i] = extent;
        anchoredPosition[i] = i == 0 ? distance + extent * pivot.X : -distance - extent * (1 - pivot.Y);
        Place();
        MarkDriven();
    }

    internal void MarkDriven() => Guard.Tell(Runtime.Current.Canvases.PropertiesDriven, this);

    private protected override void OnAttached()
    {
        base.OnAttached();
        Node.Rect = this;
        Node.HoldsRects = false;
        UiHierarchy.MarkHolders(Node);
        TakeLocalPosition();
        size = ParentSize() * (anchorMax - anchorMin) + sizeDelta;
        UiHierarchy.RefreshCanvas(Node);
        for (var i = 0; i < Node.Children.Count; i++)
            Node.Children[i].Rect?.Place();
    }

    private protected override void OnActivated() => ParentRect?.MarkChildrenChanged();

    private protected override void OnDeactivated() => ParentRect?.MarkChildrenChanged();

    void Store(ref Vector2 field, Vector2 value)
    {
        if (field == value || !IsFinite(value))
            return;
        field = value;
        Place();
    }

    static bool IsFinite(Vector2 value) => float.IsFinite(value.X + value.Y);

    void TellChanged()
    {
        MarkPoseChanged();
        var news = Runtime.Current.Canvases.RectNews;
        if (!news.Begin())
            return;
        try
        {
            UiHierarchy.TellHere(Node, static component => component.OnRectChanged());
            if (ParentRect is { } parent)
                UiLayout.MarkParent(parent);
            for (var i = 0; i < Node.Children.Count; i++)
                Node.Children[i].Rect?.Place();
        }
        finally
        {
            news.End();
        }
    }

    Vector2 ParentSize() => ParentRect is { } parent ? parent.size : Vector2.Zero;

    /// <summary>The point of the parent from which the pivot's distance counts, in the parent's own space.</summary>
    Vector2 AnchorPoint() => ParentRect is { } parent
        ? parent.size * (anchorMin + (anchorMax - anchorMin) * pivot - parent.pivot)
        : Vector2.Zero;
}
