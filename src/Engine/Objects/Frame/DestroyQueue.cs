/*
 * Collects objects with the game time at which they end; Run ends the due ones and keeps the rest
 * in order.
 */
namespace Kelmo.Engine;

/// <summary>Objects that end with the frame, or some game seconds later.</summary>
internal sealed class DestroyQueue
{
    readonly List<(EngineObject Target, double Time)> waiting = [];

    public void Add(EngineObject target, double delay) => waiting.Add((target, Runtime.Current.Clock.GameTime + delay));

    /// <summary>Whether something at or below the object is about to end.</summary>
    public bool Holds(SceneObject tree)
    {
        foreach (var (target, _) in waiting)
            if ((target as SceneObject ?? (target as Component)?.Owner) is { IsAlive: true } owner
                && owner.Transform.IsChildOf(tree.Transform))
                return true;
        return false;
    }

    public void Run()
    {
        var now = Runtime.Current.Clock.GameTime;
        // Objects queued by an ending one may still end in this run, up to this limit; later
        // entries stay for the next.
        var most = waiting.Count + Guard.MostAdded;
        var kept = 0;
        for (var i = 0; i < waiting.Count; i++)
        {
            var entry = waiting[i];
            if (i < most && FrameClock.HasCome(entry.Time, now))
                Guard.Run(entry.Target, static target => target.End());
            else
                waiting[kept++] = entry;
        }

        waiting.RemoveRange(kept, waiting.Count - kept);
    }
}
