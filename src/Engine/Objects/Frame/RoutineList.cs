using System.Collections;

namespace Kelmo.Engine;

/// <summary>All running routines, oldest first.</summary>
internal sealed class RoutineList
{
    readonly List<Routine> running = [];

    /// <summary>Runs the first step at once.</summary>
    public Routine Start(ScriptComponent owner, IEnumerator steps, string? name = null, bool countsSeconds = false)
    {
        var routine = new Routine(owner, steps, name, countsSeconds);
        if (!owner.IsAlive || !owner.SceneObject.Active)
        {
            EngineLog.Write($"{owner} is not active: it starts no routine", LogKind.Error);
            routine.Stop();
            return routine;
        }

        owner.HasRoutines = true;
        running.Add(routine);
        routine.Step();
        return routine;
    }

    public void Run()
    {
        var frame = Runtime.Current.Clock.FrameCount;
        var count = running.Count;
        for (var i = 0; i < count; i++)
            if (running[i].LastFrame != frame)
                running[i].Step();
        running.RemoveAll(static routine => routine.IsDone);
    }

    public void StopAll(ScriptComponent owner)
    {
        for (var i = running.Count - 1; i >= 0; i--)
            if (running[i].Owner == owner)
                running[i].Stop();
    }

    public void Stop(ScriptComponent owner, IEnumerator steps)
    {
        for (var i = running.Count - 1; i >= 0; i--)
            if (running[i].Owner == owner && ReferenceEquals(running[i].First, steps))
                running[i].Stop();
    }

    public void Stop(ScriptComponent owner, string method)
    {
        for (var i = running.Count - 1; i >= 0; i--)
            if (running[i].Owner == owner && running[i].Name == method)
                running[i].Stop();
    }
}
