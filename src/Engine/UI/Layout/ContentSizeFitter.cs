/*
 * Sets width and height to the minimum or preferred size that UiLayout measures, one axis for each
 * layout call. Enabling, disabling, a changed rectangle and, while running, a new mode only ask
 * for a rebuild; the size itself is written in the layout calls.
 */
namespace Kelmo.Engine;

/// <summary>Gives its own rectangle the size that the content asks for.</summary>
public class ContentSizeFitter : UiComponent, ILayoutFitter
{
    [Stored("HorizontalFit")]
    FitMode horizontalFit;

    [Stored("VerticalFit")]
    FitMode verticalFit;

    public virtual void SetLayoutHorizontal() => Fit(UiAxis.Horizontal, horizontalFit);

    public virtual void SetLayoutVertical() => Fit(UiAxis.Vertical, verticalFit);

    public FitMode HorizontalFit
    {
        get => horizontalFit;
        set => Store(ref horizontalFit, value);
    }

    public FitMode VerticalFit
    {
        get => verticalFit;
        set => Store(ref verticalFit, value);
    }

    protected internal override void OnEnabled() => UiLayout.MarkForRebuild(OwnRect);

    protected internal override void OnDisabled() => UiLayout.MarkForRebuild(OwnRect);

    protected internal override void OnRectChanged() => UiLayout.MarkForRebuild(OwnRect);

    private protected override void OnAttached() => RequireRect();

    void Store(ref FitMode field, FitMode value)
    {
        if (field == value)
            return;
        field = value;
        if (IsRunning)
            UiLayout.MarkForRebuild(OwnRect);
    }

    void Fit(UiAxis axis, FitMode mode)
    {
        // Free leaves the axis as it is, and does not mark the rectangle as driven.
        if (mode is not (FitMode.Minimum or FitMode.Preferred) || OwnRect is not { } rect)
            return;
        var before = rect.Size[(int)axis];
        LayoutRoot.BeginWrite();
        // Ends the write even if measuring or resizing throws, so that begin and end stay paired.
        try
        {
            var isSmallest = mode == FitMode.Minimum;
            rect.SetSize(axis, isSmallest ? UiLayout.MinSize(rect, axis) : UiLayout.PreferredSize(rect, axis));
        }
        finally
        {
            LayoutRoot.EndWrite();
        }

        rect.MarkDriven();
        // The parent is told only when the size really differs, so a fit that has settled causes
        // no further work above.
        if (rect.Size[(int)axis] != before && rect.ParentRect is { } parent)
            UiLayout.MarkParentThatKeepsSizes(parent, axis);
    }
}
