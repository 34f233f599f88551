/*
 * Reads touches, mouse and keys once per Process and drives a PointerTracker for each finger and
 * mouse button. The selected object hears its update first; navigation keys follow unless it used
 * that event, and the pointers come last. The left button arrives among the touches and goes to
 * the mouse tracker, whose place the right and middle trackers copy, so they run after it.
 * Handlers may cause LetGo in the middle of this, which empties the tracker fields; a null mouse
 * is the sign to stop.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Mouse, fingers and keys. The left mouse button is a finger too, with the number of its touch.</summary>
public class StandardInputModule : InputModule
{
    const int RightButton = -2, MiddleButton = -3;
    const double FirstRepeat = 0.5, NextRepeat = 0.1;

    /// <summary>Those that were lifted stay: the next tap may make a double click.</summary>
    readonly Dictionary<int, PointerTracker> fingers = [];
    PointerTracker? mouse;
    PointerTracker? right;
    PointerTracker? middle;
    /// <summary>
    /// One event serves all frames; UpdateSelected resets it before each sending, so that an
    /// earlier use does not block navigation.
    /// </summary>
    UiEvent? stillSelected;
    MoveDirection held = MoveDirection.None;
    double repeatsAt;

    static InputState Input => Runtime.Current.Input;

    public override void Process()
    {
        if (EventSystem is not { } system)
            return;
        var isUsed = UpdateSelected(system);
        if (system.SendsNavigation && !isUsed)
        {
            Navigate(system);
            SubmitOrCancel(system);
        }

        mouse ??= new PointerTracker(system, 0, PointerButton.Left);
        for (var i = 0; i < Input.Touches.Count; i++)
        {
            ProcessTouch(system, Input.Touches[i], Input.Touches.IsMouse(i));
            // A handler may stop the event system.
            if (mouse == null)
                return;
        }

        // With no touches the mouse is placed here and only hovers. While there are some, it moves
        // only if it is one of them.
        if (Input.Touches.Count == 0)
        {
            mouse.MoveTo(Input.MousePosition);
            mouse.Hover(Input.IsMouseCarried ? null : mouse.Target);
        }

        mouse.Scroll(Input.ScrollDelta);
        ProcessButton(right ??= new PointerTracker(system, RightButton, PointerButton.Right), 1);
        ProcessButton(middle ??= new PointerTracker(system, MiddleButton, PointerButton.Middle), 2);
    }

    public override bool IsPointerOver(int pointerId)
    {
        // A finger that is lifted has left all things, but counts in that frame.
        var pointer = Input.Touches.HasFinger(pointerId) ? fingers.GetValueOrDefault(pointerId) : mouse;
        // A negative number asks for the mouse, whatever its present number. Any other must match:
        // 5 with no such finger finds the mouse, numbered 0 say, and gives false.
        return pointer?.Target != null && (pointer.Data.PointerId == pointerId || pointerId < 0);
    }

    protected internal override void OnDisabled()
    {
        // The module leaves the system's list before the pointers let go, so handlers that run
        // then no longer find it there.
        base.OnDisabled();
        LetGo();
    }

    internal override void LetGo()
    {
        // The trackers are copied and the fields emptied before any handler runs, so a nested call
        // finds nothing to cancel twice.
        PointerTracker?[] pointers = [.. fingers.Values, right, middle, mouse];
        fingers.Clear();
        mouse = right = middle = null;
        stillSelected = null;
        foreach (var pointer in pointers)
            pointer?.Cancel();
    }

    bool UpdateSelected(EventSystem system)
    {
        if (system.SelectedObject is not { } selected)
            return false;
        var data = stillSelected ??= new UiEvent(system);
        data.Reset();
        EventDelivery.Send(selected, data, EventCalls.UpdateSelected);
        return data.Used;
    }

    void ProcessTouch(EventSystem system, in Touch touch, bool isMouse)
    {
        var id = touch.FingerId;
        PointerTracker? pointer;
        if (isMouse)
        {
            // Not null here: Process makes the tracker before the loop and returns as soon as it
            // is gone.
            pointer = mouse!;
            pointer.Data.PointerId = id;
        }
        else if (!fingers.TryGetValue(id, out pointer))
        {
            fingers.Add(id, pointer = new PointerTracker(system, id, PointerButton.Left));
        }

        pointer.MoveTo(touch.Position);
        if (touch.Phase == TouchPhase.Began)
        {
            // Enter goes out before down, and dragging waits for a later frame.
            pointer.Hover(pointer.Target);
            pointer.Press();
            return;
        }

        // A palm, or a gesture that the desktop keeps for itself.
        if (touch.Phase == TouchPhase.Cancelled)
        {
            pointer.Cancel();
            return;
        }

        // In the last frame hovering waits until after the release: a finger then leaves
        // everything, while the mouse enters what is under it.
        var isOver = touch.Phase == TouchPhase.Ended;
        if (!isOver)
            pointer.Hover(pointer.Target);
        pointer.Drag();
        if (!isOver)
            return;
        pointer.Release();
        if (!isMouse)
            pointer.Hover(null);
        else if (mouse != null)
            pointer.Hover(pointer.Target);
    }

    void ProcessButton(PointerTracker pointer, int button)
    {
        // A scroll handler, or one of the button before, may have let the mouse go, and then there
        // is no place to follow.
        if (mouse == null)
            return;
        var state = Input.Button(button);
        pointer.Follow(mouse);
        if (state.WasPressed)
            pointer.Press();
        else if (state.IsHeld || state.WasReleased)
            pointer.Drag();
        // Checked apart from the press, so that a press and release within one frame both count.
        if (state.WasReleased)
            pointer.Release();
    }

    void Navigate(EventSystem system)
    {
        var direction = Direction();
        var now = Runtime.Current.Clock.UnscaledTime;
        // Storing None when the keys are up lets the next press act at once instead of waiting for
        // the repeat time.
        if (direction == MoveDirection.None || direction == held && now < repeatsAt)
        {
            held = direction;
            return;
        }

        // A key held from 10.0 moves at once, again from 10.5 and then from 10.6, each at the
        // first frame that reaches the time.
        repeatsAt = now + (direction == held ? NextRepeat : FirstRepeat);
        held = direction;
        // With nothing selected the key only picks the first object and moves nowhere.
        if (system.SelectedObject == null)
        {
            system.Select(system.FirstSelected);
            return;
        }

        var move = new AxisEvent(system)
        {
            Direction = direction,
            MoveVector = direction switch
            {
                MoveDirection.Left => -Vector2.UnitX,
                MoveDirection.Right => Vector2.UnitX,
                MoveDirection.Up => Vector2.UnitY,
                _ => -Vector2.UnitY,
            },
        };
        EventDelivery.Send(system.SelectedObject, move, EventCalls.Move);
    }

    static MoveDirection Direction()
    {
        // Opposite keys cancel out, and horizontal wins: left with up gives left, while left,
        // right and up together give up.
        if (Input.IsHeld(KeyCode.Left) != Input.IsHeld(KeyCode.Right))
            return Input.IsHeld(KeyCode.Left) ? MoveDirection.Left : MoveDirection.Right;
        if (Input.IsHeld(KeyCode.Up) != Input.IsHeld(KeyCode.Down))
            return Input.IsHeld(KeyCode.Up) ? MoveDirection.Up : MoveDirection.Down;
        return MoveDirection.None;
    }

    static void SubmitOrCancel(EventSystem system)
    {
        if (system.SelectedObject is not { } selected)
            return;
        // Both keys go to the object selected at the start, even if its submit handler changes the
        // selection, and each gets a fresh event.
        if (Input.WasPressed(KeyCode.Return))
            EventDelivery.Send(selected, new UiEvent(system), EventCalls.Submit);
        if (Input.WasPressed(KeyCode.Escape))
            EventDelivery.Send(selected, new UiEvent(system), EventCalls.Cancel);
    }
}
