namespace Kelmo.Engine;

/// <summary>
/// Scene objects by tag: the main camera is looked up this way in every frame. Weakly, for templates go when nobody uses them.
/// </summary>
internal sealed class TagIndex
{
    readonly Dictionary<string, List<WeakReference<SceneObject>>> tagged = new(StringComparer.Ordinal);

    public void Move(SceneObject target, string from, string to)
    {
        if (from.Length > 0)
            Remove(tagged[from], target);
        if (to.Length == 0)
            return;
        if (!tagged.TryGetValue(to, out var objects))
            tagged[to] = objects = [];

        // A list does not grow for those that are gone.
        if (objects.Count == objects.Capacity)
            objects.RemoveAll(static reference => !reference.TryGetTarget(out _));
        objects.Add(new WeakReference<SceneObject>(target));
    }

    public SceneObject? First(string tag)
    {
        if (tagged.TryGetValue(tag, out var objects))
            foreach (var reference in objects)
                if (reference.TryGetTarget(out var target) && target.Active)
                    return target;
        return null;
    }

    public SceneObject[] All(string tag)
    {
        var found = new List<SceneObject>();
        foreach (var reference in tagged.GetValueOrDefault(tag) ?? [])
            if (reference.TryGetTarget(out var target) && target.Active)
                found.Add(target);
        return [.. found];
    }

    /// <summary>From the end, like whoever ends a scene.</summary>
    static void Remove(List<WeakReference<SceneObject>> objects, SceneObject target)
    {
        for (var i = objects.Count - 1; i >= 0; i--)
        {
            if (!objects[i].TryGetTarget(out var known) || !ReferenceEquals(known, target))
                continue;
            objects.RemoveAt(i);
            return;
        }
    }
}
