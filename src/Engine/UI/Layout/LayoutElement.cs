/*
 * Holds stored sizes that UiLayout reads when it works out what a rectangle asks for. UiLayout.Ask
 * skips negative values and lets the highest priority win, so the default of -1 leaves a size to
 * components of lower priority. A setter stores its value and, while the component runs, queues a
 * rebuild through UiLayout.MarkForRebuild; enabling and disabling ask for one too.
 */
namespace Kelmo.Engine;

/// <summary>
/// Overrides the sizes that an object asks for. Below 0 a size leaves the word to the other components.
/// </summary>
public class LayoutElement : UiComponent, ILayoutElement, ILayoutIgnorer
{
    [Stored("IgnoreLayout")]
    bool ignoreLayout;

    [Stored("MinWidth")]
    float minWidth = -1;

    [Stored("MinHeight")]
    float minHeight = -1;

    [Stored("PreferredWidth")]
    float preferredWidth = -1;

    [Stored("PreferredHeight")]
    float preferredHeight = -1;

    [Stored("FlexibleWidth")]
    float flexibleWidth = -1;

    [Stored("FlexibleHeight")]
    float flexibleHeight = -1;

    /// <summary>
    /// One above the 0 that LayoutGroup answers by default, so a size set here beats the one of
    /// such a group on the same object even when it is smaller.
    /// </summary>
    [Stored("LayoutPriority")]
    int layoutPriority = 1;

    /// <summary>
    /// Nothing to work out: the sizes are stored, not gathered from children.
    /// </summary>
    public virtual void CalculateInputHorizontal()
    {
    }

    public virtual void CalculateInputVertical()
    {
    }

    public virtual bool IgnoreLayout
    {
        get => ignoreLayout;
        set => Store(ref ignoreLayout, value);
    }

    public virtual float MinWidth
    {
        get => minWidth;
        set => Store(ref minWidth, value);
    }

    public virtual float MinHeight
    {
        get => minHeight;
        set => Store(ref minHeight, value);
    }

    public virtual float PreferredWidth
    {
        get => preferredWidth;
        set => Store(ref preferredWidth, value);
    }

    public virtual float PreferredHeight
    {
        get => preferredHeight;
        set => Store(ref preferredHeight, value);
    }

    public virtual float FlexibleWidth
    {
        get => flexibleWidth;
        set => Store(ref flexibleWidth, value);
    }

    public virtual float FlexibleHeight
    {
        get => flexibleHeight;
        set => Store(ref flexibleHeight, value);
    }

    public virtual int LayoutPriority
    {
        get => layoutPriority;
        set => Store(ref layoutPriority, value);
    }

    protected internal override void OnEnabled() => UiLayout.MarkForRebuild(OwnRect);

    protected internal override void OnDisabled() => UiLayout.MarkForRebuild(OwnRect);

    private protected override void OnAttached() => RequireRect();

    void Store<T>(ref T field, T value)
    {
        // An equal value queues no rebuild; the default comparer also takes NaN as equal to NaN.
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (IsRunning)
            UiLayout.MarkForRebuild(OwnRect);
    }
}
