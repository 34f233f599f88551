namespace Kelmo.Engine;

/// <summary>
/// Something that runs over time: one value (<see cref="Tweener"/>) or a time line (<see cref="Sequence"/>).
/// The fields are plain stores, also on a tween that has ended.
/// </summary>
public abstract partial class Tween : TweenItem
{
    /// <summary>A jump across more loops than this plays only the last ones.</summary>
    internal const int MostLoopsAtOnce = 10_000;

    // A sum of single-precision steps ends a little before or after the round number that people expect.
    const double Tolerance = 1e-5;
    const double LongestTime = 1e9;

    /// <summary>The place of values that have not moved yet: also a tween without length has a start.</summary>
    private protected const double BeforeStart = -1;

    public float timeScale;
    public bool backwards;
    public object? id;
    public string? stringId;
    public int intId;
    public object? target;
    public TweenCallback? onPlay;
    public TweenCallback? onPause;
    public TweenCallback? onRewind;
    public TweenCallback? onUpdate;
    public TweenCallback? onStepComplete;
    public TweenCallback? onComplete;
    public TweenCallback? onKill;
    public TweenCallback<int>? onWaypoint;
    public float easeOvershoot;
    public float easePeriod;

    double elapsed;
    double delayPassed;
    bool isComplete;
    int seeks;
    bool goesOn;
    bool goesOnFromEnd;

    /// <summary>Seconds over all loops. Writing moves the tween and lets it go on playing or pausing.</summary>
    public float FullPosition
    {
        get => (float)elapsed;
        set
        {
            if (IsActive && Parent == null)
                Runtime.Current.Tweens.Control(this, static (tween, time) => tween.GoTo(time, tween.IsPlaying), value);
        }
    }

    /// <summary>End values count from the start value.</summary>
    public bool IsRelative { get; internal set; }

    /// <summary>False once the tween has been killed.</summary>
    public bool IsActive { get; private set; }

    public bool PlayedOnce { get; private set; }

    /// <summary>Seconds inside the current loop.</summary>
    public float Position => (float)Locate(elapsed).Position;

    internal TweenCallback? OnStartCallback { get; set; }

    /// <summary>Unknown kinds count as the first, else the tween would never move.</summary>
    internal TweenUpdate UpdateKind
    {
        get;
        set => field = value is > TweenUpdate.Frame and <= TweenUpdate.Manual ? value : TweenUpdate.Frame;
    }

    internal bool IsIndependent { get; set; }
    internal bool IsRecyclable { get; set; }
    internal bool IsAutoKill { get; set; }
    internal bool IsSpeedBased { get; set; }
    internal Ease EaseKind { get; set; }
    internal EaseFunction? CustomEase { get; set; }
    internal int Loops { get; set; }
    internal TweenLoop LoopKind { get; set; }
    internal float Delay { get; set; }
    internal Sequence? Parent { get; set; }
    internal bool IsPlaying { get; private set; }

    /// <summary>Seconds of one loop.</summary>
    internal double Duration { get; private protected set; }

    internal double FullLength => Loops >= 0 ? Duration * Loops : Duration > 0 ? double.PositiveInfinity : 0;

    /// <summary>Its length and start are settled: it has begun or lies in a sequence.</summary>
    internal bool IsLocked => HasBegun || PlayedOnce || Parent != null;

    private protected bool HasBegun { get; set; }

    public override string ToString() => $"Tween of {target ?? "a value"}";

    internal virtual void Reset(TweenOptions defaults)
    {
        timeScale = 1;
        backwards = false;
        id = target = null;
        stringId = null;
        intId = 0;
        easeOvershoot = defaults.Overshoot;
        easePeriod = defaults.Period;
        elapsed = delayPassed = 0;
        IsRelative = isComplete = PlayedOnce = HasBegun = IsSpeedBased = goesOn = false;
        UpdateKind = defaults.Update;
        IsIndependent = defaults.IsIndependent;
        IsRecyclable = defaults.Recyclable;
        IsAutoKill = defaults.AutoKill;
        EaseKind = defaults.Ease;
        Loops = 1;
        LoopKind = defaults.Loop;
        Delay = 0;
        Duration = 0;
        IsPlaying = (defaults.AutoPlay & (this is Sequence ? TweenAutoPlay.Sequences : TweenAutoPlay.Tweeners)) != 0;
        IsActive = true;
    }

    /// <summary>Lets go of what the tween refers to, before it waits for its next use.</summary>
    internal virtual void Forget()
    {
        id = target = null;
        onPlay = onPause = onRewind = onUpdate = onStepComplete = onComplete = onKill = OnStartCallback = null;
        onWaypoint = null;
        CustomEase = null;
        linked = null;
        Parent = null;
    }

    /// <summary>Takes over the settings of another tween, but not its target.</summary>
    internal void CopyFrom(Tween other)
    {
        (timeScale, id, stringId, intId) = (other.timeScale, other.id, other.stringId, other.intId);
        (easeOvershoot, easePeriod, EaseKind, CustomEase) =
            (other.easeOvershoot, other.easePeriod, other.EaseKind, other.CustomEase);
        (onPlay, onPause, onRewind, onUpdate) = (other.onPlay, other.onPause, other.onRewind, other.onUpdate);
        (onStepComplete, onComplete, onKill) = (other.onStepComplete, other.onComplete, other.onKill);
        (onWaypoint, OnStartCallback) = (other.onWaypoint, other.OnStartCallback);
        (UpdateKind, IsIndependent, IsAutoKill, IsRecyclable) =
            (other.UpdateKind, other.IsIndependent, other.IsAutoKill, other.IsRecyclable);
        this.SetLoops(other.Loops, other.LoopKind).SetDelay(other.Delay);
        this.SetRelative(other.IsRelative).SetSpeedBased(other.IsSpeedBased);
    }

    internal static double Clean(double seconds) => seconds > 0 ? Math.Min(seconds, LongestTime) : 0;

    /// <summary>One step of a tween outside any sequence. What fails in it ends this tween only.</summary>
    internal void Advance(float seconds)
    {
        if (!IsActive)
            return;
        try
        {
            if (!ReferenceEquals(linked, null))
                FollowLink();
            var step = Clean(seconds) * Clean(timeScale);
            if (IsPlaying && IsActive && step > 0)
                Play(Math.Min(step, LongestTime));
            else if (IsActive && !IsPlaying && HasLostTarget)
                LoseTarget();
        }
        catch (Exception exception)
        {
            Fail(exception);
        }
    }

    /// <summary>Runs a control from outside; what fails in it ends this tween only.</summary>
    internal bool Try<T>(Func<Tween, T, bool> action, T argument)
    {
        try
        {
            return action(this, argument);
        }
        catch (Exception exception)
        {
            Fail(exception);
            return true;
        }
    }

    internal virtual bool Kill()
    {
        if (!IsActive)
            return false;
        IsActive = IsPlaying = false;
        Runtime.Current.Tweens.NoteDeath(this);
        if (onKill != null)
            Guard.Run(this, static tween => tween.onKill!());
        return true;
    }

    internal void Fail(Exception exception)
    {
        EngineLog.Write(exception, this);
        Kill();
    }

    internal bool HasLostTarget => target is EngineObject { IsAlive: false } || HasLostObject;

    /// <summary>The object whose property the tween changes is gone.</summary>
    private protected virtual bool HasLostObject => false;

    /// <summary>Gives the tween into the hands of a sequence.</summary>
    internal void Nest(Sequence parent)
    {
        if (PlayedOnce)
            Return();
        if (Loops < 0)
            Loops = 1;
        // The length of such a tween depends on its start value, and the sequence needs it now.
        if (IsSpeedBased && !HasBegun)
            Measure();
        Parent = parent;
        IsPlaying = false;
        Runtime.Current.Tweens.NoteNested();
    }

    /// <summary>Makes the next move run from, or back to, the values found then instead of the old start values.</summary>
    internal void GoOn(bool fromEnd)
    {
        seeks++;
        elapsed = fromEnd ? FullLength : 0;
        isComplete = fromEnd;
        goesOn = HasBegun;
        goesOnFromEnd = fromEnd;
    }

    /// <summary>Begins again without showing the start: it has been changed to what is shown now.</summary>
    private protected void PlayAnew()
    {
        seeks++;
        elapsed = 0;
        isComplete = false;
    }

    /// <summary>Back to the start values, without callbacks.</summary>
    internal void Return()
    {
        seeks++;
        elapsed = 0;
        isComplete = false;
        if (!HasBegun)
            return;
        if (HasLostTarget)
        {
            LoseTarget();
            return;
        }

        TakeUp();
        Show(0, BeforeStart, false);
    }

    /// <summary>
    /// Moves to a time over all loops. Callbacks may move or kill the tween again: then the rest is dropped.
    /// </summary>
    internal void Seek(double to, bool withCallbacks, bool withInnerCallbacks)
    {
        if (HasLostTarget)
        {
            LoseTarget();
            return;
        }

        var seek = ++seeks;
        if (withCallbacks && !PlayedOnce)
        {
            PlayedOnce = true;
            OnStartCallback?.Invoke();
            if (IsCurrent(seek) && (IsPlaying || Parent != null))
                onPlay?.Invoke();
            if (!IsCurrent(seek))
                return;
        }

        var full = FullLength;
        if (!HasBegun)
        {
            Begin();
            HasBegun = true;
            full = FullLength;
        }

        TakeUp();
        // A tween without length shows its end already at time 0: only before that it shows its start.
        var isBefore = to < 0 && (full <= 0 || Parent != null);
        to = Math.Abs(to - full) < Tolerance ? full : Math.Clamp(to, 0, full);
        var isAtEnd = to >= full && !isBefore;
        var from = elapsed;
        var loopsBefore = LoopsDone(from);
        elapsed = to;
        var (loop, position) = isBefore ? (0, BeforeStart) : Locate(to);
        Show(loop, position, withInnerCallbacks);
        if (!withCallbacks)
        {
            isComplete = isAtEnd;
            return;
        }

        if (!IsCurrent(seek))
            return;
        onUpdate?.Invoke();
        var isDone = isAtEnd && !isComplete && !backwards;
        var loopsToTell = Math.Min(LoopsDone(to) - loopsBefore, MostLoopsAtOnce);
        if (isDone && full == 0)
            loopsToTell = 1;
        for (var i = 0; i < loopsToTell && IsCurrent(seek); i++)
            onStepComplete?.Invoke();
        if (!IsCurrent(seek))
            return;
        isComplete = isAtEnd && !backwards;
        if (isDone)
            onComplete?.Invoke();
        else if (to <= 0 && from > 0)
            onRewind?.Invoke();
    }

    /// <summary>Time inside the loop as the values see it. The way back of a tween without length ends before its start.</summary>
    private protected double Mirror(int loop, double position)
    {
        if (LoopKind != TweenLoop.Yoyo || (loop & 1) == 0)
            return position;
        return Duration > 0 ? Duration - position : BeforeStart;
    }

    /// <summary>Fraction of the way; both ends are exact whatever the ease.</summary>
    private protected float Eased(double time, double duration)
    {
        if (time < 0 || (time == 0 && duration > 0))
            return 0;
        if (time >= duration)
            return 1;
        return CustomEase != null
            ? CustomEase((float)time, (float)duration, easeOvershoot, easePeriod)
            : Easing.At(EaseKind, (float)time, (float)duration, easeOvershoot, easePeriod);
    }

    /// <summary>Reads start values. Runs once, when the tween first moves.</summary>
    private protected abstract void Begin();

    /// <summary>Turns the speed into a duration, as if the tween began now.</summary>
    private protected virtual void Measure()
    {
    }

    /// <summary>Shifts start and end so that they meet the present value.</summary>
    private protected abstract void Rebase(bool fromEnd);

    private protected abstract void Show(int loop, double position, bool withCallbacks);

    private protected virtual void OnLoopsDropped()
    {
    }

    /// <summary>Changes with every move.</summary>
    private protected int SeekNumber => seeks;

    /// <summary>False when a callback has moved or killed the tween since.</summary>
    private protected bool IsCurrent(int seek) => IsActive && seeks == seek;

    bool IsAtEnd => backwards ? elapsed <= 0 : isComplete;

    void Play(double seconds)
    {
        if (!backwards && delayPassed < Delay)
        {
            delayPassed += seconds;
            if (delayPassed < Delay - Tolerance)
                return;
            seconds = Math.Max(delayPassed - Delay, 0);
            delayPassed = Delay;
        }

        Seek(backwards ? elapsed - seconds : elapsed + seconds, true, true);
        EndWhenDone();
    }

    void EndWhenDone()
    {
        if (!IsActive || !IsAtEnd)
            return;
        IsPlaying = false;
        if (isComplete && IsAutoKill && Parent == null)
            Kill();
    }

    /// <summary>Goes on from the values found now, when that is what the next move has to do.</summary>
    void TakeUp()
    {
        if (goesOn)
            Rebase(goesOnFromEnd);
        goesOn = false;
    }

    void LoseTarget()
    {
        if (!Runtime.Current.Tweens.Options.SafeMode)
            Runtime.Current.Tweens.Log(LogKind.Warning, $"{this} ended: its target was destroyed");
        Kill();
    }

    (int Loop, double Position) Locate(double time)
    {
        if (Duration <= 0)
            return (Math.Max(Loops - 1, 0), 0);
        if (time >= FullLength)
            return (Loops - 1, Duration);
        var loop = Math.Floor(time / Duration);
        return ((int)Math.Min(loop, int.MaxValue), Math.Clamp(time - loop * Duration, 0, Duration));
    }

    int LoopsDone(double time) => time >= FullLength ? Math.Max(Loops, 1) : Locate(time).Loop;
}
