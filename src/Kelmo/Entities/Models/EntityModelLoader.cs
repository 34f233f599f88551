/*
 * Start takes references to what the cache already has and orders bundles for the rest in one
 * batch. Finish then reads the bundles into the cache, puts the animation controller on the model
 * and hands the model to the template, together with the cache references. Urgent loads finish as
 * soon as the batch is there, others over two frames. Failure, by a failed batch, a missing model
 * or an exception, releases the references and ends in the template's OnFailed.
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
    /// Cache references that this loader must give back, unless OnLoaded passes them to the
    /// template, which releases them when it is destroyed.
    /// </summary>
    readonly List<ResKey> held = [];
    WWWLoader? modelBundle;
    WWWLoader? animationBundle;

    static ModelResourceManager Cache => ModelResourceManager.Current;

    public void Start()
    {
        var batch = BatchManager.Current.CreateBatch(OnLoaded, (_, path) => OnFetched(path), urgent);
        batch.Name = "Model " + template.Name;
        if (!Hold(modelKey))
            modelBundle = Add(batch, template.Name, loadsAll: false);

        // The model finds its animations in their bundle, also when they are in the cache.
        if (template.Animations.Length > 0 && (!Hold(animationKey) || modelBundle != null))
            animationBundle = Add(batch, template.Animations, loadsAll: !held.Contains(animationKey));
        if (batch.LoaderCount > 0)
        {
            batch.Seal();
            return;
        }

        // Nothing has to be fetched, so the template may be ready or have failed before Start
        // returns. Join therefore sets its state to Loading beforehand.
        LoadBatch.Release(batch);
        Try(Finish);
    }

    WWWLoader? Add(LoadBatch batch, string bundle, bool loadsAll)
    {
        var path = ClientPaths.ResourceUrl(bundle + PackageLayout.BundleExtension);
        var priority = urgent ? DownloadPriority.DownloadPRI_High : DownloadPriority.DownloadPRI_Common;
        return BatchManager.Current.AddToBatch(batch, path, priority, loadAllAssets: loadsAll)?.Loader;
    }

    void OnFetched(string path)
    {
        ClientLog.Info("{0} has to be downloaded first.", path);
        template.OnFetched();
    }

    void OnLoaded(LoadBatch batch)
    {
        if (!LoadBatch.CheckSucceeded(batch))
            Fail();
        else if (urgent)
            Try(Finish);
        else
            ClientRoutines.Start(FinishSlowly(batch));
    }

    /// <summary>Many models that arrive together do not stop one frame.</summary>
    IEnumerator FinishSlowly(LoadBatch batch)
    {
        // Held across the pause, because Finish still reads the animations from the batch's
        // bundle.
        using var held = batch.Hold();
        if (!Try(ReadModel))
            yield break;
        yield return null;
        Try(Finish);
    }

    void Finish()
    {
        // The new loader looks everything up again. The template hears nothing of this and stays
        // in Loading, so its waiters keep their places.
        if (IsOutdated())
        {
            LetGo();
            new EntityModelLoader(template, kind, urgent).Start();
            return;
        }

        // After FinishSlowly the model is already held, and this returns at once.
        ReadModel();
        ReadAnimations();
        if (Cache.GetObject(template.Name) is not SceneObject model)
        {
            ClientLog.Error("The bundle {0} holds no model of its name.", template.Name);
            Fail();
            return;
        }

        var controller = Cache.GetAssets(template.Animations)?.OfType<Controller>().FirstOrDefault();
        if (controller != null)
        {
            // This changes the cached model itself, and has to come before OnLoaded, which makes
            // the template's copy from it.
            var present = model.FindComponentBelow<Animator>(inactive: true);
            (present == null ? model.AddComponent<Animator>() : present).Controller = controller;
        }

        template.OnLoaded(model, held);
    }

    /// <summary>An update has replaced something while the rest was on its way.</summary>
    bool IsOutdated() => modelBundle is { IsCurrent: false } || animationBundle is { IsCurrent: false }
        || held.Exists(static key => Cache.GetEntry(key.resType, key.resName) == null);

    void ReadModel()
    {
        if (Hold(modelKey))
            return;
        // Cached animations are given to their bundle before the model is loaded, as the model
        // looks for them there.
        animationBundle?.Bundle?.Adopt(Cache.GetAssets(template.Animations) ?? []);
        var model = modelBundle?.LoadAsset(Path.GetFileName(template.Name), typeof(SceneObject)) as SceneObject;
        Cache.AddAsset(model, ModelResourceType.ObjectType, template.Name, kind);
        Hold(modelKey);
    }

    void ReadAnimations()
    {
        if (animationBundle?.LoadAllAssets()?.OfType<EngineObject>().ToArray() is not { Length: > 0 } assets)
            return;
        Cache.AddAssets(assets, ModelResourceType.AnimationType, template.Animations, kind);
        Hold(animationKey);
    }

    /// <summary>The cache lets go of what nobody holds while the rest is on its way. False for what it lacks.</summary>
    bool Hold(ResKey key)
    {
        // A key is counted once however often it is asked for, so LetGo releases exactly what was
        // added.
        if (held.Contains(key))
            return true;
        if (Cache.GetEntry(key.resType, key.resName) == null || !Cache.AddRef(key))
            return false;
        held.Add(key);
        return true;
    }

    void LetGo()
    {
        held.ForEach(Cache.ReleaseRef);
        held.Clear();
    }

    void Fail()
    {
        LetGo();
        template.OnFailed();
    }

    /// <summary>
    /// False means that Fail has already run, so callers only stop. True means just that nothing
    /// was thrown: Finish may have called Fail itself.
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
            Fail();
            return false;
        }
    }
}
