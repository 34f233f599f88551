using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Loads scenes in two steps: first the scene's own bundle, and when everything else is on the device, the bundles that it
/// needs and the scene itself. Of two loads only the later one counts.
/// </summary>
public sealed class SceneBundleLoader
{
    const string ShaderBundle = "shaders";

    /// <summary>Marks parts that are drawn in great numbers anyway.</summary>
    const string InstancedTag = "Instanced";

    Bundle? shaders;
    LoadBatch? batch;
    IDisposable? held;
    string sceneName = "";
    Action? loaded;

    public static SceneBundleLoader Current => ClientParts.Of<SceneBundleLoader>();

    /// <summary>Makes the scenes' shaders known by their names and keeps their bundle open.</summary>
    public void LoadShaderBundle()
    {
        // Materials in use keep the old shaders.
        shaders?.Unload(false);
        shaders = BundleAssetHelper.LoadBundle(ShaderBundle + PackageLayout.BundleExtension);
        if (shaders != null)
            ShaderRegistry.Current.RegisterAll(shaders);
    }

    /// <summary>Direct and indirect ones; none when there is no manifest.</summary>
    public string[] GetDependencies(string scene) => BundleNeeds.Current.Of(TerrainHelper.SceneBundle(scene));

    /// <summary>The first step. The second callback belongs to the second one.</summary>
    public void LoadSceneBundle(string scene, Action bundleLoaded, Action sceneLoaded)
    {
        ClientLog.Info("Scene {0}: its bundle loads", scene);
        LoadBatch.Release(batch);
        (sceneName, loaded) = (scene, sceneLoaded);
        batch = BatchManager.Current.CreateBatch(
            finished =>
            {
                if (!LoadBatch.CheckSucceeded(finished))
                {
                    Fail("cannot be had");
                    return;
                }

                held = finished.Hold();
                bundleLoaded();
            },
            static (_, path) => ClientLog.Info("{0} has to be downloaded", path));
        batch.Name = "Scene " + scene;
        Add(TerrainHelper.SceneBundle(scene), DownloadPriority.DownloadPRI_Necessary);
        batch.Seal();
    }

    /// <summary>The second step, once after the first has ended well.</summary>
    public void LoadSceneFromBundle()
    {
        batch!.SetCompleteCallback(OnAllBundlesLoaded);
        foreach (var name in GetDependencies(sceneName))
        {
            if (name != ShaderBundle || shaders == null)
                Add(name, DownloadPriority.DownloadPRI_Superlative);
        }

        ClientLog.Info("Scene {0}: {1} bundles", sceneName, batch.LoaderCount);
        batch.Seal();
    }

    /// <summary>Prepares the parts of the scene for faster drawing, one a frame, then frees what the last scene left.</summary>
    public void StaticBatchScene()
    {
        var root = SceneObject.Find(sceneName);
        if (root == null)
        {
            ClientLog.Error("Scene {0} has no object of that name", sceneName);
            return;
        }

        var parts = new List<SceneObject>();
        for (var i = 0; i < root.Transform.ChildCount; i++)
        {
            var part = root.Transform.GetChild(i).SceneObject;
            if (!SystemInfo.Instancing || part.Tag != InstancedTag)
                parts.Add(part);
        }

        ClientRoutines.Start(Join(parts));
    }

    void Add(string bundle, DownloadPriority priority) => BatchManager.Current.AddToBatch(
        batch, ClientPaths.ResourceUrl(bundle + PackageLayout.BundleExtension), priority);

    void OnAllBundlesLoaded(LoadBatch finished)
    {
        if (LoadBatch.CheckSucceeded(finished))
            ClientRoutines.Start(LoadScene(finished));
        else
            Fail("lacks bundles");
    }

    void Fail(string reason)
    {
        ClientLog.Error("Scene {0} {1}", sceneName, reason);
        batch = null;
        held?.Dispose();
        TerrainHelper.Current.OnLoadFailed();
    }

    IEnumerator LoadScene(LoadBatch loading)
    {
        var scene = Scenes.LoadAsync(sceneName);
        do
        {
            yield return null;
        }
        while (!scene.IsDone);
        if (loading != batch)
            yield break;

        held?.Dispose();
        batch = null;
        if (Scenes.ActiveName == sceneName)
            loaded?.Invoke();
        else
            Fail("is not in its bundle");
    }

    static IEnumerator Join(List<SceneObject> parts)
    {
        foreach (var part in parts)
        {
            if (part != null)
                StaticJoining.Join(part);
            yield return null;
        }

        Resources.UnloadUnused();
    }
}
