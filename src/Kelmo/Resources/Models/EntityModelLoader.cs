/*
 * Start asks the cache for the model and, when the template names any, its animations, and puts a
 * bundle in a batch for each that is missing. With nothing to load it finishes at once; otherwise
 * OnLoaded takes over, directly for urgent work and through a coroutine spread over two frames for
 * the rest. Finish moves the assets from the bundles into the cache, joins model and controller,
 * and hands both to the template.
 */
using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Gets a model and its animations for a template, from the model cache or out of their bundles. Whatever goes wrong,
/// the template hears of it.
/// </summary>
sealed class EntityModelLoader(ModelTemplate template, EntityKind kind, bool urgent)
{
    readonly ResKey modelKey = new(ModelResourceType.ObjectType, template.Name);
    readonly ResKey animationKey = new(ModelResourceType.AnimationType, template.Animations);
    /// <summary>
    /// Null when the cache had the asset at the start or no loader was given; the reading steps
    /// then add nothing from a bundle.
    /// </summary>
    WWWLoader? modelBundle;
    WWWLoader? animationBundle;

    static ModelResourceManager Cache => ModelResourceManager.CurrentInstance;

    public void Start()
    {
        var batch = BatchManager.Instance.CreateBatch(OnLoaded, (_, path) => OnFetched(path), urgent);
        batch.Name = "Model " + template.Name;
        if (Cache.GetObject(template.Name) == null)
            modelBundle = Add(batch, template.Name, loadsAll: false);
        if (template.Animations.Length > 0 && Cache.GetAssets(template.Animations) == null)
            animationBundle = Add(batch, template.Animations, loadsAll: true);
        // An empty batch is released here and never sealed, so the template gets its answer before
        // Start returns.
        if (batch.LoaderCount > 0)
        {
            batch.Seal();
            return;
        }

        LoadBatch.Release(batch);
        Try(Finish);
    }

    WWWLoader? Add(LoadBatch batch, string bundle, bool loadsAll)
    {
        var path = ClientUtil.ResourceUrl(bundle + PackageLayout.BundleExtension);
        var priority = urgent ? DownloadPriority.DownloadPRI_High : DownloadPriority.DownloadPRI_Common;
        return BatchManager.Instance.AddToBatch(batch, path, priority, loadAllAssets: loadsAll)?.Loader;
    }

    void OnFetched(string path)
    {
        ClientLog.Info("{0} has to be downloaded first.", path);
        template.OnFetched();
    }

    void OnLoaded(LoadBatch batch)
    {
        if (!LoadBatch.CheckSucceeded(batch))
            template.OnFailed();
        else if (urgent)
            FinishWith(batch);
        else
            KelmoProxy.StartRoutine(FinishSlowly(batch));
    }

    /// <summary>Many models that arrive together do not stop one frame.</summary>
    IEnumerator FinishSlowly(LoadBatch batch)
    {
        // Try has already told the template of a failure, so only the batch's count is left to
        // lower.
        if (!Try(ReadModel))
        {
            batch.RefCount--;
            yield break;
        }

        yield return null;
        FinishWith(batch);
    }

    void FinishWith(LoadBatch batch)
    {
        Try(Finish);
        // Comes after Finish, which still reads from the batch's loaders, and runs even when
        // Finish threw, since Try catches that.
        batch.RefCount--;
    }

    void Finish()
    {
        // After FinishSlowly this finds the model cached and does nothing; on the other paths it
        // is the first read.
        ReadModel();
        ReadAnimations();
        if (Cache.GetObject(template.Name) is not SceneObject model)
        {
            ClientLog.Error("The bundle {0} holds no model of its name.", template.Name);
            template.OnFailed();
            return;
        }

        var controller = Cache.GetAssets(template.Animations)?.OfType<Controller>().FirstOrDefault();
        if (controller != null)
        {
            var present = model.FindComponentBelow<Animator>(inactive: true);
            (present == null ? model.AddComponent<Animator>() : present).Controller = controller;
        }

        // The animation key goes along only when a controller was found.
        template.OnLoaded(model, controller == null ? [modelKey] : [modelKey, animationKey]);
    }

    void ReadModel()
    {
        // The asset is looked up by the last part of the name: "a/b" asks the bundle for "b",
        // while the cache keeps "a/b".
        if (Cache.GetObject(template.Name) == null)
            Cache.AddAsset(
                modelBundle?.LoadAsset(Path.GetFileName(template.Name), typeof(SceneObject)) as SceneObject,
                ModelResourceType.ObjectType, template.Name, kind);
    }

    void ReadAnimations()
    {
        if (animationBundle?.LoadAllAssets()?.OfType<EngineObject>().ToArray() is { Length: > 0 } assets)
            Cache.AddAssets(assets, ModelResourceType.AnimationType, template.Animations, kind);
    }

    /// <summary>
    /// False only for an exception, including one from the template's own OnLoaded. A missing model
    /// makes Finish return normally, so that counts as true.
    /// </summary>
    bool Try(Action step)
    {
        try
        {
            step();
            return true;
        }
        catch (Exception exception)
        {
            ClientLog.Error("The model {0} cannot be made: {1}", template.Name, exception);
            template.OnFailed();
            return false;
        }
    }
}
