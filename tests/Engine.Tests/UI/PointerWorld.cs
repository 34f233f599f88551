/*
 * Sets up a canvas and an event system for tests that act as a user with a mouse or keyboard. The
 * input helpers add an event to the runtime's input and then run a frame, so its effects can be
 * checked on return. Click and the tests build on these small steps.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>A canvas that takes hits, an event system, and a mouse.</summary>
public abstract class PointerWorld : UiWorld
{
    protected PointerWorld()
    {
        Root.SceneObject.AddComponent(typeof(CanvasRaycaster));
        // Index 0 is taken before the listed types, so the first of them, the EventSystem, is at
        // 1.
        Events = (EventSystem)new SceneObject("Events", typeof(EventSystem), typeof(StandardInputModule)).Parts[1];
        // Ties time to frames: Step(120) stands for two seconds.
        Runtime.Current.Clock.CaptureFrameRate = 60;
    }

    internal EventSystem Events { get; }

    internal static UiRect Box(
        Component parent, string name, float x, float y, float width, float height, params Type[] types)
    {
        var rect = Below(parent, name, [typeof(Image), .. types]);
        rect.SetInset(UiEdge.Left, x, width);
        rect.SetInset(UiEdge.Bottom, y, height);
        return rect;
    }

    internal static void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
            Runtime.Current.Step();
    }

    internal static void MoveTo(float x, float y)
    {
        Runtime.Current.Input.Add(new InputEvent(InputKind.Pointer) { Position = new Vector2(x, y) });
        Step();
    }

    internal static void Press(int button = 0)
    {
        Runtime.Current.Input.Add(new InputEvent(InputKind.Button) { Code = button, IsDown = true });
        Step();
    }

    internal static void Release(int button = 0)
    {
        // IsDown keeps its default, false, which makes this the release.
        Runtime.Current.Input.Add(new InputEvent(InputKind.Button) { Code = button });
        Step();
    }

    internal static void Click(float x, float y)
    {
        MoveTo(x, y);
        Press();
        Release();
    }

    /// <summary>
    /// Down and up get a frame each, so the key is held for one whole frame.
    /// </summary>
    internal static void Key(KeyCode key)
    {
        Runtime.Current.Input.Add(new InputEvent(InputKind.Key) { Code = (int)key, IsDown = true });
        Step();
        Runtime.Current.Input.Add(new InputEvent(InputKind.Key) { Code = (int)key });
        Step();
    }
}
