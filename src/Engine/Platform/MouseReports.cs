using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

/// <summary>
/// X11 reports each press and release twice: by the mouse, and by the pointer that it moves. Mostly the second report changes
/// nothing. But some window managers hold it back until they have looked at the press, so that a quick click would count twice.
/// </summary>
static unsafe class MouseReports
{
    const int ExtensionEvent = 35;
    const int Press = 4;
    const int Release = 5;
    const int RightButton = 3;

    /// <summary>Of the last report of a mouse, in the display server's milliseconds.</summary>
    static uint reportedAt;

    /// <summary>SDL passes over presses of a mouse while another window has the keys: there those of the pointer count.</summary>
    static bool isPassedOver;

    /// <summary>From now on the window hears of each press once. Other systems have no such reports.</summary>
    public static void Watch() => SDL_SetX11EventHook(&IsNews, 0);

    /// <summary>The server's own times tell the echo of a click from the next one, however late either is read.</summary>
    internal static bool IsEcho(in Report report, bool hasKeys)
    {
        if (report.Kind is not (Press or Release))
            return false;
        var time = (uint)report.Time;
        if (report.Device != report.Source)
            return (int)(time - reportedAt) <= 0;
        if (report.Kind == Press)
            isPassedOver = !hasKeys;
        if (!isPassedOver)
            reportedAt = time;
        return false;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool IsNews(nint state, nint happened)
    {
        var envelope = (Envelope*)happened;
        if (envelope->Type != ExtensionEvent || envelope->Report == null)
            return true;
        if (IsEcho(*envelope->Report, SDL_GetKeyboardFocus() != null))
            return false;
        if (envelope->Report->Kind == Press)
            TellIfHeld(envelope->Report->Button);
        return true;
    }

    /// <summary>SDL keeps a press to itself if it never heard of the release before, as while the window was minimised.</summary>
    static void TellIfHeld(int button)
    {
        float x, y;
        if (button > RightButton || ((uint)SDL_GetMouseState(&x, &y) & (1u << (button - 1))) == 0)
            return;
        var press = new SDL_Event { button = { button = (byte)button, down = true, x = x, y = y } };
        press.type = (uint)SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN;
        SDL_PushEvent(&press);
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
        public int Button;
    }
}
