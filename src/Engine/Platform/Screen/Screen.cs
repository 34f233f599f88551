namespace Kelmo.Engine;

/// <summary>The window as a screen. Sizes in pixels.</summary>
public static class Screen
{
    const int DefaultWidth = 1280;
    const int DefaultHeight = 720;

    static int sleepTimeout = Engine.SleepTimeout.SystemSetting;
    static FullScreenMode fullScreenMode;

    public static int Width => Window.Current?.Size.Width ?? DefaultWidth;

    public static int Height => Window.Current?.Size.Height ?? DefaultHeight;

    /// <summary>Dots per inch.</summary>
    public static float Dpi => Window.Current?.Dpi ?? 0;

    /// <summary>A window on a desktop does not turn: stored only, like the four switches below.</summary>
    public static ScreenOrientation Orientation { get; set; } = ScreenOrientation.LandscapeLeft;

    public static int SleepTimeout
    {
        get => sleepTimeout;
        set
        {
            sleepTimeout = value;
            Window.Current?.KeepAwake(value == Engine.SleepTimeout.Never);
        }
    }

    public static bool AutoPortrait { get; set; } = true;

    public static bool AutoPortraitUpsideDown { get; set; } = true;

    public static bool AutoLandscapeLeft { get; set; } = true;

    public static bool AutoLandscapeRight { get; set; } = true;

    public static Resolution CurrentResolution =>
        Window.Current?.DisplayMode ?? new Resolution { Width = Width, Height = Height };

    public static bool FullScreen
    {
        get => FullScreenMode == FullScreenMode.Borderless;
        set => FullScreenMode = value ? FullScreenMode.Borderless : FullScreenMode.Windowed;
    }

    public static FullScreenMode FullScreenMode
    {
        get => fullScreenMode;
        set
        {
            if (value == fullScreenMode)
                return;
            fullScreenMode = value;
            Window.Current?.SetFullScreen(value == FullScreenMode.Borderless);
        }
    }

    /// <summary>The desktop has its own keys for it.</summary>
    internal static void Follow(bool isFullScreen) =>
        fullScreenMode = isFullScreen ? FullScreenMode.Borderless : FullScreenMode.Windowed;

    /// <summary>All of it: nothing on a desktop covers a part of the window.</summary>
    public static Rect SafeArea => new(0, 0, Width, Height);

    public static Resolution[] Resolutions => Window.Current?.DisplayModes() ?? [CurrentResolution];

    public static void SetResolution(int width, int height, FullScreenMode mode)
    {
        if (width is < 1 or > ushort.MaxValue || height is < 1 or > ushort.MaxValue)
            throw new ArgumentOutOfRangeException(nameof(width), $"{width} x {height} is no size for a window");
        FullScreenMode = mode;
        Window.Current?.Resize(width, height);
    }

    public static void SetResolution(int width, int height, bool fullScreen) =>
        SetResolution(width, height, fullScreen ? FullScreenMode.Borderless : FullScreenMode.Windowed);

    /// <summary>The refresh rate is the desktop's: the window never changes the display's mode.</summary>
    public static void SetResolution(int width, int height, FullScreenMode mode, int hertz) =>
        SetResolution(width, height, mode);

    public static void SetResolution(int width, int height, bool fullScreen, int hertz) =>
        SetResolution(width, height, fullScreen);
}
