using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Objects that wait for reuse, by name. When there are too many of them, each name gives up the oldest third of its
/// own.
/// </summary>
public sealed class NamedObjectCache(Action<SceneObject> release, int capacity)
{
    const int TrimCleanup = 1;
    const int ClearCleanup = 10;

    readonly Dictionary<string, List<SceneObject>> objects = new(StringComparer.Ordinal);

    public int TotalCount => objects.Values.Sum(static named => named.Count);

    /// <summary>False for an object that is there already, and for none.</summary>
    public bool Put(string name, SceneObject? target)
    {
        if (string.IsNullOrEmpty(name) || target == null)
            return false;
        if (!objects.TryGetValue(name, out var named))
            objects.Add(name, named = []);
        if (named.Contains(target))
            return false;
        if (TotalCount >= capacity)
            TrimAll();
        named.Add(target);
        return true;
    }

    /// <summary>The oldest object of a name; null when there is none.</summary>
    public SceneObject? Take(string name)
    {
        if (objects.GetValueOrDefault(name) is not { Count: > 0 } named)
            return null;
        var oldest = named[0];
        named.RemoveAt(0);
        return oldest;
    }

    /// <summary>Names with one or two objects keep them.</summary>
    public void TrimAll()
    {
        foreach (var named in objects.Values)
            Release(named, named.Count / 3, TrimCleanup);
    }

    public void Clear()
    {
        foreach (var named in objects.Values)
            Release(named, named.Count, ClearCleanup);
        objects.Clear();
    }

    void Release(List<SceneObject> named, int count, int cleanup)
    {
        if (count == 0)
            return;
        named[..count].ForEach(release);
        named.RemoveRange(0, count);
        MemoryPolicy.RequestCleanup(cleanup);
    }
}
