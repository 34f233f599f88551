using Kelmo.Engine;

namespace Kelmo;

/// <summary>The objects of one kind that a rich text has made. Each build takes them in the same order.</summary>
sealed class RichTextPool<T>(Func<T> make)
    where T : RichTextPoolEntry
{
    readonly List<T> entries = [];
    int used;

    public IReadOnlyList<T> Entries => entries;

    public void Begin() => used = 0;

    public T Take()
    {
        while (used < entries.Count && entries[used].SceneObject == null)
            entries.RemoveAt(used);
        if (used == entries.Count)
            entries.Add(make());
        var entry = entries[used++];
        entry.InUse = true;
        entry.SceneObject!.SetActive(true);
        return entry;
    }

    /// <summary>Hides what was not taken since the beginning.</summary>
    public void End()
    {
        for (var i = used; i < entries.Count; i++)
        {
            entries[i].InUse = false;
            entries[i].SceneObject.OrNull()?.SetActive(false);
        }
    }
}
