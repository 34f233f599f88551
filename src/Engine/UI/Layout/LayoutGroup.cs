/*
 * Gathers the children that take part in a layout, answers with the sizes worked out for them, and
 * gives derived classes the means to place them. A rebuild calls CalculateInputHorizontal,
 * SetLayoutHorizontal, CalculateInputVertical and SetLayoutVertical in that order; the first fills
 * the child list that the later steps rely on. SetSizes keeps the results that the size properties
 * return. Changes to settings, rectangle or children ask for a new rebuild through MarkLayout,
 * while SetChild holds back marks that the group's own writes would raise.
 */
namespace Kelmo.Engine;

/// <summary>Places the children of its object. Inactive children and those that ignore layout are left out.</summary>
public abstract class LayoutGroup : UiComponent, ILayoutElement, ILayoutParent
{
    readonly List<UiRect> children = [];
    [Stored("Padding")]
    RectOffset? padding = new();

    [Stored("ChildAlignment")]
    TextAnchor childAlignment;

    LayoutSize horizontal;
    LayoutSize vertical;

    public virtual void CalculateInputHorizontal()
    {
        // Filled anew on each pass, in the node's child order, so an override must call this
        // before it reads Children.
        children.Clear();
        var node = Rect.Node;
        foreach (var child in node.Children)
            if (child.Rect is { SceneObject.Active: true } rect && !IgnoresLayout(rect))
                children.Add(rect);
    }

    public abstract void CalculateInputVertical();

    public abstract void SetLayoutHorizontal();

    public abstract void SetLayoutVertical();

    public RectOffset? Padding
    {
        get => padding;
        set
        {
            // Compared by reference, so another object with equal numbers still asks for a
            // rebuild.
            if (ReferenceEquals(padding, value))
                return;
            padding = value;
            MarkLayout();
        }
    }

    public TextAnchor ChildAlignment
    {
        get => childAlignment;
        set => Store(ref childAlignment, value);
    }

    public virtual float MinWidth => horizontal.Min;
    public virtual float PreferredWidth => horizontal.Preferred;
    public virtual float FlexibleWidth => horizontal.Flexible;
    public virtual float MinHeight => vertical.Min;
    public virtual float PreferredHeight => vertical.Preferred;
    public virtual float FlexibleHeight => vertical.Flexible;
    public virtual int LayoutPriority => 0;

    private protected UiRect Rect => (UiRect)Transform;

    private protected List<UiRect> Children => children;

    bool ILayoutParent.SetsSize(UiAxis axis) => SetsSize(axis);

    protected internal override void OnEnabled() => MarkLayout();

    /// <summary>
    /// Goes past the IsRunning test in MarkLayout, so the request does not depend on that flag
    /// while the component is being switched off.
    /// </summary>
    protected internal override void OnDisabled() => UiLayout.MarkForRebuild(OwnRect);

    protected internal override void OnRectChanged() => MarkLayout();

    protected internal override void OnChildrenChanged() => MarkLayout();

    private protected override void OnAttached() => RequireRect();

    private protected abstract bool SetsSize(UiAxis axis);

    private protected void SetSizes(UiAxis axis, LayoutSize size)
    {
        if (axis == UiAxis.Horizontal)
            horizontal = size;
        else
            vertical = size;
    }

    private protected LayoutSize Sizes(UiAxis axis) => axis == UiAxis.Horizontal ? horizontal : vertical;

    private protected int PaddingAlong(UiAxis axis) =>
        padding == null ? 0 : axis == UiAxis.Horizontal ? padding.Horizontal : padding.Vertical;

    private protected int PaddingBefore(UiAxis axis) =>
        padding == null ? 0 : axis == UiAxis.Horizontal ? padding.Left : padding.Top;

    /// <summary>0 at the left or top, 0.5 in the middle, 1 at the right or bottom.</summary>
    private protected float AlignmentAlong(UiAxis axis) => childAlignment.Fractions()[(int)axis];

    /// <summary>Where a block of the given length starts, padding included.</summary>
    private protected float StartOf(UiAxis axis, float length) =>
        PaddingBefore(axis) + (Rect.Size[(int)axis] - length - PaddingAlong(axis)) * AlignmentAlong(axis);

    private protected static void SetChild(UiRect child, UiAxis axis, float position, float? size = null)
    {
        // DriveAxis tells components about a changed size, and their marks would queue the layout
        // that is just running. While the count is above 0, UiLayout.MarkForRebuild drops marks
        // that lead to the running root. The finally block keeps the count balanced when a write
        // throws.
        LayoutRoot.BeginWrite();
        try
        {
            child.DriveAxis(axis, position, size);
        }
        finally
        {
            LayoutRoot.EndWrite();
        }
    }

    private protected void Store<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkLayout();
    }

    private protected void MarkLayout()
    {
        if (IsRunning)
            UiLayout.MarkForRebuild(OwnRect);
    }

    static bool IgnoresLayout(UiRect rect)
    {
        // One running ignorer that answers false keeps the child in the layout, whatever the
        // others say. Without any running ignorer the child stays in as well.
        var isAsked = false;
        foreach (var part in rect.SceneObject.Parts)
        {
            if (part is not ILayoutIgnorer ignorer || !part.IsRunning)
                continue;
            if (!ignorer.IgnoreLayout)
                return false;
            isAsked = true;
        }

        return isAsked;
    }
}
