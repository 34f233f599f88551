/*
 * Pairs a handler interface with the call to make on it, so that code which passes events on can
 * take the kind as a plain value. The static properties each hold one shared instance, built by
 * For, and Send runs its stored delegate through EventDelivery. The private constructor keeps
 * other classes from adding kinds.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// A kind of event that one object can hand to another. It reaches that object alone, not those above it.
/// </summary>
sealed class PassedEvent
{
    readonly Action<SceneObject, PointerEvent> send;

    PassedEvent(Action<SceneObject, PointerEvent> send) => this.send = send;

    public static PassedEvent Down { get; } = For<IDownHandler>(static (handler, data) => handler.OnDown(data));

    public static PassedEvent Up { get; } = For<IUpHandler>(static (handler, data) => handler.OnUp(data));

    public static PassedEvent Click { get; } =
        For<IClickHandler>(static (handler, data) => handler.OnPointerClick(data));

    public static PassedEvent Submit { get; } = For<ISubmitHandler>(static (handler, data) => handler.OnSubmit(data));

    public static PassedEvent BeginDrag { get; } =
        For<IBeginDragHandler>(static (handler, data) => handler.OnBeginDrag(data));

    public static PassedEvent Drag { get; } = For<IDragHandler>(static (handler, data) => handler.OnDrag(data));

    public static PassedEvent EndDrag { get; } =
        For<IEndDragHandler>(static (handler, data) => handler.OnEndDrag(data));

    public void Send(SceneObject target, PointerEvent pointer) => send(target, pointer);

    /// <summary>
    /// The lambda captures the typed call, so THandler does not show in the type of the send field
    /// and kinds with different handler interfaces fit one class.
    /// </summary>
    static PassedEvent For<THandler>(Action<THandler, PointerEvent> call) where THandler : class, IEventHandler =>
        new((target, pointer) => EventDelivery.Send(target, pointer, call));
}
