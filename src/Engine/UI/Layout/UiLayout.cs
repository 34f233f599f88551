namespace Kelmo.Engine;

/// <summary>Asks rectangles for their sizes and layouts for a rebuild.</summary>
public static class UiLayout
{
    /// <summary>
    /// Queues the layout that the rectangle takes part in; it runs once, with the next canvas update.
    /// </summary>
    public static void MarkForRebuild(UiRect? rect)
    {
        if (rect != null && (IsInGroup(rect) || Has<ILayoutController>(rect)) && !LayoutRoot.IsWriting(rect))
            Runtime.Current.Canvases.Layouts.Add(rect.LayoutRoot);
    }

    /// <summary>The topmost layout that the rectangle takes part in now.</summary>
    internal static UiRect RootOf(UiRect rect)
    {
        while (IsInGroup(rect))
            rect = rect.ParentRect!;
        return rect;
    }

    /// <summary>Lays out the rectangle and everything below it at once.</summary>
    public static void RebuildNow(UiRect rect) => rect.LayoutRoot.Rebuild(CanvasStage.Layout);

    public static float MinSize(UiRect rect, UiAxis axis) => axis == UiAxis.Horizontal
        ? Ask(rect, static element => element.MinWidth)
        : Ask(rect, static element => element.MinHeight);

    /// <summary>Never below the smallest size.</summary>
    public static float PreferredSize(UiRect rect, UiAxis axis) => Math.Max(
        MinSize(rect, axis),
        axis == UiAxis.Horizontal
            ? Ask(rect, static element => element.PreferredWidth)
            : Ask(rect, static element => element.PreferredHeight));

    /// <summary>The share of surplus room; 0 wants none.</summary>
    public static float FlexibleSize(UiRect rect, UiAxis axis) => axis == UiAxis.Horizontal
        ? Ask(rect, static element => element.FlexibleWidth)
        : Ask(rect, static element => element.FlexibleHeight);

    internal static bool Has<T>(UiRect rect) where T : class
    {
        foreach (var part in rect.SceneObject.Parts)
            if (part is T && part.IsRunning)
                return true;
        return false;
    }

    /// <summary>A child has another size: its group, if there is one, places all children anew.</summary>
    internal static void MarkParent(UiRect parent)
    {
        if (Has<ILayoutParent>(parent))
            MarkForRebuild(parent);
    }

    /// <summary>A fitter changed a child: a group that takes sizes as they are has placed it by the old one.</summary>
    internal static void MarkParentThatKeepsSizes(UiRect parent, UiAxis axis)
    {
        foreach (var part in parent.SceneObject.Parts)
            if (part is ILayoutParent group && part.IsRunning && !group.SetsSize(axis))
                MarkForRebuild(parent);
    }

    static bool IsInGroup(UiRect rect) => rect.ParentRect is { } parent && Has<ILayoutParent>(parent);

    static float Ask(UiRect rect, Func<ILayoutElement, float> size)
    {
        var answer = 0f;
        var priority = int.MinValue;
        foreach (var part in rect.SceneObject.Parts)
        {
            if (part is not ILayoutElement element || !part.IsRunning || element.LayoutPriority < priority)
                continue;
            var value = size(element);
            if (value < 0 || !float.IsFinite(value))
                continue;
            answer = element.LayoutPriority > priority ? value : Math.Max(answer, value);
            priority = element.LayoutPriority;
        }

        return answer;
    }
}
