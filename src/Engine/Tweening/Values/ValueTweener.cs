/*
 * Moves a property of type T from Start to End and leaves the arithmetic on T to subclasses. Drive
 * comes first and sets the property, the objects it is read from and written to, and the end.
 * Begin then settles the start, a relative end and a speed-based duration. After that the Show
 * overloads turn loop and position into a fraction and pass the value to Write. From, Rebase and a
 * snapping ChangeEnd read Current again to fit the range to the property's present value.
 */
namespace Kelmo.Engine;

/// <summary>Runs a value from a start, read when the tween begins, to an end.</summary>
internal abstract class ValueTweener<T> : Tweener
{
    static readonly TweenProperty<T> None = new DelegateProperty<T, T>(value => value, value => value);

    TweenProperty<T> property = None;
    object? source;
    object? sink;

    private protected T Start { get; set; } = default!;

    private protected T End { get; set; } = default!;

    /// <summary>
    /// Tells Begin to keep Start instead of reading it from the property.
    /// </summary>
    private protected bool HasStart { get; private set; }

    private protected T Current => property.Get(source);

    private protected override bool HasLostObject => source is EngineObject { IsAlive: false };

    /// <summary>The tween's target is the object whose property it changes.</summary>
    public void Drive(TweenProperty<T> driven, object owner, T end, float duration)
    {
        Drive(driven, owner, owner, end, duration);
        target = owner;
    }

    public void Drive(TweenProperty<T> driven, object? getter, object? setter, T end, float duration)
    {
        (property, source, sink) = (driven, getter, setter);
        End = end;
        Duration = Clean(duration);
    }

    public void SetStart(T value)
    {
        Start = value;
        HasStart = true;
    }

    public override Tweener ChangeStart(object? value, float duration = -1)
    {
        SetStart(Read(value));
        ChangeDuration(duration);
        return this;
    }

    public override Tweener ChangeEnd(object? value, float duration = -1, bool snapStart = false)
    {
        End = Read(value);
        ChangeDuration(duration);
        if (snapStart && HasBegun)
        {
            SetStart(Current);
            PlayAnew();
        }

        return this;
    }

    public override Tweener ChangeValues(object? start, object? end, float duration = -1)
    {
        End = Read(end);
        return ChangeStart(start, duration);
    }

    public override Tweener From(bool relative)
    {
        if (!IsActive || IsLocked)
            return this;
        var present = Current;
        // With the property at 2 and End at 5, the tween runs from 5 to 2, or from 7 to 2 when
        // relative.
        SetStart(relative || IsRelative ? Sum(present, End) : End);
        End = present;
        // The sum is already made; left on, this would have Begin add Start to End again.
        IsRelative = false;
        Show(BeforeStart, 0);
        return this;
    }

    internal override void Reset(TweenOptions defaults)
    {
        base.Reset(defaults);
        HasStart = false;
    }

    internal override void Forget()
    {
        base.Forget();
        source = sink = null;
    }

    private protected void Write(T value) => property.Set(sink, value);

    private protected override void Begin()
    {
        if (!HasStart)
            SetStart(Current);
        if (IsRelative)
            End = Sum(Start, End);
        // Duration holds a speed until here: a length of 10 at speed 5 becomes 2. This comes last
        // because Length needs the final start and end.
        if (IsSpeedBased && Duration > 0)
            Duration = Clean(Length() / Duration);
    }

    private protected override void Measure()
    {
        var (end, hadStart) = (End, HasStart);
        // End and HasStart go back so that the later Begin reads the start anew and adds a
        // relative end only once. The speed flag stays off, since Duration is now a time.
        Begin();
        (End, HasStart, IsSpeedBased) = (end, hadStart, false);
    }

    private protected override void Show(int loop, double position, bool withCallbacks)
    {
        var time = Mirror(loop, position);
        Show(time, LoopKind == TweenLoop.Incremental ? loop : 0);
    }

    /// <summary>Writes the value of a time inside the loop, after some whole loops that went on from each other.</summary>
    private protected virtual void Show(double time, int loopsBefore)
    {
        // Fractions 0 and 1 write Start and End themselves, free of rounding. Earlier loops add to
        // the fraction: 0.5 with two loops before it blends at 2.5, so 0 to 10 gives 25.
        var fraction = Eased(time, Duration);
        if (loopsBefore == 0 && fraction is 0 or 1)
            Write(fraction == 0 ? Start : End);
        else
            Write(Between(Start, End, fraction + loopsBefore));
    }

    private protected override void Rebase(bool fromEnd)
    {
        var present = Current;
        // Must be taken before Start is overwritten, as it is derived from Start and End.
        var change = Change;
        Start = present;
        // At 30, with a change of 10 and three incremental loops to take back, Start becomes 0 and
        // End 10. An even number of yoyo loops takes back nothing.
        for (var i = fromEnd ? LoopsKept : 0; i > 0; i--)
            Start = Without(Start, change);
        End = Sum(Start, change);
    }

    /// <summary>How many loops the value is away from its start when all are done.</summary>
    private protected int LoopsKept => LoopKind switch
    {
        TweenLoop.Incremental => Math.Min(Loops, MostLoopsAtOnce),
        TweenLoop.Yoyo => Loops % 2,
        _ => 1,
    };

    /// <summary>What one loop adds to the value.</summary>
    private protected virtual T Change => Difference(Start, End);

    private protected abstract T Read(object? value);

    private protected abstract T Sum(T left, T right);

    /// <summary>What leads from one value to the other.</summary>
    private protected abstract T Difference(T from, T to);

    /// <summary>Takes back a change.</summary>
    private protected virtual T Without(T value, T change) => Difference(change, value);

    /// <summary>
    /// The fraction passes 1 in later incremental loops, so implementations must go on beyond the
    /// end.
    /// </summary>
    private protected abstract T Between(T from, T to, float fraction);

    /// <summary>The way between start and end, for speeds.</summary>
    private protected abstract double Length();
}
