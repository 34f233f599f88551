/*
 * Turns a pointer position or a key step into a number between two limits, and the number back
 * into anchors for a handle and a fill. Presses and drags reach Follow, keys reach MoveBy, and
 * both end in Set, which limits, stores, shows and then notifies. A drag relies on OnDown having
 * run first, because that measures the grip. TrackControl decides which drags and keys count.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A handle on a track that stands for a number.</summary>
public class Slider : TrackControl
{
    [Stored("FillRect")]
    UiRect? fillRect;

    [Stored("MinValue")]
    float minValue;

    [Stored("MaxValue")]
    float maxValue = 1;

    [Stored("WholeNumbers")]
    bool wholeNumbers;

    [Stored("Value")]
    float storedValue;

    /// <summary>
    /// Where the handle is held, in its own coordinates. Follow subtracts it, so the handle does
    /// not jump to centre itself under the pointer.
    /// </summary>
    Vector2 grip;

    /// <summary>Takes the handle where it is touched; the track moves it there.</summary>
    public override void OnDown(PointerEvent? pointer)
    {
        if (pointer == null || !MayDrag(pointer))
            return;
        base.OnDown(pointer);
        grip = Vector2.Zero;
        if (HandleRect.OrNull() is { } handle
            && UiRectUtility.Contains(handle, pointer.PressPosition, pointer.PressCamera))
        {
            if (UiRectUtility.ScreenToLocal(handle, pointer.PressPosition, pointer.PressCamera, out var point))
                grip = point;
        }
        else
        {
            // A press beside the handle brings it there at once, with a grip of zero.
            Follow(pointer);
        }
    }

    /// <summary>Reaches from the start of the track to the value.</summary>
    public UiRect? FillRect
    {
        get => fillRect;
        set => Store(ref fillRect, value);
    }

    public float MinValue
    {
        get => minValue;
        set => StoreLimit(ref minValue, value);
    }

    public float MaxValue
    {
        get => maxValue;
        set => StoreLimit(ref maxValue, value);
    }

    public bool WholeNumbers
    {
        get => wholeNumbers;
        set => StoreLimit(ref wholeNumbers, value);
    }

    public virtual float Value
    {
        get => wholeNumbers ? MathF.Round(storedValue) : storedValue;
        set => Set(value);
    }

    /// <summary>0 at the smallest value, 1 at the largest.</summary>
    public float NormalizedValue
    {
        // A range of almost nothing gives 0 and avoids a division by zero. With limits 10 and 20,
        // writing 0.25 stores 12.5; with whole numbers that rounds to the even 12, and 0.2 is read
        // back.
        get => Math.Abs(maxValue - minValue) < 1e-6f ? 0 : Math.Clamp((Value - minValue) / (maxValue - minValue), 0, 1);
        set => Value = float.Lerp(minValue, maxValue, Math.Clamp(value, 0, 1));
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        // Limits the value directly and not through Set, so enabling does not raise ValueChanged.
        storedValue = Limited(storedValue);
        ShowValue();
    }

    protected internal override void OnRectChanged()
    {
        base.OnRectChanged();
        ShowValue();
    }

    static UiRect? ParentOf(UiRect? rect) => rect.OrNull()?.ParentRect;

    float Limited(float wanted)
    {
        var limited = wanted < minValue ? minValue : wanted > maxValue ? maxValue : wanted;
        return wholeNumbers ? MathF.Round(limited) : limited;
    }

    void Set(float wanted)
    {
        var limited = Limited(wanted);
        if (storedValue == limited)
            return;
        storedValue = limited;
        ShowValue();
        // Listeners come last and find the new value stored and shown. One that writes the same
        // value again ends at the comparison above.
        ValueChanged?.Invoke(limited);
    }

    void StoreLimit<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        // Brings the value within the new limits and notifies only if it changed. The handle must
        // be placed again even if it did not: 5 stands at 0.5 between 0 and 10, but at 0.25
        // between 0 and 20.
        Set(storedValue);
        ShowValue();
    }

    private protected override void MoveBy(int steps) =>
        Value += steps * (wholeNumbers ? 1 : (maxValue - minValue) * 0.1f);

    private protected override void Follow(PointerEvent pointer)
    {
        var track = ParentOf(HandleRect) ?? ParentOf(fillRect);
        var axis = (int)Direction.Axis();
        if (track == null || track.Size[axis] <= 0
            || !UiRectUtility.ScreenToLocal(track, pointer.Position, pointer.PressCamera, out var point))
            return;
        // On a track 200 wide that starts at -100, a pointer at 10 with a grip of 4 gives (10 +
        // 100 - 4) / 200 = 0.53. A reversed direction makes that 0.47.
        var fraction = Math.Clamp((point - track.Rect.MinCorner - grip)[axis] / track.Size[axis], 0, 1);
        NormalizedValue = Direction.IsReversed() ? 1 - fraction : fraction;
    }

    private protected override void ShowValue()
    {
        var axis = (int)Direction.Axis();
        var place = Direction.IsReversed() ? 1 - NormalizedValue : NormalizedValue;
        if (ParentOf(fillRect) != null)
        {
            var (min, max) = (Vector2.Zero, Vector2.One);
            // A filled image keeps its full size and shows the value by its fill amount. Others
            // are stretched by one anchor: at 0.3 the fill spans 0 to 0.3, or 0.7 to 1 when
            // reversed.
            if (fillRect!.Graphic is Image { Kind: ImageKind.Filled } image)
                image.FillAmount = NormalizedValue;
            else if (Direction.IsReversed())
                min[axis] = place;
            else
                max[axis] = place;
            (fillRect.AnchorMin, fillRect.AnchorMax) = (min, max);
        }

        if (ParentOf(HandleRect) != null)
        {
            var (min, max) = (Vector2.Zero, Vector2.One);
            // Equal anchors pin the handle to one point along the track, while it spans the track
            // crosswise.
            min[axis] = max[axis] = place;
            (HandleRect!.AnchorMin, HandleRect.AnchorMax) = (min, max);
        }
    }
}
