/*
 * Keeps the settings of a scroll area and turns wheel and drag into positions of its content. The
 * handlers measure with UpdateBounds, correct the new position by Overshoot and pass it to
 * MoveContent; the event and the bars follow later, in OnLate. Changes to viewport and bars go
 * through MarkLayout, which queues a layout: SetLayoutHorizontal gives the viewport its room,
 * SetLayoutVertical then fits the bars to it, and Rebuild shows the position.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A window onto content that is larger than it.</summary>
public partial class ScrollRect : UiComponent, ICanvasElement, ILayoutElement, ILayoutController, IScrollHandler,
    IPotentialDragHandler, IBeginDragHandler, IEndDragHandler, IDragHandler
{
    [Stored("Viewport")]
    UiRect? viewport;

    [Stored("HorizontalScrollbar")]
    Scrollbar? horizontalScrollbar;

    [Stored("VerticalScrollbar")]
    Scrollbar? verticalScrollbar;

    [Stored("HorizontalScrollbarVisibility")]
    ScrollbarVisibility horizontalScrollbarVisibility;

    [Stored("VerticalScrollbarVisibility")]
    ScrollbarVisibility verticalScrollbarVisibility;

    [Stored("HorizontalScrollbarSpacing")]
    float horizontalScrollbarSpacing;

    [Stored("VerticalScrollbarSpacing")]
    float verticalScrollbarSpacing;

    /// <summary>
    /// Acts only once the layout has set the sizes. The bars are shown without overshoot, and the
    /// new sizes are noted in last, so that sizes changed by the layout alone raise no
    /// ValueChanged.
    /// </summary>
    public virtual void Rebuild(CanvasStage stage)
    {
        if (stage != CanvasStage.PostLayout)
            return;
        hasLayout = true;
        UpdateBounds();
        ShowPosition(Vector2.Zero);
        // A move that listeners have not heard of yet stays news.
        last = (last.Position, view, content);
    }

    public virtual void LayoutComplete()
    {
    }

    public virtual void GraphicUpdateComplete()
    {
    }

    /// <summary>
    /// Without content it counts as inactive, which lets the pointer handlers use Content unchecked
    /// after this test.
    /// </summary>
    public override bool IsActive() => base.IsActive() && Content != null;

    public virtual void StopMovement() => Velocity = Vector2.Zero;

    public virtual void OnScroll(PointerEvent? pointer)
    {
        if (pointer == null || !IsActive())
            return;
        UpdateBounds();

        // A wheel that turns up shows what lies above: the content goes down. To the right it goes left, also where a
        // negative sensitivity has been meant to achieve that.
        var delta = pointer.ScrollDelta * new Vector2(1, -1);
        // With one axis open, the stronger of both wheel directions drives it: a wheel turned up
        // by 1 at a sensitivity of 40 moves content that only scrolls sideways 40 to the right.
        if (Vertical && !Horizontal)
            delta = new Vector2(0, Math.Abs(delta.X) > Math.Abs(delta.Y) ? delta.X : delta.Y);
        else if (Horizontal && !Vertical)
            delta = new Vector2(Math.Abs(delta.Y) > Math.Abs(delta.X) ? delta.Y : delta.X, 0);
        var position = Content!.AnchoredPosition
            + delta * new Vector2(-Math.Abs(ScrollSensitivity), ScrollSensitivity);
        // Elastic content may be turned beyond its edge; Coast brings it back.
        if (MovementType == ScrollMovement.Clamped)
            position += Overshoot(position - Content.AnchoredPosition);
        // Makes the spring in Coast slacker until OnLate clears it.
        isScrolling = true;
        MoveContent(position);
        UpdateBounds();
    }

    /// <summary>
    /// Stops gliding content before a drag has begun.
    /// </summary>
    public virtual void OnPotentialDrag(PointerEvent? pointer)
    {
        if (PointerEvent.IsLeft(pointer))
            Velocity = Vector2.Zero;
    }

    /// <summary>
    /// Notes where the pointer and the content are at the start, and OnDrag reckons from these two.
    /// Another pointer that begins a drag meanwhile takes over the lead, with a start of its own.
    /// </summary>
    public virtual void OnBeginDrag(PointerEvent? pointer)
    {
        if (pointer == null || !PointerEvent.IsLeft(pointer) || !IsActive())
            return;
        UpdateBounds();
        UiRectUtility.ScreenToLocal(View, pointer.Position, pointer.PressCamera, out dragStart);
        contentStart = Content!.AnchoredPosition;
        (isDragging, dragger) = (true, pointer.PointerId);
    }

    /// <summary>
    /// The velocity stays: with Inertia the content glides on from it.
    /// </summary>
    public virtual void OnEndDrag(PointerEvent? pointer)
    {
        // A script may end the drag without saying whose.
        if (PointerEvent.IsLeft(pointer) && (pointer is not { PointerId: >= 0 } || pointer.PointerId == dragger))
            isDragging = false;
    }

    public virtual void OnDrag(PointerEvent? pointer)
    {
        if (!isDragging || pointer?.PointerId != dragger || !PointerEvent.IsLeft(pointer) || !IsActive()
            || !UiRectUtility.ScreenToLocal(View, pointer.Position, pointer.PressCamera, out var point))
            return;
        UpdateBounds();
        // Reckoned from the start of the drag, not from the last event, so that stretching does
        // not add up.
        var position = contentStart + point - dragStart;
        var offset = Overshoot(position - Content!.AnchoredPosition);
        // Brings the position back to the edge. Elastic content then regains part of the pull: 100
        // beyond the edge of a view of 200, the offset is -100, its stretched part about -43, and
        // the content ends 43 beyond.
        position += offset;
        if (MovementType == ScrollMovement.Elastic)
            position -= new Vector2(Stretched(offset.X, view.Width), Stretched(offset.Y, view.Height));
        MoveContent(position);
    }

    /// <summary>A pointer leads the content just now.</summary>
    protected bool IsHeld => isDragging;

    public virtual void CalculateInputHorizontal()
    {
    }

    public virtual void CalculateInputVertical()
    {
    }

    /// <summary>Gives the viewport the room of bars that are not needed.</summary>
    public virtual void SetLayoutHorizontal() => MakeRoom();

    /// <summary>
    /// Needs the offsets of the viewport that SetLayoutHorizontal has set, since the bars are made
    /// as long as the viewport.
    /// </summary>
    public virtual void SetLayoutVertical()
    {
        PlaceBars();
        UpdateBounds();
    }

    [Stored]
    public UiRect? Content { get; set; }

    [Stored]
    public bool Horizontal { get; set; } = true;

    [Stored]
    public bool Vertical { get; set; } = true;

    [Stored]
    public ScrollMovement MovementType { get; set; } = ScrollMovement.Elastic;

    /// <summary>Seconds in which elastic content springs back.</summary>
    [Stored]
    public float Elasticity { get; set; } = 0.1f;

    [Stored]
    public bool Inertia { get; set; } = true;

    /// <summary>The part of the speed that is left after a second.</summary>
    [Stored]
    public float DecelerationRate { get; set; } = 0.135f;

    /// <summary>Units for one notch of the wheel.</summary>
    [Stored]
    public float ScrollSensitivity { get; set; } = 40;

    /// <summary>The own rectangle when there is none.</summary>
    public UiRect? Viewport
    {
        get => viewport;
        set
        {
            viewport = value;
            MarkLayout();
        }
    }

    public Scrollbar? HorizontalScrollbar
    {
        get => horizontalScrollbar;
        set => Exchange(ref horizontalScrollbar, value, horizontalListener);
    }

    public Scrollbar? VerticalScrollbar
    {
        get => verticalScrollbar;
        set => Exchange(ref verticalScrollbar, value, verticalListener);
    }

    public ScrollbarVisibility HorizontalScrollbarVisibility
    {
        get => horizontalScrollbarVisibility;
        set => SetVisibility(ref horizontalScrollbarVisibility, value, horizontalScrollbar);
    }

    public ScrollbarVisibility VerticalScrollbarVisibility
    {
        get => verticalScrollbarVisibility;
        set => SetVisibility(ref verticalScrollbarVisibility, value, verticalScrollbar);
    }

    public float HorizontalScrollbarSpacing
    {
        get => horizontalScrollbarSpacing;
        set => Store(ref horizontalScrollbarSpacing, value);
    }

    public float VerticalScrollbarSpacing
    {
        get => verticalScrollbarSpacing;
        set => Store(ref verticalScrollbarSpacing, value);
    }

    /// <summary>Hears the normalised position whenever the content has moved, by whatever means.</summary>
    public ValueEvent<Vector2>? ValueChanged { get; set; } = new();

    /// <summary>Units a second.</summary>
    public Vector2 Velocity { get; set; }

    /// <summary>(0, 0) shows the lower left of the content, (1, 1) the upper right.</summary>
    public Vector2 NormalizedPosition
    {
        get => new(HorizontalNormalizedPosition, VerticalNormalizedPosition);
        set
        {
            SetNormalized(value.X, 0);
            SetNormalized(value.Y, 1);
        }
    }

    /// <summary>
    /// Reading may run a canvas update first, if there has been no layout since this was enabled. A
    /// new value that moves the content also stops its velocity on this axis.
    /// </summary>
    public float HorizontalNormalizedPosition
    {
        get => Normalized(0);
        set => SetNormalized(value, 0);
    }

    public float VerticalNormalizedPosition
    {
        get => Normalized(1);
        set => SetNormalized(value, 1);
    }

    public virtual float MinWidth => -1;
    public virtual float PreferredWidth => -1;
    public virtual float FlexibleWidth => -1;
    public virtual float MinHeight => -1;
    public virtual float PreferredHeight => -1;
    public virtual float FlexibleHeight => -1;
    public virtual int LayoutPriority => -1;

    /// <summary>
    /// The listener leaves the old bar before the field is overwritten. It joins the new one only
    /// while running, since OnEnabled adds it otherwise; added both times, it would be called
    /// twice.
    /// </summary>
    void Exchange(ref Scrollbar? bar, Scrollbar? value, Action<float> listener)
    {
        bar.OrNull()?.ValueChanged?.RemoveListener(listener);
        bar = value;
        if (IsRunning)
            bar.OrNull()?.ValueChanged?.AddListener(listener);
        MarkLayout();
    }

    void Store<T>(ref T field, T value)
    {
        // An equal value costs no layout.
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkLayout();
    }

    void MarkLayout()
    {
        // Nothing is queued for a control that does not run; OnEnabled marks it later.
        if (!IsRunning)
            return;
        Runtime.Current.Canvases.Layouts.Add(this);
        UiLayout.MarkForRebuild(OwnRect);
    }
}
