/*
 * Get pops the most recently released object, or makes and counts a new one, then runs onGet.
 * Release runs onRelease, then pushes the object back.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A stack of objects for reuse within one piece of work.</summary>
public sealed class UIObjectPool<T>(Action<T>? onGet, Action<T>? onRelease) where T : class, new()
{
    readonly Stack<T> idle = [];

    public int CreatedCount { get; set; }

    public int IdleCount => idle.Count;

    public int ActiveCount => CreatedCount - IdleCount;

    public T Get()
    {
        if (!idle.TryPop(out var item))
        {
            item = new T();
            CreatedCount++;
        }

        onGet?.Invoke(item);
        return item;
    }

    public void Release(T item)
    {
        if (idle.TryPeek(out var last) && ReferenceEquals(last, item))
        {
            EngineLog.Write("An object was given back to its pool twice.", LogKind.Error);
            return;
        }

        // Runs before the push, so a Get made inside onRelease cannot hand out this same item.
        onRelease?.Invoke(item);
        idle.Push(item);
    }
}
