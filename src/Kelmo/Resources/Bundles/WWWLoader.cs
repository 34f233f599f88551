using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// One bundle, loaded once for all batches that want it and kept while anybody holds it. One that is missing or
/// outdated is downloaded first when that is allowed.
/// </summary>
public sealed class WWWLoader
{
    readonly BatchManager manager;
    readonly List<LoadBatch> batches = [];
    readonly List<Action<LoaderHandle>> callbacks = [];
    readonly bool readsAllAssets;
    object[]? allAssets;

    /// <summary>
    /// Not twice: an update may have brought another file than the manifest in force lists, and the server's may be damaged, too.
    /// </summary>
    bool wasRequested;

    /// <summary>Known when loading has failed.</summary>
    bool isDamaged;

    internal WWWLoader(BatchManager manager, string path, DownloadPriority priority, bool readsAllAssets)
    {
        this.manager = manager;
        this.readsAllAssets = readsAllAssets;
        Path = path;
        Priority = priority > DownloadPriority.DownloadPRI_Low ? DownloadPriority.DownloadPRI_Low : priority;
    }

    public string Path { get; }

    public DownloadPriority Priority { get; }

    /// <summary>How many hold the bundle: each batch once, and whoever raises it. At 0 it is unloaded soon.</summary>
    public int RefCount { get; set; }

    /// <summary>Whatever the users want to find again.</summary>
    public List<object?> UserObjects { get; } = [];

    /// <summary>Null until it is loaded, and for ever when that failed.</summary>
    public Bundle? Bundle { get; private set; }

    public bool IsFinished { get; private set; }

    /// <summary>Null until it begins to load.</summary>
    internal ResourceOrigin? Origin { get; private set; }

    /// <summary>False once there is another file in its place, or in that of a bundle that it needs.</summary>
    internal bool IsCurrent => Origin is not { IsCurrent: false };

    bool MustBeDownloaded =>
        !wasRequested && (isDamaged || ClientConfig.OnDemandDownload.Value) && ResourceIndexManager.Current.LacksFile(Path);

    /// <summary>Null when there is none of that name.</summary>
    public object? LoadAsset(string name, Type? type = null) => Bundle?.Load(name, type);

    /// <summary>Null without a bundle.</summary>
    public object[]? LoadAllAssets() => allAssets ??= Bundle?.LoadAll();

    /// <summary>A copy of the main asset under its own name; null when there is none.</summary>
    public EngineObject? InstantiateMainAsset()
    {
        if (Bundle?.LoadMain() is not EngineObject asset)
            return null;
        var copy = EngineObject.Copy(asset);
        copy.Name = asset.Name;
        return copy;
    }

    /// <summary>The callback runs at once when the loading is over.</summary>
    internal LoaderHandle Join(LoadBatch batch, Action<LoaderHandle>? callback)
    {
        RefCount++;
        var handle = new LoaderHandle(this);
        if (IsFinished)
        {
            callback?.Invoke(handle);
            return handle;
        }

        batches.Add(batch);
        if (callback != null)
            callbacks.Add(callback);
        return handle;
    }

    /// <summary>False when the file has to be downloaded first; the manager hears when it is there.</summary>
    internal bool Start()
    {
        if (MustBeDownloaded)
        {
            wasRequested = true;
            foreach (var batch in batches)
                batch.OnNotFound(Path);
            DownloadManager.Current.RequestDownload(Path, Priority, OnDownloaded);
            return false;
        }

        var index = ResourceIndexManager.Current;
        SharedBundles.Current.Refresh();
        Origin = BundleNeeds.Current.OriginOf(Path);
        if (LoadsAtOnce())
            Finish(BundleFile.Open(index.Locate(Path), Origin));
        else
            ClientRoutines.StartTimed(Load(index.Locate(Path), Origin));
        return true;
    }

    /// <summary>What was taken from the bundle lives on.</summary>
    internal void Unload()
    {
        Bundle?.Unload(false);
        allAssets = null;
    }

    bool LoadsAtOnce() => ResourceCipherConfig.Current.BundlesEncrypted
        || Priority == DownloadPriority.DownloadPRI_Superlative_Sync
        || (Priority == DownloadPriority.DownloadPRI_Layout && !SceneSwitch.IsRunning);

    void OnDownloaded(DownloadTask task)
    {
        if (task.Result == DownloadResult.SUCCESS)
        {
            manager.StartAgain(this);
            return;
        }

        ClientLog.Info("The bundle {0} could not be downloaded: {1}", Path, task.Result);
        Finish(null);
    }

    IEnumerator Load(ResourceLocation location, ResourceOrigin origin)
    {
        var request = BundleFile.OpenAsync(location, origin);
        yield return request;
        // A masked bundle is none until it is read as a whole.
        var bundle = request?.Bundle ?? BundleFile.Open(location, origin);
        if (readsAllAssets && bundle != null)
        {
            var assets = bundle.LoadAllAsync();
            yield return assets;
            allAssets = assets.Assets;
        }

        Finish(bundle);
    }

    void Finish(Bundle? bundle)
    {
        isDamaged = bundle == null && ResourceIndexManager.Current.MustReplace(Path);
        if (bundle == null && MustBeDownloaded)
        {
            Origin = null;
            manager.StartAgain(this);
            return;
        }

        if (bundle == null)
            ClientLog.Error("There is no bundle {0}.", Path);
        (Bundle, IsFinished) = (bundle, true);
        manager.OnLoaderFinished(this);
        foreach (var callback in callbacks)
            Report(callback);
        foreach (var batch in batches)
            batch.CheckComplete();
    }

    void Report(Action<LoaderHandle> callback)
    {
        try
        {
            callback(new LoaderHandle(this));
        }
        catch (Exception exception)
        {
            ClientLog.Error("After loading {0}: {1}", Path, exception);
        }
    }
}
