using System.Globalization;
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Where a pointer is, what it holds and what it has hit. Positions in pixels from the bottom left.</summary>
public class PointerEvent(EventSystem? eventSystem) : UiEvent(eventSystem)
{
    SceneObject? pressObject;

    /// <summary>However small the movement.</summary>
    public bool HasMoved() => Delta != Vector2.Zero;

    public bool HasScrolled() => ScrollDelta != Vector2.Zero;

    public string Describe() => string.Create(CultureInfo.InvariantCulture, $"""
        Pointer {PointerId} ({Button}) at {Position}, moved by {Delta}
        Over: {NameOf(EnterObject)}
        Pressed: {NameOf(PressObject)}, before that {NameOf(LastPress)}
        Dragged: {NameOf(DragObject)}
        Clicks: {ClickCount}
        Hit: {CurrentHit.Describe()}
        """);

    /// <summary>Everything that the pointer is over.</summary>
    public List<SceneObject> Hovered { get; set; } = [];

    public SceneObject? EnterObject { get; set; }

    /// <summary>The object that received the press before this one.</summary>
    public SceneObject? LastPress { get; private set; }

    /// <summary>What lay under the press, whether it handles presses or not.</summary>
    public SceneObject? RawPress { get; set; }

    public SceneObject? DragObject { get; set; }

    public UiRaycastHit CurrentHit { get; set; }

    public UiRaycastHit PressHit { get; set; }

    /// <summary>The release will count as a click.</summary>
    public bool CanClick { get; set; }

    public int PointerId { get; set; } = -1;

    public Vector2 Position { get; set; }

    public Vector2 Delta { get; set; }

    public Vector2 PressPosition { get; set; }

    /// <summary>In seconds since the program's start.</summary>
    public float ClickTime { get; set; }

    public int ClickCount { get; set; }

    public Vector2 ScrollDelta { get; set; }

    /// <summary>A drag starts only after some pixels.</summary>
    public bool UseDragThreshold { get; set; } = true;

    public bool Dragging { get; set; }

    public PointerButton Button { get; set; }

    public Camera? EnterCamera => CurrentHit.Raycaster.OrNull()?.EventCamera;

    public Camera? PressCamera => PressHit.Raycaster.OrNull()?.EventCamera;

    /// <summary>What received the press. A different object moves the old one to <see cref="LastPress"/>.</summary>
    public SceneObject? PressObject
    {
        get => pressObject;
        set
        {
            if (pressObject == value)
                return;
            LastPress = pressObject;
            pressObject = value;
        }
    }

    /// <summary>Scripts may hand over no event at all: that counts as the left button.</summary>
    internal static bool IsLeft(PointerEvent? pointer) => pointer == null || pointer.Button == PointerButton.Left;

    static string NameOf(SceneObject? target) => target.OrNull()?.Name ?? "nothing";
}
