/*
 * Turns what the system reports about the window into input events and program state. ReadEvents
 * first brings text input in line with what the game wants, then empties SDL's queue one event at
 * a time through Take, and last moves the input method's suggestions. Take hands focus, pausing
 * and quitting to the program, and keys, text, pointer and touches to the input state. Positions
 * pass through FromTop, which relies on Size being up to date.
 */
using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

internal sealed unsafe partial class Window
{
    /// <summary>Hands what happened since the last frame to the engine.</summary>
    public void ReadEvents()
    {
        // When the connection is over, the queue stays unread. Otherwise EndCall has to be
        // reached, or the watching thread could take this for a call that never returns.
        if (!connection.BeginCall())
            return;
        FollowWriter(Runtime.Current.Input);
        SDL_Event happened;
        while (SDL_PollEvent(&happened))
            Take(happened);
        PlaceSuggestions(Runtime.Current.Input.CompositionCursor);
        connection.EndCall();
    }

    void Take(in SDL_Event happened)
    {
        var program = Runtime.Current.Program;
        var input = Runtime.Current.Input;
        switch (happened.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
                program.AskToQuit();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                // Pointer events later in the queue are counted from the bottom with this height,
                // so it has to change in their order.
                Size = ReadSize();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN or SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN:
                // Asks the window and not the event's type, so one branch serves both directions.
                Screen.Follow(SDL_GetWindowFlags(window).HasFlag(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                program.SetFocus(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                program.SetFocus(false);
                ForgetComposition(input);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                program.SetPaused(true);
                LetGoOfButtons(input);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED:
                program.SetPaused(false);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP:
                TakeKey(happened.key);
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                input.Add(InputEvent.OfText(happened.text.GetText()));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                input.Add(new InputEvent(InputKind.Composition) { Text = happened.edit.GetText() });
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                input.Add(InputEvent.OfPointer(FromTop(happened.motion.x, happened.motion.y)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                // The position goes in before the button, so that a press or release follows the
                // place where it happened.
                input.Add(InputEvent.OfPointer(FromTop(happened.button.x, happened.button.y)));
                // The system's 1, 2 and 3 become 0, 2 and 1; 4 becomes 3.
                input.Add(InputEvent.OfButton(ButtonNumber(happened.button.button), happened.button.down));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                input.Add(InputEvent.OfScroll(new Vector2(happened.wheel.x, happened.wheel.y)));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                AddTouch(input, happened.tfinger, TouchPhase.Began);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                AddTouch(input, happened.tfinger, TouchPhase.Moved);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                AddTouch(input, happened.tfinger, TouchPhase.Ended);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                AddTouch(input, happened.tfinger, TouchPhase.Cancelled);
                break;
        }
    }

    /// <summary>Nobody tells a minimised window that a button was let go.</summary>
    static void LetGoOfButtons(InputState input)
    {
        // Releases go in for all numbers, whether the button was held or not.
        for (var button = 0; button < InputState.ButtonCount; button++)
            input.Add(InputEvent.OfButton(button, false));
    }

    void AddTouch(InputState input, in SDL_TouchFingerEvent finger, TouchPhase phase)
    {
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        // Fingers come as parts of the window, from 0 to 1. With a width of 800, 1 becomes 799,
        // the last unit, where 800 would lie outside.
        var position = FromTop(finger.x * (width - 1), finger.y * (height - 1));
        input.Add(InputEvent.OfTouch(finger.fingerID.GetHashCode(), phase, position));
    }

    /// <summary>The middle button comes before the right one in the system's numbers.</summary>
    static int ButtonNumber(int button) => button switch
    {
        2 => 2,
        3 => 1,
        _ => button - 1,
    };

    /// <summary>
    /// The pixel there. The system counts from the top, on dense screens in larger units, and in fractions of them.
    /// </summary>
    Vector2 FromTop(float x, float y)
    {
        var density = SDL_GetWindowPixelDensity(window);
        // At density 2 and a height of 1200, y = 10.3 becomes 20.6, then row 20 from the top, then
        // 1199 - 20 = 1179 from the bottom.
        return new Vector2(MathF.Floor(x * density), Size.Height - 1 - MathF.Floor(y * density));
    }
}
