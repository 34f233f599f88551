namespace Kelmo;

public partial class SceneEntity
{
    readonly List<EntityPart> parts = [];

    /// <summary>The entity's part of that kind, made when there is none yet.</summary>
    internal T Use<T>() where T : EntityPart, new()
    {
        if (Find<T>() is { } present)
            return present;
        var made = new T();
        made.Join(this);
        parts.Add(made);
        if (!Model.IsEmpty)
            made.OnModelShown();
        return made;
    }

    internal T? Find<T>() where T : EntityPart
    {
        for (var i = 0; i < parts.Count; i++)
            if (parts[i] is T found)
                return found;
        return null;
    }

    /// <summary>The youngest part first. Functions of scripts may add parts meanwhile, or end them all.</summary>
    internal void Tell<T>(Action<EntityPart, T> call, T value)
    {
        for (var i = parts.Count - 1; i >= 0; i--)
            if (i < parts.Count)
                call(parts[i], value);
    }

    internal void Tell(Action<EntityPart> call) => Tell(static (part, told) => told(part), call);

    void EndParts()
    {
        while (parts.Count > 0)
        {
            var last = parts[^1];
            parts.RemoveAt(parts.Count - 1);
            last.OnModelLeaves();
            last.OnEnd();
        }
    }
}
