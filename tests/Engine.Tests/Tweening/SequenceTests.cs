/*
 * Checks how sequences place their items, loop, fire callbacks, nest, fail and end. The tests
 * build sequences of tweens that write the fields value and other or add words to log, move time
 * by hand through Step, and compare the results with worked-out numbers or with the same sequence
 * played in other step sizes. The ease is linear, so a value is proportional to the time passed.
 * xUnit makes a new instance for each test, so the fields start empty, while the static state of
 * TweenManager is reset around each test.
 */
namespace Kelmo.Engine.Tests;

/// <summary>
/// Tests of one collection do not run in parallel, which matters because TweenManager is static and
/// shared.
/// </summary>
[Collection("Engine")]
public sealed class SequenceTests : IDisposable
{
    readonly List<string> log = [];
    float value;
    float other;

    public SequenceTests()
    {
        Runtime.Reset();
        TweenManager.DefaultUpdate = TweenUpdate.Manual;
        TweenManager.DefaultEase = Ease.Linear;
    }

    public void Dispose() => Runtime.Reset();

    [Fact]
    public void Items_lie_where_they_are_put()
    {
        // Before the prepends, value runs from 0 to 1 and from 3 to 4, other from 0 to 2, and
        // "half" lies at 0.5. PrependInterval moves all of this by 1, so the length grows from 4
        // to 5 and "half" lies at 1.5. At 1.5 value is half way at 5 and other a quarter of the
        // way at 2.5.
        var sequence = TweenManager.Sequence()
            .Append(Value(10, 1))
            .Join(Other(10, 2))
            .AppendInterval(1)
            .Append(Value(0, 1))
            .InsertCallback(0.5f, Log("half"))
            .PrependInterval(1)
            .PrependCallback(Log("first"))
            .AppendCallback(Log("last"));
        Assert.Equal(5, sequence.Duration);
        Expect((0.5f, 0, 0), (1, 5, 2.5f), (0.5f, 10, 5), (1.5f, 10, 10), (1, 5, 10), (0.5f, 0, 10));
        Assert.Equal(["first", "half", "last"], log);
        Assert.False(sequence.IsActive);
    }

    [Fact]
    public void What_is_put_in_front_comes_first_even_if_it_takes_no_time()
    {
        // The prepended tween of no length must set value to 0 before the other one reads its
        // start: half way from 0 to 10 is 5, whereas from 8 it would be 9.
        value = 8;
        TweenManager.Sequence()
            .AppendCallback(Log("second"))
            .Append(Value(10, 1))
            .Prepend(Value(0, 0))
            .PrependCallback(Log("first"));
        Expect((0.5f, 5, 0));
        Assert.Equal(["first", "second"], log);
    }

    [Theory]
    [InlineData(TweenLoop.Restart, "5 10 15 20 | 5 10 15 20")]
    [InlineData(TweenLoop.Yoyo, "5 10 15 20 | 15 10 5 0")]
    [InlineData(TweenLoop.Incremental, "5 10 15 20 | 25 30 35 40")]
    public void Sequences_loop_as_a_whole(TweenLoop kind, string expected)
    {
        // One pass lasts 2 seconds, four steps of 0.5. Incremental adds the 20 gained in the first
        // pass to the second, so 5 becomes 25.
        TweenManager.Sequence().Append(Value(10, 1)).Append(Value(20, 1)).SetLoops(2, kind);
        // Taking out the bar leaves two spaces in a row, so empty entries have to be dropped.
        var values = expected.Replace("|", "").Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(float.Parse).ToArray();
        for (var i = 0; i < values.Length; i++)
        {
            Step(0.5f);
            // The moment between two loops shows the start of the second.
            if (i != 3 || kind != TweenLoop.Restart)
                Assert.Equal(values[i], value, 4);
        }
    }

    [Fact]
    public void Every_way_to_a_time_leads_to_the_predicted_value()
    {
        var random = new Random(5);
        for (var run = 0; run < 500; run++)
        {
            var plan = new Plan(random, 2);
            plan.Settle(0);
            // Times run from 0.1 to 9.85, each 0.1 past a quarter of a second. One plan is then
            // brought to that time in one step, in small steps, backwards from a later time, and
            // again after a rewind; each way must give the same value.
            var time = random.Next(40) / 4f + 0.1f;
            var expected = (float)plan.OffsetAt(time);

            Start(plan);
            Step(time);
            AssertValue("at once");

            Start(plan);
            Step(0.1f);
            // The first step of 0.1 reaches the grid of the quarters, so whole quarters lead to
            // the time exactly; the margin of 0.1 keeps rounding errors from adding a step too
            // many.
            for (var passed = 0.1f; passed < time - 0.1f; passed += 0.25f)
                Step(0.25f);
            AssertValue("in steps");

            // The step goes 0.25 to 4.75 seconds too far, perhaps past the end, so the tween must
            // not be killed on completion or it could not be set back.
            var tween = Start(plan).SetAutoKill(false);
            Step(time + random.Next(1, 20) / 4f);
            tween.FullPosition = time;
            AssertValue("from behind");

            tween.Rewind(true);
            Assert.True(Math.Abs(value) < 0.01f, $"{value} after rewinding from {time} in {plan}");
            tween.Play();
            Step(time);
            AssertValue("again");

            void AssertValue(string way) =>
                Assert.True(Math.Abs(expected - value) < 0.01f, $"{time} {way}: {value}, not {expected}, in {plan}");
        }

        // Starts from the same state each time: no other tweens and a value of 0, on which the
        // predicted offset rests.
        Tween Start(Plan plan)
        {
            TweenManager.Clear();
            value = 0;
            return plan.Make(Value);
        }
    }

    [Fact]
    public void Callbacks_fire_once_per_pass()
    {
        TweenManager.Sequence()
            .AppendCallback(Log("a"))
            .AppendInterval(1)
            .AppendCallback(Log("b"))
            .SetLoops(3, TweenLoop.Yoyo)
            .OnStepComplete(Log("|"))
            .OnComplete(Log("end"));
        for (var i = 0; i < 12; i++)
            Step(0.25f);
        // A turn passes the callback at that end only once: "b" ends the first pass and is not
        // repeated as the second sets out, and the same holds for "a" at the next turn.
        Assert.Equal("a b | a | b | end", string.Join(' ', log));

        log.Clear();
        TweenManager.Sequence().AppendCallback(Log("a")).AppendInterval(1).AppendCallback(Log("b")).SetLoops(2);
        // A single step over both passes and beyond must not swallow callbacks.
        Step(3);
        Assert.Equal("a b a b", string.Join(' ', log));
    }

    [Theory]
    [InlineData(0.25f)]
    [InlineData(0.7f)]
    [InlineData(100)]
    public void Inner_callbacks_fire_each_time_that_they_are_passed(float step)
    {
        var inner = TweenManager.Sequence().AppendCallback(Log("a")).AppendInterval(1).AppendCallback(Log("b"));
        // The inner sequence lies from 1 to 2 in a pass of 3 seconds. Three passes go forth, back
        // and forth, which gives a b, b a, a b after 9 seconds, also when one step of 100 covers
        // them all.
        TweenManager.Sequence().AppendInterval(1).Append(inner).AppendInterval(1).SetLoops(3, TweenLoop.Yoyo);
        for (var time = 0f; time < 9.5f; time += step)
            Step(step);
        Assert.Equal("a b b a a b", string.Join(' ', log));
    }

    [Fact]
    public void Callbacks_come_in_the_same_order_at_every_frame_rate()
    {
        for (var seed = 0; seed < 300; seed++)
        {
            // The order at steps of 0.25 serves as the measure; the step of 1000 plays everything
            // at once. The same seed builds the same sequence each time.
            var expected = Play(seed, 0.25f);
            foreach (var step in new[] { 0.1f, 0.7f, 1000 })
                Assert.Equal(expected, Play(seed, step));
        }

        string Play(int seed, float step)
        {
            TweenManager.Clear();
            log.Clear();
            var sequence = RandomCallbacks(new Random(seed), 2).OnComplete(Log("end"));
            Patience.StepWhile(() => sequence.IsActive, () => Step(step));
            return string.Join(' ', log);
        }
    }

    [Fact]
    public void Completing_jumps_over_callbacks_unless_asked()
    {
        TweenManager.Sequence().AppendInterval(1).AppendCallback(Log("inner")).OnComplete(Log("done")).SetId("a");
        TweenManager.Complete("a");
        Assert.Equal(["done"], log);
        TweenManager.Sequence().AppendInterval(1).AppendCallback(Log("inner")).OnComplete(Log("done")).SetId("a");
        TweenManager.Complete("a", true);
        // The first "done" is from the sequence completed without callbacks: its own OnComplete
        // fires, but the callback placed inside it does not. With true, "inner" comes before
        // "done".
        Assert.Equal(["done", "inner", "done"], log);
    }

    [Fact]
    public void Wrong_items_are_refused_quietly()
    {
        // An endless item counts as one pass inside another sequence, so the outer one lasts 1
        // second. The second append of the same item and the nulls add nothing.
        var inner = TweenManager.Sequence().Append(Value(10, 1)).SetLoops(-1);
        var outer = TweenManager.Sequence().Append(inner).Append(inner).Append(null).AppendCallback(null);
        Assert.Equal(1, outer.Duration);
        // A sequence cannot hold itself, directly or through an inner one, so both lengths stay at
        // 1.
        outer.Append(outer);
        inner.Append(outer);
        Assert.Equal((1, 1), (outer.Duration, inner.Duration));
        Step(0.5f);
        // Once it plays, a sequence takes no more items: the length stays 1 and the next half
        // second ends it.
        Assert.Equal(1, outer.AppendInterval(3).Duration);
        Assert.Null(((Sequence?)null).Append(inner));
        Step(0.5f);
        Assert.Equal((10, false, false), (value, inner.IsActive, outer.IsActive));
    }

    [Fact]
    public void Sequences_inside_each_other_play_or_are_refused()
    {
        var outer = TweenManager.Sequence().Append(Value(10, 1));
        // Code that called itself once per level would be likely to overflow the stack here. Only
        // the value is checked, not how deep the nesting went.
        for (var i = 0; i < 100_000; i++)
            outer = TweenManager.Sequence().Append(outer);
        Step(1);
        Assert.Equal(10, value);
    }

    [Fact]
    public void A_failing_tween_costs_its_sequence_only_when_asked()
    {
        EngineEar.Expect("bad");
        foreach (var failure in new[] { TweenNestedFailure.KeepSequence, TweenNestedFailure.KillSequence })
        {
            TweenManager.Clear();
            TweenManager.NestedFailure = failure;
            value = 0;
            // The setter throws at its first call. After 1.5 seconds a kept sequence is half way
            // through its second tween, at 5; a killed one never reached it, so value is still 0.
            var bad = TweenManager.To(_ => throw new InvalidOperationException("bad"), 0, 1, 1);
            var sequence = TweenManager.Sequence().Append(bad).Append(Value(10, 1));
            Step(0.5f);
            Step(1);
            Assert.Equal(failure == TweenNestedFailure.KeepSequence, sequence.IsActive);
            Assert.Equal(sequence.IsActive ? 5 : 0, value);
        }
    }

    [Fact]
    public void A_speed_is_measured_when_placed_and_starts_from_what_is_there_then()
    {
        // When placed, value is still 0, so 20 units at 10 per second take 2 seconds, 3 in all.
        // When that tween starts, value is 10, and it covers the remaining 10 in the same 2
        // seconds: 15 after one, 20 after two.
        var sequence = TweenManager.Sequence().Append(Value(10, 1)).Append(Value(20, 10).SetSpeedBased());
        Assert.Equal(3, sequence.Duration);
        Expect((1, 10, 0), (1, 15, 0), (1, 20, 0));
    }

    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.25f)]
    [InlineData(100)]
    public void What_takes_no_time_is_undone_on_the_way_back(float step)
    {
        for (var tenths = 1; tenths < 10; tenths++)
        {
            // The jump to 10 lies at 0.1 to 0.9 seconds, on and between the borders of the steps.
            // The way back must pass it again and restore 0, also when one step plays both passes.
            var sequence = TweenManager.Sequence()
                .AppendInterval(tenths / 10f)
                .Append(Value(10, 0))
                .AppendInterval(0.5f)
                .SetLoops(2, TweenLoop.Yoyo);
            Patience.StepWhile(() => sequence.IsActive, () => Step(step));
            Assert.Equal(0, value);
        }
    }

    [Fact]
    public void Texts_do_not_add_up_from_pass_to_pass()
    {
        var text = "old";
        var sequence = TweenManager.Sequence()
            .Append(TweenManager.To(() => text, next => text = next, "new", 1))
            .SetLoops(3, TweenLoop.Incremental)
            .SetAutoKill(false);
        Step(3);
        // Numbers would grow by their gain with each incremental pass, but a text has no such sum,
        // so three passes still end with "new".
        Assert.Equal("new", text);
        sequence.Rewind(true);
        Assert.Equal("old", text);
    }

    [Theory]
    [InlineData(TweenLoop.Restart)]
    [InlineData(TweenLoop.Yoyo)]
    [InlineData(TweenLoop.Incremental)]
    public void An_endless_sequence_ends_with_its_last_target(TweenLoop kind)
    {
        var scene = new SceneObject("moved");
        var sequence = TweenManager.Sequence()
            .Append(scene.Transform.Move(System.Numerics.Vector3.One, 1))
            .AppendInterval(1)
            .SetLoops(-1, kind);
        // After 1.5 seconds the move is done and the interval runs, so the loss of the target
        // shows only when the next pass needs it. Without an end here the sequence would loop for
        // ever with nothing to move.
        Step(1.5f);
        EngineObject.DestroyNow(scene);
        Step(1);
        Step(1);
        Assert.False(sequence.IsActive);
    }

    [Fact]
    public void Delayed_calls_wait()
    {
        VirtualTween.DelayedCall(1, Log("now")).SetUpdate(TweenUpdate.Manual);
        Step(0.9f);
        Assert.Empty(log);
        Step(0.1f);
        Assert.Equal(["now"], log);
    }

    /// <summary>
    /// The first number of a row is the step since the row before, not the time since the start.
    /// </summary>
    void Expect(params (float Step, float Value, float Other)[] rows)
    {
        foreach (var row in rows)
        {
            Step(row.Step);
            Assert.Equal(row.Value, value, 4);
            Assert.Equal(row.Other, other, 4);
        }
    }

    /// <summary>Tweens, pauses and callbacks one after the other, some of them in sequences of their own.</summary>
    Sequence RandomCallbacks(Random random, int depth)
    {
        // The interval gives each sequence a length even if all four items turn out to be
        // callbacks.
        var sequence = TweenManager.Sequence().AppendInterval(0.25f);
        for (var i = 0; i < 4; i++)
        {
            // Depth and index make the name, such as "20" for the first item of the outermost
            // sequence; inner sequences of equal depth share their names.
            var name = $"{depth}{i}";
            if (depth > 0 && random.Next(3) == 0)
                sequence.Append(RandomCallbacks(random, depth - 1));
            else if (random.Next(2) == 0)
                sequence.AppendCallback(Log(name));
            else
                sequence.Append(Value(1, random.Next(1, 4) / 4f).OnComplete(Log(name)).OnRewind(Log(name + "back")));
        }

        return sequence.SetLoops(random.Next(1, 4), (TweenLoop)random.Next(3));
    }

    Tweener Value(float end, float duration) => TweenManager.To(() => value, next => value = next, end, duration);

    Tweener Other(float end, float duration) => TweenManager.To(() => other, next => other = next, end, duration);

    /// <summary>
    /// Adds the text when the callback is called, not when the sequence is built.
    /// </summary>
    TweenCallback Log(string text) => () => log.Add(text);

    static void Step(float seconds) => TweenManager.ManualUpdate(seconds, seconds);
}
