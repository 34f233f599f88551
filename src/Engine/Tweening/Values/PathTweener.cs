/*
 * Leads a vector along a PathCurve and calls onWaypoint for the points passed. Begin builds the
 * curve from Path and the start value, and must run before At, Show, Rebase or Length, which use
 * the curve without a check. Show moves the value first, then compares the points now behind with
 * stops and shownLoop, the record of the last step, and reports the difference.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Moves something along a path at an even pace and reports the points on the way.</summary>
internal sealed class PathTweener : VectorTweener
{
    PathCurve? curve;
    int stops;
    int shownLoop;

    public TweenPath? Path { get; set; }

    public override Tweener From(bool relative) => this;

    internal override void Reset(TweenOptions defaults)
    {
        base.Reset(defaults);
        stops = shownLoop = 0;
    }

    internal override void Forget()
    {
        base.Forget();
        Path = null;
        curve = null;
    }

    private protected override void Begin()
    {
        if (!HasStart)
            SetStart(Current);
        curve = new PathCurve(Path!, TweenValues.ToVector3(Start), IsRelative);
        base.Begin();
        // Set after base.Begin: the curve's last point already contains the start if the path is
        // relative.
        End = new Vector4(curve.End, 0);
    }

    private protected override void Rebase(bool fromEnd)
    {
        base.Rebase(fromEnd);
        curve!.MoveTo(TweenValues.ToVector3(Start));
        shownLoop = fromEnd ? Loops - 1 : 0;
        stops = Mirror(shownLoop, fromEnd ? Duration : 0) > 0 ? curve.Stops : 0;
    }

    private protected override void OnLoopsDropped() => shownLoop = 0;

    private protected override void Show(int loop, double position, bool withCallbacks)
    {
        base.Show(loop, position, withCallbacks);
        var reached = curve!.StopsAt(Eased(Mirror(loop, position), Duration));
        if (withCallbacks && onWaypoint != null)
            Report(loop, reached, SeekNumber);
        (stops, shownLoop) = (reached, loop);
    }

    /// <summary>
    /// Each loop before adds the way from start to end: for a path from 0 to 10, two loops shift it
    /// by 20.
    /// </summary>
    private protected override Vector4 At(double time, int loopsBefore) =>
        new(curve!.At(Eased(time, Duration)) + (curve.End - curve.At(0)) * loopsBefore, 0);

    private protected override Vector4 Read(object? value) =>
        throw new InvalidOperationException("A tween along a path has no single value to change");

    private protected override double Length() => curve!.Length;

    /// <summary>Every loop on the way goes to its end, also when no step has met it.</summary>
    void Report(int loop, int reached, int seek)
    {
        var (isForward, isYoyo, last) = (loop > shownLoop, LoopKind == TweenLoop.Yoyo, curve!.Stops);
        // A yoyo with 3 points that jumps from loop 0 to loop 2 reports 0, 1, 2, then 2, 1, 0,
        // then the points reached in loop 2.
        for (var left = Math.Min(Math.Abs((long)loop - shownLoop), MostLoopsAtOnce); left > 0 && IsCurrent(seek); left--)
        {
            var isWayBack = isYoyo && (shownLoop & 1) == 1;
            ReportUpTo(isForward != isWayBack ? last : 0, seek);
            shownLoop += isForward ? 1 : -1;
            if (!isYoyo)
                stops = isForward ? 0 : last;
        }

        ReportUpTo(reached, seek);
    }

    void ReportUpTo(int reached, int seek)
    {
        // The count moves before the callback runs, and IsCurrent is asked again before the next
        // one, as a callback may change the tween.
        while (stops != reached && IsCurrent(seek))
            onWaypoint?.Invoke(stops < reached ? stops++ : --stops);
    }
}
