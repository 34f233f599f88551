/*
 * Checks what tweens do to the values they move: loops, eases, delays, relative ends, sequences,
 * recycling and failures. Most tests move the one field through the helper To, which reads and
 * writes it, and advance time with Step, since the constructor makes updates manual and eases
 * linear. With an end of 10 and a duration of one second, a start at 0 makes each tenth of a
 * second worth 1, which is how the expected numbers come about. The runtime is reset before and
 * after each test because the manager's settings are static.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>
/// xUnit runs the classes of one collection one after another, which matters here because they
/// share the static state of the runtime.
/// </summary>
[Collection("Engine")]
public sealed class TweenTests : IDisposable
{
    float value;

    public TweenTests()
    {
        Runtime.Reset();
        TweenManager.DefaultUpdate = TweenUpdate.Manual;
        TweenManager.DefaultEase = Ease.Linear;
    }

    public void Dispose() => Runtime.Reset();

    /// <summary>
    /// Each expected number is the value after another quarter of a second. At the end of a loop
    /// that is not the last, Restart already shows the start of the next one, 0 and not 10, while
    /// Incremental goes on from where the loop before it ended.
    /// </summary>
    [Theory]
    [InlineData(TweenLoop.Restart, 1, "2.5 5 7.5 10")]
    [InlineData(TweenLoop.Restart, 2, "2.5 5 7.5 0 2.5 5 7.5 10")]
    [InlineData(TweenLoop.Yoyo, 2, "2.5 5 7.5 10 7.5 5 2.5 0")]
    [InlineData(TweenLoop.Yoyo, 3, "2.5 5 7.5 10 7.5 5 2.5 0 2.5 5 7.5 10")]
    [InlineData(TweenLoop.Incremental, 3, "2.5 5 7.5 10 12.5 15 17.5 20 22.5 25 27.5 30")]
    [InlineData(TweenLoop.Yoyo, -1, "2.5 5 7.5 10 7.5 5 2.5 0 2.5 5 7.5 10 7.5")]
    public void Loops_follow_the_time_line(TweenLoop kind, int loops, string expected)
    {
        var steps = 0;
        var completed = 0;
        var tween = To(10, 1).SetLoops(loops, kind).OnStepComplete(() => steps++).OnComplete(() => completed++);
        var values = expected.Split(' ').Select(float.Parse).ToArray();
        foreach (var next in values)
        {
            Step(0.25f);
            Assert.Equal(next, value, 4);
        }

        // Four samples make a loop, and the division drops a loop that is unfinished: 13 samples
        // of the endless tween give 3 steps.
        Assert.Equal(values.Length / 4, steps);
        Assert.Equal(loops > 0 ? 1 : 0, completed);
        Assert.Equal(loops < 0, tween.IsActive);
        // The finished tween has been killed, so more time must not complete it a second time.
        Step(10);
        Assert.Equal(loops > 0 ? 1 : 0, completed);
    }

    [Fact]
    public void Every_ease_starts_and_ends_exactly()
    {
        // The range goes one past Custom, so a value without a name has to work too.
        for (var ease = Ease.Unset; ease <= Ease.Custom + 1; ease++)
        {
            value = 3;
            To(10, 1).SetEase(ease);
            for (var i = 0; i < 9; i++)
            {
                Step(0.1f);
                Assert.True(float.IsFinite(value), $"{ease} gave {value}");
            }

            Step(0.1f);
            // Compared without tolerance: the end must be the given number itself and not what the
            // ease computes for it.
            Assert.True(value == 10, $"{ease} ended at {value}");
        }
    }

    /// <summary>
    /// The numbers follow from the formulas, for example InCirc at 0.6 is 1 - sqrt(1 - 0.36) = 0.2,
    /// and InBounce at 0.5 is 1 less OutBounce at 0.5. Zero is at the end from the beginning, and
    /// an unknown ease counts as linear.
    /// </summary>
    [Theory]
    [InlineData(Ease.Linear, 0.25f, 0.25f)]
    [InlineData(Ease.InSine, 0.5f, 0.292893f)]
    [InlineData(Ease.OutSine, 0.5f, 0.707107f)]
    [InlineData(Ease.InQuad, 0.25f, 0.0625f)]
    [InlineData(Ease.OutQuad, 0.25f, 0.4375f)]
    [InlineData(Ease.InOutQuad, 0.25f, 0.125f)]
    [InlineData(Ease.InOutQuad, 0.75f, 0.875f)]
    [InlineData(Ease.OutCubic, 0.5f, 0.875f)]
    [InlineData(Ease.InQuart, 0.5f, 0.0625f)]
    [InlineData(Ease.InQuint, 0.5f, 0.03125f)]
    [InlineData(Ease.InExpo, 0.5f, 0.03125f)]
    [InlineData(Ease.OutExpo, 0.5f, 0.96875f)]
    [InlineData(Ease.InCirc, 0.6f, 0.2f)]
    [InlineData(Ease.InBack, 0.5f, -0.0876975f)]
    [InlineData(Ease.OutBounce, 0.5f, 0.765625f)]
    [InlineData(Ease.InBounce, 0.5f, 0.234375f)]
    [InlineData(Ease.Zero, 0.1f, 1)]
    [InlineData((Ease)99, 0.25f, 0.25f)]
    public void Eases_follow_their_curves(Ease ease, float fraction, float expected) =>
        Assert.Equal(expected, VirtualTween.EasedValue(0, 1, fraction, ease), 5);

    [Fact]
    public void Eases_may_be_functions_and_curves()
    {
        // The function returns the share of the way, here 0.1 in the first half and 0.9 after it.
        // It never returns 1, yet the finished tween stands at 10.
        To(10, 2).SetEase((elapsed, duration, _, _) => elapsed < duration / 2 ? 0.1f : 0.9f);
        Step(0.5f);
        Assert.Equal(1, value, 5);
        Step(1);
        Assert.Equal(9, value, 5);
        Step(1);
        Assert.Equal(10, value);

        value = 0;
        // The curve is a straight line four seconds long. The tween's progress is stretched over
        // that length, so a quarter of the way reads the curve at 1, where its value is 1 and the
        // tween is already at 10.
        To(10, 1).SetEase(new AnimationCurve(new Keyframe(0, 0, 0, 1), new Keyframe(4, 4, 1, 0)));
        Step(0.25f);
        Assert.Equal(10, value, 4);

        // The motion holds the last quarter it has passed, so 0.49 still gives 0.25.
        var stopMotion = EaseFactory.StopMotion(4, Ease.Linear);
        Assert.Equal([0, 0.25f, 0.25f, 1], new[] { 0.2f, 0.25f, 0.49f, 1 }.Select(time => stopMotion(time, 1, 0, 0)));
    }

    [Fact]
    public void Delay_waits_and_start_is_read_after_it()
    {
        var log = new List<string>();
        To(10, 1).SetDelay(0.5f).OnStart(() => log.Add("start")).OnPlay(() => log.Add("play"));
        Step(0.25f);
        // Changed during the delay, the value is read as the start only when the move begins: half
        // of the way from 4 to 10 is 7.
        value = 4;
        Assert.Empty(log);
        Step(0.75f);
        Assert.Equal(7, value, 5);
        Assert.Equal(["start", "play"], log);
    }

    [Fact]
    public void Relative_speed_based_and_from_change_the_meaning_of_the_end()
    {
        value = 2;
        // Relative makes the end 2 + 10 = 12.
        To(10, 1).SetRelative();
        Step(0.5f);
        Assert.Equal(7, value, 5);
        Step(1);
        Assert.Equal(12, value);

        // The 4 is now a speed: from 12 to 0 takes three seconds, and one second leads to 8.
        To(0, 4).SetSpeedBased();
        Step(1);
        Assert.Equal(8, value, 5);
        Step(2);
        Assert.Equal(0, value);

        value = 5;
        // From swaps the ends and writes the new start at once, without a step. Given true, it
        // adds the number to the present value, 5 + 10 = 15.
        To(10, 1).From();
        Assert.Equal(10, value);
        Step(0.5f);
        Assert.Equal(7.5f, value, 5);
        Step(0.5f);
        Assert.Equal(5, value);
        To(10, 1).From(true);
        Assert.Equal(15, value);
    }

    [Fact]
    public void Values_of_a_running_tween_change()
    {
        var tween = (Tweener)To(10, 2);
        Step(1);
        // The tween starts anew from its present value 5 with a duration of one second, so half a
        // second gives 5 + 15 / 2 = 12.5.
        tween.ChangeEnd(20.0, 1, true);
        Step(0.5f);
        Assert.Equal(12.5f, value, 5);
        // Here the time already run is kept: 0.5 and 0.25 seconds make three quarters of 100.
        tween.ChangeValues(0.0, 100.0);
        Step(0.25f);
        Assert.Equal(75, value, 5);
        Assert.Throws<ArgumentException>(() => tween.ChangeEnd(new object()));
    }

    [Fact]
    public void A_number_that_belongs_to_no_object_goes_on_from_where_it_is()
    {
        var counter = Count(0, 100);
        Step(0.5f);
        // There is no getter to ask, so the tween itself must know that it stands at 50. Half of
        // the way from there to 200 is 125.
        counter.ChangeEnd(200, true);
        Step(0.5f);
        Assert.Equal(125, value);
        counter.Kill();

        var sequence = TweenManager.Sequence().Append(Count(0, 10)).SetLoops(3, TweenLoop.Incremental).SetAutoKill(false);
        // The times go up and then down again, because going back must take off what the
        // incremental loops have added.
        foreach (var (time, expected) in new[] { (0.5f, 5), (1.5f, 15), (3, 30), (1.5f, 15), (0, 0) })
        {
            sequence.GoTo(time, false);
            Assert.Equal(expected, value);
        }

        Count(0, 10).From();
        Assert.Equal(10, value);
        Step(1);
        Assert.Equal(0, value);

        Tweener Count(float from, float to) => TweenManager.To(next => value = next, from, to, 1);
    }

    [Fact]
    public void Every_kind_of_value_ends_where_it_should()
    {
        // The ends are chosen to show a detour through a narrower type: 16,777,217 does not fit a
        // float exactly, the largest long and ulong do not fit a double, and 1e300 is beyond the
        // range of a float.
        var (text, whole, big, precise) = ("old text", 0, 0L, 0.0);
        var (unsigned, huge) = (0u, 0UL);
        var rotation = Quaternion.Identity;
        var colour = Colour.White;
        var rect = Rect.Zero;
        var offset = new RectOffset(0, 0, 0, 0);
        TweenManager.To(() => text, next => text = next, "new", 1);
        TweenManager.To(() => whole, next => whole = next, 16_777_217, 1);
        TweenManager.To(() => big, next => big = next, long.MaxValue, 1);
        TweenManager.To(() => precise, next => precise = next, 1e300, 1);
        TweenManager.To(() => unsigned, next => unsigned = next, uint.MaxValue, 1);
        TweenManager.To(() => huge, next => huge = next, ulong.MaxValue, 1);
        TweenManager.To(() => rotation, next => rotation = next, new Vector3(0, 270, 0), 1);
        TweenManager.ToAlpha(() => colour, next => colour = next, 0, 1);
        TweenManager.To(() => rect, next => rect = next, new Rect(1, 2, 3, 4), 1);
        TweenManager.To(() => offset, next => offset = next, new RectOffset(2, 4, 6, 8), 1);
        Step(0.5f);
        Assert.Equal("ne", text);
        // The rotation takes the short way, 90 degrees backwards, so half of it is 315 and not
        // 135.
        Assert.Equal(315, Maths.ToEuler(rotation).Y, 3);
        Assert.Equal(new Colour(1, 1, 1, 0.5f), colour);
        Assert.Equal((1, 2, 3, 4), (offset.Left, offset.Right, offset.Top, offset.Bottom));
        Step(0.5f);
        Assert.Equal(("new", 16_777_217, long.MaxValue, 1e300), (text, whole, big, precise));
        Assert.Equal((uint.MaxValue, ulong.MaxValue), (unsigned, huge));
        Assert.Equal(new Rect(1, 2, 3, 4), rect);
    }

    [Fact]
    public void Punches_and_shakes_end_exactly_where_they_started()
    {
        // These fractions have no exact binary form, so adding an offset and taking it off again
        // could leave a rounding error, which the exact comparison at the end would show.
        var start = new Vector3(0.1f, 0.2f, 0.3f);
        var place = start;
        TweenManager.Punch(() => place, next => place = next, new Vector3(0, 4, 0), 1);
        var (lowest, highest) = (0f, 0f);
        for (var i = 0; i < 100; i++)
        {
            Step(0.01f);
            (lowest, highest) = (Math.Min(lowest, place.Y), Math.Max(highest, place.Y));
        }

        Assert.Equal(start, place);
        // The punch swings to both sides of the start, and each side has to come close to the
        // given strength of 4.
        Assert.InRange(highest, 3, 4.3f);
        Assert.InRange(lowest, -4, -2);

        TweenManager.Shake(() => place, next => place = next, 1);
        Step(0.35f);
        Assert.NotEqual(start, place);
        // A shake without further arguments leaves the depth alone.
        Assert.Equal(start.Z, place.Z);
        Step(0.65f);
        Assert.Equal(start, place);
    }

    [Fact]
    public void Arrays_take_their_times()
    {
        var place = Vector3.UnitX;
        // Each point has its own duration: one second to the origin, then two to the last point,
        // so one second of those is half the way.
        TweenManager.ToArray(() => place, next => place = next, [Vector3.Zero, Vector3.UnitY], [1, 2]);
        Step(1);
        Assert.Equal(Vector3.Zero, place);
        Step(1);
        Assert.Equal(0.5f, place.Y, 5);
        Step(1);
        Assert.Equal(Vector3.UnitY, place);
    }

    [Fact]
    public void Dead_and_missing_tweens_are_left_alone()
    {
        var tween = To(10, 1).SetId("panel");
        Assert.Equal(1, TweenManager.Kill("panel"));
        Assert.False(tween.IsActive);
        // Setters on a dead tween change nothing but still return it, and on null they return
        // null, so chains of calls do not break.
        Assert.Same(tween, tween.SetDelay(3));
        Assert.Equal(0, tween.Delay);
        tween.timeScale = 2;
        Assert.Equal(2, tween.timeScale);
        Assert.Null(((Tween?)null).SetDelay(1));
        Step(1);
        Assert.Equal(0, value);
    }

    /// <summary>
    /// Loops without length could go on forever within one step, so such a tween ends after a
    /// single one although it was told to repeat endlessly.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(-3)]
    [InlineData(float.NaN)]
    public void Tweens_without_length_end_at_the_next_step(float duration)
    {
        var steps = 0;
        var tween = To(10, duration).SetLoops(-1).OnStepComplete(() => steps++);
        Step(0.1f);
        Assert.Equal((10, 1, false), (value, steps, tween.IsActive));
    }

    [Fact]
    public void A_speed_without_a_way_ends_too()
    {
        // With an end that is no number, no duration can be worked out from the speed.
        var tween = To(float.NaN, 1).SetSpeedBased();
        Step(0.1f);
        Assert.False(tween.IsActive);
    }

    [Fact]
    public void Tiny_loops_do_not_hang()
    {
        // 100 seconds hold about 100,000,000,000 such loops, far too many to go through singly.
        // There is nothing to assert: the test passes when the calls return.
        To(10, 1e-9f).SetLoops(-1);
        TweenManager.Sequence().AppendInterval(1e-9f).Append(To(3, 1e-9f)).SetLoops(-1);
        Step(100);
        Step(float.PositiveInfinity);
        Step(float.NaN);
    }

    [Fact]
    public void Callbacks_may_kill_start_and_clear()
    {
        var tween = To(10, 1);
        // The step goes past the end, but the update callback kills the tween first, so the
        // completion must not be reported.
        tween.OnUpdate(() => TweenManager.Kill("me")).SetId("me").OnComplete(() => Assert.Fail("was killed"));
        Step(2);
        Assert.False(tween.IsActive);

        value = 0;
        To(1, 1).OnComplete(() => To(5, 1).OnComplete(() => TweenManager.Clear()));
        var other = TweenManager.To(_ => { }, 0, 1, 100);
        Step(1);
        // The tween begun in the completion callback does not take part in the step that is still
        // running, so the value stays at 1.
        Assert.Equal(1, value);
        Step(1);
        Assert.Equal((5, false), (value, other.IsActive));
        Assert.Equal(0, TweenManager.PlayingCount());
    }

    [Fact]
    public void A_failure_ends_its_tween_only()
    {
        EngineEar.Expect("no getter");
        // The exception from the getter ends this tween, and the good one still moves in the same
        // step.
        var bad = TweenManager.To(() => throw new InvalidOperationException("no getter"), (Setter<float>)(_ => { }), 1, 1);
        var good = To(10, 1);
        Step(0.5f);
        Assert.Equal((false, true, 5), (bad.IsActive, good.IsActive, value));
        // Assert.Throws wants exactly this type and would reject a derived one.
        Assert.Throws<ArgumentException>(() => TweenManager.To((Getter<float>?)null, null, 1, 1));
    }

    [Fact]
    public void Recycled_tweens_start_anew()
    {
        var calls = new List<string>();
        var (mover, owner) = (new SceneObject("mover").Transform, new SceneObject("owner"));
        // Sets as much as possible on the tween, so that anything which survives recycling shows
        // up in the second use: a leftover delay, loop, ease or link would keep it from arriving
        // in time, and a leftover callback would add to the list.
        var first = mover.LocalPath([Vector3.UnitX, Vector3.One], 1).SetRecyclable().SetLoops(3, TweenLoop.Yoyo).SetDelay(1)
            .SetEase((_, _, _, _) => 0).Link(owner).OnStart(() => calls.Add("start")).OnPlay(() => calls.Add("play"))
            .OnPause(() => calls.Add("pause")).OnRewind(() => calls.Add("rewind")).OnUpdate(() => calls.Add("update"))
            .OnWaypoint(_ => calls.Add("waypoint")).OnStepComplete(() => calls.Add("step"))
            .OnComplete(() => calls.Add("complete")).OnKill(() => calls.Add("kill"));
        TweenManager.KillAll();
        EngineObject.DestroyNow(owner);
        Step(0.1f);
        Assert.Equal(["kill"], calls);
        var second = mover.LocalPath([Vector3.UnitY, Vector3.UnitZ], 1);
        // Without the same instance the rest of the test would prove nothing about recycling.
        Assert.Same(first, second);
        Step(0.5f);
        second.Pause();
        second.Rewind(true);
        second.Play();
        Step(1);
        Assert.Equal((Vector3.UnitZ, false), (mover.LocalPosition, second.IsActive));
        Assert.Equal(["kill"], calls);
    }

    [Fact]
    public void A_recycled_tween_serves_one_at_a_time()
    {
        TweenManager.DefaultRecyclable = true;
        TweenManager.Sequence().Append(To(10, 1)).SetId("short");
        TweenManager.Kill("short");
        // If the sequence and its child had both given the child back, these two calls would get
        // the same instance.
        Assert.NotSame(To(1, 1), To(2, 1));
        TweenManager.KillAll();

        // The callback's new tween must not get the rest of the move that called it.
        var moved = To(10, 1).SetId("moved");
        moved.OnUpdate(() =>
        {
            TweenManager.Kill("moved");
            To(20, 5).OnComplete(() => Assert.Fail("it has only begun"));
        });
        moved.FullPosition = 1;
        // Were the new tween the same instance, the old variable would say it is active.
        Assert.Equal((false, 1), (moved.IsActive, TweenManager.PlayingCount()));

        // Nor a change of speed that was meant for the tween before it.
        To(10, 1).SetId("slowed").TimeScale(0, 1);
        TweenManager.Kill("slowed");
        var next = To(10, 1);
        Step(1);
        Assert.Equal(1, next.timeScale);
    }

    [Fact]
    public void Settings_travel_in_a_set()
    {
        var calls = 0;
        var settings = new TweenParams().SetLoops(2, TweenLoop.Yoyo).SetEase(Ease.InQuad).SetId("set").OnComplete(() => calls++);
        var first = To(10, 1).CopySettings(settings);
        Step(0.5f);
        Assert.Equal(2.5f, value, 5);
        var other = 0f;
        // Settings can be copied from a tween as well as from a set.
        TweenManager.To(() => other, next => other = next, 10, 1).CopySettings(first);
        Step(1.5f);
        // After two seconds the first tween is back at 0 and complete. The other has run 1.5
        // seconds and is halfway back, where InQuad gives 0.25 of 10.
        Assert.Equal((0, 1), (value, calls));
        Assert.Equal(2.5f, other, 5);
        settings.Reset();
        // A reset set carries the default ease, which replaces the one set before.
        Assert.Equal(Ease.Linear, To(1, 1).SetEase(Ease.InBack).CopySettings(settings).EaseKind);
    }

    [Fact]
    public void Time_scales_multiply()
    {
        TweenManager.TimeScale = 2;
        var tween = To(10, 10);
        tween.timeScale = 0.5f;
        // The scales 2 and 0.5 cancel out, so one second is worth one second.
        Step(1);
        Assert.Equal(1, value, 5);
        var independent = 0f;
        TweenManager.To(() => independent, next => independent = next, 10, 10).SetUpdate(true);
        // The second argument is the time for independent tweens. They ignore the first, which is
        // 0 here, but still obey the manager's scale: 1 * 2 = 2.
        TweenManager.ManualUpdate(0, 1);
        Assert.Equal((1, 2), (MathF.Round(value), independent));
    }

    Tweener To(float end, float duration) => TweenManager.To(() => value, next => value = next, end, duration);

    static void Step(float seconds) => TweenManager.ManualUpdate(seconds, seconds);
}
