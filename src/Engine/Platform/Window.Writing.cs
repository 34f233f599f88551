using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

// An input method takes the keys for itself, so it is on only where the player writes. Else letters come from the keys.
internal sealed unsafe partial class Window
{
    /// <summary>What each key was when it was pressed: it is let go as that, also where the layout has changed meanwhile.</summary>
    readonly Dictionary<SDL_Scancode, KeyCode> pressedKeys = [];

    Vector2 suggestionPlace;

    /// <summary>Before events are read: those of one call come all the same way.</summary>
    void FollowWriter(InputState input)
    {
        if (SDL_TextInputActive(window) == input.WantsInputMethod)
            return;
        if (input.WantsInputMethod)
        {
            // It may have opened the entry field. Let go below, it would count as pressed anew, and send the field off.
            if (input.IsHeld(KeyCode.Return))
                return;

            // Whoever runs into an entry field lets go of the key there: the input method tells nobody.
            SDL_ResetKeyboard();
            SDL_StartTextInput(window);
            return;
        }

        SDL_StopTextInput(window);
        ForgetComposition(input);
    }

    /// <summary>What an input method says once nobody listens does not arrive, so that the text would stay for ever.</summary>
    static void ForgetComposition(InputState input) => input.Add(new InputEvent(InputKind.Composition));

    /// <summary>Input methods change languages with Shift, and keep to themselves that it was let go.</summary>
    void TakeKey(in SDL_KeyboardEvent happened)
    {
        var input = Runtime.Current.Input;
        foreach (var (modifier, flag) in KeyTable.Modifiers)
            if (input.IsHeld(modifier) && !happened.mod.HasFlag(flag))
                input.Add(InputEvent.OfKey(modifier, false));
        var key = KeyTable.Find(happened.key);

        // Several keys can be without a place on the keyboard.
        if (happened.down && !happened.repeat && happened.scancode != SDL_Scancode.SDL_SCANCODE_UNKNOWN)
            pressedKeys[happened.scancode] = key;
        key = pressedKeys.GetValueOrDefault(happened.scancode, key);
        if (key != KeyCode.None)
            input.Add(InputEvent.OfKey(key, happened.down));
        if (happened.down && !SDL_TextInputActive(window) && KeyTable.LetterOf(happened) is { } letter)
            input.Add(InputEvent.OfText(letter));
    }

    /// <summary>Of the input method, below that point.</summary>
    void PlaceSuggestions(Vector2 cursor)
    {
        if (cursor == suggestionPlace)
            return;
        suggestionPlace = cursor;
        var density = SDL_GetWindowPixelDensity(window);
        var area = new SDL_Rect
        {
            x = (int)(cursor.X / density),
            y = (int)((Size.Height - 1 - cursor.Y) / density),
            w = 1,
            h = 1,
        };
        SDL_SetTextInputArea(window, &area, 0);
    }
}
