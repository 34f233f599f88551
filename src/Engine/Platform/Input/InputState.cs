using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// What the player holds, presses and types, kept from events. A frame sees at most one change of a key, button or
/// finger; what follows it waits for the next frame, so that a quick tap is never missed.
/// </summary>
internal sealed class InputState
{
    public const int ButtonCount = 5;

    /// <summary>The left mouse button as a source of touches.</summary>
    public const int MouseFinger = int.MinValue;

    readonly Queue<InputEvent> waiting = new();
    readonly List<InputEvent> events = [];
    readonly HashSet<int> heldKeys = [];
    readonly HashSet<int> pressedKeys = [];
    readonly HashSet<int> releasedKeys = [];
    readonly ButtonState[] buttons = new ButtonState[ButtonCount];
    readonly TouchList touches = new();
    bool isPointerChanged;
    Vector2 movedFrom;
    int fingerAsMouse = MouseFinger;

    public InputState() => Axes = new InputAxes(this);

    public InputAxes Axes { get; }

    /// <summary>The events that this frame sees, oldest first.</summary>
    public List<InputEvent> Events => events;

    public Vector2 MousePosition { get; private set; }

    /// <summary>A finger has taken it there, and it has not moved itself since then.</summary>
    public bool IsMouseCarried { get; private set; }

    public Vector2 MouseDelta { get; private set; }

    public Vector2 ScrollDelta { get; private set; }

    public string TypedText { get; private set; } = "";

    public string CompositionText { get; private set; } = "";

    public CompositionMode CompositionMode { get; set; }

    /// <summary>An entry field says so anew in each frame.</summary>
    public bool IsWriting { get; set; }

    public bool WantsInputMethod =>
        CompositionMode == CompositionMode.On || (IsWriting && CompositionMode != CompositionMode.Off);

    public Vector2 CompositionCursor { get; set; }

    public bool MouseFromTouch { get; set; } = true;

    public bool MultiTouch
    {
        get => touches.MultiTouch;
        set => touches.MultiTouch = value;
    }

    public TouchList Touches => touches;

    public bool AnyHeld => heldKeys.Count > 0 || Array.Exists(buttons, static button => button.IsHeld);

    public bool AnyPressed => pressedKeys.Count > 0 || Array.Exists(buttons, static button => button.WasPressed);

    public void Add(InputEvent happened) => waiting.Enqueue(happened);

    public bool IsHeld(KeyCode key) => heldKeys.Contains((int)key);

    public bool WasPressed(KeyCode key) => pressedKeys.Contains((int)key);

    public bool WasReleased(KeyCode key) => releasedKeys.Contains((int)key);

    public ButtonState Button(int button) => (uint)button < ButtonCount ? buttons[button] : default;

    public void BeginFrame()
    {
        events.Clear();
        pressedKeys.Clear();
        releasedKeys.Clear();
        foreach (ref var button in buttons.AsSpan())
            button.WasPressed = button.WasReleased = false;
        isPointerChanged = false;
        touches.BeginFrame();
        ScrollDelta = Vector2.Zero;
        TypedText = "";
        IsWriting = false;
        movedFrom = MousePosition;
        while (waiting.TryPeek(out var next) && !MustWait(next))
        {
            events.Add(next);
            Apply(waiting.Dequeue());
        }

        MouseDelta = MousePosition - movedFrom;
        Axes.BeginFrame();
    }

    /// <summary>A key that is held comes again and again, and some are let go twice: what changes nothing never waits.</summary>
    bool MustWait(in InputEvent next) => next.Kind switch
    {
        InputKind.Key => next.IsDown != heldKeys.Contains(next.Code)
            && (pressedKeys.Contains(next.Code) || releasedKeys.Contains(next.Code)),
        InputKind.Pointer or InputKind.Button => isPointerChanged || touches.HasChanged(MouseFinger),
        InputKind.Touch => touches.HasChanged(next.Code)
            || (isPointerChanged && IsAsMouse(next) && HoldsButton(next) != buttons[0].IsHeld),
        _ => false,
    };

    void Apply(in InputEvent happened)
    {
        switch (happened.Kind)
        {
            case InputKind.Key:
                ChangeKey(happened.Code, happened.IsDown);
                break;
            case InputKind.Text:
                TypedText += happened.Text;
                break;
            case InputKind.Composition:
                CompositionText = happened.Text ?? "";
                break;
            case InputKind.Pointer:
                MoveMouse(happened.Position, isCarried: false, isNew: false);
                if (buttons[0].IsHeld && fingerAsMouse == MouseFinger)
                    touches.Change(MouseFinger, TouchPhase.Moved, happened.Position);
                break;
            case InputKind.Button:
                ChangeButton(happened.Code, happened.IsDown);
                if (happened.Code == 0)
                    touches.Change(MouseFinger, happened.IsDown ? TouchPhase.Began : TouchPhase.Ended, MousePosition);
                break;
            case InputKind.Scroll:
                ScrollDelta += happened.Position;
                break;
            case InputKind.Touch:
                touches.Change(happened.Code, happened.Phase, happened.Position);
                if (IsAsMouse(happened))
                    MoveMouseWith(happened);
                break;
        }
    }

    /// <summary>It leaps to where a finger comes down, and back to where the mouse was left: that is no movement.</summary>
    void MoveMouse(Vector2 to, bool isCarried, bool isNew)
    {
        if (isNew || isCarried != IsMouseCarried)
            movedFrom = to;
        (MousePosition, IsMouseCarried) = (to, isCarried);
    }

    void ChangeKey(int key, bool isDown)
    {
        if (isDown ? heldKeys.Add(key) : heldKeys.Remove(key))
            (isDown ? pressedKeys : releasedKeys).Add(key);
    }

    void ChangeButton(int number, bool isDown)
    {
        if ((uint)number >= ButtonCount || buttons[number].IsHeld == isDown)
            return;
        buttons[number] = new ButtonState { IsHeld = isDown, WasPressed = isDown, WasReleased = !isDown };
        isPointerChanged = true;
    }

    /// <summary>The first finger carries the mouse along and holds its left button.</summary>
    bool IsAsMouse(in InputEvent touch) => touch.Code == fingerAsMouse || (MouseFromTouch
        && touch.Phase == TouchPhase.Began && fingerAsMouse == MouseFinger && !buttons[0].IsHeld);

    static bool HoldsButton(in InputEvent touch) => touch.Phase is TouchPhase.Began or TouchPhase.Moved;

    void MoveMouseWith(in InputEvent touch)
    {
        MoveMouse(touch.Position, isCarried: true, isNew: touch.Phase == TouchPhase.Began);
        ChangeButton(0, HoldsButton(touch));
        fingerAsMouse = buttons[0].IsHeld ? touch.Code : MouseFinger;
    }
}
