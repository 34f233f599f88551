namespace Kelmo.Engine;

/// <summary>The frame loop's time, in seconds.</summary>
public static class GameClock
{
    public static float Time => (float)Clock.GameTime;
    public static float SceneTime => (float)Clock.SceneTime;
    public static float FrameTime => (float)Clock.FrameTime;
    public static float FixedTime => (float)Clock.FixedTime;
    public static float UnscaledTime => (float)Clock.UnscaledTime;
    public static float UnscaledFixedTime => (float)Clock.UnscaledFixedTime;
    public static float UnscaledFrameTime => (float)Clock.UnscaledFrameTime;
    public static float UnscaledFixedStep => (float)Clock.UnscaledFixedStep;

    public static float FixedStep
    {
        get => (float)Clock.FixedStep;
        set => Clock.FixedStep = value;
    }

    /// <summary>The longest time by which one frame advances the game.</summary>
    public static float MaxFrameTime
    {
        get => (float)Clock.MaxFrameTime;
        set => Clock.MaxFrameTime = value;
    }

    public static float SmoothFrameTime => (float)Clock.SmoothFrameTime;

    public static float MaxParticleStep
    {
        get => (float)Clock.MaxParticleStep;
        set => Clock.MaxParticleStep = value;
    }

    /// <summary>0 stops the game's time, not the real and unscaled ones.</summary>
    public static float TimeScale
    {
        get => (float)Clock.TimeScale;
        set => Clock.TimeScale = value;
    }

    public static int FrameCount => Clock.FrameCount;
    public static int RenderedFrameCount => Clock.RenderedFrameCount;

    /// <summary>Since the start; never stands still and never goes back.</summary>
    public static float RealTime => (float)Clock.RealTime;

    /// <summary>Above 0, every frame advances by exactly one part of a second.</summary>
    public static int CaptureFrameRate
    {
        get => Clock.CaptureFrameRate;
        set => Clock.CaptureFrameRate = value;
    }

    public static bool InFixedStep => Clock.InFixedStep;

    static FrameClock Clock => Runtime.Current.Clock;
}
