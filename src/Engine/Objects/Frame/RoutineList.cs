/*
 * Holds the started routines and steps them once a frame. Stopping only marks a routine as done;
 * Run drops it after its walk, so routines may start or stop others while they are stepped.
 */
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
            // The caller gets a routine that is already done, not null.
            routine.Stop();
            return routine;
        }

        owner.HasRoutines = true;
        // Listed before its first step, so that this step can already stop it by owner, name or
        // iterator.
        running.Add(routine);
        routine.Step();
        return routine;
    }

    public void Run()
    {
        var frame = Runtime.Current.Clock.FrameCount;
        var count = running.Count;
        // Skips what already ran in this frame, such as a routine started by a script's frame
        // callback.
        for (var i = 0; i < count; i++)
            if (running[i].LastFrame != frame)
                running[i].Step();
        running.RemoveAll(static routine => routine.IsDone);
    }

    public void StopAll(ScriptComponent owner) => Stop(owner, static _ => true);

    public void Stop(ScriptComponent owner, IEnumerator steps) =>
        Stop(owner, routine => ReferenceEquals(routine.First, steps));

    public void Stop(ScriptComponent owner, string method) => Stop(owner, routine => routine.Name == method);

    void Stop(ScriptComponent owner, Predicate<Routine> isMeant)
    {
        // Backwards, so that routines started by a stopped one's cleanup are not reached.
        for (var i = running.Count - 1; i >= 0; i--)
            if (running[i].Owner == owner && isMeant(running[i]))
                running[i].Stop();
    }
}
