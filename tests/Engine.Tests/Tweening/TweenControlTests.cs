/*
 * Checks the static calls of TweenManager that control running tweens. The constructor prepares
 * one tween, which goes from 0 to 10 in one second after a delay of one second, and the tests find
 * it by its target or its id. xUnit makes a new instance for each test, so each begins with that
 * tween fresh, and Dispose resets the runtime afterwards. Time passes only through Step, because
 * the default update is manual, and the log keeps the order of the callbacks.
 */
namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class TweenControlTests : IDisposable
{
    readonly object target = new();
    readonly List<string> log = [];
    readonly Tween tween;
    float value;

    public TweenControlTests()
    {
        Runtime.Reset();
        TweenManager.DefaultUpdate = TweenUpdate.Manual;
        TweenManager.DefaultEase = Ease.Linear;
        // Auto-kill is off, so that the tween outlives its completion and can still be rewound or
        // restarted.
        tween = TweenManager.To(() => value, next => value = next, 10, 1)
            .SetTarget(target)
            .SetId("id")
            .SetAutoKill(false)
            .SetDelay(1)
            .OnPlay(() => log.Add("play"))
            .OnPause(() => log.Add("pause"))
            .OnRewind(() => log.Add("rewind"))
            .OnComplete(() => log.Add("complete"));
    }

    public void Dispose() => Runtime.Reset();

    [Fact]
    public void Pause_and_play_count_only_what_changes()
    {
        // One second goes to the delay and half a second to the move, which gives 5.
        Step(1.5f);
        Assert.Equal((1, 0), (TweenManager.Pause(target), TweenManager.Pause(target)));
        Step(1);
        Assert.Equal(5, value);
        Assert.Equal((1, 0), (TweenManager.Play("id"), TweenManager.PlayAll()));
        // The first toggle pauses and the second plays again, so both count one.
        Assert.Equal((1, 1), (TweenManager.TogglePause(target), TweenManager.TogglePauseAll()));
        Step(1);
        Assert.Equal((10, 0), (value, TweenManager.Play(target)));
        Assert.Equal(["play", "pause", "play", "pause", "play", "complete"], log);
    }

    [Fact]
    public void Directions_turn()
    {
        // The move has come to 7.5, and a quarter of a second backwards leads to 5.
        Step(1.75f);
        Assert.Equal(1, TweenManager.Flip(target));
        Step(0.25f);
        Assert.Equal(5, value);
        Assert.Equal(1, TweenManager.PlayForward(target));
        Step(0.25f);
        Assert.Equal(7.5f, value);
        TweenManager.PlayBackwards(target);
        Step(1);
        Assert.Equal(0, value);
        // Arriving at the start backwards logs a rewind, while the turns themselves log nothing.
        Assert.Equal(["play", "rewind"], log);
        Assert.Equal(0, TweenManager.PlayBackwards(target));
    }

    [Fact]
    public void Complete_rewind_and_restart()
    {
        // Completing works even while the delay still runs, and counts nothing the second time.
        Assert.Equal((1, 0), (TweenManager.Complete(target), TweenManager.Complete(target)));
        Assert.Equal(10, value);
        Assert.Equal((1, 0), (TweenManager.Rewind(target), TweenManager.Rewind(target)));
        Assert.Equal(0, value);
        TweenManager.Restart(target, false);
        Step(0.5f);
        Assert.Equal(5, value);
        // This restart waits 0.25 seconds, so half a second leaves 0.25 for the move.
        TweenManager.Restart(target, true, 0.25f);
        Step(0.5f);
        Assert.Equal(2.5f, value);
        TweenManager.RestartAll();
        Step(0.25f);
        Assert.Equal(0, value);
    }

    [Fact]
    public void Go_to_stays_there_unless_told_to_play()
    {
        TweenManager.GoTo(target, 0.5f);
        Step(0.25f);
        Assert.Equal(5, value);
        TweenManager.GoToAll(0.25f, true);
        Step(0.25f);
        Assert.Equal(5, value);
        tween.FullPosition = 0.75f;
        Assert.Equal((7.5f, 0.75f), (value, tween.Position));
        Step(0.25f);
        Assert.Equal(10, value);
    }

    [Fact]
    public void Smooth_rewind_skips_whole_loops()
    {
        var other = 0f;
        TweenManager.To(() => other, next => other = next, 10, 1).SetLoops(-1, TweenLoop.Yoyo).SetId("loop");
        // Five loops are over and the sixth runs backwards, from 10 down to 7.5. The smooth rewind
        // then needs only 0.75 seconds, not 5.25.
        Step(5.25f);
        Assert.Equal(7.5f, other);
        TweenManager.SmoothRewind("loop");
        Step(0.5f);
        Assert.Equal(2.5f, other);
        Step(0.5f);
        Assert.Equal(0, other);
        Assert.Equal(0, TweenManager.Complete("loop"));
    }

    [Fact]
    public void Kill_matches_target_id_and_exceptions()
    {
        var others = Enumerable.Range(0, 3).Select(i => Other().SetId((double)i)).ToArray();
        Other().SetId(1);
        Assert.Equal(1, TweenManager.Kill(1.0));
        // The type of an id matters: the tween with the integer id is hit neither by 1.0 nor by
        // this call, and is still there for KillAll.
        Assert.Equal(0, TweenManager.Kill(1));
        // Spared are the fixture's tween and the id 2.0, which leaves the ids 0.0 and integer 1 to
        // be killed.
        Assert.Equal(2, TweenManager.KillAll(true, target, 2.0));
        Assert.Equal([false, false, true], others.Select(other => other.IsActive));
        // Given a target and an id, a call needs both to match.
        Assert.Equal((0, 1), (TweenManager.Play(target, "other"), TweenManager.Restart(target, "id")));
        Assert.Equal(1, TweenManager.Kill(target, true));
        Assert.Equal(10, value);
        Assert.Equal(1, TweenManager.KillAll());
    }

    [Fact]
    public void Queries_give_none_when_nothing_is_found()
    {
        var list = new List<Tween> { tween };
        // A null id leaves the given list as it was, whereas a search that finds nothing, as for
        // paused tweens below, empties it.
        Assert.Null(TweenManager.TweensById(null, false, list));
        Assert.Single(list);
        Assert.Same(list, TweenManager.TweensByTarget(target, true, list));
        Assert.Equal([tween], TweenManager.PlayingTweens());
        Assert.Null(TweenManager.PausedTweens(list));
        Assert.Empty(list);
        Assert.True(TweenManager.IsTweening("id", true));
        TweenManager.Pause("id");
        Assert.Equal((true, false), (TweenManager.IsTweening(target), TweenManager.IsTweening(target, true)));
        Assert.Equal(0, TweenManager.PlayingCount());
    }

    [Fact]
    public void Clearing_with_destroy_forgets_settings()
    {
        var driver = TweenManager.Start(true, false, TweenLogLevel.ErrorsOnly);
        Assert.Same(driver, TweenManager.Start());
        Assert.False(TweenManager.DefaultRecyclable);
        TweenManager.DefaultEase = (Ease)123;
        TweenManager.Clear();
        Assert.Equal(((Ease)123, driver), (TweenManager.DefaultEase, TweenManager.Driver));
        TweenManager.Clear(true);
        Assert.Equal(Ease.OutQuad, TweenManager.DefaultEase);
        // The operator finds the destroyed driver equal to null, though the variable still holds a
        // reference.
        Assert.True(driver == null);
        Assert.NotNull(TweenManager.Start(true));
        Assert.True(TweenManager.DefaultRecyclable);
    }

    static Tweener Other() => TweenManager.To(_ => { }, 0, 1, 1);

    static void Step(float seconds) => TweenManager.ManualUpdate(seconds, seconds);
}
