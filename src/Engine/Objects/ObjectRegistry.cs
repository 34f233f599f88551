namespace Kelmo.Engine;

/// <summary>All live objects by id: scene objects and components strongly, assets weakly, loaded templates among them.</summary>
internal sealed class ObjectRegistry
{
    const int FirstSweep = 1000;

    readonly Dictionary<int, EngineObject> owned = [];
    readonly Dictionary<int, WeakReference<EngineObject>> assets = [];
    int nextSweep = FirstSweep;

    /// <summary>
    /// Of scene objects and components. No scene shows as many; a script that makes them without end gets an error.
    /// </summary>
    public int Most { get; set; } = 1 << 20;

    /// <summary>While a template is read, its objects and components are parts of an asset.</summary>
    public bool IsReadingTemplate { get; set; }

    public void Add(EngineObject target)
    {
        if (target is SceneObject or Component && !IsReadingTemplate)
        {
            // No object stays without its place.
            if (owned.Count >= Most && target is not Transform)
                throw new InvalidOperationException($"there are {owned.Count} objects already");
            owned.Add(target.InstanceId(), target);
        }
        else
            AddAsset(target);
    }

    public void Remove(EngineObject target)
    {
        if (!owned.Remove(target.InstanceId()))
            lock (assets)
                assets.Remove(target.InstanceId());
    }

    public EngineObject? Find(int id)
    {
        if (owned.TryGetValue(id, out var target))
            return target;
        lock (assets)
            return assets.TryGetValue(id, out var reference) && reference.TryGetTarget(out target) ? target : null;
    }

    /// <summary>Every live object of a type, oldest first: inactive ones and templates too.</summary>
    public List<EngineObject> All(Type type)
    {
        var found = new List<EngineObject>();
        foreach (var target in owned.Values)
            if (type.IsInstanceOfType(target))
                found.Add(target);
        lock (assets)
        {
            foreach (var reference in assets.Values)
                if (reference.TryGetTarget(out var target) && type.IsInstanceOfType(target))
                    found.Add(target);
        }

        found.Sort(static (a, b) => a.InstanceId().CompareTo(b.InstanceId()));
        return found;
    }

    public List<T> All<T>() where T : EngineObject => All(typeof(T)).ConvertAll(static target => (T)target);

    /// <summary>Forgets the collected ones when half of the list may be such.</summary>
    void AddAsset(EngineObject target)
    {
        lock (assets)
        {
            assets.Add(target.InstanceId(), new WeakReference<EngineObject>(target));
            if (assets.Count < nextSweep)
                return;
            foreach (var (id, reference) in assets)
                if (!reference.TryGetTarget(out _))
                    assets.Remove(id);
            nextSweep = Math.Max(FirstSweep, assets.Count * 2);
        }
    }
}
