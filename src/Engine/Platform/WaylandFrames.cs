using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

/// <summary>
/// Wayland never says that a window is minimised. Newer desktops say that nobody sees it, but SDL does not hear that where it
/// draws the title bar itself, as under GNOME. What each desktop says is when it has shown a frame: never, while nobody sees it.
/// </summary>
internal sealed unsafe partial class WaylandFrames
{
    const string Library = "libwayland-client.so.0";
    const uint FrameRequest = 3;

    /// <summary>In milliseconds. If the desktop is only slow, drawing goes on with its answer.</summary>
    const int Patience = 1000;

    /// <summary>What Wayland calls a listener: a function for each kind of answer.</summary>
    static readonly nint* listener = CreateListener();

    /// <summary>The answer that has not come yet, if any.</summary>
    static nint awaited;

    readonly nint surface;
    readonly nint answerKind;
    long awaitedSince, sentAt;

    public WaylandFrames(SDL_Window* window)
    {
        surface = SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_WAYLAND_SURFACE_POINTER, 0);
        if (surface != 0)
            answerKind = NativeLibrary.GetExport(NativeLibrary.Load(Library), "wl_callback_interface");
    }

    /// <summary>
    /// Always true under other display servers. Now and then a frame is sent all the same: no picture stands still for ever
    /// because an answer was lost.
    /// </summary>
    public bool AreSeen => awaited == 0 || Since(awaitedSince) < Patience || Since(sentAt) >= Patience;

    /// <summary>Before a frame is sent.</summary>
    public void Watch()
    {
        sentAt = Environment.TickCount64;
        if (surface == 0 || awaited != 0)
            return;
        nint argument = 0;
        awaited = Request(surface, FrameRequest, &argument, answerKind);
        awaitedSince = sentAt;
        Listen(awaited, listener, 0);
    }

    static long Since(long time) => Environment.TickCount64 - time;

    static nint* CreateListener()
    {
        var functions = (nint*)NativeMemory.Alloc((nuint)sizeof(nint));
        *functions = (nint)(delegate* unmanaged[Cdecl]<nint, nint, uint, void>)&Hear;
        return functions;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Hear(nint data, nint answer, uint time)
    {
        Destroy(answer);
        awaited = 0;
    }

    [LibraryImport(Library, EntryPoint = "wl_proxy_marshal_array_constructor")]
    private static partial nint Request(nint target, uint request, nint* arguments, nint answerKind);

    [LibraryImport(Library, EntryPoint = "wl_proxy_add_listener")]
    private static partial void Listen(nint answer, nint* listener, nint data);

    [LibraryImport(Library, EntryPoint = "wl_proxy_destroy")]
    private static partial void Destroy(nint proxy);
}
