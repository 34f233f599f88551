namespace Kelmo;

// Timers of pieces of work that scripts number. All instances share them.
public partial class StatManager
{
    /// <summary>Added to the number of a Lua module.</summary>
    const int ModuleTimers = 90_000_000;

    const double SlowMicroseconds = 1000;

    static readonly Setting<bool> timingEnabled = new("StatManager.TimingEnabled", false);
    static readonly ClientValue<Dictionary<int, SectionTimer>> sections = new(static () => []);

    /// <summary>May be nested: the outermost pair counts. The name of the first call stays.</summary>
    public void BeginTimer(int id, string? name, int unused = 0)
    {
        if (!timingEnabled)
            return;
        var timers = sections.Value;
        if (!timers.TryGetValue(id, out var timer))
            timers.Add(id, timer = new SectionTimer(name ?? ""));
        timer.Begin();
    }

    public void EndTimer(int id)
    {
        if (!timingEnabled || !sections.Value.TryGetValue(id, out var timer) || !timer.End(out var microseconds))
            return;
        if (microseconds > SlowMicroseconds && reportsRegularly)
            ClientLog.StatLog("Frame {0}: {1} took {2:F0} us", Engine.GameClock.FrameCount, timer.Name, microseconds);
    }

    /// <summary>From now on the timer's pairs are added up until <see cref="CommitAccumulatedTimer"/>.</summary>
    public void BeginAccumulatedTimer(int id, string? name, int unused)
    {
        BeginTimer(id, name);
        if (sections.Value.TryGetValue(id, out var timer))
            timer.Accumulate();
    }

    public void CommitAccumulatedTimer(int id, string? unusedName, int unused)
    {
        if (sections.Value.TryGetValue(id, out var timer))
            timer.Commit();
    }

    public void BeginModuleTimer(int id, string? name) => BeginTimer(id + ModuleTimers, name);

    public void EndModuleTimer(int id) => EndTimer(id + ModuleTimers);

    public void AddTimerSample(int id, ulong microseconds)
    {
        if (sections.Value.TryGetValue(id, out var timer))
            timer.Add(microseconds);
    }

    /// <summary>Once a frame.</summary>
    internal static void RollFrame()
    {
        if (!timingEnabled)
            return;
        foreach (var timer in sections.Value.Values)
            timer.CloseFrame();
    }
}
