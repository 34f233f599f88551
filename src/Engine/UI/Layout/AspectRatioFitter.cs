/*
 * Derives one side of its rectangle from the other, or both from the parent's size. Enabling, a
 * changed rectangle or parent and new settings all lead to Fit, which checks that it may act and
 * then writes the size. The two layout calls do nothing.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Keeps its own rectangle at one relation of width to height. Acts at every change, not only in a layout.
/// </summary>
public class AspectRatioFitter : UiComponent, ILayoutFitter
{
    [Stored("AspectMode")]
    AspectMode aspectMode;

    [Stored("AspectRatio")]
    float aspectRatio = 1;

    /// <summary>
    /// Writing the size can report a changed rectangle, which leads back to Fit. This flag ends
    /// that inner call.
    /// </summary>
    bool isFitting;

    public virtual void SetLayoutHorizontal()
    {
    }

    public virtual void SetLayoutVertical()
    {
    }

    public AspectMode AspectMode
    {
        get => aspectMode;
        set
        {
            if (aspectMode == value)
                return;
            aspectMode = value;
            Fit();
        }
    }

    /// <summary>Width divided by height.</summary>
    public float AspectRatio
    {
        get => aspectRatio;
        set
        {
            if (aspectRatio == value)
                return;
            aspectRatio = value;
            Fit();
        }
    }

    protected internal override void OnEnabled() => Fit();

    protected internal override void OnRectChanged() => Fit();

    protected internal override void OnParentChanged() => Fit();

    private protected override void OnAttached() => RequireRect();

    void Fit()
    {
        // Written as a negation so that NaN is turned away along with zero and negative ratios.
        if (isFitting || !IsRunning || !(aspectRatio > 0) || OwnRect is not { } rect)
            return;
        isFitting = true;
        try
        {
            Fit(rect);
        }
        finally
        {
            isFitting = false;
        }
    }

    void Fit(UiRect rect)
    {
        switch (aspectMode)
        {
            case AspectMode.WidthControlsHeight:
                rect.SetSize(UiAxis.Vertical, rect.Size.X / aspectRatio);
                break;
            case AspectMode.HeightControlsWidth:
                rect.SetSize(UiAxis.Horizontal, rect.Size.Y * aspectRatio);
                break;
            case AspectMode.FitInParent or AspectMode.EnvelopeParent when rect.ParentRect is { } parent:
                rect.AnchorMin = Vector2.Zero;
                rect.AnchorMax = Vector2.One;
                rect.AnchoredPosition = Vector2.Zero;
                // The anchors span the parent, so SizeDelta is the difference from its size. In a
                // parent of 200 x 100 with ratio 1, fitting gives (-100, 0), a square of 100
                // inside it; enveloping gives (0, 100), a square of 200 that covers it.
                var isWider = parent.Size.X > parent.Size.Y * aspectRatio;
                rect.SizeDelta = isWider == (aspectMode == AspectMode.FitInParent)
                    ? new Vector2(parent.Size.Y * aspectRatio - parent.Size.X, 0)
                    : new Vector2(0, parent.Size.X / aspectRatio - parent.Size.Y);
                break;
            // With no mode, or no parent rectangle to measure, nothing is written and the
            // rectangle is not marked as driven.
            default:
                return;
        }

        rect.MarkDriven();
    }
}
