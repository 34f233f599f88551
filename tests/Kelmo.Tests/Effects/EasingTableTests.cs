/*
 * Checks the easing curves by number. GetEasingFunction turns a kind into a function of start, end
 * and progress; one test compares points along some curves, the other both ends of the rest of the
 * kinds. A kind without a function gives null.
 */
namespace Kelmo.Tests;

public sealed class EasingTableTests
{
    /// <summary>
    /// The last number is the share of the way from 10 to 14: -0.0877 stands for 9.6492, a step
    /// back behind the start. Linear at 1.5 expects 1, so progress past the end stops there.
    /// </summary>
    [Theory]
    [InlineData(EaseKind.linear, 0.25f, 0.25f)]
    [InlineData(EaseKind.linear, 1.5f, 1)]
    [InlineData(EaseKind.spring, 0.5f, 1.05102f)]
    [InlineData(EaseKind.easeInQuint, 0.5f, 0.03125f)]
    [InlineData(EaseKind.easeOutCubic, 0.5f, 0.875f)]
    [InlineData(EaseKind.easeInOutQuart, 0.75f, 0.96875f)]
    [InlineData(EaseKind.easeInOutSine, 0.25f, 0.14645f)]
    [InlineData(EaseKind.easeOutExpo, 0.5f, 0.96875f)]
    [InlineData(EaseKind.easeInCirc, 0.6f, 0.2f)]
    [InlineData(EaseKind.easeInBack, 0.5f, -0.0877f)]
    [InlineData(EaseKind.easeInOutBack, 0.25f, -0.09968f)]
    [InlineData(EaseKind.easeOutBounce, 0.5f, 0.765625f)]
    [InlineData(EaseKind.easeOutElastic, 0.15f, 1.35355f)]
    public void Functions_run_between_both_ends(EaseKind kind, float value, float expected) =>
        Assert.Equal(10 + 4 * expected, EasingTable.GetEasingFunction(kind)!(10, 14, value), 1e-3f);

    [Fact]
    public void All_begin_and_end_where_they_should()
    {
        foreach (var kind in Enum.GetValues<EaseKind>().Except([EaseKind.None, EaseKind.punch]))
        {
            var ease = EasingTable.GetEasingFunction(kind)!;
            // Rounding to one decimal lets a curve miss its ends slightly.
            Assert.Equal((5f, 9f), (MathF.Round(ease(5, 9, 0), 1), MathF.Round(ease(5, 9, 1), 1)));
        }

        Assert.Null(EasingTable.GetEasingFunction(EaseKind.punch));
        Assert.Null(EasingTable.GetEasingFunction((EaseKind)99));
        // From 350 to 10 the short way is 20 degrees up, so halfway is 360, not wrapped to 0.
        Assert.Equal((360f, 0f), (EasingTable.AngleLerp(350, 10, 0.5f), EasingTable.Punch(3, 1)));
    }
}
