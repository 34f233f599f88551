namespace Kelmo.Engine;

/// <summary>
/// A rectangle whose layout is rebuilt: all widths before all heights, since text height depends on width.
/// </summary>
internal sealed class LayoutRoot(UiRect rect) : ICanvasElement
{
    [ThreadStatic]
    static UiRect? running;

    [ThreadStatic]
    static int writes;

    Transform ICanvasElement.Transform => rect;

    /// <summary>
    /// True while a layout writes the rectangles of its own tree: marks that lead back to it say nothing new.
    /// </summary>
    public static bool IsWriting(UiRect rect) => writes > 0 && ReferenceEquals(running, UiLayout.RootOf(rect));

    /// <summary>What has to be laid out for it. Asked for at the last moment, since the tree may still change.</summary>
    public LayoutRoot Topmost => UiLayout.RootOf(rect).LayoutRoot;

    public static void BeginWrite() => writes++;

    public static void EndWrite() => writes--;

    public void Rebuild(CanvasStage stage)
    {
        if (stage != CanvasStage.Layout)
            return;
        var outer = running;
        running = rect;
        try
        {
            Ask(rect, static element => element.CalculateInputHorizontal());
            Set(rect, static controller => controller.SetLayoutHorizontal());
            Ask(rect, static element => element.CalculateInputVertical());
            Set(rect, static controller => controller.SetLayoutVertical());
        }
        finally
        {
            running = outer;
        }
    }

    void ICanvasElement.LayoutComplete()
    {
    }

    void ICanvasElement.GraphicUpdateComplete()
    {
    }

    bool ICanvasElement.IsDestroyed() => rect == null;

    /// <summary>
    /// Children answer before their parents. Everything that is set later must be asked: groups note their children.
    /// </summary>
    static void Ask(UiRect rect, Action<ILayoutElement> step)
    {
        if (!UiLayout.Has<ILayoutElement>(rect) && !UiLayout.Has<ILayoutController>(rect))
            return;
        for (var i = 0; i < rect.Node.Children.Count; i++)
            if (rect.Node.Children[i].Rect is { SceneObject.Active: true } child)
                Ask(child, step);
        for (var i = 0; i < rect.SceneObject.Parts.Length; i++)
            if (rect.SceneObject.Parts[i] is ILayoutElement element && rect.SceneObject.Parts[i].IsRunning)
                Guard.Run(element, step);
    }

    /// <summary>
    /// Parents are set before their children, and an object's own rectangle before its group places anything.
    /// </summary>
    static void Set(UiRect rect, Action<ILayoutController> step)
    {
        if (!UiLayout.Has<ILayoutController>(rect))
            return;
        SetHere(rect, step, true);
        SetHere(rect, step, false);
        for (var i = 0; i < rect.Node.Children.Count; i++)
            if (rect.Node.Children[i].Rect is { SceneObject.Active: true } child)
                Set(child, step);
    }

    static void SetHere(UiRect rect, Action<ILayoutController> step, bool fitters)
    {
        for (var i = 0; i < rect.SceneObject.Parts.Length; i++)
            if (rect.SceneObject.Parts[i] is ILayoutController controller
                && rect.SceneObject.Parts[i].IsRunning
                && controller is ILayoutFitter == fitters)
                Guard.Run(controller, step);
    }
}
