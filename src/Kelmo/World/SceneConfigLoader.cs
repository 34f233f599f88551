using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Loads the configurations of scenes: terrain files, several of which may lie in one scene's bundle. A loaded one is kept
/// until it is dropped, or its file gives way to another one.
/// </summary>
internal static class SceneConfigLoader
{
    static readonly ClientValue<Dictionary<(string Scene, string Config), (ResourceOrigin Origin, TextAsset? Terrain)>> loaded =
        new(static () => []);

    static Dictionary<(string Scene, string Config), (ResourceOrigin Origin, TextAsset? Terrain)> Loaded => loaded.Value;

    /// <summary>Null inside when the bundle has no such file; false when the configuration is not loaded.</summary>
    public static bool TryGet(string scene, string config, out TextAsset? terrain)
    {
        var isLoaded = Loaded.TryGetValue((scene, config), out var known);
        terrain = known.Terrain;
        return isLoaded;
    }

    public static void Drop(string scene, string config) => Loaded.Remove((scene, config));

    public static void DropAll() => Loaded.Clear();

    /// <summary>
    /// Calls back once the configuration is there, for one that is kept within the call. Who does not want to wait any longer
    /// releases the batch; null when there is none.
    /// </summary>
    /// <param name="reading">Called before, when the bundle has to be read.</param>
    /// <param name="isUrgent">Calls back within the call unless the bundle has to be downloaded.</param>
    public static LoadBatch? Load(string scene, string config, Action done, Action? reading = null, bool isUrgent = false)
    {
        if (Loaded.TryGetValue((scene, config), out var known) && known.Origin.IsCurrent)
        {
            done();
            return null;
        }

        var batch = BatchManager.Current.CreateBatch(OnLoaded, immediate: isUrgent);
        batch.Name = $"Configuration {config} of scene {scene}";
        BatchManager.Current.AddToBatch(
            batch, ClientPaths.ResourceUrl(TerrainHelper.ConfigBundle(scene) + PackageLayout.BundleExtension),
            DownloadPriority.DownloadPRI_Superlative_Sync);
        batch.Seal();
        return batch;

        void OnLoaded(LoadBatch finished)
        {
            if (!LoadBatch.CheckSucceeded(finished))
            {
                TerrainHelper.Current.OnLoadFailed();
                return;
            }

            reading?.Invoke();
            var bundle = finished.Handles[0].Loader;
            Loaded[(scene, config)] = (bundle.Origin!, bundle.LoadAsset(config, typeof(TextAsset)) as TextAsset);
            done();
        }
    }
}
