using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

/// <summary>The native window and its OpenGL context. Sizes in pixels.</summary>
internal sealed unsafe partial class Window : IDisposable
{
    readonly SDL_Window* window;
    readonly SDL_GLContextState* context;
    readonly WaylandConnection connection;
    readonly WaylandFrames frames;
    readonly bool hasRefresh;

    /// <param name="isOffscreen">Draws without any display server; the picture is the same.</param>
    public Window(string title, int width, int height, bool isOffscreen)
    {
        RuntimeFolder.Provide();
        if (isOffscreen)
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen");

        // The engine derives one from the other itself.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");

        // A pen is a mouse, and not a finger as well.
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0");

        // The click that brings the window to the front counts, too.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");

        // Whether the screen may sleep is up to the game.
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");

        // Entry fields show themselves what is being composed.
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition");
        MouseReports.Watch();

        // Else docks and task switchers show the name of what runs the program.
        SDL_SetAppMetadata(title, null, title);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new PlatformException("No display: set DISPLAY, or draw without one with --offscreen", SDL_GetError());
        connection = new WaylandConnection();
        if (SDL_GetCurrentVideoDriver() == "x11")
        {
            XErrors.PassOver();
            InputMethodServer.Await();
        }

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        var flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE
            | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        var scale = InitialScale(width, height);
        window = SDL_CreateWindow(title, (int)(width * scale), (int)(height * scale), flags);
        if (window == null)
            throw new PlatformException("The window could not be opened", SDL_GetError());
        frames = new WaylandFrames(window);
        context = SDL_GL_CreateContext(window);
        if (context == null)
            throw new PlatformException("OpenGL 3.3 is missing: install libgl1-mesa-dri or a graphics driver", SDL_GetError());
        hasRefresh = SDL_GL_SetSwapInterval(1) && !isOffscreen;
        WaitsForScreen = hasRefresh;
        Size = ReadSize();
        Current = this;
    }

    /// <summary>The open one, if any.</summary>
    public static Window? Current { get; private set; }

    /// <summary>Always false where the display has no refresh to wait for: the frame loop then limits itself.</summary>
    public bool WaitsForScreen
    {
        get;
        set
        {
            if (!hasRefresh || field == value)
                return;
            field = value;
            SDL_GL_SetSwapInterval(value ? 1 : 0);
        }
    }

    public bool IsSeen => !SDL_GetWindowFlags(window).HasFlag(SDL_WindowFlags.SDL_WINDOW_MINIMIZED) && frames.AreSeen;

    public (int Width, int Height) Size { get; private set; }

    public static nint FunctionAddress(string name) => SDL_GL_GetProcAddress(name);

    public void Swap()
    {
        if (!connection.BeginCall())
            return;
        frames.Watch();
        SDL_GL_SwapWindow(window);
        connection.EndCall();
    }

    public void Dispose()
    {
        Current = null;
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
        connection.Dispose();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    (int Width, int Height) ReadSize()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(window, &width, &height);
        return (width, height);
    }
}
