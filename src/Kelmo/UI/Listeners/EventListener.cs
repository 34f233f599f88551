/*
 * Passes each overridden EventTrigger callback on to a public delegate field, so host code can
 * react to UI events without a subclass of its own. Get finds the listener on an object or adds
 * one, the caller fills the fields it needs, and an event whose field is null does nothing. The
 * pointer callbacks carry a PointerEvent, the submit and selection ones a UiEvent.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Hands every event of an object to the host, and keeps all of them from what lies above it in the tree.
/// </summary>
public class EventListener : EventTrigger
{
    public VoidDataDelegate? onClickDown;
    public VoidDataDelegate? onClickUp;
    public VoidDataDelegate? onClick;
    public VoidDataDelegate? onBeginDrag;
    public VoidDataDelegate? onDrag;
    public VoidDataDelegate? onEndDrag;
    public VoidDataDelegate? onPointerEnter;
    public VoidDataDelegate? onPointerExit;
    public VoidDataDelegate? onScroll;
    public VoidBaseDataDelegate? onSubmit;
    public VoidBaseDataDelegate? onSelect;
    public VoidBaseDataDelegate? onDeselect;
    public VoidBaseDataDelegate? onUpdateSelect;

    /// <summary>
    /// Callers that ask for the same object share one listener. The fields are plain delegates, so
    /// = replaces a handler set by somebody else, while += keeps it.
    /// </summary>
    public static EventListener Get(SceneObject target) => target.FindOrAdd<EventListener>();

    public static EventListener Get(Component component) => Get(component.SceneObject);

    public override void OnDown(PointerEvent? pointer) => onClickDown?.Invoke(pointer);

    public override void OnUp(PointerEvent? pointer) => onClickUp?.Invoke(pointer);

    public override void OnPointerClick(PointerEvent? pointer) => onClick?.Invoke(pointer);

    public override void OnBeginDrag(PointerEvent? pointer) => onBeginDrag?.Invoke(pointer);

    public override void OnDrag(PointerEvent? pointer) => onDrag?.Invoke(pointer);

    public override void OnEndDrag(PointerEvent? pointer) => onEndDrag?.Invoke(pointer);

    public override void OnEnter(PointerEvent? pointer) => onPointerEnter?.Invoke(pointer);

    public override void OnExit(PointerEvent? pointer) => onPointerExit?.Invoke(pointer);

    public override void OnScroll(PointerEvent? pointer) => onScroll?.Invoke(pointer);

    public override void OnSubmit(UiEvent? submit) => onSubmit?.Invoke(submit);

    public override void OnSelect(UiEvent? selection) => onSelect?.Invoke(selection);

    public override void OnDeselect(UiEvent? selection) => onDeselect?.Invoke(selection);

    public override void OnUpdateSelected(UiEvent? selection) => onUpdateSelect?.Invoke(selection);

    /// <summary>
    /// Drops the handlers, so a listener that is still referenced after its end keeps none of their
    /// targets alive, and a late event finds null.
    /// </summary>
    protected override void OnDestroyed()
    {
        onClickDown = onClickUp = onClick = onBeginDrag = onDrag = onEndDrag = null;
        onPointerEnter = onPointerExit = onScroll = null;
        onSubmit = onSelect = onDeselect = onUpdateSelect = null;
    }
}
