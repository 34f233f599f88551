/*
 * Starts, stops, turns and moves a tween by changing the state that its steps read: IsPlaying,
 * backwards, elapsed, delayPassed and isComplete. Play, Pause and the turns leave the moving to
 * the next Advance, while Rewind, Complete and GoTo move at once through Return or Seek. Such a
 * move may kill the tween, so IsActive is asked again before it goes on.
 */
namespace Kelmo.Engine;

/// <content>Controls. They tell whether they changed anything.</content>
public abstract partial class Tween
{
    internal bool Play()
    {
        if (IsPlaying || IsAtEnd)
            return false;
        IsPlaying = true;
        // Seek calls onPlay itself on the first move, so before that a call here would tell it
        // twice.
        if (PlayedOnce)
            onPlay?.Invoke();
        return true;
    }

    internal bool PlayForward()
    {
        var turns = backwards;
        backwards = false;
        return Play() || (turns && !IsAtEnd);
    }

    internal bool PlayBackwards()
    {
        var turns = !backwards;
        backwards = true;
        if (!IsAtEnd)
            return Play() || turns;
        // Nothing is left to play back at time 0: a playing tween stops and reports true, a
        // resting one reports false.
        turns = IsPlaying;
        IsPlaying = false;
        return turns;
    }

    internal bool Pause()
    {
        if (!IsPlaying)
            return false;
        IsPlaying = false;
        onPause?.Invoke();
        return true;
    }

    internal bool TogglePause() => IsPlaying ? Pause() : Play();

    internal bool Flip()
    {
        backwards = !backwards;
        return true;
    }

    internal bool Rewind(bool includeDelay)
    {
        // Read before Return sets elapsed to 0; isComplete covers a tween without length, which
        // ends at time 0.
        var hasMoved = elapsed > 0 || isComplete || (includeDelay && delayPassed > 0);
        var wasPlaying = IsPlaying;
        IsPlaying = false;
        delayPassed = includeDelay ? 0 : Delay;
        Return();
        // The way back may have ended the tween, with its target for instance.
        if (hasMoved && IsActive)
            onRewind?.Invoke();
        return hasMoved || wasPlaying;
    }

    internal bool Restart(bool includeDelay, float newDelay = -1)
    {
        // Set before Rewind, which copies Delay into delayPassed when the wait is to be skipped.
        if (newDelay >= 0)
            Delay = (float)Clean(newDelay);
        Rewind(includeDelay);
        if (!IsActive)
            return true;
        backwards = false;
        Play();
        return true;
    }

    /// <summary>Plays back from the value now shown; loops already done are not played back.</summary>
    internal bool SmoothRewind()
    {
        if (elapsed <= 0)
            return Rewind(true);
        if (LoopKind != TweenLoop.Incremental)
        {
            var (loop, position) = Locate(elapsed);
            // With Yoyo loops of 2 seconds, 2.5 lies 0.5 into the way back and becomes 1.5, which
            // shows the same value in the first loop.
            elapsed = Mirror(loop, position);
            OnLoopsDropped();
        }

        isComplete = false;
        backwards = true;
        IsPlaying = true;
        return true;
    }

    /// <summary>A tween without end cannot be completed.</summary>
    internal bool Complete(bool withCallbacks)
    {
        if (isComplete || double.IsPositiveInfinity(FullLength))
            return false;
        delayPassed = Delay;
        backwards = false;
        Seek(FullLength, true, withCallbacks);
        EndWhenDone();
        return true;
    }

    internal bool GoTo(float time, bool andPlay)
    {
        delayPassed = Delay;
        // Else arriving at the end again would not run onComplete.
        isComplete = false;
        Seek(Clean(time), true, false);
        if (!IsActive)
            return true;
        IsPlaying = andPlay;
        EndWhenDone();
        return true;
    }
}
