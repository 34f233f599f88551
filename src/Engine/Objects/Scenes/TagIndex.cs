namespace Kelmo.Engine;

/// <summary>Scene objects by tag: the main camera is looked up this way in every frame.</summary>
internal sealed class TagIndex
{
    readonly Dictionary<string, List<SceneObject>> tagged = new(StringComparer.Ordinal);

    public void Move(SceneObject target, string from, string to)
    {
        if (from.Length > 0)
            tagged[from].Remove(target);
        if (to.Length == 0)
            return;
        if (!tagged.TryGetValue(to, out var objects))
            tagged[to] = objects = [];
        objects.Add(target);
    }

    public SceneObject? First(string tag)
    {
        if (tagged.TryGetValue(tag, out var objects))
            foreach (var target in objects)
                if (target.Active)
                    return target;
        return null;
    }

    public SceneObject[] All(string tag) =>
        tagged.TryGetValue(tag, out var objects) ? [.. objects.Where(static target => target.Active)] : [];
}
