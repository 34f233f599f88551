/*
 * Checks routines, which are enumerators that a component runs step by step over the frames. A
 * Runner owns them, and the iterators write into the list seen, so its order shows which step ran
 * and when. Most tests use Count as the inner work and vary what is yielded, how it is stopped or
 * how it fails.
 */
using System.Collections;

namespace Kelmo.Engine.Tests;

public sealed class RoutineTests : EmptyWorld
{
    readonly List<string> seen = [];
    readonly Runner runner;

    public RoutineTests() => runner = new SceneObject("runner").AddComponent<Runner>();

    [Fact]
    public void The_first_step_runs_at_once_and_any_value_waits_one_frame()
    {
        runner.StartRoutine(Count(3));
        Assert.Equal(["0"], seen);
        Step();
        Assert.Equal(["0", "1"], seen);
        Step(5);
        // The last number and the end take two frames; the other three frames find nothing left to
        // do.
        Assert.Equal(["0", "1", "2", "end"], seen);
    }

    [Fact]
    public void A_yielded_routine_runs_to_its_end_and_the_outer_one_resumes_in_that_frame()
    {
        IEnumerator Outer(object inner)
        {
            yield return inner;
            seen.Add("outer");
        }

        runner.StartRoutine(Outer(Count(2)));
        Step();
        Assert.Equal(["0", "1"], seen);
        Step();
        Assert.Equal(["0", "1", "end", "outer"], seen);

        seen.Clear();
        // Here the inner routine already runs by itself and the outer one waits for its handle,
        // with the same result as for a bare enumerator.
        runner.StartRoutine(Outer(runner.StartRoutine(Count(2))));
        Step(2);
        Assert.Equal(["0", "1", "end", "outer"], seen);
    }

    [Fact]
    public void Waits_last_as_long_as_what_was_yielded()
    {
        var operation = new AsyncOperation();

        IEnumerator Waits()
        {
            yield return new WaitSeconds(0.25f);
            seen.Add("time");
            yield return operation;
            seen.Add("operation");
        }

        IEnumerator Timed()
        {
            yield return 0.25f;
            seen.Add("seconds");
        }

        runner.StartRoutine(Waits());
        Step(2);
        Assert.Empty(seen);
        // A wait of 0.25 seconds ends in the third frame, at 0.3. The two frames more show that
        // the operation holds the routine until it is finished.
        Step(3);
        Assert.Equal(["time"], seen);
        operation.Finish();
        Step();
        Assert.Equal(["time", "operation"], seen);

        GameClock.TimeScale = 0;
        runner.StartTimedRoutine(Timed());
        runner.StartRoutine(Waits());
        Step(3);
        // With the time scale at 0 the timed routine still ends, while WaitSeconds stands still.
        // Otherwise "time" would come last, as that routine was started second.
        Assert.Equal("seconds", seen[^1]);
    }

    [Fact]
    public void A_stopped_routine_cleans_up_and_never_goes_on()
    {
        IEnumerator Guarded()
        {
            try
            {
                yield return Count(100);
            }
            finally
            {
                seen.Add("cleaned");
            }
        }

        // Declared outside the loop because the second way of stopping reads this variable when it
        // runs, and so gets the enumerator of its own pass.
        var steps = Guarded();
        foreach (var stop in new Action<Routine>[]
        {
            runner.StopRoutine,
            _ => runner.StopRoutine(steps),
            _ => runner.StopAllRoutines(),
            _ => runner.SceneObject.SetActive(false),
            _ => EngineObject.DestroyNow(runner),
        })
        {
            seen.Clear();
            // Undoes the way that switches the object off. Destroying the runner has to stay last,
            // as nothing could be started on it afterwards.
            runner.SceneObject.SetActive(true);
            steps = Guarded();
            var routine = runner.StartRoutine(steps);
            stop(routine);
            Assert.True(routine.IsDone);
            Step(2);
            // The inner count ends with the outer routine, and the finally block runs although the
            // iterator was left in the middle.
            Assert.Equal(["0", "cleaned"], seen);
        }
    }

    [Fact]
    public void Of_routines_that_stop_together_none_goes_on_because_another_has_ended()
    {
        IEnumerator Outer()
        {
            yield return runner.StartRoutine(Count(100));
            seen.Add("outer");
        }

        foreach (var stop in new Action[]
        {
            runner.StopAllRoutines,
            () => runner.SceneObject.SetActive(false),
            () => EngineObject.DestroyNow(runner),
        })
        {
            seen.Clear();
            runner.SceneObject.SetActive(true);
            runner.StartRoutine(Outer());
            stop();
            Step(2);
            // The outer routine waits for the inner one, and the stopping of the inner one must
            // not wake it.
            Assert.Equal(["0"], seen);
        }

        // Nobody would ever stop one that starts now.
        Assert.True(runner.StartRoutine(Outer()).IsDone);
    }

    [Fact]
    public void A_failed_step_ends_its_routine_only()
    {
        IEnumerator Fails()
        {
            // Waits a frame first, so that the failure comes during a frame and not inside
            // StartRoutine.
            yield return null;
            throw new InvalidOperationException("broken step");
        }

        IEnumerator Outer()
        {
            yield return Fails();
            seen.Add("outer");
        }

        EngineEar.Expect("broken step");
        runner.StartRoutine(Outer());
        runner.StartRoutine(Count(2));
        Step(2);
        // The outer routine goes on after the failed one as if it had ended, and the count beside
        // it is not disturbed.
        Assert.Equal(["0", "outer", "1", "end"], seen);
        Assert.Single(Lines);
    }

    [Fact]
    public void A_routine_may_destroy_its_owner_and_start_others()
    {
        IEnumerator Last()
        {
            runner.StartRoutine(Count(5));
            yield return null;
            // The step that is running goes on to its next yield, so "still here" is seen. The
            // count started above gets no second step.
            EngineObject.DestroyNow(runner.SceneObject);
            seen.Add("still here");
            yield return null;
            seen.Add("never");
        }

        runner.StartRoutine(Last());
        Step(3);
        Assert.Equal(["0", "still here"], seen);
    }

    [Fact]
    public void Routines_start_by_method_name()
    {
        // The value 4.0 is turned into the int that Add takes, and the first step adds it at once.
        var routine = runner.StartRoutine("Add", 4.0);
        Assert.Equal(4, runner.Sum);
        Step();
        Assert.Equal(8, runner.Sum);
        runner.StopRoutine("Add");
        Assert.True(routine.IsDone);
        Assert.Throws<ArgumentException>(() => runner.StartRoutine("Missing"));
    }

    /// <summary>
    /// Writes 0 when it starts and needs as many frames as asked for to reach "end": Count(2) gives
    /// 0 at once, 1 in the first frame and "end" in the second.
    /// </summary>
    IEnumerator Count(int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            seen.Add(i.ToString());
            yield return i;
        }

        seen.Add("end");
    }

    sealed class Runner : ScriptComponent
    {
        public int Sum { get; private set; }

        internal IEnumerator Add(int value)
        {
            // Has no end of its own, so IsDone can come only from stopping it.
            while (true)
            {
                Sum += value;
                yield return null;
            }
        }
    }
}
