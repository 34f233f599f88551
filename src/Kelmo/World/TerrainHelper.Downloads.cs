using Kelmo.Lua;

namespace Kelmo;

// What scenes need from the resource server.
public sealed partial class TerrainHelper
{
    readonly List<string> sceneResources = [];
    readonly Dictionary<string, int> levelFiles = new(StringComparer.Ordinal);
    readonly List<(int Level, LuaFunctionRef? Done)> levelRequests = [];
    SceneDownload? download;

    /// <summary>0 before the first request and after one that failed: then the stored level counts.</summary>
    int downloadingLevel;

    static StoredVersions Versions => StoredVersions.Current;

    /// <summary>The next download of scene resources looks at this file too.</summary>
    public void AddSceneResource(string name)
    {
        var path = ClientPaths.NormalizePath(ClientPaths.ResourceUrl(name));
        if (!sceneResources.Contains(path))
            sceneResources.Add(path);
    }

    /// <summary>Fetches what is missing of the listed files; then the scene loads.</summary>
    /// <param name="done">Called when the scripts end the switch.</param>
    public void DownloadSceneResources(LuaFunctionRef? done)
    {
        ShowTips(SceneStage.Download);
        ShowProgress(SceneStage.Download);
        Replace(ref onResourcesDone, done);
        AbandonDownload();
        if (!ClientConfig.SceneDownload.Value || Versions.GetResourceVersion() == (int)ResourceLevel.RLT_FULL_3)
        {
            FinishDownload(isSuccess: true);
            return;
        }

        var missing = new List<string>();
        var size = DownloadManager.Current.CollectNeededDownloads(sceneResources, missing);
        sceneResources.Clear();
        ClientLog.Info("Scene {0}: {1} files are missing, {2} bytes", sceneName, missing.Count, size);
        if (size == 0)
        {
            FinishDownload(isSuccess: true);
            return;
        }

        ShowTips(SceneStage.Downloading);
        UpdateDownloadManager.Current.Pause();
        download = new SceneDownload(missing, size, OnDownloadEnded);
        download.Start();
    }

    public void DownloadSceneResourcesFromLua(LuaFunctionRef? done, bool flag) => DownloadSceneResources(done);

    public int GetResourceVersion() => Versions.GetResourceVersion();

    /// <summary>Downloads of whole levels take the file as one of this level.</summary>
    public void AddLevelDownloadEntry(string name, int level) =>
        levelFiles.TryAdd(ClientPaths.NormalizePath(ClientPaths.ResourceUrl(name)), level);

    public void DownloadLevelInBackground(int level)
    {
        ClientLog.Info("All resources up to level {0} are wanted", level);

        // This run replaces the one that others wait for, so it does its work too.
        if (levelRequests.Count > 0)
            StartLevelDownload(0, Math.Max(level, downloadingLevel), downloadingLevel);
        else
            DownloadManager.Current.StartDownloadAll(0, level, levelFiles, null);
    }

    /// <summary>Fetches all files up to a level, as far as there are entries for levels.</summary>
    /// <param name="done">Hears the stored level, and 1 for success or 0.</param>
    public void DownloadLevel(int level, LuaFunctionRef? done)
    {
        if (downloadingLevel == 0)
            downloadingLevel = Versions.GetResourceLevel();
        ClientLog.Info("Resources of level {0} are wanted; level {1} is there or on its way", level, downloadingLevel);
        if (downloadingLevel >= level || levelFiles.Count == 0)
        {
            ReportLevel(done, downloadingLevel >= level);
            return;
        }

        levelRequests.Add((level, done));
        StartLevelDownload(downloadingLevel, level, level);
        downloadingLevel = level;
    }

    static void ReportLevel(LuaFunctionRef? done, bool isSuccess) =>
        RunOnce(ref done, Versions.GetResourceLevel(), isSuccess ? 1 : 0);

    /// <param name="awaited">The level that scripts wait for.</param>
    void StartLevelDownload(int from, int to, int awaited) => DownloadManager.Current.StartDownloadAll(
        from, to, levelFiles, (result, _) => OnLevelDownloaded(awaited, result == DownloadResult.SUCCESS));

    /// <summary>A later request takes over the files of an earlier one, so it answers for both.</summary>
    void OnLevelDownloaded(int level, bool isSuccess)
    {
        ClientLog.Info("Resources of level {0} are there: {1}", level, isSuccess);
        if (isSuccess)
        {
            Versions.SetResourceVersion(level);
            Versions.SetResourceLevel(level);
        }
        else
        {
            downloadingLevel = 0;
        }

        var answered = levelRequests.FindAll(request => request.Level <= level);
        levelRequests.RemoveAll(request => request.Level <= level);
        foreach (var request in answered)
            ReportLevel(request.Done, isSuccess);
    }

    void ShowDownload(SceneDownload running)
    {
        ShowProgress(SceneStage.Downloading, running.Fraction);
        if (LuaReference.IsSet(NotifyTipsStage))
        {
            Guard(TipsFunction, () => NotifyTipsStage!.Call(
                SceneStage.Downloading, running.Received, running.Total, Random.Shared.Next(200, 300)));
        }
    }

    void OnDownloadEnded(SceneDownload ended)
    {
        if (ended != download)
            return;
        AbandonDownload();
        FinishDownload(!ended.HasFailed);
    }

    void FinishDownload(bool isSuccess)
    {
        if (!isSuccess)
        {
            ShowTips(SceneStage.DownloadFailed);
            return;
        }

        ShowTips(SceneStage.Load);
        ShowProgress(SceneStage.Load);
        state.HasResources = true;
    }

    /// <summary>The files still come, but the switch does not wait for them any more.</summary>
    void AbandonDownload()
    {
        if (download == null)
            return;
        download = null;
        UpdateDownloadManager.Current.Resume();
    }
}
