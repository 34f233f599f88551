/*
 * Gathers what happens to the program and passes it on at fixed points of the frame. SetFocus,
 * SetPaused and AskToQuit only note a wish; DeliverMessages turns focus and pause into events and
 * script callbacks, and DecideQuit settles a request to quit. Log lines from other threads wait in
 * a queue until DeliverMessages, while those of the main thread are raised at once. AnnounceEnd
 * tells listeners and then scripts that the program is over.
 */
using System.Collections.Concurrent;

namespace Kelmo.Engine;

/// <summary>What the program is told from outside (focus, pause, quit) and what its log says, on the main thread.</summary>
internal sealed class ProgramState
{
    readonly ConcurrentQueue<(string Text, string Stack, LogKind Kind)> lines = new();
    /// <summary>
    /// The creating thread counts as the main one until the first DeliverMessages.
    /// </summary>
    int mainThread = Environment.CurrentManagedThreadId;
    int collections;
    bool wantsFocus = true;
    bool wantsPause;
    bool isAskedToQuit;
    bool mustEnd;

    public event Application.LowMemoryCallback? LowMemory;
    public event Application.LogCallback? LogWritten;
    public event Action? BeforeRender;
    public event Action<bool>? FocusChanged;
    public event Func<bool>? QuitRequested;
    public event Action? Quitting;

    public Folders Folders { get; set; } = new();

    public Func<string, string?> FindFilm { get; set; } = static path => path;

    public Reachability Reachability { get; set; } = Reachability.LocalNetwork;

    public bool RunInBackground { get; set; } = true;

    public bool IsOffscreen { get; set; }

    public int TargetFrameRate { get; set; } = -1;

    public bool IsHurried { get; set; }

    public bool HasFocus { get; private set; } = true;

    public bool IsPaused { get; private set; }

    /// <summary>Something changed that the scripts have not heard of.</summary>
    public bool HasNews => wantsFocus != HasFocus || wantsPause != IsPaused || isAskedToQuit;

    public bool HasEnded { get; private set; }

    public int ExitCode { get; private set; }

    /// <summary>
    /// Goes through every event of this class; one that is added needs its line here too, or its
    /// listeners are not sifted.
    /// </summary>
    public void RemoveListeners(Predicate<Delegate> isOver)
    {
        LowMemory = EngineListeners.Others(LowMemory, isOver);
        LogWritten = EngineListeners.Others(LogWritten, isOver);
        BeforeRender = EngineListeners.Others(BeforeRender, isOver);
        FocusChanged = EngineListeners.Others(FocusChanged, isOver);
        QuitRequested = EngineListeners.Others(QuitRequested, isOver);
        Quitting = EngineListeners.Others(Quitting, isOver);
    }

    public void SetFocus(bool hasFocus) => wantsFocus = hasFocus;

    public void SetPaused(bool isPaused) => wantsPause = isPaused;

    /// <summary>Decided at the end of the frame. Any thread: what may not be refused holds, whoever else asks at that moment.</summary>
    public void AskToQuit(int code = 0, bool mayRefuse = true)
    {
        ExitCode = code;
        // Set before the question and never cleared, so a later request that may be refused cannot
        // take it back.
        if (!mayRefuse)
            Volatile.Write(ref mustEnd, true);
        Volatile.Write(ref isAskedToQuit, true);
    }

    public void TakeLogLine(string text, string stack, LogKind kind)
    {
        if (Environment.CurrentManagedThreadId == mainThread)
            Raise(LogWritten, listener => listener(text, stack, kind));
        else if (LogWritten != null)
            lines.Enqueue((text, stack, kind));
    }

    /// <summary>At the start of a frame.</summary>
    public void DeliverMessages()
    {
        // Must come before the loop: TakeLogLine raises a line only on this thread, and on another
        // it would put the line back into the queue, which would then never empty.
        mainThread = Environment.CurrentManagedThreadId;
        while (lines.TryDequeue(out var line))
            TakeLogLine(line.Text, line.Stack, line.Kind);
        // Only the last wish counts: focus lost and regained between two frames raises nothing.
        if (wantsFocus != HasFocus)
            ChangeFocus();
        if (wantsPause != IsPaused)
            ChangePause();
        WatchMemory();
    }

    public void AnnounceRender()
    {
        if (BeforeRender != null)
            Raise(BeforeRender, static listener => listener());
    }

    public void DecideQuit()
    {
        if (!isAskedToQuit)
            return;
        // Cleared before the handlers are asked, so that a request made by one of them stands for
        // the next decision.
        isAskedToQuit = false;
        // When the end may not be refused, the handlers are not asked at all.
        HasEnded |= Volatile.Read(ref mustEnd) || EveryHandlerAgrees();
    }

    public void AnnounceEnd()
    {
        // Also set here, for an end that did not come through DecideQuit.
        HasEnded = true;
        Raise(Quitting, static listener => listener());
        Runtime.Current.Scripts.Run(ScriptCallbacks.OnQuit, static script => script.OnQuit());
    }

    static void Raise<T>(T? handlers, Action<T> call) where T : Delegate
    {
        // Calls the handlers one by one, each through its own Guard.Run. A null event has an empty
        // list and does nothing.
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
            Guard.Run(handler, call);
    }

    /// <summary>All are asked, also after one has refused.</summary>
    bool EveryHandlerAgrees()
    {
        var mayQuit = true;
        // The &= calls the listener whatever mayQuit already is, and one false is enough to stay
        // false. Without handlers the answer is true.
        Raise(QuitRequested, listener => mayQuit &= listener());
        return mayQuit;
    }

    void ChangeFocus()
    {
        // Set before anyone is told, so that a listener or script that reads the property sees the
        // new state.
        HasFocus = wantsFocus;
        Raise(FocusChanged, listener => listener(HasFocus));
        Runtime.Current.Scripts.Run(ScriptCallbacks.OnFocus, static script => script.OnFocus(Application.HasFocus));
    }

    void ChangePause()
    {
        IsPaused = wantsPause;
        Runtime.Current.Scripts.Run(
            ScriptCallbacks.OnPause, static script => script.OnPause(Runtime.Current.Program.IsPaused));
    }

    /// <summary>A full collection is the moment at which the runtime knows how much memory is left.</summary>
    void WatchMemory()
    {
        // Counts collections of the oldest generation. While the number stands still the memory
        // figures are not looked at, so LowMemory comes at most once per change of it.
        var count = GC.CollectionCount(2);
        if (count == collections)
            return;
        collections = count;
        var memory = GC.GetGCMemoryInfo(GCKind.Any);
        if (memory.MemoryLoadBytes > memory.HighMemoryLoadThresholdBytes)
            Raise(LowMemory, static listener => listener());
    }
}
