using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets an entity light up and fall back, as under a blow.</summary>
sealed class BrightnessPulse : PassingLook
{
    float duration;
    float elapsed;
    float from;
    float to;

    /// <summary>Rises along a sine of the seconds, so that only long pulses reach their highest brightness.</summary>
    public void Start(float seconds, float lowest, float highest)
    {
        (duration, elapsed, from, to) = (seconds, 0, lowest, highest);
        if (!Looks.CanShine)
        {
            Stop();
            return;
        }

        Begin();
        OnFrame();
    }

    protected override bool GoOn()
    {
        Looks.SetBrightness(float.Lerp(from, to, Math.Clamp(MathF.Sin(elapsed), 0, 1)));
        elapsed += GameClock.UnscaledFrameTime;
        return elapsed < duration;
    }

    protected override void TakeOff() => Looks.SetBrightness(null);
}
