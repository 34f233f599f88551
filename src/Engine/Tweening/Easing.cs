/*
 * Computes how far a tween has come for a given ease. At turns the time into a fraction v and
 * picks the formula; Turn derives the "out" and "in-out" forms from the "in" curves in In. This
 * needs each family in Ease to stand as in, out, in-out on consecutive numbers. No state is kept.
 */
namespace Kelmo.Engine;

/// <summary>The curves behind <see cref="Ease"/>. "Out" is "in" turned round; "in-out" is one after the other.</summary>
internal static class Easing
{
    public const float DefaultOvershoot = 1.70158f;

    public static float At(Ease ease, float elapsed, float duration, float overshoot, float period)
    {
        // A duration of 0 counts as finished.
        var v = duration > 0 ? elapsed / duration : 1;
        // The period becomes a fraction of the duration: 0.5 in a duration of 2 gives 0.25.
        period = period > 0 && duration > 0 ? period / duration : 0.3f;
        return ease switch
        {
            Ease.InSine or Ease.OutSine or Ease.InOutSine => Turn(ease, Ease.InSine, v, overshoot, period),
            Ease.OutQuad => v * (2 - v),
            >= Ease.InQuad and <= Ease.InOutBounce => Turn(ease, Ease.InQuad, v, overshoot, period),
            >= Ease.Flash and <= Ease.InOutFlash => Flash(ease, v, overshoot),
            Ease.Zero => 1,
            _ => v,
        };
    }

    /// <summary>A curve runs over its whole length, whatever that is.</summary>
    public static EaseFunction Of(AnimationCurve curve) => (elapsed, duration, _, _) =>
        curve.Length == 0 ? 1 : curve.Evaluate(duration > 0 ? elapsed / duration * curve[curve.Length - 1].Time : 1);

    static float Turn(Ease ease, Ease firstFamily, float v, float overshoot, float period)
    {
        // An ease 4 after the first family leaves 4 % 3 = 1, so its family starts 3 after the
        // first and it is the "out" form. For InQuad's family, "in-out" at v = 0.25 gives 0.5 *
        // 0.5 / 2 = 0.125.
        var family = ease - ((ease - firstFamily) % 3);
        return (ease - family) switch
        {
            0 => In(family, v, overshoot, period),
            1 => 1 - In(family, 1 - v, overshoot, period),
            _ when v < 0.5f => In(family, 2 * v, InOutOvershoot(family, overshoot), period) / 2,
            _ => 1 - In(family, 2 - 2 * v, InOutOvershoot(family, overshoot), period) / 2,
        };
    }

    /// <summary>
    /// In-out halves the curve and with it the dip below 0. The factor raises 1.70158 to about
    /// 2.595, which keeps the dip at about a tenth.
    /// </summary>
    static float InOutOvershoot(Ease family, float overshoot) => family == Ease.InBack ? overshoot * 1.525f : overshoot;

    static float In(Ease family, float v, float overshoot, float period) => family switch
    {
        Ease.InSine => 1 - MathF.Cos(v * MathF.PI / 2),
        Ease.InQuad => v * v,
        Ease.InCubic => v * v * v,
        Ease.InQuart => v * v * v * v,
        Ease.InQuint => v * v * v * v * v,
        Ease.InExpo => v <= 0 ? 0 : MathF.Pow(2, 10 * (v - 1)),
        Ease.InCirc => 1 - MathF.Sqrt(Math.Max(1 - v * v, 0)),
        Ease.InElastic => Elastic(v, overshoot, period),
        Ease.InBack => v * v * ((overshoot + 1) * v - overshoot),
        Ease.InBounce => 1 - Bounce(1 - v),
        _ => v,
    };

    static float Elastic(float v, float amplitude, float period)
    {
        if (v is <= 0 or >= 1)
            return v <= 0 ? 0 : 1;
        // Asin has no result above 1, so an amplitude below 1 is treated as 1, with a quarter
        // period as shift.
        var shift = amplitude < 1 ? period / 4 : period / MathF.Tau * MathF.Asin(1 / amplitude);
        return -Math.Max(amplitude, 1) * MathF.Pow(2, 10 * (v - 1)) * MathF.Sin((v - 1 - shift) * MathF.Tau / period);
    }

    static float Bounce(float v)
    {
        const float height = 7.5625f;
        // Each arc meets the next at 1: the first ends at 7.5625 / 2.75² = 1, the second starts at
        // 0.25 + 0.75.
        const float part = 1 / 2.75f;
        if (v < part)
            return height * v * v;
        if (v < 2 * part)
            return height * (v - 1.5f * part) * (v - 1.5f * part) + 0.75f;
        if (v < 2.5f * part)
            return height * (v - 2.25f * part) * (v - 2.25f * part) + 0.9375f;
        return height * (v - 2.625f * part) * (v - 2.625f * part) + 0.984375f;
    }

    // Reaches the end as many times as the overshoot says; "in" starts with weak flashes, "out" ends with them.
    static float Flash(Ease ease, float v, float overshoot)
    {
        // An overshoot of 3 makes this run from 0 to 5, with peaks at 1, 3 and 5.
        var way = v * (2 * Math.Max(MathF.Round(overshoot), 1) - 1);
        var part = way % 2;
        var flash = part <= 1 ? part : 2 - part;
        return ease switch
        {
            Ease.InFlash => flash * v,
            Ease.OutFlash => 1 - (1 - flash) * (1 - v),
            Ease.InOutFlash => v < 0.5f ? flash * 2 * v : 1 - (1 - flash) * 2 * (1 - v),
            _ => flash,
        };
    }
}
