using System.Collections;
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A handle that shows which part of something is seen, and moves it.</summary>
public class Scrollbar : Selectable, ICanvasElement, IBeginDragHandler, IDragHandler, IPotentialDragHandler
{
    [Stored("HandleRect")]
    UiRect? handleRect;

    [Stored("Direction")]
    SliderDirection direction;

    [Stored("Value")]
    float storedValue;

    [Stored("Size")]
    float size = 0.2f;

    [Stored("StepCount")]
    int stepCount;

    Vector2 grip;
    bool isPaging;

    public virtual void Rebuild(CanvasStage stage)
    {
    }

    public virtual void LayoutComplete()
    {
    }

    public virtual void GraphicUpdateComplete()
    {
    }

    public virtual void OnBeginDrag(PointerEvent? pointer)
    {
        isPaging = false;
        if (pointer == null || !MayDrag(pointer) || handleRect.OrNull() is not { } handle)
            return;
        grip = Vector2.Zero;
        if (UiRectUtility.Contains(handle, pointer.PressPosition, pointer.PressCamera)
            && UiRectUtility.ScreenToLocal(handle, pointer.PressPosition, pointer.PressCamera, out var point))
            grip = point - handle.Rect.Centre;
    }

    public virtual void OnDrag(PointerEvent? pointer)
    {
        if (pointer != null && MayDrag(pointer))
            Follow(pointer);
    }

    /// <summary>Beside the handle a press moves on by pages until it ends or the handle has arrived.</summary>
    public override void OnDown(PointerEvent? pointer)
    {
        if (pointer == null || !MayDrag(pointer))
            return;
        base.OnDown(pointer);
        isPaging = true;
        StartRoutine(TurnPages(pointer));
    }

    public override void OnUp(PointerEvent? pointer)
    {
        base.OnUp(pointer);
        isPaging = false;
    }

    public override void OnMove(AxisEvent? move)
    {
        var steps = direction.StepsOf(this, move);
        if (steps == 0)
            base.OnMove(move);
        else
            Value += steps * Step;
    }

    public override Selectable? FindLeft() => IsOwn(UiAxis.Horizontal) ? null : base.FindLeft();

    public override Selectable? FindRight() => IsOwn(UiAxis.Horizontal) ? null : base.FindRight();

    public override Selectable? FindUp() => IsOwn(UiAxis.Vertical) ? null : base.FindUp();

    public override Selectable? FindDown() => IsOwn(UiAxis.Vertical) ? null : base.FindDown();

    public virtual void OnPotentialDrag(PointerEvent? pointer)
    {
        if (pointer != null)
            pointer.UseDragThreshold = false;
    }

    /// <param name="includeRectLayouts">Turns the rectangles too.</param>
    public void SetDirection(SliderDirection direction, bool includeRectLayouts)
    {
        var former = this.direction;
        Direction = direction;
        if (!includeRectLayouts || OwnRect is not { } rect)
            return;
        SliderDirections.TurnLayout(rect, former, direction);
        ShowValue();
    }

    public UiRect? HandleRect
    {
        get => handleRect;
        set => Store(ref handleRect, value);
    }

    public SliderDirection Direction
    {
        get => direction;
        set => Store(ref direction, value);
    }

    /// <summary>0 to 1, in steps when there are any.</summary>
    public float Value
    {
        get => stepCount > 1 ? MathF.Round(storedValue * (stepCount - 1)) / (stepCount - 1) : storedValue;
        set => Set(value, true);
    }

    /// <summary>The seen part, 0 to 1: the length of the handle.</summary>
    public float Size
    {
        get => size;
        set => Store(ref size, Math.Clamp(value, 0, 1));
    }

    /// <summary>0 and 1 for none.</summary>
    public int StepCount
    {
        get => stepCount;
        set => Store(ref stepCount, value);
    }

    public ValueEvent<float>? ValueChanged { get; set; } = new();

    float Step => stepCount > 1 ? 1f / (stepCount - 1) : 0.1f;

    internal void Set(float wanted, bool notifies)
    {
        var former = Value;
        storedValue = Math.Clamp(wanted, 0, 1);
        if (former == Value)
            return;
        ShowValue();
        if (notifies)
            ValueChanged?.Invoke(Value);
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        ShowValue();
    }

    protected internal override void OnDisabled()
    {
        isPaging = false;
        base.OnDisabled();
    }

    bool IsOwn(UiAxis axis) => Navigation.Mode == NavigationMode.Automatic && direction.Axis() == axis;

    bool MayDrag(PointerEvent pointer) => IsActive() && IsInteractable() && IsLeft(pointer);

    void Store<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        ShowValue();
    }

    void Follow(PointerEvent pointer)
    {
        if (handleRect.OrNull()?.ParentRect is not { } track
            || !UiRectUtility.ScreenToLocal(track, pointer.Position, pointer.PressCamera, out var point))
            return;
        var axis = (int)direction.Axis();
        var free = track.Size[axis] * (1 - size);
        if (free <= 0)
            return;
        var start = (point - grip - track.Rect.MinCorner)[axis] - track.Size[axis] * size / 2;
        var fraction = Math.Clamp(start / free, 0, 1);
        Value = direction.IsReversed() ? 1 - fraction : fraction;
    }

    IEnumerator TurnPages(PointerEvent pointer)
    {
        var axis = (int)direction.Axis();
        while (isPaging && handleRect.OrNull() is { } handle
            && UiRectUtility.ScreenToLocal(handle, pointer.Position, pointer.PressCamera, out var point))
        {
            var distance = (point - handle.Rect.Centre)[axis];
            if (Math.Abs(distance) <= handle.Size[axis] / 2)
                yield break;
            var page = Math.Max(size, 0.01f);
            Value += distance < 0 != direction.IsReversed() ? -page : page;
            yield return null;
        }
    }

    void ShowValue()
    {
        if (handleRect.OrNull() is not { ParentRect: not null } handle)
            return;
        var (min, max) = (Vector2.Zero, Vector2.One);
        var axis = (int)direction.Axis();
        var start = Math.Clamp(Value, 0, 1) * (1 - size);
        if (direction.IsReversed())
            start = 1 - start - size;
        (min[axis], max[axis]) = (start, start + size);
        (handle.AnchorMin, handle.AnchorMax) = (min, max);
    }
}
