/*
 * Turns an EaseKind into a function that moves from start to end. Shape picks a curve that maps
 * progress to a share of the way, and GetEasingFunction scales that share to the two numbers. Out
 * and InOut derive their curves from the easeIn formulas, so a change to one of those shows in its
 * derived kinds too. Punch and AngleLerp work without these curves.
 */
namespace Kelmo;

/// <summary>Ways from one number to another, for a value that runs from 0 to 1.</summary>
public static class EasingTable
{
    const float Overshoot = 1.70158f;
    /// <summary>
    /// InOut halves its shape, so the dip of Back must be about twice as deep here: roughly 0.2,
    /// which halves to the 0.1 of easeInBack.
    /// </summary>
    const float InOutOvershoot = Overshoot * 1.525f;
    const float Period = 0.3f;

    /// <summary>
    /// The result can leave the range from start to end, as the back and elastic curves do.
    /// </summary>
    public delegate float EasingFunction(float start, float end, float value);

    /// <summary>Null for kinds without a function.</summary>
    public static EasingFunction? GetEasingFunction(EaseKind kind) => Shape(kind) is { } shape
        ? (start, end, value) => start + (end - start) * shape(value)
        : null;

    /// <summary>Swings about 0 and comes to rest.</summary>
    public static float Punch(float amplitude, float value) => value is 0 or 1
        ? 0
        : amplitude * MathF.Pow(2, -10 * value) * MathF.Sin(value * MathF.Tau / Period);

    /// <summary>Between two angles in degrees, the shorter way round.</summary>
    public static float AngleLerp(float start, float end, float value) => (end - start) switch
    {
        < -180 => start + (360 - start + end) * value,
        > 180 => start - (360 - end + start) * value,
        var way => start + way * value,
    };

    static Func<float, float>? Shape(EaseKind kind) => kind switch
    {
        EaseKind.linear => static v => Math.Clamp(v, 0, 1),
        EaseKind.spring => Spring,
        EaseKind.easeInQuad => In(2),
        EaseKind.easeInCubic => In(3),
        EaseKind.easeInQuart => In(4),
        EaseKind.easeInQuint => In(5),
        EaseKind.easeInSine => InSine,
        EaseKind.easeInExpo => InExpo,
        EaseKind.easeInCirc => InCirc,
        EaseKind.easeInBack => static v => Back(v, Overshoot),
        EaseKind.easeInElastic => InElastic,
        EaseKind.easeInBounce => InBounce,
        EaseKind.easeOutQuad => Out(In(2)),
        EaseKind.easeOutCubic => Out(In(3)),
        EaseKind.easeOutQuart => Out(In(4)),
        EaseKind.easeOutQuint => Out(In(5)),
        EaseKind.easeOutSine => Out(InSine),
        EaseKind.easeOutExpo => Out(InExpo),
        EaseKind.easeOutCirc => Out(InCirc),
        EaseKind.easeOutBack => Out(static v => Back(v, Overshoot)),
        EaseKind.easeOutElastic => Out(InElastic),
        EaseKind.easeOutBounce => Out(InBounce),
        EaseKind.easeInOutQuad => InOut(In(2)),
        EaseKind.easeInOutCubic => InOut(In(3)),
        EaseKind.easeInOutQuart => InOut(In(4)),
        EaseKind.easeInOutQuint => InOut(In(5)),
        EaseKind.easeInOutSine => InOut(InSine),
        EaseKind.easeInOutExpo => InOut(InExpo),
        EaseKind.easeInOutCirc => InOut(InCirc),
        EaseKind.easeInOutBounce => InOut(InBounce),
        EaseKind.easeInOutBack => InOut(static v => Back(v, InOutOvershoot)),
        EaseKind.easeInOutElastic => InOut(InElastic),
        _ => null,
    };

    static Func<float, float> In(int power) => v => MathF.Pow(v, power);

    /// <summary>The same way, from its end to its beginning.</summary>
    static Func<float, float> Out(Func<float, float> shape) => v => 1 - shape(1 - v);

    /// <summary>
    /// The halves meet at 0.5 because every shape gives 1 at 1. With In(2), 0.25 gives 0.125 and
    /// 0.75 gives 0.875.
    /// </summary>
    static Func<float, float> InOut(Func<float, float> shape) =>
        v => v < 0.5f ? shape(2 * v) / 2 : 1 - shape(2 - 2 * v) / 2;

    static float InSine(float v) => 1 - MathF.Cos(v * MathF.PI / 2);

    static float InExpo(float v) => MathF.Pow(2, 10 * (v - 1));

    /// <summary>
    /// Beyond 1 the root is of a negative number and the result is NaN.
    /// </summary>
    static float InCirc(float v) => 1 - MathF.Sqrt(1 - v * v);

    static float Back(float v, float overshoot) => v * v * ((overshoot + 1) * v - overshoot);

    /// <summary>
    /// Without the case for 0 the curve would start at about -0.0005, as InExpo(0) is 2^-10 and the
    /// cosine there is -0.5.
    /// </summary>
    static float InElastic(float v) => v is 0 or 1 ? v : InExpo(v) * MathF.Cos((v - 1) * MathF.Tau / Period);

    /// <summary>
    /// The switch binds tighter than the minus before it, so its whole result is taken from 1. For
    /// 0.5 the second arm gives 0.765625, and the result is 0.234375.
    /// </summary>
    static float InBounce(float v) => 1 - (1 - v) switch
    {
        < 1 / 2.75f => Hop(1 - v),
        < 2 / 2.75f => Hop(1 - v - 1.5f / 2.75f) + 0.75f,
        < 2.5f / 2.75f => Hop(1 - v - 2.25f / 2.75f) + 0.9375f,
        _ => Hop(1 - v - 2.625f / 2.75f) + 0.984375f,
    };

    /// <summary>
    /// The factor is 2.75 squared, so Hop(1 / 2.75) is 1 and the first arc of InBounce meets the
    /// second at that height.
    /// </summary>
    static float Hop(float v) => 7.5625f * v * v;

    static float Spring(float v)
    {
        // Above 1 the power below would have a negative base and give NaN.
        v = Math.Clamp(v, 0, 1);
        var swing = MathF.Sin(MathF.PI * v * (0.2f + 2.5f * v * v * v)) * MathF.Pow(1 - v, 2.2f);
        return (swing + v) * (1 + 1.2f * (1 - v));
    }
}
