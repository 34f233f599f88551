using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Loads bundles, each once for all who want it, a few at a time and by priority. What follows from that (calling the
/// owners, letting go, unloading) is spread over frames.
/// </summary>
public sealed class BatchManager : ScriptComponent
{
    const int MaxRunning = 6;
    const int UnloadsPerFrame = 2;

    readonly Dictionary<string, WWWLoader> loaders = new(StringComparer.Ordinal);

    /// <summary>Their files have given way to others; who holds them keeps them.</summary>
    readonly List<WWWLoader> outdated = [];

    readonly List<WWWLoader> waiting = [];
    readonly HashSet<WWWLoader> running = [];
    readonly Queue<LoadBatch> completed = [];
    readonly List<LoadBatch> released = [];
    readonly List<string> unloaded = [];
    bool isStarting;
    bool isPaused;
    int resumeFrame;

    public static BatchManager Current => ClientParts.Component<BatchManager>();

    /// <summary>Bundles that are loaded or on their way.</summary>
    internal int LoaderCount => loaders.Count + outdated.Count;

    internal int RunningCount => running.Count;

    /// <param name="completed">Called once, when all bundles are loaded or have failed.</param>
    /// <param name="notFound">Hears of the first bundle that has to be downloaded.</param>
    /// <param name="immediate">Calls the owner when the last bundle is there instead of in its turn.</param>
    public LoadBatch CreateBatch(
        Action<LoadBatch>? completed, Action<LoadBatch, string>? notFound = null, bool immediate = false) =>
        new(this, completed, notFound, immediate);

    /// <summary>
    /// Wants a bundle for a batch. Priority and the wish to read all assets ahead count for whoever asks first. Null
    /// for a path that the batch has tried already.
    /// </summary>
    public LoaderHandle? AddToBatch(
        LoadBatch? batch, string path, DownloadPriority priority, Action<LoaderHandle>? callback = null,
        bool loadAllAssets = false)
    {
        if (batch == null || string.IsNullOrEmpty(path))
            return null;
        if (loaders.TryGetValue(path, out var loader))
        {
            if (loader.IsCurrent)
                return batch.Add(loader, callback);
            loaders.Remove(path);
            outdated.Add(loader);
        }
        else if (batch.FindHandle(path) != null)
            return null;
        loader = new WWWLoader(this, path, priority, loadAllAssets);
        loaders.Add(path, loader);
        var handle = batch.Add(loader, callback);

        // At once, also for an owner who is called while others start: what loads within the call is there after it.
        if (running.Count < MaxRunning)
            Start(loader);
        else
            waiting.Add(loader);
        return handle;
    }

    /// <summary>Once a frame, late.</summary>
    public void Update()
    {
        var index = released.FindIndex(static batch => batch.RefCount <= 0);
        if (index >= 0)
        {
            released[index].LetGo();
            released.RemoveAt(index);
        }

        if (IsRunning())
            UnloadUnused();
        for (var i = 0; i < GameDefines.Current.BatchCompletionsPerFrame && completed.TryDequeue(out var batch); i++)
            batch.Complete();
    }

    /// <summary>False while the program is paused, and in the first frame after that.</summary>
    public bool IsRunning()
    {
        if (isPaused && GameClock.FrameCount > resumeFrame + 1)
            isPaused = false;
        return !isPaused;
    }

    internal void ReleaseBatch(LoadBatch batch)
    {
        if (!released.Contains(batch))
            released.Add(batch);
    }

    internal void QueueCompletion(LoadBatch batch)
    {
        if (!completed.Contains(batch))
            completed.Enqueue(batch);
    }

    /// <summary>In its turn: its file has come, or has to be downloaded after all.</summary>
    internal void StartAgain(WWWLoader loader)
    {
        running.Remove(loader);
        waiting.Add(loader);
        StartWaiting();
    }

    /// <summary>A bundle that failed is tried again by whoever asks next.</summary>
    internal void OnLoaderFinished(WWWLoader loader)
    {
        running.Remove(loader);
        if (loader.Bundle == null && loaders.GetValueOrDefault(loader.Path) == loader)
            loaders.Remove(loader.Path);
        StartWaiting();
    }

    protected override void OnPause(bool paused)
    {
        ClientLog.Info("Bundles paused: {0}", paused);
        isPaused = true;
        resumeFrame = paused ? int.MaxValue - 1 : GameClock.FrameCount;
    }

    /// <summary>A bundle that has to be downloaded first takes no place.</summary>
    void Start(WWWLoader loader)
    {
        running.Add(loader);
        if (!loader.Start())
            running.Remove(loader);
    }

    void StartWaiting()
    {
        // A bundle that loads within the call ends here again.
        if (isStarting)
            return;
        isStarting = true;
        try
        {
            while (running.Count < MaxRunning && waiting.MinBy(static loader => loader.Priority) is { } next)
            {
                waiting.Remove(next);
                Start(next);
            }
        }
        finally
        {
            isStarting = false;
        }
    }

    void UnloadUnused()
    {
        var budget = SceneSwitch.IsRunning ? int.MaxValue : UnloadsPerFrame;
        for (var i = outdated.Count - 1; i >= 0; i--)
            if (TryUnload(outdated[i]))
                outdated.RemoveAt(i);
        foreach (var (path, loader) in loaders)
        {
            if (!TryUnload(loader))
                continue;
            unloaded.Add(path);
            if (unloaded.Count >= budget)
                break;
        }

        if (unloaded.Count == 0)
            return;
        foreach (var path in unloaded)
            loaders.Remove(path);
        unloaded.Clear();
        MemoryPolicy.RequestCleanup(1);
    }

    /// <summary>False while somebody holds the bundle, or waits for it.</summary>
    bool TryUnload(WWWLoader loader)
    {
        if (loader.RefCount > 0 || !(loader.IsFinished || waiting.Remove(loader)))
            return false;
        loader.Unload();
        return true;
    }
}
