namespace Kelmo.Engine;

/// <summary>Tweens, pauses and callbacks on one time line. What it refuses, it refuses quietly.</summary>
public sealed partial class Sequence : Tween
{
    /// <summary>Sequences inside each other play inside each other: more would exhaust the machine's stack.</summary>
    const int MaxLevels = 200;

    readonly List<TweenItem> items = [];
    int levels;
    int shownLoop;
    double cursor;

    /// <summary>Sorted by start; those that start together in the order in which they were put there.</summary>
    internal IReadOnlyList<TweenItem> Items => items;

    /// <summary>Where the item placed last begins.</summary>
    internal double LastStart { get; private set; }

    /// <summary>Nothing that it plays is left, and nobody listens.</summary>
    private protected override bool HasLostObject => items.Count > 0
        && onUpdate == null && onStepComplete == null && onComplete == null
        && items.TrueForAll(static item => item is Tween tween && (!tween.IsActive || tween.HasLostTarget));

    bool IsOpen => IsActive && !IsLocked;

    internal override void Reset(TweenOptions defaults)
    {
        base.Reset(defaults);
        EaseKind = Ease.Linear;
        LastStart = 0;
        levels = 1;
        shownLoop = 0;
        cursor = BeforeStart;
    }

    internal override void Forget()
    {
        base.Forget();
        items.Clear();
    }

    internal override bool Kill()
    {
        if (!base.Kill())
            return false;
        foreach (var item in items)
            (item as Tween)?.Kill();
        return true;
    }

    internal void AddCallback(double at, TweenCallback? callback, bool isFirst = false)
    {
        if (callback != null && IsOpen)
            Place(new SequenceCallback(callback), at, 0, isFirst);
    }

    internal void AddTween(double at, Tween? tween)
    {
        if (!CanTake(tween))
            return;
        tween!.Nest(this);
        Place(tween, at + tween.Delay, tween.FullLength);
        LastStart = at;
    }

    internal void AppendTime(double seconds)
    {
        if (!IsOpen)
            return;
        LastStart = Duration;
        Duration += seconds;
    }

    internal void PrependTime(double seconds)
    {
        if (!IsOpen)
            return;
        foreach (var item in items)
        {
            item.ItemStart += seconds;
            item.ItemEnd += seconds;
        }

        Duration += seconds;
        LastStart = 0;
    }

    internal void PrependTween(Tween? tween)
    {
        if (!CanTake(tween))
            return;
        tween!.Nest(this);
        PrependTime(tween.Delay + tween.FullLength);
        Place(tween, tween.Delay, tween.FullLength, true);
        LastStart = 0;
    }

    private protected override void Begin()
    {
        foreach (var item in items)
            if (IsRelative && item is Tween tween)
                tween.IsRelative = true;
    }

    private protected override void Rebase(bool fromEnd)
    {
        shownLoop = fromEnd ? Loops - 1 : 0;
        var endsAtStart = LoopKind == TweenLoop.Yoyo && Loops % 2 == 0;
        GoOnWithItems(fromEnd && !endsAtStart);
    }

    private protected override void OnLoopsDropped() => shownLoop = 0;

    private protected override void Show(int loop, double position, bool withCallbacks)
    {
        var seek = SeekNumber;
        // Leaves out an even number, so that a sequence that plays back and forth still faces the same way.
        var distance = (long)loop - shownLoop;
        if (Math.Abs(distance) > MostLoopsAtOnce)
            shownLoop = loop - Math.Sign(distance) * (MostLoopsAtOnce - (int)(distance & 1));

        while (shownLoop != loop)
        {
            var isForward = shownLoop < loop;
            var edge = isForward ? Duration : LoopKind == TweenLoop.Yoyo ? 0 : BeforeStart;
            if (!RunTo(Mirror(shownLoop, edge), withCallbacks, seek))
                return;
            shownLoop += isForward ? 1 : -1;
            if (LoopKind == TweenLoop.Incremental)
                GoOnWithItems(!isForward);
            else if (LoopKind != TweenLoop.Yoyo)
                JumpWithItems(!isForward);
        }

        var time = Mirror(loop, position);
        if (time >= 0)
            RunTo(Duration * Eased(time, Duration), withCallbacks, seek);
        else if (withCallbacks)
            RunTo(BeforeStart, withCallbacks, seek);
        else
            JumpWithItems(false);
    }

    /// <summary>Plays the items between here and there, in their order. False when a callback moved or killed us.</summary>
    bool RunTo(double time, bool withCallbacks, int seek)
    {
        if (!IsCurrent(seek))
            return false;
        var from = cursor;
        cursor = time;
        for (var i = 0; time > from && i < items.Count && items[i].ItemStart <= time; i++)
            if (items[i].ItemEnd > from && !Run(items[i], from, time, withCallbacks, seek))
                return false;
        for (var i = items.Count - 1; time < from && i >= 0; i--)
            if (IsLeftBehind(items[i], from) && items[i].ItemEnd >= time && !Run(items[i], from, time, withCallbacks, seek))
                return false;
        return true;
    }

    /// <summary>On the way back. A tween without length that begins just here shows its end until now.</summary>
    static bool IsLeftBehind(TweenItem item, double from) => item.ItemStart < from
        || (item.ItemStart == from && (item is Sequence || (item is Tween && item.ItemEnd == from)));

    bool Run(TweenItem item, double from, double time, bool withCallbacks, int seek)
    {
        if (item is SequenceCallback callback && withCallbacks)
            callback.Call();
        else if (item is Tween { IsActive: true } tween)
            Run(tween, from, time, withCallbacks);
        return IsCurrent(seek);
    }

    void Run(Tween tween, double from, double time, bool withCallbacks)
    {
        if (tween is Sequence sequence && (from < tween.ItemStart || from > tween.ItemEnd))
            sequence.Enter(from > tween.ItemEnd);
        Move(
            tween,
            static (tween, to) => tween.Seek(to.Time, to.WithCallbacks, to.WithCallbacks),
            (Time: time - tween.ItemStart, WithCallbacks: withCallbacks));
    }

    /// <summary>Coming from outside, the callbacks at the very edge are passed again.</summary>
    void Enter(bool fromEnd) => cursor = Mirror(shownLoop, fromEnd ? Duration + 1 : BeforeStart);

    /// <summary>What fails in a tween ends that tween.</summary>
    void Move<T>(Tween tween, Action<Tween, T> action, T argument)
    {
        try
        {
            action(tween, argument);
        }
        catch (Exception exception)
        {
            tween.Fail(exception);
        }

        if (!tween.IsActive)
            OnTweenLost();
    }

    void OnTweenLost()
    {
        if (HasLostObject || Runtime.Current.Tweens.Options.NestedFailure == TweenNestedFailure.KillSequence)
            Kill();
    }

    /// <summary>Shows the state before the first or after the last item, from which the next loop plays.</summary>
    void JumpWithItems(bool toEnd)
    {
        cursor = toEnd ? Duration + 1 : BeforeStart;
        for (var i = 0; i < items.Count; i++)
        {
            if (items[toEnd ? i : items.Count - 1 - i] is not Tween { IsActive: true } tween)
                continue;
            if (toEnd)
                Move(tween, static (tween, _) => tween.Seek(tween.FullLength, false, false), 0);
            else
                Move(tween, static (tween, _) => tween.Return(), 0);
        }
    }

    void GoOnWithItems(bool fromEnd)
    {
        cursor = fromEnd ? Duration + 1 : BeforeStart;
        foreach (var item in items)
            (item as Tween)?.GoOn(fromEnd);
    }

    bool CanTake(Tween? tween) =>
        IsOpen && tween is { IsActive: true, Parent: null } and not Sequence { levels: MaxLevels } && tween != this;

    /// <param name="isFirst">Also before what begins at the same time.</param>
    void Place(TweenItem item, double at, double length, bool isFirst = false)
    {
        item.ItemStart = at;
        item.ItemEnd = at + length;
        items.Insert(isFirst ? 0 : items.FindLastIndex(other => other.ItemStart <= at) + 1, item);
        if (item is Sequence inner)
            levels = Math.Max(levels, inner.levels + 1);
        Duration = Math.Max(Duration, item.ItemEnd);
        LastStart = at;
    }

    sealed class SequenceCallback(TweenCallback callback) : TweenItem
    {
        public void Call() => callback();
    }
}
