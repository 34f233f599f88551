/*
 * Declares one interface with a single method for each kind of event. EventDelivery tests running
 * components for the interface, so implementing it is enough to be reached, without registering.
 * The common base IEventHandler serves as the constraint of its generic methods.
 */
namespace Kelmo.Engine;

// What a component implements to hear of an event. Scripts may hand over no event at all.

public interface IEventHandler;

public interface IEnterHandler : IEventHandler
{
    void OnEnter(PointerEvent? pointer);
}

public interface IExitHandler : IEventHandler
{
    void OnExit(PointerEvent? pointer);
}

public interface IDownHandler : IEventHandler
{
    void OnDown(PointerEvent? pointer);
}

public interface IUpHandler : IEventHandler
{
    void OnUp(PointerEvent? pointer);
}

public interface IClickHandler : IEventHandler
{
    void OnPointerClick(PointerEvent? pointer);
}

/// <summary>
/// The chance to change the event before a drag: TrackControl switches off the drag threshold here.
/// </summary>
public interface IPotentialDragHandler : IEventHandler
{
    void OnPotentialDrag(PointerEvent? pointer);
}

public interface IBeginDragHandler : IEventHandler
{
    void OnBeginDrag(PointerEvent? pointer);
}

public interface IDragHandler : IEventHandler
{
    void OnDrag(PointerEvent? pointer);
}

public interface IEndDragHandler : IEventHandler
{
    void OnEndDrag(PointerEvent? pointer);
}

public interface IDropHandler : IEventHandler
{
    void OnDrop(PointerEvent? pointer);
}

public interface IScrollHandler : IEventHandler
{
    void OnScroll(PointerEvent? pointer);
}

public interface IUpdateSelectedHandler : IEventHandler
{
    void OnUpdateSelected(UiEvent? selection);
}

public interface ISelectHandler : IEventHandler
{
    void OnSelect(UiEvent? selection);
}

/// <summary>
/// On a change of selection this reaches the former object before OnSelect reaches the new one,
/// with the same event.
/// </summary>
public interface IDeselectHandler : IEventHandler
{
    void OnDeselect(UiEvent? selection);
}

public interface IMoveHandler : IEventHandler
{
    void OnMove(AxisEvent? move);
}

public interface ISubmitHandler : IEventHandler
{
    void OnSubmit(UiEvent? submit);
}

public interface ICancelHandler : IEventHandler
{
    void OnCancel(UiEvent? cancel);
}
