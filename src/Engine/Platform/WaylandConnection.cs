using System.Diagnostics;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

/// <summary>
/// Ends when somebody logs out while playing. SDL may then wait in its swap for ever: it tries again as long as there is news
/// of the screen, which nobody hands out any more. Other display servers have no such connection.
/// </summary>
internal sealed unsafe partial class WaylandConnection : IDisposable
{
    /// <summary>In milliseconds. No swap takes so long, however slow the machine is.</summary>
    const int Pause = 5000;

    readonly nint display =
        SDL_GetPointerProperty(SDL_GetGlobalProperties(), SDL_PROP_GLOBAL_VIDEO_WAYLAND_WL_DISPLAY_POINTER, 0);

    readonly ManualResetEvent closing = new(false);
    readonly Thread? watch;
    volatile bool isSwapping;

    public WaylandConnection()
    {
        if (display == 0)
            return;
        watch = new Thread(Watch) { IsBackground = true, Name = "Wayland" };
        watch.Start();
    }

    bool IsOver => display != 0 && ErrorOf(display) != 0;

    public void Swap(SDL_Window* window)
    {
        if (IsOver)
            return;
        isSwapping = true;
        SDL_GL_SwapWindow(window);
        isSwapping = false;
    }

    /// <summary>Before SDL closes the connection.</summary>
    public void Dispose()
    {
        closing.Set();
        watch?.Join();
        closing.Dispose();
    }

    void Watch()
    {
        while (!IsOver)
            if (closing.WaitOne(Pause))
                return;

        // Nobody is left to answer a game that asks whether to end.
        Application.Unload();

        // What the game does at its end may take long. But no swap has begun since: one that still goes on never ends.
        while (!closing.WaitOne(Pause))
            if (isSwapping)
                Process.GetCurrentProcess().Kill();
    }

    [LibraryImport("libwayland-client.so.0", EntryPoint = "wl_display_get_error")]
    private static partial int ErrorOf(nint display);
}
