using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

/// <summary>
/// X11 reports each press and release twice: by the mouse, and by the pointer that it moves. Mostly the second report changes
/// nothing. But some window managers hold it back until they have looked at the press, so that a quick click would count twice.
/// </summary>
static unsafe class MouseEchoes
{
    const int ExtensionEvent = 35;
    const int Press = 4;
    const int Release = 5;

    /// <summary>Of the last report of a mouse, in the display server's milliseconds.</summary>
    static uint reportedAt;

    /// <summary>From now on the window hears of each press once. Other systems know no echoes.</summary>
    public static void Drop() => SDL_SetX11EventHook(&IsNews, 0);

    /// <summary>The server's own times tell the echo of a click from the next one, however late either is read.</summary>
    internal static bool IsEcho(in Report report)
    {
        if (report.Kind is not (Press or Release))
            return false;
        var time = (uint)report.Time;
        if (report.Device != report.Source)
            return (int)(time - reportedAt) <= 0;
        reportedAt = time;
        return false;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool IsNews(nint state, nint happened)
    {
        var envelope = (Envelope*)happened;
        return envelope->Type != ExtensionEvent || envelope->Report == null || !IsEcho(*envelope->Report);
    }

    /// <summary>What Xlib calls XGenericEventCookie.</summary>
    [StructLayout(LayoutKind.Sequential)]
    struct Envelope
    {
        public int Type;
        readonly nuint serial;
        readonly int isSent;
        readonly nint display;
        readonly int extension;
        readonly int kind;
        readonly uint cookie;
        public Report* Report;
    }

    /// <summary>The first fields of what Xlib calls XIDeviceEvent.</summary>
    [StructLayout(LayoutKind.Sequential)]
    internal struct Report
    {
        readonly int type;
        readonly nuint serial;
        readonly int isSent;
        readonly nint display;
        readonly int extension;
        public int Kind;
        public nuint Time;
        public int Device;
        public int Source;
    }
}
