/*
 * Eases plain numbers, either over time through TweenManager or at once for a given fraction, and
 * builds delayed calls from a sequence without tweens.
 */
namespace Kelmo.Engine;

/// <summary>Tweens of numbers that belong to no object.</summary>
public static class VirtualTween
{
    /// <summary>Hands the number over in the tween's update callback: another callback takes its place.</summary>
    public static Tweener Value(float from, float to, float duration, TweenCallback<float>? onUpdate)
    {
        // Both lambdas share this variable: the tween writes it and the update callback hands it
        // on. It starts at the first number, so a callback before any write still gets a sensible
        // one.
        var value = from;
        return TweenManager.To(number => value = number, from, to, duration).OnUpdate(() => onUpdate?.Invoke(value));
    }

    public static float EasedValue(float from, float to, float fraction, AnimationCurve curve) =>
        from + (to - from) * Easing.Of(curve)(fraction, 1, 0, 0);

    public static float EasedValue(float from, float to, float fraction, Ease ease) =>
        EasedValue(from, to, fraction, ease, TweenManager.DefaultOvershoot, TweenManager.DefaultPeriod);

    public static float EasedValue(float from, float to, float fraction, Ease ease, float overshoot) =>
        EasedValue(from, to, fraction, ease, overshoot, TweenManager.DefaultPeriod);

    /// <summary>
    /// A duration of 1 lets the fraction serve as the time. An eased result of 0.25 between 10 and
    /// 20 gives 12.5.
    /// </summary>
    public static float EasedValue(float from, float to, float fraction, Ease ease, float amplitude, float period) =>
        from + (to - from) * Easing.At(ease, fraction, 1, amplitude, period);

    /// <summary>
    /// The sequence holds nothing but the interval, so its step completes, and the callback runs,
    /// once the delay is over.
    /// </summary>
    public static Sequence DelayedCall(float delay, TweenCallback? callback, bool ignoreTimeScale = true) =>
        TweenManager.Sequence()
            .AppendInterval(delay)
            .OnStepComplete(callback)
            .SetUpdate(TweenUpdate.Frame, ignoreTimeScale)
            .SetAutoKill();
}
