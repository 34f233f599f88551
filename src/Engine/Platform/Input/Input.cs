/*
 * Gives game scripts static access to the player's input. Nearly everything is passed on to the
 * InputState of the current runtime, which holds keys, mouse, touches, text and axes. Buttons with
 * a name are first turned into a key by InputAxes, and keys with a name by KeyNames. Questions
 * about sensors, joysticks and orientation get fixed answers, since the engine reads none of
 * these.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>What the player does, frame by frame. Pixels count from the bottom left.</summary>
public static class Input
{
    /// <summary>Whether touches also move the mouse and press its left button.</summary>
    public static bool MouseFromTouch
    {
        get => State.MouseFromTouch;
        set => State.MouseFromTouch = value;
    }

    public static bool AnyHeld => State.AnyHeld;

    public static bool AnyPressed => State.AnyPressed;

    public static string TypedText => State.TypedText;

    /// <summary>
    /// The third component is 0, so the position can be used directly where scripts calculate with
    /// three dimensions.
    /// </summary>
    public static Vector3 MousePosition => new(State.MousePosition, 0);

    public static Vector2 ScrollDelta => State.ScrollDelta;

    public static CompositionMode CompositionMode
    {
        get => State.CompositionMode;
        set => State.CompositionMode = value;
    }

    public static string CompositionText => State.CompositionText;

    /// <summary>
    /// True only while there is composed text that is not yet finished; it does not tell whether an
    /// input method is installed.
    /// </summary>
    public static bool HasInputMethod => State.CompositionText.Length > 0;

    /// <summary>Where the input method shows its suggestions.</summary>
    public static Vector2 CompositionCursor
    {
        get => State.CompositionCursor;
        set => State.CompositionCursor = value;
    }

    public static bool HasMouse => true;

    public static int TouchCount => State.Touches.Count;

    public static bool SupportsPressure => false;

    public static bool SupportsStylus => false;

    /// <summary>The left mouse button always gives touches.</summary>
    public static bool SupportsTouch => true;

    public static bool MultiTouch
    {
        get => State.MultiTouch;
        set => State.MultiTouch = value;
    }

    public static DeviceOrientation Orientation => DeviceOrientation.Unknown;

    public static Vector3 Acceleration => Vector3.Zero;

    public static bool CompensateSensors { get; set; } = true;

    public static int AccelerationCount => 0;

    public static bool BackButtonQuits { get; set; }

    public static object Location { get; } = new AbsentSensor("location service");

    public static object Compass { get; } = new AbsentSensor("compass");

    public static object Gyroscope { get; } = new AbsentSensor("gyroscope");

    /// <summary>
    /// Builds a new array at each access, so changing it does not alter the input. Loops do better
    /// to keep the result, or to use TouchCount with GetTouch.
    /// </summary>
    public static Touch[] Touches
    {
        get
        {
            var touches = new Touch[TouchCount];
            for (var i = 0; i < touches.Length; i++)
                touches[i] = State.Touches[i];
            return touches;
        }
    }

    public static AccelerationEvent[] Accelerations => [];

    /// <summary>Keys move it smoothly towards <see cref="RawAxis"/>.</summary>
    public static float Axis(string name) => State.Axes.Smooth(name);

    /// <summary>
    /// Has no smoothing: a direction key gives -1 or 1 at once. A name that is not an axis throws
    /// ArgumentException.
    /// </summary>
    public static float RawAxis(string name) => State.Axes.Raw(name);

    /// <summary>
    /// "Jump" asks for the space bar, for example. An unknown name throws instead of answering
    /// false, and the two methods below do the same.
    /// </summary>
    public static bool IsButtonHeld(string name) => State.IsHeld(InputAxes.ButtonKey(name));

    public static bool WasButtonPressed(string name) => State.WasPressed(InputAxes.ButtonKey(name));

    public static bool WasButtonReleased(string name) => State.WasReleased(InputAxes.ButtonKey(name));

    public static bool IsMouseHeld(int button) => State.Button(button).IsHeld;

    public static bool WasMousePressed(int button) => State.Button(button).WasPressed;

    public static bool WasMouseReleased(int button) => State.Button(button).WasReleased;

    /// <summary>
    /// Clears only the smoothed values; a key that is still held makes them grow again from 0 in
    /// the next frame.
    /// </summary>
    public static void ResetAxes() => State.Axes.Reset();

    public static string[] JoystickNames() => [];

    /// <summary>
    /// AccelerationCount is 0, so no index is valid and every call throws.
    /// </summary>
    public static AccelerationEvent GetAcceleration(int index) =>
        throw new ArgumentOutOfRangeException(nameof(index), index, "this machine has no acceleration sensor");

    public static bool IsKeyHeld(KeyCode key) => State.IsHeld(key);

    public static bool IsKeyHeld(string name) => State.IsHeld(KeyNames.Find(name));

    public static bool WasKeyPressed(KeyCode key) => State.WasPressed(key);

    public static bool WasKeyPressed(string name) => State.WasPressed(KeyNames.Find(name));

    public static bool WasKeyReleased(KeyCode key) => State.WasReleased(key);

    public static bool WasKeyReleased(string name) => State.WasReleased(KeyNames.Find(name));

    public static Touch GetTouch(int index)
    {
        // The cast turns a negative index into a huge number, -1 into 4294967295, so that one
        // comparison covers both ends.
        if ((uint)index >= (uint)TouchCount)
            throw new ArgumentOutOfRangeException(nameof(index), index, $"there are {TouchCount} touches");
        return State.Touches[index];
    }

    /// <summary>
    /// Looked up anew each time and not kept, so the answers follow whichever runtime is current.
    /// </summary>
    static InputState State => Runtime.Current.Input;
}
