/*
 * Tests the way from SDL to the engine's input and screen, and back. The tests push made-up SDL
 * events, and Frame has the window read them before it steps the runtime, so the step already sees
 * them. Some tests instead change the engine's settings and ask SDL what came of it. All bodies go
 * through the engine's Run and share one window, so several put back the size or mode they have
 * changed.
 */
using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine.Tests;

/// <summary>
/// xUnit runs the tests of one collection one after another, which keeps them from disturbing each
/// other's window and input.
/// </summary>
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
        // SDL counts the right button as 3, the engine as 1. Pixels are cut off, not rounded: x
        // 4.9 is 4, and row 10 from the top is Height - 1 - 10 from the bottom.
        Push(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, new() { button = { button = 3, down = true, x = 4.9f, y = 10.4f } });
        Push(SDL_EventType.SDL_EVENT_MOUSE_WHEEL, new() { wheel = { y = -2 } });
        // Losing the focus must not let go of the key and the button in the same frame: both are
        // still held below.
        Push(SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST, default);
        Frame();
        Assert.True(Input.IsKeyHeld(KeyCode.LeftShift));
        Assert.True(Input.IsMouseHeld(1));
        Assert.Equal(new Vector3(4, Screen.Height - 11, 0), Input.MousePosition);
        Assert.Equal(-2, Input.ScrollDelta.Y);
        Assert.Equal([false], heard);

        // Between the last pixels and the window's edge.
        Push(SDL_EventType.SDL_EVENT_FINGER_DOWN, new() { tfinger = { x = 1.001f, y = 1.001f } });
        Frame();
        // Finger places are fractions of the window, and 1.001 lies past its edge. The result is
        // clamped to the last column and, with Y turned round, to row 0.
        Assert.Equal(new Vector2(Screen.Width - 1, 0), Input.GetTouch(0).Position);

        Push(SDL_EventType.SDL_EVENT_QUIT, default);
        Frame();
        Assert.True(Runtime.Current.Program.HasEnded);
    });

    [Fact]
    public void All_clicks_of_a_long_frame_count_and_echoes_of_the_display_server_do_not() => engine.Run(() =>
    {
        // At once, on one button and then on another.
        foreach (var x in (float[])[10, 10, 90])
        {
            Push(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, new() { button = { button = 1, down = true, x = x } });
            Push(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, new() { button = { button = 1, x = x } });
        }

        // Six events wait before the first frame. Applied all at once, the presses would melt into
        // one, so the window has to spread them. Twelve frames leave room for one event in each,
        // and every press must come with the place of its own click.
        var clicks = new List<float>();
        for (var i = 0; i < 12; i++)
        {
            Frame();
            if (Input.WasMousePressed(0))
                clicks.Add(Input.MousePosition.X);
        }

        Assert.Equal([10, 10, 90], clicks);

        // A mouse (4) and its pointer (2): a usual click, one that a window manager held back, two of them, and a release outside.
        const int press = 4, release = 5;
        (int Kind, uint Time, int Device, bool IsEcho)[] reports =
        [
            (press, 4_294_967_200, 4, false), (press, 4_294_967_200, 2, true), (release, 3, 4, false), (release, 3, 2, true),
            (press, 100, 4, false), (release, 104, 4, false), (press, 100, 2, true), (release, 104, 2, true),
            (press, 160, 4, false), (release, 161, 4, false), (press, 170, 4, false), (release, 171, 4, false),
            (press, 160, 2, true), (release, 161, 2, true), (press, 170, 2, true), (release, 171, 2, true),
            (press, 300, 4, false), (press, 300, 2, true), (release, 900, 2, false),
        ];
        // The order of the reports matters, as each answer depends on those before it. The first
        // release comes at 3 after a press at 4,294,967,200: the 32-bit time has wrapped, and 99
        // have passed. The last release comes from the pointer alone, so it is real; taken for an
        // echo, it would leave the button held.
        Assert.All(reports, static report => Assert.Equal(report.IsEcho, IsEcho(report.Kind, report.Time, report.Device)));

        // The click that brings the window to the front: it gets the keys on the way.
        Assert.False(IsEcho(press, 1000, 4, hasKeys: false));
        // The keys have arrived by now. The pointer's press at the same time is no echo here,
        // unlike the pair at 300 above, and its release counts too.
        Assert.False(IsEcho(release, 1004, 4));
        Assert.False(IsEcho(press, 1000, 2));
        Assert.False(IsEcho(release, 1004, 2));

        // The source is 4 in each report, so a pointer's report differs from the mouse's only in
        // its device.
        static bool IsEcho(int kind, uint time, int device, bool hasKeys = true) =>
            MouseReports.IsEcho(new() { Kind = kind, Time = time, Device = device, Source = 4 }, hasKeys);
    });

    /// <summary>
    /// The window's title and the identifier in the app's metadata must be the same text, so a
    /// change to one needs the other.
    /// </summary>
    [Fact]
    public unsafe void Docks_call_the_program_as_its_window() => engine.Run(static () => Assert.Equal(
        SDL_GetWindowTitle(SDL_GL_GetCurrentWindow()), SDL_GetAppMetadataProperty(SDL_PROP_APP_METADATA_IDENTIFIER_STRING)));

    [Fact]
    public void Who_minimises_the_window_lets_go_of_the_mouse() => engine.Run(() =>
    {
        Push(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, new() { button = { button = 1, down = true } });
        Push(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, new() { button = { button = 3, down = true } });
        Frames();
        Assert.True(Input.IsMouseHeld(0) && Input.IsMouseHeld(1));
        // No release is pushed, so only the minimising can free the two buttons.
        Push(SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED, default);
        Push(SDL_EventType.SDL_EVENT_WINDOW_RESTORED, default);
        Frames();
        Frame();
        Assert.False(Input.AnyHeld);
    });

    [Fact]
    public void The_screen_takes_the_size_it_is_given() => engine.Run(() =>
    {
        var (width, height) = (Screen.Width, Screen.Height);
        Screen.SetResolution(400, 200, false);
        // The new size holds at once, with no frame between.
        Assert.Equal((400, 200), (Screen.Width, Screen.Height));
        Screen.SetResolution(width, height, false);
        Assert.Equal((width, height), (Screen.Width, Screen.Height));
        Assert.Throws<ArgumentOutOfRangeException>(() => Screen.SetResolution(0, 10, false));
        Assert.NotEmpty(Screen.Resolutions);
    });

    [Fact]
    public unsafe void The_screen_is_full_as_the_desktop_has_made_it() => engine.Run(static () =>
    {
        var (width, height) = (Screen.Width, Screen.Height);
        // SDL is called past the engine, as a desktop would do it. The engine learns of it only
        // from the events that the next frame reads.
        SDL_SetWindowFullscreen(SDL_GL_GetCurrentWindow(), true);
        Frame();
        Assert.True(Screen.FullScreen);
        Screen.FullScreen = false;
        Frame();
        Assert.False(Screen.FullScreen);
        // Ask SDL as well, so that the engine's own flag is not the only witness.
        Assert.False(SDL_GetWindowFlags(SDL_GL_GetCurrentWindow()).HasFlag(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN));
        // Other tests use the same window, so it gets its old size back.
        Screen.SetResolution(width, height, false);
    });

    [Fact]
    public void The_screen_sleeps_as_the_system_says_unless_the_game_keeps_it_awake() => engine.Run(() =>
    {
        Assert.True(SDL_ScreenSaverEnabled());
        Screen.SleepTimeout = SleepTimeout.Never;
        Assert.False(SDL_ScreenSaverEnabled());
        // This also puts the shared setting back.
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
        // The cursor counts from the bottom and SDL from the top: 9 becomes Height - 1 - 9.
        Assert.Equal((7, Screen.Height - 10), (area.x, area.y));
    });

    [Fact]
    public unsafe void An_input_method_has_the_keys_only_while_somebody_writes() => engine.Run(() =>
    {
        var window = SDL_GL_GetCurrentWindow();
        var entry = MakeEntry();
        Frames();
        Assert.False(SDL_TextInputActive(window));

        // Whoever runs into the field holds a key, and the input method keeps to itself that it is let go. The event alone
        // does not tell SDL that it is held.
        Press(SDL_Scancode.SDL_SCANCODE_W, SDL_Keycode.SDLK_W);
        ((byte*)SDL_GetKeyboardState(null))[(int)SDL_Scancode.SDL_SCANCODE_W] = 1;
        Frames();
        Assert.True(Input.IsKeyHeld(KeyCode.W));
        // From here on the input method may swallow the release of W, so the engine has to let go
        // of the key by itself, although no release was pushed and SDL still reports it as held.
        entry.Activate();
        Frames();
        Assert.Equal((true, false), ((bool)SDL_TextInputActive(window), Input.IsKeyHeld(KeyCode.W)));

        // SDL copies the event but not the text it points to, which is read only in Frames, after
        // the fixed block has ended. The bytes of a u8 literal are static data that does not move,
        // so the pointer still holds then.
        fixed (byte* composed = "ni"u8)
            Push(SDL_EventType.SDL_EVENT_TEXT_EDITING, new() { edit = { text = composed } });
        // While text is being composed, keys belong to the input method: H must not write
        // anything. The label shows the composition, but the field's text stays empty until it is
        // committed.
        Press(SDL_Scancode.SDL_SCANCODE_H, SDL_Keycode.SDLK_H);
        Frames();
        Assert.Equal(("ni", "ni", ""), (Input.CompositionText, entry.TextComponent!.Text, entry.Text));
        entry.Deactivate();
        Frames();
        Assert.Equal((false, "", ""), ((bool)SDL_TextInputActive(window), Input.CompositionText, entry.TextComponent.Text));

        // The mode overrides the field both ways: On opens the input method with no field active,
        // Off keeps it shut with one active, and then the keys write by themselves.
        Input.CompositionMode = CompositionMode.On;
        Frames();
        Assert.True(SDL_TextInputActive(window));
        Input.CompositionMode = CompositionMode.Off;
        entry.Activate();
        Frames();
        Press(SDL_Scancode.SDL_SCANCODE_H, SDL_Keycode.SDLK_H);
        Frame();
        // Called by hand so that the field takes in the text typed in this frame; that is why only
        // one frame runs before it.
        entry.OnUpdateSelected(null);
        Assert.Equal((false, "h"), ((bool)SDL_TextInputActive(window), entry.Text));
    });

    [Fact]
    public unsafe void Return_that_opens_an_entry_field_sends_it_off_only_when_pressed_again() => engine.Run(() =>
    {
        var window = SDL_GL_GetCurrentWindow();
        var entry = MakeEntry();
        // Return goes down before the field opens and is not let go until the key-up event further
        // down.
        PressReturn();
        entry.Activate();
        Frames();
        // More key-downs without a release count as the same press. They must not submit, and the
        // input method stays shut as long as Return is held.
        for (var i = 0; i < 3; i++)
            PressReturn();
        Assert.Equal((true, false), (entry.IsFocused, (bool)SDL_TextInputActive(window)));

        Push(SDL_EventType.SDL_EVENT_KEY_UP, new() { key = { key = SDL_Keycode.SDLK_RETURN } });
        Frames();
        Assert.True(SDL_TextInputActive(window));
        // Only this press is a new one, so it ends the entry.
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
        // The key code is left unknown, so the text has to come from the place of the key and its
        // modifiers. Num lock decides about the keypad's digits but not about its plus, and
        // control writes nothing.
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
            // The place is compared with itself only so that a failure names the case.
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
        // No release of shift is pushed: the missing modifier on this event is what lets it go.
        Press(SDL_Scancode.SDL_SCANCODE_LEFT, SDL_Keycode.SDLK_LEFT);
        Frame();
        Assert.False(Input.IsKeyHeld(KeyCode.LeftShift));
    });

    [Fact]
    public void A_key_is_let_go_as_what_it_was_when_it_was_pressed() => engine.Run(() =>
    {
        // Another layout comes while the key is held.
        Press(SDL_Scancode.SDL_SCANCODE_W, SDL_Keycode.SDLK_W);
        Push(SDL_EventType.SDL_EVENT_KEY_DOWN, Key(SDL_Keycode.SDLK_Z, true));
        Frame();
        Assert.True(Input.IsKeyHeld(KeyCode.W) && !Input.IsKeyHeld(KeyCode.Z));
        // The release names Z but has the place of W, so it must be matched by place, or W would
        // stay held.
        Push(SDL_EventType.SDL_EVENT_KEY_UP, Key(SDL_Keycode.SDLK_Z, false));
        Frame();
        Assert.False(Input.AnyHeld);

        // Keys that the system finds no place for.
        Press(SDL_Scancode.SDL_SCANCODE_UNKNOWN, SDL_Keycode.SDLK_A);
        Press(SDL_Scancode.SDL_SCANCODE_UNKNOWN, SDL_Keycode.SDLK_B);
        // Both keys share the unknown place, so here only the key code can tell which one is let
        // go.
        Push(SDL_EventType.SDL_EVENT_KEY_UP, new() { key = { key = SDL_Keycode.SDLK_A } });
        Frames();
        Assert.True(Input.IsKeyHeld(KeyCode.B) && !Input.IsKeyHeld(KeyCode.A));

        static SDL_Event Key(SDL_Keycode key, bool isDown) =>
            new() { key = { scancode = SDL_Scancode.SDL_SCANCODE_W, key = key, down = isDown, repeat = isDown } };
    });

    /// <summary>
    /// The field and its label sit on one object and are joined by hand. The label needs a font
    /// before it can show anything.
    /// </summary>
    static InputField MakeEntry()
    {
        var entry = new SceneObject("entry", typeof(UiRect), typeof(Canvas), typeof(TextLabel), typeof(InputField))
            .FindComponent<InputField>()!;
        entry.TextComponent = entry.SceneObject.FindComponent<TextLabel>();
        entry.TextComponent!.Font = Font.CreateDynamic("", 16);
        return entry;
    }

    /// <summary>
    /// Sends only the key going down. It stays held until the caller pushes a release or something
    /// else frees it.
    /// </summary>
    static void Press(SDL_Scancode place, SDL_Keycode key, SDL_Keymod held = 0) =>
        Push(SDL_EventType.SDL_EVENT_KEY_DOWN, new() { key = { scancode = place, key = key, mod = held, down = true } });

    /// <summary>Until the window has heard what the frame before has brought.</summary>
    static void Frames()
    {
        Frame();
        Frame();
    }

    /// <summary>
    /// SDL puts a copy of the event into its queue, so the address of the parameter need not
    /// outlive the call. Callers fill only one member of the union, and the type is set here for
    /// all of them.
    /// </summary>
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
