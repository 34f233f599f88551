using System.Collections;

namespace Kelmo.Engine;

/// <summary>
/// A running routine; the handle stops it. It may yield another routine, which runs to its end first, an asynchronous
/// operation or <see cref="WaitSeconds"/>; anything else waits for the next frame.
/// </summary>
public sealed class Routine
{
    readonly Stack<IEnumerator> steps = new();
    readonly bool countsSeconds;
    readonly List<Routine> followers = [];
    Routine? awaited;
    AsyncOperation? operation;
    double wakeTime;
    bool isStepping;

    /// <param name="countsSeconds">Yielded numbers are real seconds to wait.</param>
    internal Routine(ScriptComponent owner, IEnumerator first, string? name, bool countsSeconds)
    {
        Owner = owner;
        First = first;
        Name = name;
        this.countsSeconds = countsSeconds;
        steps.Push(first);
    }

    public bool IsDone { get; private set; }

    internal ScriptComponent Owner { get; }

    internal IEnumerator First { get; }

    /// <summary>The method that it was started by, if it was started by name.</summary>
    internal string? Name { get; }

    /// <summary>The frame in which it last ran: it runs once a frame, except when what it waits for ends.</summary>
    internal int LastFrame { get; private set; }

    /// <summary>Those that wait for it go on with their own next step: many may have to stop together.</summary>
    internal void Stop()
    {
        if (IsDone)
            return;
        IsDone = true;
        followers.Clear();
        if (!isStepping)
            Release();
    }

    /// <summary>Runs up to the next wait.</summary>
    internal void Step()
    {
        if (IsDone || isStepping || IsWaiting())
            return;
        isStepping = true;
        LastFrame = Runtime.Current.Clock.FrameCount;
        while (!IsDone && Advance())
        {
        }

        isStepping = false;
        if (IsDone)
            Release();
    }

    bool IsWaiting()
    {
        if (awaited is { IsDone: false } || operation is { IsDone: false })
            return true;
        awaited = null;
        operation = null;
        return !FrameClock.HasCome(wakeTime, Now);
    }

    double Now => countsSeconds ? Runtime.Current.Clock.UnscaledTime : Runtime.Current.Clock.GameTime;

    /// <summary>One step of the innermost routine. True when the next one belongs to the same frame.</summary>
    bool Advance()
    {
        var innermost = steps.Peek();
        if (MoveNext(innermost))
            return !IsDone && !Wait(innermost.Current);
        if (IsDone)
            return false;
        (steps.Pop() as IDisposable)?.Dispose();
        IsDone = steps.Count == 0;
        return !IsDone;
    }

    /// <summary>A failed step is logged and ends its routine; one that waits for it goes on.</summary>
    bool MoveNext(IEnumerator routine)
    {
        try
        {
            return routine.MoveNext();
        }
        catch (Exception exception)
        {
            EngineLog.Write(exception, Owner);
            return false;
        }
    }

    bool Wait(object? yielded)
    {
        switch (yielded)
        {
            case Routine { IsDone: false } other:
                awaited = other;
                other.followers.Add(this);
                break;
            case AsyncOperation other:
                operation = other;
                break;
            case IEnumerator inner:
                steps.Push(inner);
                return false;
            case WaitSeconds wait:
                wakeTime = Now + wait.Seconds;
                break;
            case float or double or int when countsSeconds:
                wakeTime = Now + Convert.ToDouble(yielded);
                break;
        }

        return true;
    }

    /// <summary>Lets go of the iterators, and of those that waited for the end.</summary>
    void Release()
    {
        while (steps.TryPop(out var step))
            Guard.Run(step, static step => (step as IDisposable)?.Dispose());
        foreach (var follower in followers)
            follower.Step();
        followers.Clear();
    }
}
