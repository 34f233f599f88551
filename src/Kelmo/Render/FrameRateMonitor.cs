using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Watches the frames of the last 15 seconds and lowers the graphics quality when they become too few. Those that are few
/// on purpose do not count.
/// </summary>
public class FrameRateMonitor : Singleton<FrameRateMonitor>
{
    const int Window = 15;

    /// <summary>Frames a second by which the average must move before the level is looked at again.</summary>
    const int NotableChange = 4;

    /// <summary>Frames of each, the latest first.</summary>
    readonly int[] seconds = new int[Window];

    /// <summary>Seconds noted since the level changed or frames were few on purpose.</summary>
    int noted;

    int frames;
    int? lastAverage;
    float secondStart;
    float high;
    float low;

    internal FrameRateLevel CurrentLevel { get; private set; }

    /// <summary>
    /// While scenes are switched, while power is saved, and while what is new waits for the driver. Some desktops let a window
    /// that others cover show one frame a second.
    /// </summary>
    internal static bool IsSlowOnPurpose =>
        SceneSwitch.IsSettling || !PowerSaveMode.Current.NormalMode || !FirstSight.Current.IsComplete || !Application.HasFocus;

    /// <summary>
    /// Frames a second above which the rate is high, and below which it is low. The next look counts, however steady the
    /// rate is.
    /// </summary>
    public void SetThresholds(int high, int low) => (this.high, this.low, lastAverage) = (high, low, null);

    /// <summary>0 high, 1 medium, 2 low.</summary>
    public int GetBand() => (int)CurrentLevel;

    /// <summary>Once a frame.</summary>
    internal void Tick() => Tick(GameClock.RealTime, IsSlowOnPurpose);

    internal void Tick(float now, bool isSlowOnPurpose)
    {
        frames++;
        if (now - secondStart <= 1)
            return;
        secondStart = now;
        if (isSlowOnPurpose)
        {
            noted = 0;
        }
        else
        {
            Array.Copy(seconds, 0, seconds, 1, Window - 1);
            seconds[0] = frames;
            if (++noted >= Window)
                Evaluate();
        }

        frames = 0;
    }

    void Evaluate()
    {
        // One bad second, such as a garbage collection, says nothing.
        var average = (seconds.Sum() - seconds.Min()) / (Window - 1);
        if (lastAverage is { } last && Math.Abs(average - last) < NotableChange)
            return;
        lastAverage = average;
        var level = average > high ? FrameRateLevel.SHigh : average > low ? FrameRateLevel.SMedium : FrameRateLevel.SLow;
        if (level == CurrentLevel)
            return;
        ClientLog.Info("{0} frames a second: {1}", average, level);
        CurrentLevel = level;
        noted = 0;
        ApplyLevel();
    }

    void ApplyLevel()
    {
        QualityLevel? quality = (GraphicsQuality.Current.GetPreferredLevel(), CurrentLevel) switch
        {
            (QualityLevel.High, FrameRateLevel.SHigh) => QualityLevel.High,
            (QualityLevel.High or QualityLevel.Medium, FrameRateLevel.SMedium) => QualityLevel.Medium,
            (QualityLevel.Medium, FrameRateLevel.SLow) => QualityLevel.Low,
            _ => null,
        };
        if (quality is { } value)
            GraphicsQuality.Current.SetQualityLevel((int)value);
    }
}
