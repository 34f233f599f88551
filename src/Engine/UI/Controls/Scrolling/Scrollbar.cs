/*
 * Maps a value of 0 to 1 to the place of a handle in its track, and a pointer back to a value. A
 * press starts TurnPages, which moves the handle towards the pointer while isPaging is set; a drag
 * clears that, notes the grip, and leaves the value to Follow. Both set Value, which clamps,
 * rounds to steps, places the handle and tells the listeners.
 */
using System.Collections;
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A handle that shows which part of something is seen, and moves it.</summary>
public class Scrollbar : TrackControl, IBeginDragHandler
{
    [Stored("Value")]
    float storedValue;

    [Stored("Size")]
    float size = 0.2f;

    [Stored("StepCount")]
    int stepCount;

    /// <summary>
    /// Where the handle was caught, from its centre; zero after a press beside it, so that the
    /// centre goes to the pointer.
    /// </summary>
    Vector2 grip;
    bool isPaging;

    public virtual void OnBeginDrag(PointerEvent? pointer)
    {
        isPaging = false;
        if (pointer == null || !MayDrag(pointer) || HandleRect.OrNull() is not { } handle)
            return;
        grip = Vector2.Zero;
        if (UiRectUtility.Contains(handle, pointer.PressPosition, pointer.PressCamera)
            && UiRectUtility.ScreenToLocal(handle, pointer.PressPosition, pointer.PressCamera, out var point))
            grip = point - handle.Rect.Centre;
    }

    /// <summary>Beside the handle a press moves on by pages until it ends or the handle has arrived.</summary>
    public override void OnDown(PointerEvent? pointer)
    {
        if (pointer == null || !MayDrag(pointer))
            return;
        base.OnDown(pointer);
        // Has to be set before the routine starts, which ends at once without it.
        isPaging = true;
        StartRoutine(TurnPages(pointer));
    }

    public override void OnUp(PointerEvent? pointer)
    {
        base.OnUp(pointer);
        isPaging = false;
    }

    /// <summary>0 to 1, in steps when there are any.</summary>
    public float Value
    {
        // With 5 steps, 0.3 gives 1.2, rounded to 1, and so 0.25.
        get => stepCount > 1 ? MathF.Round(storedValue * (stepCount - 1)) / (stepCount - 1) : storedValue;
        set
        {
            var former = Value;
            storedValue = Math.Clamp(value, 0, 1);
            // Compares rounded values: with 5 steps a move from 0.3 to 0.35 is stored but not
            // reported.
            if (former == Value)
                return;
            ShowValue();
            ValueChanged?.Invoke(Value);
        }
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

    private protected override void MoveBy(int steps) =>
        Value += steps * (stepCount > 1 ? 1f / (stepCount - 1) : 0.1f);

    private protected override void Follow(PointerEvent pointer)
    {
        if (HandleRect.OrNull()?.ParentRect is not { } track
            || !UiRectUtility.ScreenToLocal(track, pointer.Position, pointer.PressCamera, out var point))
            return;
        var axis = (int)Direction.Axis();
        // Only the part of the track that the handle leaves free counts. A track of 200 and a size
        // of 0.2 leave 160: a pointer at 120 with no grip puts the start of the handle at 100,
        // which is 0.625, or 0.375 when reversed.
        var free = track.Size[axis] * (1 - size);
        if (free <= 0)
            return;
        var start = (point - grip - track.Rect.MinCorner)[axis] - track.Size[axis] * size / 2;
        var fraction = Math.Clamp(start / free, 0, 1);
        Value = Direction.IsReversed() ? 1 - fraction : fraction;
    }

    IEnumerator TurnPages(PointerEvent pointer)
    {
        var axis = (int)Direction.Axis();
        var way = 0;
        while (isPaging && HandleRect.OrNull() is { } handle
            && UiRectUtility.ScreenToLocal(handle, pointer.Position, pointer.PressCamera, out var point))
        {
            var distance = (point - handle.Rect.Centre)[axis];
            if (Math.Abs(distance) <= handle.Size[axis] / 2)
                yield break;

            // A step may be longer than the handle, which then lies on neither side of the pointer for good.
            if (way == -Math.Sign(distance))
                yield break;
            way = Math.Sign(distance);
            // At least one step: a smaller page could be rounded back to the same value and never
            // get on.
            var page = Math.Max(size, stepCount > 1 ? 1f / (stepCount - 1) : 0.01f);
            Value += distance < 0 != Direction.IsReversed() ? -page : page;
            yield return null;
        }
    }

    private protected override void ShowValue()
    {
        if (HandleRect.OrNull() is not { ParentRect: not null } handle)
            return;
        var (min, max) = (Vector2.Zero, Vector2.One);
        var axis = (int)Direction.Axis();
        // A value of 0.25 and a size of 0.2 give 0.2 to 0.4 of the track, or 0.6 to 0.8 when
        // reversed.
        var start = Math.Clamp(Value, 0, 1) * (1 - size);
        if (Direction.IsReversed())
            start = 1 - start - size;
        (min[axis], max[axis]) = (start, start + size);
        (handle.AnchorMin, handle.AnchorMax) = (min, max);
    }
}
