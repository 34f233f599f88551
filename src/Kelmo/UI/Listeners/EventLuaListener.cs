/*
 * Forwards the callbacks of EventTrigger to Lua functions, one field for each event. Get finds or
 * adds the listener, the fields are then set from outside, and every override runs its function
 * with the event data as the only argument. The references are held until the component ends, when
 * OnEnded hands them over for release together.
 */
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Hands every event of an object to scripts. Like any event trigger it keeps all of them from what lies above it in
/// the tree.
/// </summary>
public class EventLuaListener : EventTrigger
{
    public LuaFunctionRef? onClickDown;
    public LuaFunctionRef? onClickUp;
    public LuaFunctionRef? onClick;
    public LuaFunctionRef? onBeginDrag;
    public LuaFunctionRef? onDrag;
    public LuaFunctionRef? onEndDrag;
    public LuaFunctionRef? onPointerEnter;
    public LuaFunctionRef? onPointerExit;
    public LuaFunctionRef? onScroll;
    public LuaFunctionRef? onSubmit;
    public LuaFunctionRef? onSelect;
    public LuaFunctionRef? onDeselect;
    public LuaFunctionRef? onUpdateSelect;

    public static EventLuaListener Get(SceneObject target) => target.FindOrAdd<EventLuaListener>();

    public static EventLuaListener Get(Component component) => Get(component.SceneObject);

    /// <summary>
    /// Run is called on the field as it stands, null included, so no override here checks whether a
    /// function is set.
    /// </summary>
    public override void OnDown(PointerEvent? pointer) => onClickDown.Run(pointer);

    public override void OnUp(PointerEvent? pointer) => onClickUp.Run(pointer);

    public override void OnPointerClick(PointerEvent? pointer) => onClick.Run(pointer);

    public override void OnBeginDrag(PointerEvent? pointer) => onBeginDrag.Run(pointer);

    public override void OnDrag(PointerEvent? pointer) => onDrag.Run(pointer);

    public override void OnEndDrag(PointerEvent? pointer) => onEndDrag.Run(pointer);

    public override void OnEnter(PointerEvent? pointer) => onPointerEnter.Run(pointer);

    public override void OnExit(PointerEvent? pointer) => onPointerExit.Run(pointer);

    public override void OnScroll(PointerEvent? pointer) => onScroll.Run(pointer);

    public override void OnSubmit(UiEvent? submit) => onSubmit.Run(submit);

    public override void OnSelect(UiEvent? selection) => onSelect.Run(selection);

    public override void OnDeselect(UiEvent? selection) => onDeselect.Run(selection);

    public override void OnUpdateSelected(UiEvent? selection) => onUpdateSelect.Run(selection);

    /// <summary>
    /// The list has to name every function field of the class: a reference added above but left out
    /// here would not be released when the listener ends.
    /// </summary>
    protected override void OnEnded() => ScriptCalls.Release(
        onClickDown, onClickUp, onClick, onBeginDrag, onDrag, onEndDrag, onPointerEnter, onPointerExit, onScroll,
        onSubmit, onSelect, onDeselect, onUpdateSelect);
}
