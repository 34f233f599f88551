namespace Kelmo.Engine;

/// <summary>Makes ease functions.</summary>
public sealed class EaseFactory
{
    /// <summary>Follows an ease in steps, as if there were only so many pictures a second.</summary>
    public static EaseFunction StopMotion(int framesPerSecond) => StopMotion(framesPerSecond, (Ease?)null);

    /// <summary>Without an ease, follows the default one.</summary>
    public static EaseFunction StopMotion(int framesPerSecond, Ease? ease)
    {
        var kind = ease ?? TweenManager.DefaultEase;
        return StopMotion(framesPerSecond, (elapsed, duration, overshoot, period) =>
            Easing.At(kind, elapsed, duration, overshoot, period));
    }

    public static EaseFunction StopMotion(int framesPerSecond, AnimationCurve curve) =>
        StopMotion(framesPerSecond, Easing.Of(curve));

    public static EaseFunction StopMotion(int framesPerSecond, EaseFunction ease)
    {
        var step = 1f / Math.Max(framesPerSecond, 1);
        return (elapsed, duration, overshoot, period) =>
            ease(elapsed < duration ? MathF.Floor(elapsed / step) * step : duration, duration, overshoot, period);
    }
}
