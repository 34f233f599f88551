using System.Numerics;

namespace Kelmo.Engine;

internal enum InputKind : byte
{
    Key,
    Text,
    Composition,
    Pointer,
    Button,
    Scroll,
    Touch,
}

/// <summary>One thing that the player did. Interested parties read those of a frame in their order.</summary>
internal readonly record struct InputEvent(InputKind Kind)
{
    /// <summary>Key code, mouse button or finger.</summary>
    public int Code { get; init; }

    public bool IsDown { get; init; }

    public TouchPhase Phase { get; init; }

    /// <summary>Pixels from the bottom left; for scrolling the notches to the right and up.</summary>
    public Vector2 Position { get; init; }

    public string? Text { get; init; }

    public static InputEvent OfKey(KeyCode key, bool isDown) => new(InputKind.Key) { Code = (int)key, IsDown = isDown };

    public static InputEvent OfText(string? text) => new(InputKind.Text) { Text = text };

    public static InputEvent OfPointer(Vector2 position) => new(InputKind.Pointer) { Position = position };

    public static InputEvent OfButton(int button, bool isDown) => new(InputKind.Button) { Code = button, IsDown = isDown };

    public static InputEvent OfScroll(Vector2 notches) => new(InputKind.Scroll) { Position = notches };

    public static InputEvent OfTouch(int finger, TouchPhase phase, Vector2 position) =>
        new(InputKind.Touch) { Code = finger, Phase = phase, Position = position };
}
