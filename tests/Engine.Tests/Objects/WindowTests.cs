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
    public void A_click_that_a_window_manager_hands_on_twice_counts_once() => engine.Run(() =>
    {
        // In milliseconds: a click, the same one again, and a second click.
        foreach (var (pressed, released) in ((int, int)[])[(1000, 1004), (1005, 1005), (1090, 1090)])
        {
            Push(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, Button(pressed, isDown: true));
            Push(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, Button(released, isDown: false));
        }

        var clicks = 0;
        for (var i = 0; i < 12; i++)
        {
            Frame();
            clicks += Input.WasMousePressed(0) ? 1 : 0;
        }

        Assert.Equal(2, clicks);

        static SDL_Event Button(int milliseconds, bool isDown) =>
            new() { button = { button = 1, down = isDown, timestamp = (ulong)milliseconds * 1_000_000 } };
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

    [Fact]
    public unsafe void An_input_method_has_the_keys_only_while_somebody_writes() => engine.Run(() =>
    {
        var window = SDL_GL_GetCurrentWindow();
        var entry = MakeEntry();
        Frames();
        Assert.False(SDL_TextInputActive(window));

        entry.Activate();
        Frames();
        Assert.True(SDL_TextInputActive(window));

        fixed (byte* composed = "ni"u8)
            Push(SDL_EventType.SDL_EVENT_TEXT_EDITING, new() { edit = { text = composed } });
        Press(SDL_Scancode.SDL_SCANCODE_H, SDL_Keycode.SDLK_H);
        Frames();
        Assert.Equal(("ni", "ni", ""), (Input.CompositionText, entry.TextComponent!.Text, entry.Text));
        entry.Deactivate();
        Frames();
        Assert.Equal((false, "", ""), ((bool)SDL_TextInputActive(window), Input.CompositionText, entry.TextComponent.Text));

        Input.CompositionMode = CompositionMode.On;
        Frames();
        Assert.True(SDL_TextInputActive(window));
        Input.CompositionMode = CompositionMode.Off;
        entry.Activate();
        Frames();
        Press(SDL_Scancode.SDL_SCANCODE_H, SDL_Keycode.SDLK_H);
        Frame();
        entry.OnUpdateSelected(null);
        Assert.Equal((false, "h"), ((bool)SDL_TextInputActive(window), entry.Text));
    });

    [Fact]
    public unsafe void Return_that_opens_an_entry_field_sends_it_off_only_when_pressed_again() => engine.Run(() =>
    {
        var window = SDL_GL_GetCurrentWindow();
        var entry = MakeEntry();
        PressReturn();
        entry.Activate();
        Frames();
        for (var i = 0; i < 3; i++)
            PressReturn();
        Assert.Equal((true, false), (entry.IsFocused, (bool)SDL_TextInputActive(window)));

        Push(SDL_EventType.SDL_EVENT_KEY_UP, new() { key = { key = SDL_Keycode.SDLK_RETURN } });
        Frames();
        Assert.True(SDL_TextInputActive(window));
        PressReturn();
        Assert.False(entry.IsFocused);

        void PressReturn()
        {
            Press(SDL_Scancode.SDL_SCANCODE_RETURN, SDL_Keycode.SDLK_RETURN);
            Frame();
            entry.OnUpdateSelected(null);
        }
    });

    [Fact]
    public void Without_an_input_method_keys_write_what_stands_on_them() => engine.Run(() =>
    {
        const SDL_Keymod shift = SDL_Keymod.SDL_KMOD_LSHIFT, digits = SDL_Keymod.SDL_KMOD_NUM;
        (SDL_Scancode, SDL_Keymod, string)[] cases =
        [
            (SDL_Scancode.SDL_SCANCODE_A, 0, "a"),
            (SDL_Scancode.SDL_SCANCODE_A, shift, "A"),
            (SDL_Scancode.SDL_SCANCODE_1, shift, "!"),
            (SDL_Scancode.SDL_SCANCODE_A, SDL_Keymod.SDL_KMOD_LCTRL, ""),
            (SDL_Scancode.SDL_SCANCODE_RETURN, 0, ""),
            (SDL_Scancode.SDL_SCANCODE_F1, 0, ""),
            (SDL_Scancode.SDL_SCANCODE_KP_0, digits, "0"),
            (SDL_Scancode.SDL_SCANCODE_KP_9, digits, "9"),
            (SDL_Scancode.SDL_SCANCODE_KP_9, 0, ""),
            (SDL_Scancode.SDL_SCANCODE_KP_PLUS, 0, "+"),
        ];
        foreach (var (place, held, expected) in cases)
        {
            Press(place, SDL_Keycode.SDLK_UNKNOWN, held);
            Frame();
            Assert.Equal((place, expected), (place, Input.TypedText));
        }
    });

    [Fact]
    public void Shift_counts_as_let_go_when_the_next_key_comes_without_it() => engine.Run(() =>
    {
        Press(SDL_Scancode.SDL_SCANCODE_LSHIFT, SDL_Keycode.SDLK_LSHIFT, SDL_Keymod.SDL_KMOD_LSHIFT);
        Frame();
        Press(SDL_Scancode.SDL_SCANCODE_B, SDL_Keycode.SDLK_B, SDL_Keymod.SDL_KMOD_LSHIFT);
        Frame();
        Assert.True(Input.IsKeyHeld(KeyCode.LeftShift));
        Press(SDL_Scancode.SDL_SCANCODE_LEFT, SDL_Keycode.SDLK_LEFT);
        Frame();
        Assert.False(Input.IsKeyHeld(KeyCode.LeftShift));
    });

    static InputField MakeEntry()
    {
        var entry = new SceneObject("entry", typeof(UiRect), typeof(Canvas), typeof(TextLabel), typeof(InputField))
            .FindComponent<InputField>()!;
        entry.TextComponent = entry.SceneObject.FindComponent<TextLabel>();
        entry.TextComponent!.Font = Font.CreateDynamic("", 16);
        return entry;
    }

    static void Press(SDL_Scancode place, SDL_Keycode key, SDL_Keymod held = 0) =>
        Push(SDL_EventType.SDL_EVENT_KEY_DOWN, new() { key = { scancode = place, key = key, mod = held, down = true } });

    /// <summary>Until the window has heard what the frame before has brought.</summary>
    static void Frames()
    {
        Frame();
        Frame();
    }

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
