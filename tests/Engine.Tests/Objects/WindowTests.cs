using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class WindowTests(EngineThread engine)
{
    [Fact]
    public void Window_events_become_input_in_pixels_from_the_bottom_left() => engine.Run(() =>
    {
        var heard = new List<bool>();
        Application.FocusChanged += heard.Add;
        Push(new SDL_Event { key = new SDL_KeyboardEvent { type = SDL_EventType.SDL_EVENT_KEY_DOWN, key = SDL_Keycode.SDLK_LSHIFT, down = true } });
        Push(new SDL_Event { motion = new SDL_MouseMotionEvent { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, x = 3, y = 0 } });
        Push(new SDL_Event { button = new SDL_MouseButtonEvent { type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, button = 3, down = true, x = 4, y = 10 } });
        Push(new SDL_Event { wheel = new SDL_MouseWheelEvent { type = SDL_EventType.SDL_EVENT_MOUSE_WHEEL, y = -2 } });
        Push(new SDL_Event { window = new SDL_WindowEvent { type = SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST } });
        Frame();
        Assert.True(Input.IsKeyHeld(KeyCode.LeftShift));
        Assert.True(Input.IsMouseHeld(1));
        Assert.Equal(new Vector3(4, Screen.Height - 11, 0), Input.MousePosition);
        Assert.Equal(-2, Input.ScrollDelta.Y);
        Assert.Equal([false], heard);

        Push(new SDL_Event { tfinger = new SDL_TouchFingerEvent { type = SDL_EventType.SDL_EVENT_FINGER_DOWN, x = 1, y = 1 } });
        Frame();
        Assert.Equal(new Vector2(Screen.Width - 1, 0), Input.GetTouch(0).Position);

        Push(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT });
        Frame();
        Assert.True(Runtime.Current.Program.HasEnded);
    });

    [Fact]
    public void The_screen_takes_the_size_it_is_given() => engine.Run(() =>
    {
        var (width, height) = (Screen.Width, Screen.Height);
        Screen.SetResolution(400, 200, false);
        Assert.Equal((400, 200), (Screen.Width, Screen.Height));
        Screen.SetResolution(width, height, false);
        Assert.Equal((width, height), (Screen.Width, Screen.Height));
        Assert.Throws<ArgumentOutOfRangeException>(() => Screen.SetResolution(0, 10, false));
        Assert.NotEmpty(Screen.Resolutions);
    });

    static unsafe void Push(SDL_Event happened) => SDL_PushEvent(&happened);

    static void Frame()
    {
        Window.Current!.ReadEvents();
        Runtime.Current.Step();
    }
}
