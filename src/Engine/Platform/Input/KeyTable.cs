/*
 * Translates SDL keyboard data in two independent ways: Find turns a key code into a KeyCode, and
 * LetterOf turns a key press into the text it writes. Find works by arithmetic or equal numbers
 * where it can and falls back on a table. LetterOf works from the physical scancode and the
 * modifiers, and handles the keypad itself.
 */
using System.Text;
using SDL;

namespace Kelmo.Engine;

/// <summary>The window system's key codes to ours.</summary>
internal static class KeyTable
{
    const SDL_Scancode FirstOfKeypad = SDL_Scancode.SDL_SCANCODE_KP_DIVIDE;
    /// <summary>
    /// Indexed by the distance from FirstOfKeypad, so the characters must keep SDL's scancode
    /// order. Keypad 1 lies five after divide and finds '1' at index 5; Enter's '\r' only fills its
    /// place, since LetterOf drops control characters.
    /// </summary>
    const string Keypad = "/*-+\r1234567890.";
    const int Delete = 127;

    public static readonly (KeyCode Key, SDL_Keymod Flag)[] Modifiers =
    [
        (KeyCode.LeftShift, SDL_Keymod.SDL_KMOD_LSHIFT),
        (KeyCode.RightShift, SDL_Keymod.SDL_KMOD_RSHIFT),
        (KeyCode.LeftControl, SDL_Keymod.SDL_KMOD_LCTRL),
        (KeyCode.RightControl, SDL_Keymod.SDL_KMOD_RCTRL),
        (KeyCode.LeftAlt, SDL_Keymod.SDL_KMOD_LALT),
        (KeyCode.RightAlt, SDL_Keymod.SDL_KMOD_RALT),
    ];

    /// <summary>
    /// Holds keys whose SDL number is not their KeyCode number. Keypad 0 needs its own entry
    /// because SDL numbers it after keypad 9, outside the range that Find computes.
    /// </summary>
    static readonly Dictionary<SDL_Keycode, KeyCode> Special = new()
    {
        [SDL_Keycode.SDLK_UP] = KeyCode.Up,
        [SDL_Keycode.SDLK_DOWN] = KeyCode.Down,
        [SDL_Keycode.SDLK_LEFT] = KeyCode.Left,
        [SDL_Keycode.SDLK_RIGHT] = KeyCode.Right,
        [SDL_Keycode.SDLK_INSERT] = KeyCode.Insert,
        [SDL_Keycode.SDLK_HOME] = KeyCode.Home,
        [SDL_Keycode.SDLK_END] = KeyCode.End,
        [SDL_Keycode.SDLK_PAGEUP] = KeyCode.PageUp,
        [SDL_Keycode.SDLK_PAGEDOWN] = KeyCode.PageDown,
        [SDL_Keycode.SDLK_LSHIFT] = KeyCode.LeftShift,
        [SDL_Keycode.SDLK_RSHIFT] = KeyCode.RightShift,
        [SDL_Keycode.SDLK_LCTRL] = KeyCode.LeftControl,
        [SDL_Keycode.SDLK_RCTRL] = KeyCode.RightControl,
        [SDL_Keycode.SDLK_LALT] = KeyCode.LeftAlt,
        [SDL_Keycode.SDLK_RALT] = KeyCode.RightAlt,
        [SDL_Keycode.SDLK_LGUI] = KeyCode.LeftMeta,
        [SDL_Keycode.SDLK_RGUI] = KeyCode.RightMeta,
        [SDL_Keycode.SDLK_CAPSLOCK] = KeyCode.CapsLock,
        [SDL_Keycode.SDLK_NUMLOCKCLEAR] = KeyCode.NumLock,
        [SDL_Keycode.SDLK_SCROLLLOCK] = KeyCode.ScrollLock,
        [SDL_Keycode.SDLK_PRINTSCREEN] = KeyCode.PrintScreen,
        [SDL_Keycode.SDLK_PAUSE] = KeyCode.Pause,
        [SDL_Keycode.SDLK_APPLICATION] = KeyCode.Menu,
        [SDL_Keycode.SDLK_AC_BACK] = KeyCode.Escape,
        [SDL_Keycode.SDLK_KP_0] = KeyCode.Keypad0,
        [SDL_Keycode.SDLK_KP_PERIOD] = KeyCode.KeypadPeriod,
        [SDL_Keycode.SDLK_KP_DIVIDE] = KeyCode.KeypadDivide,
        [SDL_Keycode.SDLK_KP_MULTIPLY] = KeyCode.KeypadMultiply,
        [SDL_Keycode.SDLK_KP_MINUS] = KeyCode.KeypadMinus,
        [SDL_Keycode.SDLK_KP_PLUS] = KeyCode.KeypadPlus,
        [SDL_Keycode.SDLK_KP_ENTER] = KeyCode.KeypadEnter,
    };

    /// <summary>
    /// The arms run in order: the two consecutive ranges are shifted, then a number that KeyCode
    /// also defines is taken as it is, and the table comes last. F3 is two past F1 and gives
    /// KeyCode.F1 + 2. An unknown key gives the default KeyCode instead of throwing.
    /// </summary>
    public static KeyCode Find(SDL_Keycode key) => key switch
    {
        >= SDL_Keycode.SDLK_F1 and <= SDL_Keycode.SDLK_F12 => KeyCode.F1 + (int)(key - SDL_Keycode.SDLK_F1),
        >= SDL_Keycode.SDLK_KP_1 and <= SDL_Keycode.SDLK_KP_9 => KeyCode.Keypad1 + (int)(key - SDL_Keycode.SDLK_KP_1),
        _ when Enum.IsDefined((KeyCode)key) => (KeyCode)key,
        _ => Special.GetValueOrDefault(key),
    };

    /// <summary>What a key writes with those that are held beside it; null when it writes nothing.</summary>
    public static string? LetterOf(in SDL_KeyboardEvent pressed)
    {
        if ((pressed.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_ALT)) != 0)
            return null;
        // Without Num Lock the keypad digits and period move the cursor, so they yield 0 and write
        // nothing. That arm must precede the general keypad arm, which would return their
        // characters; divide, multiply, minus and plus write either way.
        var letter = pressed.scancode switch
        {
            >= SDL_Scancode.SDL_SCANCODE_KP_1 and <= SDL_Scancode.SDL_SCANCODE_KP_PERIOD
                when !pressed.mod.HasFlag(SDL_Keymod.SDL_KMOD_NUM) => 0,
            >= FirstOfKeypad and <= SDL_Scancode.SDL_SCANCODE_KP_PERIOD => Keypad[pressed.scancode - FirstOfKeypad],
            _ => (int)SDL3.SDL_GetKeyFromScancode(pressed.scancode, pressed.mod, false),
        };
        // Control characters fall below the space. SDL's codes for keys without a character lie
        // above the Unicode range, so Rune.IsValid turns them away.
        return letter >= ' ' && letter != Delete && Rune.IsValid(letter) ? new Rune(letter).ToString() : null;
    }
}
