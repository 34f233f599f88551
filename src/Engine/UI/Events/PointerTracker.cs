/*
 * Keeps the state of one pointer in Data and turns its changes into handler calls. The caller
 * places the pointer with MoveTo or Follow first, since Hover, Press and Release go by the hit
 * stored there. Press notes what is pressed and what may be dragged, Drag and Release act on those
 * notes, and LetGo drops them. Data is reused for all pointer events, so the click count, click
 * time and last press outlive a release and make double clicks possible.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Follows one pointer and sends what it does: enter and exit, press, drag, release, click.</summary>
internal sealed class PointerTracker(EventSystem system, int pointerId, PointerButton button)
{
    const float RepeatSeconds = 0.3f;

    readonly List<UiRaycastHit> hits = [];
    /// <summary>
    /// Before the first MoveTo there is no earlier position, so the first movement counts as zero.
    /// </summary>
    bool wasPlaced;
    bool isReleasing;

    public PointerEvent Data { get; } = new(system) { PointerId = pointerId, Button = button };

    public SceneObject? Target => Data.CurrentHit.SceneObject.OrNull();

    /// <summary>Takes the place and finds what is there.</summary>
    public void MoveTo(Vector2 position)
    {
        Data.Delta = wasPlaced ? position - Data.Position : Vector2.Zero;
        Data.Position = position;
        wasPlaced = true;
        system.RayCastAll(Data, hits);
        Data.CurrentHit = hits.Count > 0 ? hits[0] : default;
        hits.Clear();
    }

    /// <summary>For the other buttons of a mouse, which are where the first one is.</summary>
    public void Follow(PointerTracker other)
    {
        (Data.Position, Data.Delta, Data.CurrentHit) = (other.Data.Position, other.Data.Delta, other.Data.CurrentHit);
        Data.EnterObject = other.Data.EnterObject;
    }

    /// <summary>Leaves and enters along the parents of both objects, down to the one that they share.</summary>
    public void Hover(SceneObject? target)
    {
        var former = Data.EnterObject.OrNull();
        // Null against null is not always the end: the list may still hold objects that are owed
        // an exit.
        if (former == target && (target != null || Data.Hovered.Count == 0))
            return;
        var shared = target == null || former == null ? null : SharedParent(former, target);
        for (var i = Data.Hovered.Count - 1; i >= 0; i--)
        {
            var left = Data.Hovered[i];
            // What contains the shared parent stays hovered. From A/B/C to A/B/D the shared parent
            // is B: C is left, D is entered and A hears nothing.
            if (shared != null && left != null && shared.Node.IsWithin(left.Node))
                continue;
            Data.Hovered.RemoveAt(i);
            SendExit(left);
        }

        Data.EnterObject = target;
        for (var node = target?.Node; node != null && node != shared?.Node; node = node.Parent)
        {
            Data.Hovered.Add(node.Owner);
            EventDelivery.Send(node.Owner, Data, EventCalls.Enter);
        }
    }

    public void Press()
    {
        var target = Target;
        Data.CanClick = true;
        Data.Delta = Vector2.Zero;
        Data.Dragging = false;
        // Set before the down and potential drag events, so that their handlers can switch the
        // threshold off for this press.
        Data.UseDragThreshold = true;
        Data.PressPosition = Data.Position;
        Data.PressHit = Data.CurrentHit;
        // This comes before the down event, so a handler that selects its own object there keeps
        // the selection.
        if (EventDelivery.Find<ISelectHandler>(target) != system.SelectedObject)
            system.Select(null, Data);

        // If nothing takes the down event, the object that would take the click counts as pressed,
        // so that Release can match it.
        var pressed = EventDelivery.SendUp(target, Data, EventCalls.Down)
            ?? EventDelivery.Find<IClickHandler>(target);
        var now = (float)Runtime.Current.Clock.UnscaledTime;
        // Each press restarts the time: presses on one object at 10.0, 10.2 and 10.4 count 1, 2,
        // 3, and one at 11.0 counts 1 again.
        var isRepeated = pressed == Data.LastPress && now - Data.ClickTime < RepeatSeconds;
        Data.ClickCount = isRepeated ? Data.ClickCount + 1 : 1;
        Data.ClickTime = now;
        // The setter overwrites LastPress with the former value, which is null after a release, so
        // the comparison above has to come first.
        Data.PressObject = pressed;
        Data.RawPress = target;

        Data.DragObject = EventDelivery.Find<IDragHandler>(target);
        EventDelivery.Send(Data.DragObject, Data, EventCalls.PotentialDrag);
    }

    public void Drag()
    {
        if (!Data.HasMoved() || Data.DragObject == null)
            return;
        if (!Data.Dragging && IsFarEnough())
        {
            EventDelivery.Send(Data.DragObject, Data, EventCalls.BeginDrag);
            Data.Dragging = true;
        }

        if (!Data.Dragging)
            return;
        // Dragging something other than the pressed object, such as a list by a button in it, ends
        // the press without a click.
        if (Data.PressObject != Data.DragObject)
        {
            SendUp();
            Data.CanClick = false;
            Data.PressObject = Data.RawPress = null;
        }

        EventDelivery.Send(Data.DragObject, Data, EventCalls.Drag);
    }

    public void Release()
    {
        // While this is set, a Cancel from a handler skips the up event and LetGo, which Release
        // sees to itself.
        isReleasing = true;
        SendUp();
        var clicked = EventDelivery.Find<IClickHandler>(Target);
        // A click needs the release over the object that was pressed, and it wins over a drop.
        if (Data.CanClick && clicked != null && clicked == Data.PressObject)
            EventDelivery.Send(clicked, Data, EventCalls.Click);
        else if (Data.Dragging && Data.DragObject != null)
            EventDelivery.SendUp(Target, Data, EventCalls.Drop);

        isReleasing = false;
        LetGo();
    }

    /// <summary>Nobody follows the pointer any more: what it holds hears of it, and no click comes of the press.</summary>
    public void Cancel()
    {
        // A click may be what stops the event system.
        if (!isReleasing)
        {
            SendUp();
            LetGo();

            // The next press makes no double click with this one.
            Data.ClickCount = 0;
        }

        Hover(null);
    }

    public void Scroll(Vector2 delta)
    {
        Data.ScrollDelta = delta;
        if (Data.HasScrolled())
            EventDelivery.SendUp(Target, Data, EventCalls.Scroll);
    }

    static SceneObject? SharedParent(SceneObject one, SceneObject other)
    {
        // Climbs from one object until a node contains the other; null means that they share no
        // parent, and Hover then leaves everything.
        for (var node = one.Node; node != null; node = node.Parent)
            if (other.Node.IsWithin(node))
                return node.Owner;
        return null;
    }

    /// <summary>
    /// The threshold grows with dense screens but never shrinks: 10 becomes 20 where Dpi is twice
    /// DotsPerInch, and stays 10 where it is half.
    /// </summary>
    bool IsFarEnough() => !Data.UseDragThreshold || Vector2.Distance(Data.PressPosition, Data.Position)
        >= system.DragThreshold * MathF.Max(1, Screen.Dpi / Window.DotsPerInch);

    void SendUp() => EventDelivery.Send(Data.PressObject, Data, EventCalls.Up);

    /// <summary>
    /// The drag object is cleared only after the end event, so that handlers can still read it.
    /// </summary>
    void LetGo()
    {
        Data.CanClick = false;
        Data.PressObject = Data.RawPress = null;
        if (Data.Dragging)
            EventDelivery.Send(Data.DragObject, Data, EventCalls.EndDrag);
        Data.Dragging = false;
        Data.DragObject = null;
    }

    /// <summary>An object that was hidden under the pointer hears of it too.</summary>
    void SendExit(SceneObject? target)
    {
        if (target == null)
            return;
        for (var i = 0; i < target.Parts.Length; i++)
            if (target.Parts[i] is IExitHandler handler && (target.Parts[i].IsRunning || !target.Active))
                Guard.Run((handler, Data), static call => call.handler.OnExit(call.Data));
    }
}
