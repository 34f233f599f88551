namespace Kelmo;

/// <summary>
/// Bundles that are wanted together. Whoever made the batch adds them, seals it, and is called once when all are loaded
/// or have failed. The bundles go when that call ends, unless somebody <see cref="Hold">holds</see> the batch.
/// </summary>
public sealed class LoadBatch
{
    readonly BatchManager manager;
    readonly List<LoaderHandle> handles = [];
    readonly bool isImmediate;
    Action<LoadBatch>? completed;
    Action<LoadBatch, string>? notFound;
    bool isSealed;
    bool isOver;

    internal LoadBatch(
        BatchManager manager, Action<LoadBatch>? completed, Action<LoadBatch, string>? notFound, bool isImmediate)
    {
        this.manager = manager;
        this.completed = completed;
        this.notFound = notFound;
        this.isImmediate = isImmediate;
    }

    /// <summary>For the log.</summary>
    public string Name { get; set; } = "batch";

    public int RefCount { get; private set; } = 1;

    /// <summary>Whatever the owner wants to find again.</summary>
    public List<object?> UserObjects { get; } = [];

    /// <summary>In the order in which the bundles were added.</summary>
    public IReadOnlyList<LoaderHandle> Handles => handles;

    public int LoaderCount => handles.Count;

    public bool AllLoaded => isSealed && handles.TrueForAll(static handle => handle.IsLoaded);

    public bool AnyFailed => handles.Exists(static handle => handle.HasError);

    public bool IsSucceeded => AllLoaded && !AnyFailed;

    /// <summary>For the owner, when it is called: true when every bundle is there.</summary>
    public static bool CheckSucceeded(LoadBatch? batch)
    {
        if (batch is { LoaderCount: > 0, IsSucceeded: true })
            return true;
        ClientLog.Warning("{0}: not everything could be loaded", batch?.Name);
        return false;
    }

    /// <summary>Lets the bundles go, loaded or not; the owner is not called any more.</summary>
    public static void Release(LoadBatch? batch)
    {
        if (batch == null)
            return;
        (batch.RefCount, batch.isOver) = (0, true);
        batch.manager.ReleaseBatch(batch);
    }

    /// <summary>Keeps the bundles until this hold is disposed.</summary>
    public IDisposable Hold()
    {
        RefCount++;
        return new BatchHold(this);
    }

    /// <summary>No more bundles follow.</summary>
    public void Seal()
    {
        isSealed = true;
        CheckComplete();
    }

    /// <summary>Opens the batch again: more bundles may follow, up to another <see cref="Seal"/>.</summary>
    public void SetCompleteCallback(Action<LoadBatch>? callback)
    {
        if (isOver)
            RefCount++;
        (completed, isSealed, isOver) = (callback, false, false);
    }

    public LoaderHandle? FindHandle(string path) => handles.Find(handle => handle.Loader.Path == path);

    internal LoaderHandle Add(WWWLoader loader, Action<LoaderHandle>? callback)
    {
        var handle = loader.Join(this, callback);
        handles.Add(handle);
        CheckComplete();
        return handle;
    }

    /// <summary>Tells the owner of the first bundle only.</summary>
    internal void OnNotFound(string path)
    {
        var told = notFound;
        notFound = null;
        told?.Invoke(this, path);
    }

    internal void CheckComplete()
    {
        if (isOver || !AllLoaded)
            return;
        if (isImmediate && manager.IsRunning())
            Complete();
        else
            manager.QueueCompletion(this);
    }

    /// <summary>A batch whose owner fails is not held any longer.</summary>
    internal void Complete()
    {
        if (isOver || !AllLoaded)
            return;
        isOver = true;
        manager.ReleaseBatch(this);
        try
        {
            completed?.Invoke(this);
            RefCount--;
        }
        catch (Exception exception)
        {
            ClientLog.Error("{0}: {1}", Name, exception);
            RefCount = 0;
        }
    }

    internal void LetGo()
    {
        foreach (var handle in handles)
            handle.Loader.RefCount--;
        handles.Clear();
    }

    sealed class BatchHold(LoadBatch batch) : IDisposable
    {
        bool isOver;

        public void Dispose()
        {
            if (!isOver)
                batch.RefCount--;
            isOver = true;
        }
    }
}
