/*
 * Pins down how AnimationCurve interpolates, wraps and stores its keys, with values small enough
 * to work out by hand. Each test builds its own curves and shares no state, so the order of tests
 * does not matter. The expected numbers are the contract: a new interpolation formula has to
 * reproduce them.
 */
namespace Kelmo.Engine.Tests;

public class AnimationCurveTests
{
    [Fact]
    public void Curves_pass_through_their_keys()
    {
        var line = AnimationCurve.Linear(1, 10, 3, 20);
        Assert.Equal([10, 15, 17.5f, 20], [line.Evaluate(1), line.Evaluate(2), line.Evaluate(2.5f), line.Evaluate(3)]);

        // Ease is the cubic 3t² - 2t³: at 0.25 that is 0.1875 - 0.03125 = 0.15625.
        var ease = AnimationCurve.EaseInOut(0, 0, 1, 1);
        Assert.Equal([0, 0.15625f, 0.5f, 1], [ease.Evaluate(0), ease.Evaluate(0.25f), ease.Evaluate(0.5f), ease.Evaluate(1)]);

        Assert.Equal(0, new AnimationCurve().Evaluate(5));
        // An infinite outgoing tangent holds the first value right up to the next key, instead of
        // spreading infinity or NaN.
        var step = new AnimationCurve(new Keyframe(0, 1, 0, float.PositiveInfinity), new Keyframe(1, 2));
        Assert.Equal([1, 2], [step.Evaluate(0.99f), step.Evaluate(1)]);
    }

    [Fact]
    public void Weights_of_a_third_change_nothing()
    {
        var plain = new AnimationCurve(new Keyframe(0, 0, 0, 3), new Keyframe(2, 1, -1, 0));
        var weighted = new AnimationCurve(
            new Keyframe(0, 0, 0, 3, 0, 1f / 3), new Keyframe(2, 1, -1, 0, 1f / 3, 0));
        for (var time = 0f; time <= 2; time += 0.1f)
            Assert.Equal(plain.Evaluate(time), weighted.Evaluate(time), 1e-4f);

        // Weights 1 and 0 pull both inner control points to time 1, so the curve stays low for
        // long: about 0.11 at half time, where the unweighted one gives 0.5.
        var far = new AnimationCurve(new Keyframe(0, 0, 0, 0, 0, 1), new Keyframe(1, 1, 0, 0, 0, 0));
        Assert.True(far.Evaluate(0.5f) < 0.3f);
    }

    [Theory]
    [InlineData(AnimationWrapMode.HoldEnd, 2.5f, 1)]
    [InlineData(AnimationWrapMode.Default, 2.5f, 1)]
    [InlineData(AnimationWrapMode.Loop, 2.25f, 0.25f)]
    [InlineData(AnimationWrapMode.Loop, -0.25f, 0.75f)]
    [InlineData(AnimationWrapMode.PingPong, 1.25f, 0.75f)]
    [InlineData(AnimationWrapMode.PingPong, -0.25f, 0.25f)]
    public void Times_outside_the_keys_follow_the_wrap_mode(AnimationWrapMode mode, float time, float expected)
    {
        var curve = AnimationCurve.Linear(0, 0, 1, 1);
        curve.PreWrap = curve.PostWrap = mode;
        Assert.Equal(expected, curve.Evaluate(time), 5);
    }

    [Fact]
    public void Keys_are_copies_kept_in_order()
    {
        var curve = new AnimationCurve(new Keyframe(2, 20), new Keyframe(0, 0));
        Assert.Equal(1, curve.AddKey(1, 10));
        Assert.Equal([0, 1, 2], curve.Keys.Select(key => key.Time));
        Assert.Equal(10, curve[1].OutTangent);

        // Keys hands out a copy, so this write must not reach the curve.
        curve.Keys[0].Value = 99;
        Assert.Equal(0, curve[0].Value);
        // A moved key is sorted in again, and the result is its new index: 0 becomes 2.
        Assert.Equal(2, curve.MoveKey(0, new Keyframe(3, 30)));
        Assert.Equal([10, 20, 30], curve.Keys.Select(key => key.Value));
        Assert.Throws<ArgumentOutOfRangeException>(() => curve.RemoveKey(3));

        var copy = new AnimationCurve(curve.Keys);
        Assert.True(copy.Equals(curve) && copy.HashCode() == curve.HashCode());
        copy.RemoveKey(0);
        Assert.False(copy.Equals(curve));
    }
}
