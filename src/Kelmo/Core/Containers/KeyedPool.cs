namespace Kelmo;

/// <summary>
/// Keeps objects for reuse. A handed-out object comes back by its key, which is its hash code. When more objects are
/// idle than the shrink point allows, the pool lets go of some, down to half that point or to its initial count.
/// </summary>
public abstract class KeyedPool<T> : IPoolFigures where T : class
{
    readonly Dictionary<int, T> objects = [];
    readonly Stack<int> idle = [];

    // Clearing an object may call scripts that ask for another one, which must not be this one yet, or clear the pool.
    readonly List<int> returning = new(4);

    protected bool IsInitialised { get; private set; }

    public abstract string PoolTypeName { get; }

    public int InitCount { get; private set; }

    public int ShrinkPoint { get; private set; }

    public int TotalObjCount => objects.Count;

    public int IdleObjCount => idle.Count;

    public bool NeedsShrink => IdleObjCount > ShrinkPoint;

    /// <summary>An idle object or a new one; null when none could be made.</summary>
    public virtual T? Get()
    {
        while (idle.TryPop(out var key))
        {
            // An engine object that was destroyed while idle equals null.
            if (objects.TryGetValue(key, out var found) && !found.Equals(null))
                return found;
            objects.Remove(key);
        }

        return CreateObject();
    }

    public virtual void Release(int key)
    {
        if (idle.Contains(key) || returning.Contains(key))
        {
            OnReleasedTwice(key);
            return;
        }

        if (!objects.TryGetValue(key, out var released))
            return;
        returning.Add(key);
        try
        {
            (released as IPoolable)?.ResetForPool();
            OnReleased(released);
        }
        finally
        {
            returning.Remove(key);
            if (objects.ContainsKey(key))
                idle.Push(key);
        }

        if (NeedsShrink)
            Shrink();
    }

    /// <summary>Destroys every object, handed out or not.</summary>
    public void Clear()
    {
        foreach (var key in objects.Keys.ToArray())
            DestroyObject(key);
        objects.Clear();
        idle.Clear();
    }

    /// <summary>Lets go of every idle object.</summary>
    public void ForceShrinkMin()
    {
        while (idle.TryPop(out var key))
            DestroyObject(key);
    }

    public T? Find(int key) => objects.GetValueOrDefault(key);

    /// <summary>The object is as good as destroyed; whatever else it needs for that follows here.</summary>
    protected virtual void OnDestroyed(T destroyed)
    {
    }

    protected virtual void OnReleased(T released)
    {
    }

    protected virtual void OnReleasedTwice(int key)
    {
    }

    protected virtual void OnShrunk()
    {
    }

    /// <summary>Null when construction fails.</summary>
    protected abstract T? Make();

    /// <summary>Sets the pool up and makes its first objects, once.</summary>
    protected void Start(int initCount, int shrinkPoint)
    {
        IsInitialised = true;
        InitCount = Math.Max(initCount, 1);
        ShrinkPoint = Math.Max(shrinkPoint, 1);
        for (var i = 0; i < InitCount; i++)
        {
            if (CreateObject() is { } created)
                idle.Push(created.GetHashCode());
        }
    }

    /// <summary>The new object counts as handed out.</summary>
    T? CreateObject()
    {
        // Two live objects may bear one hash code; a type whose objects all do so cannot be pooled.
        for (var attempt = 0; attempt < 100; attempt++)
        {
            var created = Make();
            if (created == null || objects.TryAdd(created.GetHashCode(), created))
                return created;
            ClientLog.Warning("Pool of {0}: a new object has the key of another one.", PoolTypeName);
        }

        return null;
    }

    void DestroyObject(int key)
    {
        if (!objects.Remove(key, out var destroyed))
            return;
        (destroyed as IDisposable)?.Dispose();
        OnDestroyed(destroyed);
    }

    void Shrink()
    {
        while (idle.TryPop(out var key))
        {
            DestroyObject(key);
            if (IdleObjCount < ShrinkPoint / 2 || TotalObjCount <= InitCount)
                break;
        }

        OnShrunk();
    }
}
