namespace Kelmo.Engine;

/// <summary>Settings, creation and control of all tweens.</summary>
public sealed partial class TweenManager
{
    /// <summary>Only a name to call members by: there is one set of tweens.</summary>
    public TweenManager()
    {
    }

    public static string Version => "1.0";

    /// <summary>Ends tweens of destroyed targets without a word.</summary>
    public static bool SafeMode
    {
        get => Options.SafeMode;
        set => Options.SafeMode = value;
    }

    public static TweenNestedFailure NestedFailure
    {
        get => Options.NestedFailure;
        set => Options.NestedFailure = value;
    }

    /// <summary>Logs how many tweens ran at once when the driver is destroyed.</summary>
    public static bool UsageReport
    {
        get => Options.UsageReport;
        set => Options.UsageReport = value;
    }

    public static float TimeScale
    {
        get => Options.TimeScale;
        set => Options.TimeScale = value;
    }

    public static bool SmoothFrameTime
    {
        get => Options.SmoothFrameTime;
        set => Options.SmoothFrameTime = value;
    }

    public static float MaxSmoothFrameTime
    {
        get => Options.MaxSmoothFrameTime;
        set => Options.MaxSmoothFrameTime = value;
    }

    /// <summary>Sees ordinary log lines before they are written; false drops one.</summary>
    public static Func<LogKind, object?, bool>? LogFilter
    {
        get => Options.LogFilter;
        set => Options.LogFilter = value;
    }

    /// <summary>Kept for scripts; nothing is drawn.</summary>
    public static bool DrawGizmos
    {
        get => Options.DrawGizmos;
        set => Options.DrawGizmos = value;
    }

    public static TweenUpdate DefaultUpdate
    {
        get => Options.Update;
        set => Options.Update = value;
    }

    public static bool DefaultIndependent
    {
        get => Options.IsIndependent;
        set => Options.IsIndependent = value;
    }

    public static TweenAutoPlay DefaultAutoPlay
    {
        get => Options.AutoPlay;
        set => Options.AutoPlay = value;
    }

    public static bool DefaultAutoKill
    {
        get => Options.AutoKill;
        set => Options.AutoKill = value;
    }

    public static TweenLoop DefaultLoop
    {
        get => Options.Loop;
        set => Options.Loop = value;
    }

    public static bool DefaultRecyclable
    {
        get => Options.Recyclable;
        set => Options.Recyclable = value;
    }

    public static Ease DefaultEase
    {
        get => Options.Ease;
        set => Options.Ease = value;
    }

    public static float DefaultOvershoot
    {
        get => Options.Overshoot;
        set => Options.Overshoot = value;
    }

    public static float DefaultPeriod
    {
        get => Options.Period;
        set => Options.Period = value;
    }

    public static TweenDriver? Driver
    {
        get => Tweens.Driver.OrNull();
        set => Tweens.Driver = value;
    }

    public static TweenLogLevel LogBehaviour
    {
        get => Options.LogBehaviour;
        set => Options.LogBehaviour = value;
    }

    static TweenSystem Tweens => Runtime.Current.Tweens;

    static TweenOptions Options => Tweens.Options;

    /// <summary>Starts the tweens with some settings. Once started they change nothing.</summary>
    public static TweenDriver? Start(bool? recycle = null, bool? safeMode = null, TweenLogLevel? log = null)
    {
        if (Tweens.Driver == null)
        {
            Options.Recyclable = recycle ?? Options.Recyclable;
            Options.SafeMode = safeMode ?? Options.SafeMode;
            Options.LogBehaviour = log ?? Options.LogBehaviour;
        }

        return Tweens.Start();
    }

    public static void SetCapacity(int tweeners, int sequences) => Tweens.SetCapacity(tweeners, sequences);

    /// <summary>Kills every tween; also forgets settings and driver when asked to.</summary>
    public static void Clear(bool destroy = false) => Tweens.Clear(destroy);

    public static void ClearRecycled() => Tweens.ClearRecycled();

    /// <summary>Kills the tweens whose target is gone and tells how many.</summary>
    public static int Validate() => Tweens.ForEach(static (tween, _) => tween.HasLostTarget && tween.Kill(), 0);

    /// <summary>Advances the tweens that wait for this call.</summary>
    public static void ManualUpdate(float frameTime, float unscaledFrameTime)
    {
        Tweens.Start();
        Tweens.Advance(TweenUpdate.Manual, frameTime, unscaledFrameTime);
    }
}
