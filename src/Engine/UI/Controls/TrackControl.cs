using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A control with a handle on a track, which follows the pointer and the keys along it.</summary>
public abstract class TrackControl : Selectable, ICanvasElement, IDragHandler, IPotentialDragHandler
{
    [Stored("HandleRect")]
    UiRect? handleRect;

    [Stored("Direction")]
    SliderDirection direction;

    public virtual void Rebuild(CanvasStage stage)
    {
    }

    public virtual void LayoutComplete()
    {
    }

    public virtual void GraphicUpdateComplete()
    {
    }

    public virtual void OnDrag(PointerEvent? pointer)
    {
        if (pointer != null && MayDrag(pointer))
            Follow(pointer);
    }

    /// <summary>Keys along the track change the value unless they lead to another control.</summary>
    public override void OnMove(AxisEvent? move)
    {
        var steps = move == null ? 0 : StepsOf(move.Direction);
        if (steps == 0)
            base.OnMove(move);
        else
            MoveBy(steps);
    }

    public override Selectable? FindLeft() => IsOwn(UiAxis.Horizontal) ? null : base.FindLeft();

    public override Selectable? FindRight() => IsOwn(UiAxis.Horizontal) ? null : base.FindRight();

    public override Selectable? FindUp() => IsOwn(UiAxis.Vertical) ? null : base.FindUp();

    public override Selectable? FindDown() => IsOwn(UiAxis.Vertical) ? null : base.FindDown();

    /// <summary>The handle moves at the first pixel.</summary>
    public virtual void OnPotentialDrag(PointerEvent? pointer)
    {
        if (pointer != null)
            pointer.UseDragThreshold = false;
    }

    /// <param name="includeRectLayouts">Turns the rectangles too; the control stays in its place.</param>
    public void SetDirection(SliderDirection direction, bool includeRectLayouts)
    {
        var former = this.direction;
        Direction = direction;
        if (!includeRectLayouts || OwnRect is not { } rect)
            return;
        if (former.Axis() != direction.Axis())
            UiRectUtility.SwapAxes(rect, true, true);
        if (former.IsReversed() != direction.IsReversed())
            UiRectUtility.MirrorLayout(rect, (int)direction.Axis(), true, true);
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

    public ValueEvent<float>? ValueChanged { get; set; } = new();

    /// <summary>Puts the handle where the pointer has dragged it.</summary>
    private protected abstract void Follow(PointerEvent pointer);

    private protected abstract void MoveBy(int steps);

    private protected abstract void ShowValue();

    private protected bool MayDrag(PointerEvent pointer) => IsActive() && IsInteractable() && PointerEvent.IsLeft(pointer);

    private protected void Store<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        ShowValue();
    }

    bool IsOwn(UiAxis axis) => Navigation.Mode == NavigationMode.Automatic && direction.Axis() == axis;

    /// <summary>1 or -1 for a key that moves the handle, 0 for one that leads to another control or nowhere.</summary>
    int StepsOf(MoveDirection key)
    {
        var axis = key switch
        {
            MoveDirection.Left or MoveDirection.Right => UiAxis.Horizontal,
            MoveDirection.Up or MoveDirection.Down => UiAxis.Vertical,
            _ => (UiAxis?)null,
        };
        if (axis != direction.Axis() || !IsActive() || !IsInteractable() || Neighbour(key) != null)
            return 0;
        var isUpward = key is MoveDirection.Right or MoveDirection.Up;
        return isUpward != direction.IsReversed() ? 1 : -1;
    }
}
