/*
 * Turns keys, pointer movement and scrolling into named axes, and button names into keys. Raw
 * works out a value from the input state on demand. BeginFrame moves the two smoothed values
 * towards their raw ones, so it has to run once a frame for Smooth to be right; the pointer and
 * scroll axes have no smoothing and go straight to Raw.
 */
namespace Kelmo.Engine;

/// <summary>Axes and buttons by name. Those of the pointer carry its movement in this frame.</summary>
internal sealed class InputAxes(InputState input)
{
    public const string Horizontal = "Horizontal";
    public const string Vertical = "Vertical";
    public const string PointerX = "Pointer X";
    public const string PointerY = "Pointer Y";
    public const string Scroll = "Scroll";

    const float UnitsPerPixel = 0.1f;
    const float UnitsPerSecond = 3;

    float horizontal;
    float vertical;

    public static KeyCode ButtonKey(string name) => name switch
    {
        "Submit" => KeyCode.Return,
        "Cancel" => KeyCode.Escape,
        "Jump" => KeyCode.Space,
        _ => throw new ArgumentException($"There is no button \"{name}\""),
    };

    /// <summary>
    /// Opposite keys cancel out: D with A gives 0, while D with the right arrow still gives 1. A
    /// pointer that moved 25 pixels gives 2.5.
    /// </summary>
    public float Raw(string name) => name switch
    {
        Horizontal => Keys(KeyCode.D, KeyCode.Right) - Keys(KeyCode.A, KeyCode.Left),
        Vertical => Keys(KeyCode.W, KeyCode.Up) - Keys(KeyCode.S, KeyCode.Down),
        PointerX => input.MouseDelta.X * UnitsPerPixel,
        PointerY => input.MouseDelta.Y * UnitsPerPixel,
        Scroll => input.ScrollDelta.Y,
        _ => throw new ArgumentException($"There is no axis \"{name}\""),
    };

    public float Smooth(string name) => name switch
    {
        Horizontal => horizontal,
        Vertical => vertical,
        _ => Raw(name),
    };

    public void BeginFrame()
    {
        // At 60 frames a second the step is 0.05, so an axis needs 20 frames, a third of a second,
        // from 0 to 1. Unscaled time keeps this the same when the game's time is slowed.
        var step = (float)Runtime.Current.Clock.UnscaledFrameTime * UnitsPerSecond;
        horizontal = Toward(horizontal, Raw(Horizontal), step);
        vertical = Toward(vertical, Raw(Vertical), step);
    }

    public void Reset() => horizontal = vertical = 0;

    /// <summary>
    /// The clamp lands exactly on the goal instead of swinging past it. With value 0.6, goal -1 and
    /// step 0.05, the value drops to 0 first and the result is -0.05.
    /// </summary>
    static float Toward(float value, float goal, float step)
    {
        // Turning round starts from rest.
        if (value * goal < 0)
            value = 0;
        return value + Math.Clamp(goal - value, -step, step);
    }

    int Keys(KeyCode first, KeyCode second) => input.IsHeld(first) || input.IsHeld(second) ? 1 : 0;
}
