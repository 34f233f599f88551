using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A handle on a track that stands for a number.</summary>
public class Slider : Selectable, ICanvasElement, IDragHandler, IPotentialDragHandler
{
    [Stored("FillRect")]
    UiRect? fillRect;

    [Stored("HandleRect")]
    UiRect? handleRect;

    [Stored("Direction")]
    SliderDirection direction;

    [Stored("MinValue")]
    float minValue;

    [Stored("MaxValue")]
    float maxValue = 1;

    [Stored("WholeNumbers")]
    bool wholeNumbers;

    [Stored("Value")]
    float storedValue;

    Vector2 grip;

    public virtual void Rebuild(CanvasStage stage)
    {
    }

    public virtual void LayoutComplete()
    {
    }

    public virtual void GraphicUpdateComplete()
    {
    }

    /// <summary>Takes the handle where it is touched; the track moves it there.</summary>
    public override void OnDown(PointerEvent? pointer)
    {
        if (pointer == null || !MayDrag(pointer))
            return;
        base.OnDown(pointer);
        grip = Vector2.Zero;
        if (handleRect.OrNull() is { } handle
            && UiRectUtility.Contains(handle, pointer.PressPosition, pointer.PressCamera))
        {
            if (UiRectUtility.ScreenToLocal(handle, pointer.PressPosition, pointer.PressCamera, out var point))
                grip = point;
        }
        else
        {
            Follow(pointer);
        }
    }

    public virtual void OnDrag(PointerEvent? pointer)
    {
        if (pointer != null && MayDrag(pointer))
            Follow(pointer);
    }

    /// <summary>Keys along the track change the value unless they lead to another control.</summary>
    public override void OnMove(AxisEvent? move)
    {
        var steps = direction.StepsOf(this, move);
        if (steps == 0)
            base.OnMove(move);
        else
            Value += steps * (wholeNumbers ? 1 : (maxValue - minValue) * 0.1f);
    }

    public override Selectable? FindLeft() => IsOwn(UiAxis.Horizontal) ? null : base.FindLeft();

    public override Selectable? FindRight() => IsOwn(UiAxis.Horizontal) ? null : base.FindRight();

    public override Selectable? FindUp() => IsOwn(UiAxis.Vertical) ? null : base.FindUp();

    public override Selectable? FindDown() => IsOwn(UiAxis.Vertical) ? null : base.FindDown();

    /// <summary>A slider moves at the first pixel.</summary>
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

    /// <summary>Reaches from the start of the track to the value.</summary>
    public UiRect? FillRect
    {
        get => fillRect;
        set => Store(ref fillRect, value);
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
        get => Math.Abs(maxValue - minValue) < 1e-6f ? 0 : Math.Clamp((Value - minValue) / (maxValue - minValue), 0, 1);
        set => Value = float.Lerp(minValue, maxValue, Math.Clamp(value, 0, 1));
    }

    public ValueEvent<float>? ValueChanged { get; set; } = new();

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        storedValue = Limited(storedValue);
        ShowValue();
    }

    protected internal override void OnRectChanged()
    {
        base.OnRectChanged();
        ShowValue();
    }

    static UiRect? ParentOf(UiRect? rect) => rect.OrNull()?.ParentRect;

    bool IsOwn(UiAxis axis) => Navigation.Mode == NavigationMode.Automatic && direction.Axis() == axis;

    bool MayDrag(PointerEvent pointer) => IsActive() && IsInteractable() && IsLeft(pointer);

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
        ValueChanged?.Invoke(limited);
    }

    void Store<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        ShowValue();
    }

    void StoreLimit<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Set(storedValue);
        ShowValue();
    }

    void Follow(PointerEvent pointer)
    {
        var track = ParentOf(handleRect) ?? ParentOf(fillRect);
        var axis = (int)direction.Axis();
        if (track == null || track.Size[axis] <= 0
            || !UiRectUtility.ScreenToLocal(track, pointer.Position, pointer.PressCamera, out var point))
            return;
        var fraction = Math.Clamp((point - track.Rect.MinCorner - grip)[axis] / track.Size[axis], 0, 1);
        NormalizedValue = direction.IsReversed() ? 1 - fraction : fraction;
    }

    void ShowValue()
    {
        var axis = (int)direction.Axis();
        var place = direction.IsReversed() ? 1 - NormalizedValue : NormalizedValue;
        if (ParentOf(fillRect) != null)
        {
            var (min, max) = (Vector2.Zero, Vector2.One);
            if (fillRect!.Graphic is Image { Kind: ImageKind.Filled } image)
                image.FillAmount = NormalizedValue;
            else if (direction.IsReversed())
                min[axis] = place;
            else
                max[axis] = place;
            (fillRect.AnchorMin, fillRect.AnchorMax) = (min, max);
        }

        if (ParentOf(handleRect) != null)
        {
            var (min, max) = (Vector2.Zero, Vector2.One);
            min[axis] = max[axis] = place;
            (handleRect!.AnchorMin, handleRect.AnchorMax) = (min, max);
        }
    }
}
