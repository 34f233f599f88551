using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

internal sealed unsafe partial class Window
{
    /// <summary>Of a screen without scaling.</summary>
    public const float DotsPerInch = 96;

    public float Dpi => SDL_GetWindowDisplayScale(window) * DotsPerInch;

    public Resolution DisplayMode => ToResolution(SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window)));

    public void SetFullScreen(bool isFull)
    {
        if (!connection.BeginCall())
            return;
        SDL_SetWindowFullscreen(window, isFull);

        // Under Wayland the next change would be lost before the desktop has made this one.
        SDL_SyncWindow(window);
        connection.EndCall();
    }

    public void Resize(int width, int height)
    {
        if (!connection.BeginCall())
            return;

        // Some desktops end a program whose maximised window takes another size than theirs.
        if (!SDL_GetWindowFlags(window).HasFlag(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED))
        {
            var density = SDL_GetWindowPixelDensity(window);
            SDL_SetWindowSize(window, (int)(width / density), (int)(height / density));
        }

        SDL_SyncWindow(window);
        Size = ReadSize();
        connection.EndCall();
    }

    public void KeepAwake(bool isAwake)
    {
        if (isAwake)
            SDL_DisableScreenSaver();
        else
            SDL_EnableScreenSaver();
    }

    public Resolution[] DisplayModes()
    {
        using var modes = SDL_GetFullscreenDisplayModes(SDL_GetDisplayForWindow(window));
        if (modes == null || modes.Count == 0)
            return [DisplayMode];
        var resolutions = new Resolution[modes.Count];
        for (var i = 0; i < resolutions.Length; i++)
        {
            var mode = modes[i];
            resolutions[i] = ToResolution(&mode);
        }

        return resolutions;
    }

    /// <summary>Above 1 where windows count in points of the screen, however small those are, and there is room for more.</summary>
    static float InitialScale(int width, int height)
    {
        var display = SDL_GetPrimaryDisplay();
        SDL_Rect room;
        SDL_GetDisplayUsableBounds(display, &room);
        var mostPoints = MathF.Min((float)room.w / width, (float)room.h / height);
        return MathF.Max(1, MathF.Min(SDL_GetDisplayContentScale(display), mostPoints));
    }

    Resolution ToResolution(SDL_DisplayMode* mode) => mode == null
        ? new Resolution { Width = Size.Width, Height = Size.Height }
        : new Resolution
        {
            Width = (int)(mode->w * mode->pixel_density),
            Height = (int)(mode->h * mode->pixel_density),
            RefreshRate = (int)MathF.Round(mode->refresh_rate),
        };
}
