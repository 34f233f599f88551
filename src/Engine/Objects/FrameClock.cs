using System.Diagnostics;

namespace Kelmo.Engine;

/// <summary>Time of the frame loop, in seconds. Sums are doubles; callers read single precision.</summary>
internal sealed class FrameClock
{
    readonly long startedAt = Stopwatch.GetTimestamp();
    double lastRealTime;
    double fixedLag;

    public double GameTime { get; private set; }
    public double UnscaledTime { get; private set; }
    public double FixedTime { get; private set; }
    public double UnscaledFixedTime { get; private set; }
    public double FrameTime { get; private set; }
    public double UnscaledFrameTime { get; private set; }
    public int FrameCount { get; private set; }
    public double FixedStep { get; set; } = 0.02;
    public double MaxFrameTime { get; set; } = 1.0 / 3;
    public double TimeScale { get; set; } = 1;

    /// <summary>Above 0, every frame advances by exactly one part of a second: runs become repeatable.</summary>
    public int CaptureFrameRate { get; set; }

    public bool InFixedStep { get; private set; }

    public double RealTime => Stopwatch.GetElapsedTime(startedAt).TotalSeconds;

    public void BeginFrame()
    {
        var now = RealTime;
        UnscaledFrameTime = CaptureFrameRate > 0 ? 1.0 / CaptureFrameRate : now - lastRealTime;
        lastRealTime = now;
        FrameTime = Math.Min(UnscaledFrameTime, MaxFrameTime) * TimeScale;
        UnscaledTime += UnscaledFrameTime;
        GameTime += FrameTime;
        fixedLag += FrameTime;
        FrameCount++;
    }

    /// <summary>Runs the fixed steps that this frame owes.</summary>
    public void RunFixedSteps(Action step)
    {
        InFixedStep = true;
        while (fixedLag >= FixedStep)
        {
            fixedLag -= FixedStep;
            FixedTime += FixedStep;
            UnscaledFixedTime += TimeScale > 0 ? FixedStep / TimeScale : FixedStep;
            step();
        }

        InFixedStep = false;
    }
}
