using System.Diagnostics;

namespace Kelmo.Engine;

/// <summary>Time of the frame loop, in seconds. Sums are doubles; callers read single precision.</summary>
internal sealed class FrameClock
{
    const double LeastFixedStep = 0.0001;
    const double MostTimeScale = 100;
    const double LongestFrame = 10;
    const int MostFixedSteps = 1000;
    const double Rounding = 1e-5;

    readonly long startedAt = Stopwatch.GetTimestamp();
    double lastRealTime;
    double fixedLag;
    double sceneStart;
    double fixedStep = 0.02;
    double longestStep = double.PositiveInfinity;
    double longestNextStep = double.PositiveInfinity;
    double timeScale = 1;

    public double GameTime { get; private set; }
    public double UnscaledTime { get; private set; }
    public double FixedTime { get; private set; }
    public double UnscaledFixedTime { get; private set; }
    public double FrameTime { get; private set; }
    public double UnscaledFrameTime { get; private set; }
    public double SmoothFrameTime { get; private set; }
    public int FrameCount { get; private set; }
    public int RenderedFrameCount { get; private set; }
    public bool InFixedStep { get; private set; }
    public double MaxFrameTime { get; set => field = Held(value, 0, LongestFrame); } = 1.0 / 3;
    public double MaxParticleStep { get; set => field = Held(value, 0, LongestFrame); } = 0.03;

    /// <summary>Above 0, every frame advances by exactly one part of a second: runs become repeatable.</summary>
    public int CaptureFrameRate { get; set; }

    /// <summary>As the game likes it; during such a step, how long that one lasts.</summary>
    public double FixedStep
    {
        get => InFixedStep ? StepLength : fixedStep;
        set => fixedStep = Held(value, LeastFixedStep, LongestFrame);
    }

    public double TimeScale
    {
        get => timeScale;
        set => timeScale = Held(value, 0, MostTimeScale);
    }

    /// <summary>How far the game is on its way to the next fixed step, 0 to 1.</summary>
    public double FixedFraction => Math.Clamp(fixedLag / StepLength, 0, 1);

    public double SinceFixedStep => FixedFraction * StepLength;

    public double UnscaledFixedStep => timeScale > 0 ? FixedStep / timeScale : FixedStep;

    public double RealTime => Stopwatch.GetElapsedTime(startedAt).TotalSeconds;

    public double SinceFrameBegan => RealTime - lastRealTime;

    /// <summary>Game time since the last scene load.</summary>
    public double SceneTime => GameTime - sceneStart;

    /// <summary>A moment that a frame misses only because its time is a rounded sum comes with that frame.</summary>
    public static bool HasCome(double moment, double now) => !(moment > now + Rounding);

    double StepLength => Math.Min(fixedStep, longestStep);

    public void BeginFrame()
    {
        var now = RealTime;
        var isFirst = FrameCount++ == 0;
        if (CaptureFrameRate > 0)
        {
            UnscaledFrameTime = 1.0 / CaptureFrameRate;
            FrameTime = UnscaledFrameTime * timeScale;
        }
        else
        {
            // What happened before the first frame was loading, not time in the game.
            UnscaledFrameTime = isFirst ? 0 : now - lastRealTime;
            FrameTime = Math.Min(UnscaledFrameTime * timeScale, MaxFrameTime);
        }

        lastRealTime = now;
        SmoothFrameTime = isFirst ? FrameTime : SmoothFrameTime + (FrameTime - SmoothFrameTime) * 0.2;
        UnscaledTime += UnscaledFrameTime;
        GameTime += FrameTime;
        fixedLag += FrameTime;
    }

    /// <summary>Runs the fixed steps that this frame owes; more than anybody can wait for are given up.</summary>
    public void RunFixedSteps(Action step)
    {
        InFixedStep = true;
        fixedLag = Math.Min(fixedLag, StepLength * MostFixedSteps);
        while (fixedLag >= StepLength)
        {
            fixedLag -= StepLength;
            FixedTime += StepLength;
            UnscaledFixedTime += UnscaledFixedStep;
            step();
            (longestStep, longestNextStep) = (longestNextStep, double.PositiveInfinity);
        }

        InFixedStep = false;
    }

    /// <summary>For whoever would not stand a longer one; to be said anew in each fixed step.</summary>
    public void LimitNextStep(double seconds) =>
        longestNextStep = Math.Min(longestNextStep, Held(seconds, LeastFixedStep, LongestFrame));

    static double Held(double value, double least, double most) => double.IsNaN(value)
        ? throw new ArgumentException("a time is a number")
        : Math.Clamp(value, least, most);

    public void CountRenderedFrame() => RenderedFrameCount++;

    public void BeginScene() => sceneStart = GameTime;

    /// <summary>The time until now counts for no frame: the program stood still.</summary>
    public void SkipPause() => lastRealTime = RealTime;
}
