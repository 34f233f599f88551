using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Carries changes of the object tree to rectangles, canvases and their components.</summary>
internal static class UiHierarchy
{
    public static void ParentChanged(Node node, Node? former)
    {
        Runtime.Current.Canvases.Order.MarkOld();
        if (node.Rect != null || node.HoldsRects)
            MarkHolders(node);
        node.Rect?.Place();
        RefreshCanvas(node);
        Tell(node, static component => component.OnParentChanged());
        former?.Rect?.MarkChildrenChanged();
        node.Parent?.Rect?.MarkChildrenChanged();
    }

    /// <summary>
    /// Into the space of an object further up, not by way of the world: there it may be scaled to nothing just now.
    /// </summary>
    public static Matrix ToAncestor(Node? node, Node ancestor)
    {
        var matrix = Matrix.Identity;
        for (var next = node; next != null && next != ancestor; next = next.Parent)
            matrix *= next.LocalMatrix();
        return matrix;
    }

    /// <summary>Finds the nearest canvas anew for the object and everything below it.</summary>
    public static void RefreshCanvas(Node node) => RefreshCanvas(node, CanvasAbove(node), false);

    /// <summary>Reaches the running components of the object and of everything below it.</summary>
    public static void Tell(Node node, Action<UiComponent> callback)
    {
        TellHere(node, callback);
        for (var i = 0; i < node.Children.Count; i++)
            Tell(node.Children[i], callback);
    }

    /// <summary>Objects without a rectangle may lie between those that have one: their moves count too.</summary>
    public static void MarkHolders(Node node)
    {
        for (var parent = node.Parent; parent is { Rect: null, HoldsRects: false }; parent = parent.Parent)
            parent.HoldsRects = true;
    }

    public static void HolderMoved(Node node)
    {
        for (var parent = node; parent != null; parent = parent.Parent)
        {
            if (parent.Rect is not { } rect)
                continue;
            rect.Canvas?.MarkBelow(rect);
            return;
        }
    }

    static void RefreshCanvas(Node node, Canvas? above, bool isChangedAbove)
    {
        var isChanged = isChangedAbove;
        if (node.Rect is { } rect)
        {
            if (rect.OwnCanvas is { } own && !ReferenceEquals(own.ParentCanvas, above))
            {
                own.ParentCanvas = above;
                isChanged = true;
            }

            var canvas = rect.OwnCanvas ?? above;
            if (!ReferenceEquals(rect.Canvas, canvas))
            {
                rect.Canvas?.MarkOrderChanged();
                rect.Canvas = canvas;
                isChanged = true;
            }

            if (!isChanged)
                return;
            canvas?.MarkOrderChanged();
            TellHere(node, static component => component.OnCanvasChanged());
            above = canvas;
        }

        for (var i = 0; i < node.Children.Count; i++)
            RefreshCanvas(node.Children[i], above, isChanged);
    }

    static Canvas? CanvasAbove(Node node)
    {
        for (var parent = node.Parent; parent != null; parent = parent.Parent)
            if (parent.Rect != null)
                return parent.Rect.Canvas;
        return null;
    }

    public static void TellHere(Node node, Action<UiComponent> callback)
    {
        for (var i = 0; i < node.Owner.Parts.Length; i++)
            if (node.Owner.Parts[i] is UiComponent { IsRunning: true } component)
                Guard.Run(component, callback);
    }
}
