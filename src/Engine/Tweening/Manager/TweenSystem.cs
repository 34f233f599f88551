namespace Kelmo.Engine;

/// <summary>All living tweens and the pools of dead ones.</summary>
internal sealed class TweenSystem
{
    const int MostCapacity = 1_000_000;

    readonly List<Tween> tweens = [];
    readonly List<Tween> ended = [];
    readonly Dictionary<Type, Stack<Tween>> pools = [];
    int walks;
    bool hasDead;
    int mostTweeners;
    int mostSequences;
    int tweenerCount;
    int sequenceCount;

    public TweenOptions Options { get; private set; } = new();

    public TweenDriver? Driver { get; set; }

    /// <summary>Makes the driver when it is missing. A program that ends gets no new one.</summary>
    public TweenDriver? Start()
    {
        if (Driver == null && !Runtime.Current.Program.HasEnded)
        {
            var scene = new SceneObject("Tweens");
            EngineObject.Keep(scene);
            Driver = (TweenDriver)scene.AddComponent(typeof(TweenDriver));
        }

        return Driver.OrNull();
    }

    /// <summary>A tween with the defaults set, from the pool when it has one.</summary>
    public T Create<T>() where T : Tween, new()
    {
        Start();
        var tween = pools.TryGetValue(typeof(T), out var pool) && pool.Count > 0 ? (T)pool.Pop() : new T();
        tween.Reset(Options);
        tweens.Add(tween);
        if (tween is Sequence)
            mostSequences = Math.Max(mostSequences, ++sequenceCount);
        else
            mostTweeners = Math.Max(mostTweeners, ++tweenerCount);
        return tween;
    }

    /// <summary>Advances by the times of the frame clock.</summary>
    public void Advance(TweenUpdate kind)
    {
        if (tweens.Count == 0)
            return;
        var clock = Runtime.Current.Clock;
        var (frameTime, unscaled) = (clock.FrameTime, clock.UnscaledFrameTime);
        if (kind == TweenUpdate.Fixed)
            (frameTime, unscaled) = (clock.FixedStep, clock.UnscaledFixedStep);
        else if (Options.SmoothFrameTime)
            (frameTime, unscaled) = (clock.SmoothFrameTime, Math.Min(unscaled, Options.MaxSmoothFrameTime));
        Advance(kind, (float)frameTime, (float)unscaled);
    }

    public void Advance(TweenUpdate kind, float seconds, float unscaledSeconds)
    {
        seconds *= Options.TimeScale;
        unscaledSeconds *= Options.TimeScale;
        walks++;
        // Callbacks make and kill tweens meanwhile: new ones wait for the next time, dead ones stay until all walks end.
        var count = tweens.Count;
        for (var i = 0; i < count; i++)
        {
            var tween = tweens[i];
            if (tween.UpdateKind == kind && tween.Parent == null)
                tween.Advance(tween.IsIndependent ? unscaledSeconds : seconds);
        }

        EndWalk();
    }

    /// <summary>Runs an action on living tweens outside sequences and counts those that it changed.</summary>
    public int ForEach<T>(Func<Tween, T, bool> action, T argument)
    {
        walks++;
        var count = tweens.Count;
        var changed = 0;
        for (var i = 0; i < count; i++)
            if (tweens[i] is { IsActive: true, Parent: null } tween && tween.Try(action, argument))
                changed++;
        EndWalk();
        return changed;
    }

    /// <summary>Runs an action on one tween, which serves no one else before that is over.</summary>
    public void Control<T>(Tween tween, Func<Tween, T, bool> action, T argument)
    {
        walks++;
        tween.Try(action, argument);
        EndWalk();
    }

    public void NoteDeath(Tween tween)
    {
        hasDead = true;
        if (tween is Sequence)
            sequenceCount--;
        else
            tweenerCount--;
    }

    /// <summary>A sequence plays the tween from now on.</summary>
    public void NoteNested() => hasDead = true;

    public void SetCapacity(int tweeners, int sequences) => tweens.EnsureCapacity(
        Math.Clamp(tweeners, 0, MostCapacity) + Math.Clamp(sequences, 0, MostCapacity));

    public void Clear(bool destroy)
    {
        ForEach(static (tween, _) => tween.Kill(), 0);
        ClearRecycled();
        if (!destroy)
            return;
        Options = new TweenOptions();
        EngineObject.DestroyNow(Driver.OrNull()?.SceneObject);
        Driver = null;
    }

    public void ClearRecycled() => pools.Clear();

    public void ReportUsage()
    {
        if (Options.UsageReport)
            Write(LogKind.Log, $"Most tweens at once: {mostTweeners} tweeners, {mostSequences} sequences");
    }

    public void Log(LogKind kind, string message)
    {
        var isWanted = Options.LogBehaviour switch
        {
            TweenLogLevel.ErrorsOnly => kind is LogKind.Error or LogKind.Exception,
            TweenLogLevel.Everything => true,
            _ => kind != LogKind.Log,
        };
        if (isWanted)
            Write(kind, message);
    }

    void Write(LogKind kind, string message)
    {
        if (kind != LogKind.Log || Options.LogFilter == null || Options.LogFilter(kind, message))
            EngineLog.Write(message, kind);
    }

    void EndWalk()
    {
        walks--;
        if (walks > 0 || !hasDead)
            return;
        hasDead = false;
        var kept = 0;
        for (var i = 0; i < tweens.Count; i++)
        {
            var tween = tweens[i];
            if (tween.Parent != null)
                continue;
            if (tween.IsActive)
                tweens[kept++] = tween;
            else
                ended.Add(tween);
        }

        tweens.RemoveRange(kept, tweens.Count - kept);
        // Not earlier: a sequence frees its tweens, which may follow it on the list.
        foreach (var tween in ended)
            Recycle(tween);
        ended.Clear();
    }

    void Recycle(Tween tween)
    {
        if (tween is Sequence sequence)
            foreach (var item in sequence.Items)
                if (item is Tween nested)
                    Recycle(nested);
        if (!tween.IsRecyclable)
            return;
        if (!pools.TryGetValue(tween.GetType(), out var pool))
            pools[tween.GetType()] = pool = new Stack<Tween>();
        tween.Forget();
        pool.Push(tween);
    }
}
