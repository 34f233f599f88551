/*
 * Keeps a ready delegate for each kind of event, so that sending one creates no new delegate.
 * EventDelivery takes the handler type from the delegate and calls it on the running components
 * that implement that interface, as EventSystem.Select does with Deselect and Select. Exceptions
 * are not caught here but in EventDelivery.Send.
 */
namespace Kelmo.Engine;

/// <summary>How each kind of handler is called, to be handed to <see cref="EventDelivery"/>.</summary>
public static class EventCalls
{
    public static readonly Action<IEnterHandler, PointerEvent> Enter = static (to, data) => to.OnEnter(data);
    public static readonly Action<IExitHandler, PointerEvent> Exit = static (to, data) => to.OnExit(data);
    public static readonly Action<IDownHandler, PointerEvent> Down = static (to, data) => to.OnDown(data);
    public static readonly Action<IUpHandler, PointerEvent> Up = static (to, data) => to.OnUp(data);
    public static readonly Action<IClickHandler, PointerEvent> Click = static (to, data) => to.OnPointerClick(data);
    public static readonly Action<IPotentialDragHandler, PointerEvent> PotentialDrag =
        static (to, data) => to.OnPotentialDrag(data);
    public static readonly Action<IBeginDragHandler, PointerEvent> BeginDrag =
        static (to, data) => to.OnBeginDrag(data);
    public static readonly Action<IDragHandler, PointerEvent> Drag = static (to, data) => to.OnDrag(data);
    public static readonly Action<IEndDragHandler, PointerEvent> EndDrag = static (to, data) => to.OnEndDrag(data);
    public static readonly Action<IDropHandler, PointerEvent> Drop = static (to, data) => to.OnDrop(data);
    public static readonly Action<IScrollHandler, PointerEvent> Scroll = static (to, data) => to.OnScroll(data);
    public static readonly Action<IUpdateSelectedHandler, UiEvent> UpdateSelected =
        static (to, data) => to.OnUpdateSelected(data);
    /// <summary>
    /// Takes a plain UiEvent and not a PointerEvent, because a selection can also change without a
    /// pointer: EventSystem.Select creates an event when it gets no reason.
    /// </summary>
    public static readonly Action<ISelectHandler, UiEvent> Select = static (to, data) => to.OnSelect(data);
    public static readonly Action<IDeselectHandler, UiEvent> Deselect = static (to, data) => to.OnDeselect(data);
    /// <summary>
    /// Needs the AxisEvent itself, since the handler reads the direction from it and writes the
    /// next object into it.
    /// </summary>
    public static readonly Action<IMoveHandler, AxisEvent> Move = static (to, data) => to.OnMove(data);
    public static readonly Action<ISubmitHandler, UiEvent> Submit = static (to, data) => to.OnSubmit(data);
    public static readonly Action<ICancelHandler, UiEvent> Cancel = static (to, data) => to.OnCancel(data);
}
