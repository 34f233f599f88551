using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Keeps the assets of models between the entities that use them, and lets go of those that nobody has used for a
/// while.
/// </summary>
public sealed partial class ModelResourceManager : Singleton<ModelResourceManager>
{
    const float SweepInterval = 5;

    readonly Dictionary<ResKey, ModelCacheEntry> entries = [];
    readonly List<ResKey> removed = [];
    readonly float idleTime = GameDefines.Current.ModelCacheIdleTime;
    float sinceSweep;
    bool hasMore;

    public IReadOnlyDictionary<ResKey, ModelCacheEntry> Entries => entries;

    /// <summary>The root object of a model; null when it is not here.</summary>
    public EngineObject? GetObject(string name) => GetEntry(ModelResourceType.ObjectType, name)?.Asset;

    /// <summary>All assets of an animation bundle; null when they are not here.</summary>
    public EngineObject[]? GetAssets(string name) => GetEntry(ModelResourceType.AnimationType, name)?.Assets;

    public Mesh? GetMesh(string name) => GetEntry(ModelResourceType.MeshType, name)?.Asset as Mesh;

    /// <summary>An active copy of a parked object; null when there is none.</summary>
    public SceneObject? InstantiateCachedObject(string name)
    {
        if (GetEntry(ModelResourceType.NodeAssetType, name)?.Asset is not SceneObject parked)
            return null;
        var copy = (SceneObject)EngineObject.Copy(parked);
        copy.SetActive(true);
        return copy;
    }

    public ModelCacheEntry? GetEntry(ModelResourceType type, string name) =>
        entries.GetValueOrDefault(new ResKey(type, name)) is { IsCurrent: true } entry ? entry : null;

    /// <summary>The first asset of a name stays. Nobody holds a new one yet.</summary>
    public void AddAsset(EngineObject? asset, ModelResourceType type, string name, EntityKind kind)
    {
        if (asset == null || string.IsNullOrEmpty(name))
            return;
        var isNew = TryAdd(new ResKey(type, name), new([asset], KeepTime(kind, type)));
        if (!isNew || type != ModelResourceType.NodeAssetType)
            return;
        asset.Name = name;
        ObjectParkingRoots.Current.ParkCachedObject((SceneObject)asset);
    }

    /// <summary>The first assets of a name stay.</summary>
    public ModelCacheEntry AddAssets(EngineObject[] assets, ModelResourceType type, string name, EntityKind kind)
    {
        TryAdd(new ResKey(type, name), new(assets, KeepTime(kind, type)));
        return GetEntry(type, name)!;
    }

    /// <summary>Who holds assets of an earlier file keeps them, and lets go of them under the same key.</summary>
    bool TryAdd(ResKey key, ModelCacheEntry entry)
    {
        var known = entries.GetValueOrDefault(key);
        if (known is { IsCurrent: true })
            return false;
        entry.RefCount = known?.RefCount ?? 0;
        entries[key] = entry;
        if (known is { RefCount: <= 0 })
            Destroy(key.resType, known);
        return true;
    }

    /// <summary>False, after a warning, when there is no such entry: it must not be released either.</summary>
    public bool AddRef(ResKey key)
    {
        if (entries.TryGetValue(key, out var entry))
            entry.RefCount++;
        else
            ClientLog.Warning("The model cache has no {0} {1}.", key.resType, key.resName);
        return entry != null;
    }

    public void ReleaseRef(ResKey key)
    {
        if (!entries.TryGetValue(key, out var entry) || --entry.RefCount > 0)
            return;
        entry.RefCount = 0;
        entry.ReleaseTime = GameClock.RealTime;
    }

    /// <summary>
    /// Once a frame: every few seconds one unused entry goes, and as long as there are more, one a frame.
    /// </summary>
    public void Tick()
    {
        sinceSweep += GameClock.FrameTime;
        if (!hasMore && sinceSweep < SweepInterval)
            return;
        sinceSweep = 0;
        var key = entries.FirstOrDefault(entry => IsUnused(entry.Value, idleTime)).Key;
        hasMore = entries.Remove(key, out var unused);
        if (unused != null)
            Destroy(key.resType, unused);
    }

    /// <summary>Whatever nobody holds, however lately it was used.</summary>
    public void UnloadAllUnused()
    {
        foreach (var (key, entry) in entries)
        {
            if (entry.RefCount > 0)
                continue;
            Destroy(key.resType, entry);
            removed.Add(key);
        }

        ForgetRemoved();
    }

    /// <summary>For a change of scene: unused entries count as idle for longer.</summary>
    public void AgeIdleEntries()
    {
        foreach (var entry in entries.Values)
        {
            if (entry.RefCount <= 0)
                entry.ReleaseTime -= GameDefines.Current.ModelCacheSceneChangeAge;
        }
    }

    /// <summary>
    /// For a change of scene: forgets idle models; their memory goes when assets without users are freed.
    /// </summary>
    public void UnloadExpiredObjects()
    {
        foreach (var (key, entry) in entries)
        {
            if (key.resType == ModelResourceType.ObjectType && IsUnused(entry, idleTime + entry.KeepTime))
                removed.Add(key);
        }

        ForgetRemoved();
    }

    static bool IsUnused(ModelCacheEntry entry, float seconds) =>
        entry.RefCount <= 0 && GameClock.RealTime - entry.ReleaseTime >= seconds;

    static void Destroy(ModelResourceType type, ModelCacheEntry entry)
    {
        if (type == ModelResourceType.MeshType)
            return;
        foreach (var asset in entry.Assets)
            EngineObject.DestroyNow(asset, assets: true);
    }

    static float KeepTime(EntityKind kind, ModelResourceType type) => type == ModelResourceType.TextureType
        ? -GameDefines.Current.ModelCacheIdleTime
        : kind switch
        {
            EntityKind.MainRole => GameDefines.Current.ModelKeepTimeMainRole,
            EntityKind.OtherRole => GameDefines.Current.ModelKeepTimeOtherRole,
            EntityKind.Mount or EntityKind.FlyingSword => GameDefines.Current.ModelKeepTimeMount,
            EntityKind.Pet => GameDefines.Current.ModelKeepTimePet,
            EntityKind.Wing => GameDefines.Current.ModelKeepTimeWing,
            _ => 0,
        };

    void ForgetRemoved()
    {
        foreach (var key in removed)
            entries.Remove(key);
        removed.Clear();
    }
}
