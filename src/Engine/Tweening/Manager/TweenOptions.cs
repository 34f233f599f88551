/*
 * Holds the settings that TweenManager exposes and TweenSystem reads while it runs. Create passes
 * them to Reset for each new tween, and Clear with destroy puts a fresh object in their place,
 * which brings back the values below.
 */
namespace Kelmo.Engine;

/// <summary>What every tween obeys, and what new tweens start with.</summary>
internal sealed class TweenOptions
{
    public bool SafeMode { get; set; } = true;
    public TweenNestedFailure NestedFailure { get; set; }
    public bool UsageReport { get; set; }
    /// <summary>
    /// Multiplies scaled and unscaled time alike, so independent tweens follow it too: at 0.5 a
    /// step of 0.02 counts as 0.01.
    /// </summary>
    public float TimeScale { get; set; } = 1;
    public bool SmoothFrameTime { get; set; }
    /// <summary>
    /// Limits the unscaled frame time while SmoothFrameTime is on; fixed steps and manual updates
    /// are not limited.
    /// </summary>
    public float MaxSmoothFrameTime { get; set; } = 0.15f;
    public Func<LogKind, object?, bool>? LogFilter { get; set; }
    public bool DrawGizmos { get; set; }
    public TweenUpdate Update { get; set; }
    public bool IsIndependent { get; set; }
    public TweenAutoPlay AutoPlay { get; set; } = TweenAutoPlay.All;
    public bool AutoKill { get; set; } = true;
    public TweenLoop Loop { get; set; }
    public bool Recyclable { get; set; }
    public Ease Ease { get; set; } = Ease.OutQuad;
    public float Overshoot { get; set; } = Easing.DefaultOvershoot;
    public float Period { get; set; }
    public TweenLogLevel LogBehaviour { get; set; }
}
