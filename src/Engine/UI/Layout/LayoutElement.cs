namespace Kelmo.Engine;

/// <summary>Overrides the sizes that an object asks for. Below 0 a size leaves the word to the other components.</summary>
public class LayoutElement : UiComponent, ILayoutElement, ILayoutIgnorer
{
    bool ignoreLayout;
    float minWidth = -1;
    float minHeight = -1;
    float preferredWidth = -1;
    float preferredHeight = -1;
    float flexibleWidth = -1;
    float flexibleHeight = -1;
    int layoutPriority = 1;

    public virtual void CalculateInputHorizontal()
    {
    }

    public virtual void CalculateInputVertical()
    {
    }

    [Stored]
    public virtual bool IgnoreLayout
    {
        get => ignoreLayout;
        set => Store(ref ignoreLayout, value);
    }

    [Stored]
    public virtual float MinWidth
    {
        get => minWidth;
        set => Store(ref minWidth, value);
    }

    [Stored]
    public virtual float MinHeight
    {
        get => minHeight;
        set => Store(ref minHeight, value);
    }

    [Stored]
    public virtual float PreferredWidth
    {
        get => preferredWidth;
        set => Store(ref preferredWidth, value);
    }

    [Stored]
    public virtual float PreferredHeight
    {
        get => preferredHeight;
        set => Store(ref preferredHeight, value);
    }

    [Stored]
    public virtual float FlexibleWidth
    {
        get => flexibleWidth;
        set => Store(ref flexibleWidth, value);
    }

    [Stored]
    public virtual float FlexibleHeight
    {
        get => flexibleHeight;
        set => Store(ref flexibleHeight, value);
    }

    [Stored]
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
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (IsRunning)
            UiLayout.MarkForRebuild(OwnRect);
    }
}
