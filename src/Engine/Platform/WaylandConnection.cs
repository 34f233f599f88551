using System.Diagnostics;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Kelmo.Engine;

/// <summary>
/// Ends when somebody logs out while playing. Calls that ask the desktop for something may then never return, or end the
/// program at once: it depends on what draws the title bar. Other display servers have no such connection.
/// </summary>
internal sealed partial class WaylandConnection : IDisposable
{
    /// <summary>In milliseconds. No call takes so long, however slow the machine is.</summary>
    const int Pause = 5000;

    readonly nint display =
        SDL_GetPointerProperty(SDL_GetGlobalProperties(), SDL_PROP_GLOBAL_VIDEO_WAYLAND_WL_DISPLAY_POINTER, 0);

    readonly ManualResetEvent closing = new(false);
    readonly Thread? watch;
    volatile bool isAsking;

    public WaylandConnection()
    {
        if (display == 0)
            return;
        watch = new Thread(Watch) { IsBackground = true, Name = "Wayland" };
        watch.Start();
    }

    bool IsOver => display != 0 && ErrorOf(display) != 0;

    /// <summary>
    /// Before SDL asks the desktop for something; <see cref="EndCall"/> follows. False when nobody is left to answer: then the
    /// game ends, and is not asked whether it wants to.
    /// </summary>
    public bool BeginCall()
    {
        if (IsOver)
        {
            Application.Unload();
            return false;
        }

        isAsking = true;
        return true;
    }

    public void EndCall() => isAsking = false;

    /// <summary>Before SDL closes the connection.</summary>
    public void Dispose()
    {
        closing.Set();
        watch?.Join();
        closing.Dispose();
    }

    /// <summary>What the game does at its end may take long. But a call that goes on long after the end never returns.</summary>
    void Watch()
    {
        var wasOver = false;
        while (!closing.WaitOne(Pause))
        {
            if (wasOver && isAsking)
                Process.GetCurrentProcess().Kill();
            wasOver = IsOver;
        }
    }

    [LibraryImport("libwayland-client.so.0", EntryPoint = "wl_display_get_error")]
    private static partial int ErrorOf(nint display);
}
