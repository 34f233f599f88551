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
        Push(SDL_EventType.SDL_EVENT_KEY_DOWN, new() { key = { key = SDL_Keycode.SDLK_LSHIFT, down = true } });
        Push(SDL_EventType.SDL_EVENT_MOUSE_MOTION, new() { motion = { x = 3 } });
        Push(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, new() { button = { button = 3, down = true, x = 4, y = 10 } });
        Push(SDL_EventType.SDL_EVENT_MOUSE_WHEEL, new() { wheel = { y = -2 } });
        Push(SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST, default);
        Frame();
        Assert.True(Input.IsKeyHeld(KeyCode.LeftShift));
        Assert.True(Input.IsMouseHeld(1));
        Assert.Equal(new Vector3(4, Screen.Height - 11, 0), Input.MousePosition);
        Assert.Equal(-2, Input.ScrollDelta.Y);
        Assert.Equal([false], heard);

        Push(SDL_EventType.SDL_EVENT_FINGER_DOWN, new() { tfinger = { x = 1, y = 1 } });
        Frame();
        Assert.Equal(new Vector2(Screen.Width - 1, 0), Input.GetTouch(0).Position);

        Push(SDL_EventType.SDL_EVENT_QUIT, default);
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

    [Fact]
    public void The_screen_sleeps_as_the_system_says_unless_the_game_keeps_it_awake() => engine.Run(() =>
    {
        Assert.True(SDL_ScreenSaverEnabled());
        Screen.SleepTimeout = SleepTimeout.Never;
        Assert.False(SDL_ScreenSaverEnabled());
        Screen.SleepTimeout = SleepTimeout.SystemSetting;
        Assert.True(SDL_ScreenSaverEnabled());
    });

    [Fact]
    public unsafe void Suggestions_of_an_input_method_open_where_the_text_is_written() => engine.Run(() =>
    {
        Input.CompositionCursor = new Vector2(7, 9);
        Frame();
        SDL_Rect area;
        Assert.True(SDL_GetTextInputArea(SDL_GL_GetCurrentWindow(), &area, null));
        Assert.Equal((7, Screen.Height - 10), (area.x, area.y));
    });

    static unsafe void Push(SDL_EventType type, SDL_Event happened)
    {
        happened.type = (uint)type;
        SDL_PushEvent(&happened);
    }

    static void Frame()
    {
        Window.Current!.ReadEvents();
        Runtime.Current.Step();
    }
}
