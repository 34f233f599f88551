/*
 * Start gets the needed bundles from the config and queues them as one batch; once that has
 * loaded, OnLoaded runs Prepare as a coroutine, which loads the parts first and the effect's
 * object last. The list of bundles and the handles of the batch share their indexes: 0 is the
 * effect's own bundle, the rest are its needs. An instance serves one load, since Start fills the
 * list that the later steps read.
 */
using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Loads the object of one effect with everything that it needs, a few assets a frame. Whatever happens, the end is told
/// once, with the object or with nothing.
/// </summary>
sealed class EffectLoad(string effect, bool isPersistent, EffectConfig config, EffectTextures textures, Action<SceneObject?> ended)
{
    const int AssetsPerFrame = 4;

    readonly List<string> bundles = [];

    public void Start(DownloadPriority priority)
    {
        if (!config.FindBundles(effect, bundles))
        {
            ClientLog.TellAuthor("There is no effect {0}.", effect);
            ended(null);
            return;
        }

        bundles.Insert(0, EffectConfig.Folder + effect);
        var batch = BatchManager.Current.CreateBatch(OnLoaded);
        batch.Name = effect;
        foreach (var bundle in bundles)
            BatchManager.Current.AddToBatch(batch, ClientPaths.ResourceUrl(bundle + PackageLayout.BundleExtension), priority);
        batch.Seal();
    }

    void OnLoaded(LoadBatch batch)
    {
        if (LoadBatch.CheckSucceeded(batch))
            ClientRoutines.Start(Prepare(batch));
        else
            ended(null);
    }

    IEnumerator Prepare(LoadBatch batch)
    {
        using var held = batch.Hold();
        SceneObject? loaded = null;
        try
        {
            // Nobody else holds the assets until the object refers to them.
            var assets = new List<object?>();
            for (var i = 1; i < bundles.Count; i++)
            {
                assets.Add(LoadPart(batch, i));
                // With nine parts it pauses after the fourth and the eighth; the ninth and the
                // object itself follow after the second pause.
                if (i % AssetsPerFrame == 0)
                    yield return null;
            }

            loaded = batch.Handles[0].Loader.LoadAsset(effect, typeof(SceneObject)) as SceneObject;
            if (loaded == null)
                ClientLog.Warning("The bundle of the effect {0} holds no object of that name.", effect);
            GC.KeepAlive(assets);
        }
        finally
        {
            // Reached also when loading an asset throws, then with null, so that whoever waits
            // still hears of the end.
            ended(loaded);
        }
    }

    object? LoadPart(LoadBatch batch, int index)
    {
        var asset = batch.Handles[index].Loader.LoadAsset(bundles[index]);
        if (asset is Texture)
            textures.Hold(bundles[index], batch.Handles[index].Loader, isPersistent);
        if (asset is Material material)
            SetTextures(material, batch, config.TexturesOf(bundles[index]));
        return asset;
    }

    /// <summary>A material may know its textures itself.</summary>
    void SetTextures(Material material, LoadBatch batch, Dictionary<string, string> names)
    {
        foreach (var (slot, property) in EffectTextures.Slots)
        {
            if (!names.TryGetValue(slot, out var name) || material.GetTexture(property) != null)
                continue;
            var index = bundles.IndexOf(name);
            // Index 0 is the effect's own bundle and -1 a name that the batch does not hold;
            // either way the slot stays as it is.
            if (index > 0 && batch.Handles[index].Loader.LoadAsset(name) is Texture texture)
                material.SetTexture(property, texture);
        }
    }
}
