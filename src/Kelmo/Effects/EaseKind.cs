/*
 * Numbers the curves that EasingTable.Shape turns into functions; None and punch have no case
 * there, so GetEasingFunction gives null for them.
 */
namespace Kelmo;

/// <summary>The functions of <see cref="EasingTable"/>.</summary>
public enum EaseKind
{
    None = 0,
    linear = 1,
    spring = 2,

    /// <summary>Not in the table: <see cref="EasingTable.Punch"/> takes other arguments.</summary>
    punch = 3,

    easeInQuad = 4,
    easeInCubic = 5,
    easeInQuart = 6,
    easeInQuint = 7,
    easeInSine = 8,
    easeInExpo = 9,
    easeInCirc = 10,
    easeInBack = 11,
    easeInElastic = 12,
    easeInBounce = 13,
    easeOutQuad = 14,
    easeOutCubic = 15,
    easeOutQuart = 16,
    easeOutQuint = 17,
    easeOutSine = 18,
    easeOutExpo = 19,
    easeOutCirc = 20,
    easeOutBack = 21,
    easeOutElastic = 22,
    easeOutBounce = 23,
    easeInOutQuad = 24,
    easeInOutCubic = 25,
    easeInOutQuart = 26,
    easeInOutQuint = 27,
    easeInOutSine = 28,
    easeInOutExpo = 29,
    easeInOutCirc = 30,
    /// <summary>
    /// Stands before back and elastic, unlike in the groups above: an easeIn number plus 20 fits
    /// only up to easeInCirc, as 11 + 20 gives bounce, not back.
    /// </summary>
    easeInOutBounce = 31,
    easeInOutBack = 32,
    easeInOutElastic = 33,
}
