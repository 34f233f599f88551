using System.Diagnostics.CodeAnalysis;

namespace Kelmo.Engine;

/// <summary>
/// Hears every event and calls the entries for its kind. With nothing assigned it still keeps drags and scrolls from
/// what lies above it in the tree: panels block with that.
/// </summary>
public class EventTrigger : ScriptComponent, IEnterHandler, IExitHandler, IDragHandler, IDropHandler, IDownHandler,
    IUpHandler, IClickHandler, ISelectHandler, IDeselectHandler, IScrollHandler, IMoveHandler, IUpdateSelectedHandler,
    IPotentialDragHandler, IBeginDragHandler, IEndDragHandler, ISubmitHandler, ICancelHandler
{
    List<TriggerEntry>? triggers;

    public virtual void OnEnter(PointerEvent? pointer) => Run(EventTriggerKind.Enter, pointer);

    public virtual void OnExit(PointerEvent? pointer) => Run(EventTriggerKind.Exit, pointer);

    public virtual void OnDrag(PointerEvent? pointer) => Run(EventTriggerKind.Drag, pointer);

    public virtual void OnDrop(PointerEvent? pointer) => Run(EventTriggerKind.Drop, pointer);

    public virtual void OnDown(PointerEvent? pointer) => Run(EventTriggerKind.Down, pointer);

    public virtual void OnUp(PointerEvent? pointer) => Run(EventTriggerKind.Up, pointer);

    public virtual void OnPointerClick(PointerEvent? pointer) => Run(EventTriggerKind.Click, pointer);

    public virtual void OnSelect(UiEvent? selection) => Run(EventTriggerKind.Select, selection);

    public virtual void OnDeselect(UiEvent? selection) => Run(EventTriggerKind.Deselect, selection);

    public virtual void OnScroll(PointerEvent? pointer) => Run(EventTriggerKind.Scroll, pointer);

    public virtual void OnMove(AxisEvent? move) => Run(EventTriggerKind.Move, move);

    public virtual void OnUpdateSelected(UiEvent? selection) => Run(EventTriggerKind.UpdateSelected, selection);

    public virtual void OnPotentialDrag(PointerEvent? pointer) => Run(EventTriggerKind.PotentialDrag, pointer);

    public virtual void OnBeginDrag(PointerEvent? pointer) => Run(EventTriggerKind.BeginDrag, pointer);

    public virtual void OnEndDrag(PointerEvent? pointer) => Run(EventTriggerKind.EndDrag, pointer);

    public virtual void OnSubmit(UiEvent? submit) => Run(EventTriggerKind.Submit, submit);

    public virtual void OnCancel(UiEvent? cancel) => Run(EventTriggerKind.Cancel, cancel);

    /// <summary>The component's own list, made when it is first asked for.</summary>
    [AllowNull]
    public List<TriggerEntry> Triggers
    {
        get => triggers ??= [];
        set => triggers = value;
    }

    /// <summary>Callbacks may change or replace the list meanwhile.</summary>
    void Run(EventTriggerKind kind, UiEvent? data)
    {
        for (var i = 0; i < Triggers.Count; i++)
            if (Triggers[i] is { } entry && entry.Kind == kind)
                entry.Callback?.Invoke(data);
    }
}
