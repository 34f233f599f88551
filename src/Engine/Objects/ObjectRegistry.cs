using System.Diagnostics.CodeAnalysis;

namespace Kelmo.Engine;

/// <summary>All live objects by id: scene objects and components strongly, assets weakly.</summary>
internal sealed class ObjectRegistry
{
    readonly Dictionary<int, EngineObject> owned = [];
    readonly Dictionary<int, WeakReference<EngineObject>> assets = [];

    public void Add(EngineObject target)
    {
        if (target is SceneObject or Component)
            owned.Add(target.InstanceId(), target);
        else
            lock (assets)
                assets.Add(target.InstanceId(), new WeakReference<EngineObject>(target));
    }

    public void Remove(EngineObject target)
    {
        if (!owned.Remove(target.InstanceId()))
            lock (assets)
                assets.Remove(target.InstanceId());
    }

    public bool TryFind(int id, [NotNullWhen(true)] out EngineObject? target)
    {
        if (owned.TryGetValue(id, out target))
            return true;
        lock (assets)
            return assets.TryGetValue(id, out var reference) && reference.TryGetTarget(out target);
    }

    /// <summary>Every live object of a type, oldest first.</summary>
    public List<T> All<T>() where T : class
    {
        var found = new List<T>();
        foreach (var target in owned.Values)
            if (target is T match)
                found.Add(match);
        lock (assets)
        {
            foreach (var (id, reference) in assets)
            {
                if (!reference.TryGetTarget(out var target))
                    assets.Remove(id);
                else if (target is T match)
                    found.Add(match);
            }
        }

        found.Sort(static (a, b) => ((EngineObject)(object)a).InstanceId().CompareTo(((EngineObject)(object)b).InstanceId()));
        return found;
    }
}
