using static SDL.SDL3;

namespace Kelmo.Engine;

/// <summary>Text that was cut or copied, here or in another program.</summary>
internal static class Clipboard
{
    static string own = "";

    public static string Text
    {
        get => Window.Current == null ? own : SDL_GetClipboardText() ?? "";
        set
        {
            own = value;
            if (Window.Current != null)
                SDL_SetClipboardText(value);
        }
    }
}
