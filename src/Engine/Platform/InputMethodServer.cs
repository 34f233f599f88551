using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

/// <summary>
/// The program that composes letters under X11. SDL looks for it only as it starts: if it is not there by then, Greek or Polish
/// letters write nothing. Some desktops start it with the first program that needs it.
/// </summary>
internal static unsafe partial class InputMethodServer
{
    const string Xlib = "libX11.so.6";
    const string Variable = "XMODIFIERS";
    const string Wanted = "@im=";

    /// <summary>In milliseconds.</summary>
    const int Patience = 1000;
    const int Pause = 20;

    /// <summary>SDL starts anew if it comes late, and goes without it if it does not come: then each key writes its letter.</summary>
    public static void Await()
    {
        if (Environment.GetEnvironmentVariable(Variable)?.Split(Wanted) is not ["", var name] || name is "" or "none" or "local")
            return;

        // Stays open meanwhile: a display server without a desktop begins anew when its last program leaves.
        var display = OpenDisplay(0);
        var server = FindName(display, "@server=" + name, 0);
        if (IsMissing())
        {
            for (var waited = 0; waited < Patience && IsMissing(); waited += Pause)
                Thread.Sleep(Pause);
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
            if (IsMissing())
                SDL_setenv_unsafe(Variable, Wanted + "none", 1);
            SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO);
            SDL_setenv_unsafe(Variable, Wanted + name, 1);
        }

        _ = CloseDisplay(display);

        bool IsMissing() => OwnerOf(display, server) == 0;
    }

    [LibraryImport(Xlib, EntryPoint = "XOpenDisplay")]
    private static partial nint OpenDisplay(nint name);

    [LibraryImport(Xlib, EntryPoint = "XCloseDisplay")]
    private static partial int CloseDisplay(nint display);

    [LibraryImport(Xlib, EntryPoint = "XInternAtom", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nuint FindName(nint display, string name, int onlyKnown);

    [LibraryImport(Xlib, EntryPoint = "XGetSelectionOwner")]
    private static partial nuint OwnerOf(nint display, nuint selection);
}
