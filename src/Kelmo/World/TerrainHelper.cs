using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Switches between scenes. A script begins a switch, hears of each stage, asks for the resources of the scene when its
/// configuration is there, and ends the switch. A stage that fails leaves the switch waiting for the script.
/// </summary>
public sealed partial class TerrainHelper : ScriptComponent
{
    /// <summary>After a switch frames stay uneven for a while.</summary>
    const int SettlingSeconds = 10;

    const string EffectRootSuffix = "_effects";

    /// <summary>Configurations with this in their names need no terrain file.</summary>
    const string WithoutTerrain = "nomap";

    const string EmptyScene = "empty";

    const string ProgressFunction = "The progress function of a scene switch";
    const string TipsFunction = "The function for the texts of a scene switch";

    LuaFunctionRef? onConfigReady;
    LuaFunctionRef? onSwitchUpdate;
    LuaFunctionRef? onResourcesDone;
    LuaFunctionRef? onWeatherStop;
    SwitchState state = new();
    LoadBatch? configBatch;
    HashSet<string> keptScenes = [];
    string sceneName = "";
    string configName = "";
    float switchStartTime;
    int switchEndTime;

    /// <summary>On an object of its own that outlives scene loads.</summary>
    public static TerrainHelper Current => ClientParts.Component<TerrainHelper>();

    /// <summary>Hears the stages of the running switch: their names, most with a number.</summary>
    public LuaFunctionRef? NotifyProgressStage { get; set => Replace(ref field, value); }

    /// <summary>
    /// Hears the stages for which a text is shown; a download also tells megabytes done, all, and a random number.
    /// </summary>
    public LuaFunctionRef? NotifyTipsStage { get; set => Replace(ref field, value); }

    public ResourceCheckType checkType { get; set; } = ResourceCheckType.None;

    /// <summary>For scripts alone.</summary>
    public SceneObject? SceneRoot { get; set; }

    /// <summary>For scripts alone.</summary>
    public Transform? SceneRootTransform { get; set; }

    /// <summary>Made anew with each scene.</summary>
    public SceneObject? SceneEffectRoot { get; set; }

    public Transform? SceneEffectRootTransform { get; set; }

    /// <summary>For scripts alone.</summary>
    public string? ScriptTag { get; set; }

    /// <summary>In seconds of real time.</summary>
    public float GetSwitchStartTime() => switchStartTime;

    public bool IsSwitching() => SceneSwitch.IsRunning;

    public bool GetChangingSceneDelayFlag() => SceneSwitch.IsSettling;

    /// <summary>A switch that nobody watches.</summary>
    public void ChangeSceneSimple(string scene, string config, Vector3 position, bool flag, LuaFunctionRef? configReady) =>
        ChangeScene(scene, config, position, null, configReady, null, null);

    /// <param name="position">Not used here.</param>
    /// <param name="update">Called every frame until the switch ends.</param>
    /// <param name="configReady">Called once. The switch goes on when somebody has asked for the scene's resources.</param>
    public void ChangeScene(
        string scene, string config, Vector3 position,
        LuaFunctionRef? update, LuaFunctionRef? configReady, LuaFunctionRef? progress, LuaFunctionRef? tips)
    {
        Application.LoadingPriority = LoadingPriority.High;
        switchStartTime = GameClock.RealTime;
        ClientLog.Info("The scene changes from {0} to {1} with configuration {2}", sceneName, scene, config);
        StatManager.Current.LogStatEvent($"Scene {scene} is wanted");
        DropConfig();
        AbandonDownload();

        // What is still on its way for an older switch reports to the old object.
        var current = state = new SwitchState();
        (sceneName, configName, SceneSwitch.IsRunning) = (scene, config, true);
        Replace(ref onSwitchUpdate, update);
        Replace(ref onConfigReady, configReady);
        Replace(ref onResourcesDone, null);
        (NotifyProgressStage, NotifyTipsStage) = (progress, tips);
        ShowProgress(SceneStage.Begin);
        ShowTips(SceneStage.Begin);
        if (current != state)
            return;

        SceneBundleLoader.Current.LoadSceneBundle(
            scene,
            () => current.HasBundle = true,
            () =>
            {
                ResetProgressStage();
                current.HasScene = true;
            });
        LoadBatch.Release(configBatch);
        configBatch = SceneConfigLoader.Load(
            scene, config,
            () =>
            {
                ShowProgress(SceneStage.ConfigRead, 0);
                current.HasConfig = true;
            },
            () =>
            {
                ShowTips(SceneStage.ReadConfig);
                ShowProgress(SceneStage.ReadConfig, 0);
            });
    }

    /// <summary>Once a frame: takes the switch further.</summary>
    public void UpdateStages()
    {
        if (state is { HasBundle: true, HasConfig: true } ready)
        {
            (ready.HasConfig, ready.IsReady) = (false, true);
            ShowTips(SceneStage.ConfigReady);
            ShowProgress(SceneStage.ConfigReady, 0);
            if (ready == state)
                RunOnce(ref onConfigReady);
        }

        if (download != null)
            ShowDownload(download);
        if (state is { IsReady: true, HasResources: true })
        {
            state.IsReady = false;
            SceneBundleLoader.Current.LoadSceneFromBundle();
        }

        if (state is { HasScene: true, IsEntered: false })
        {
            state.IsEntered = true;
            SceneEffectRoot = new SceneObject(sceneName + EffectRootSuffix);
            SceneEffectRootTransform = SceneEffectRoot.Transform;
            ApplyTerrain();
        }

        if (SceneSwitch.IsRunning)
            Guard("The frame function of a scene switch", () => onSwitchUpdate.Run());
        SceneSwitch.IsSettling = SceneSwitch.IsRunning || GameClock.RealTime - switchEndTime < SettlingSeconds;
        if (state is { HasBundle: true, HasTerrain: true } && FirstSight.Current.IsComplete)
            FinishSceneLoad();
    }

    /// <summary>Gives the scene other cells. A configuration that is in the scene's bundle counts within the call.</summary>
    public void ChangeObstacleConfig(string config)
    {
        ClientLog.Info("Scene {0}: configuration {1} instead of {2}", sceneName, config, configName);
        if (config == configName)
            return;
        configName = config;
        var current = state;
        SceneConfigLoader.Load(sceneName, config, () =>
        {
            if (current == state && config == configName && state.IsEntered)
                ApplyTerrain();
        }, isUrgent: true);
    }

    public void ResetProgressStage() => ShowProgress(SceneStage.Loaded, 0);

    public void EndSceneChange()
    {
        SceneSwitch.IsRunning = false;
        switchEndTime = (int)GameClock.RealTime;
        if (LuaReference.IsSet(onResourcesDone))
            AbandonDownload();
        Replace(ref onSwitchUpdate, null);
        (NotifyProgressStage, NotifyTipsStage) = (null, null);

        // Last, for it may begin the next switch.
        RunOnce(ref onResourcesDone, true);
    }

    /// <summary>The configurations of these scenes stay loaded.</summary>
    public void SetKeptConfigs(string[]? scenes) => keptScenes = [.. scenes ?? []];

    public void SetWeatherStopCallback(LuaFunctionRef? function) => Replace(ref onWeatherStop, function);

    /// <summary>Ends rain and snow, and whatever weather the scripts make themselves.</summary>
    public void StopWeather()
    {
        RainManager.LeaveScene();
        SnowManager.Release();
        onWeatherStop.Run();
    }

    /// <summary>Leaves the scene for an empty one, and lets go of what it has loaded.</summary>
    public void LoadFixedScene()
    {
        LeaveScene();
        ClientLog.Info("The scene {0} is left", sceneName);
        Scenes.Provide(EmptyScene, static () => { });
        Scenes.LoadAsync(EmptyScene);
    }

    /// <summary>Without this a player would look at the loading screen for ever.</summary>
    internal void OnLoadFailed() => ShowTips(SceneStage.DownloadFailed);

    static void LeaveScene()
    {
        var templates = TemplateFactoryManager.Current;
        var models = ModelResourceManager.Current;
        SceneCacheControl.Current.ClearEffectCache();
        templates.AgeIdleTemplates();
        models.AgeIdleEntries();
        models.UnloadExpiredObjects();
        models.ClearTextureCache();
        templates.ReportHeavyTemplates();
        SoundManager.Current.ReleaseClipsOnSceneChange();
        EffectManager.Current.ReleaseUnusedTextures();
    }

    static void Replace(ref LuaFunctionRef? slot, LuaFunctionRef? function)
    {
        if (slot != function)
            slot?.Dispose();
        slot = function;
    }

    /// <summary>An error of a script ends its call, not the switch.</summary>
    static void Guard(string function, Action call)
    {
        try
        {
            call();
            RepeatedErrors.Current.End(function);
        }
        catch (LuaScriptError error)
        {
            RepeatedErrors.Current.Add(function, error);
        }
    }

    static void RunOnce(ref LuaFunctionRef? slot, params object?[] arguments)
    {
        using var function = slot;
        slot = null;
        if (LuaReference.IsSet(function))
            Guard("A function that waited for a scene", () => function!.Call(arguments));
    }

    void ShowProgress(string stage) => Guard(ProgressFunction, () => NotifyProgressStage.Run(stage));

    void ShowProgress(string stage, float number) => Guard(ProgressFunction, () => NotifyProgressStage.Run(stage, number));

    void ShowTips(string stage) => Guard(TipsFunction, () => NotifyTipsStage.Run(stage));

    void ApplyTerrain()
    {
        if (!SceneConfigLoader.TryGet(sceneName, configName, out var terrain)
            || (terrain == null && !configName.Contains(WithoutTerrain, StringComparison.Ordinal)))
        {
            ClientLog.Warning("Scene {0} has no configuration {1}", sceneName, configName);
            OnLoadFailed();
            return;
        }

        var file = new TerrainFile();
        if (terrain != null)
            file.Load(terrain.Bytes);
        var navigation = NavigationManager.Current;
        NavigationManager.SceneName = sceneName;
        navigation.SetCellFlags(file.CellFlags, file.GridWidth, file.GridHeight);
        navigation.SetRegionIds(file.RegionIds, file.GridWidth, file.GridHeight);
        state.HasTerrain = true;
        ShowProgress(SceneStage.Terrain);
    }

    void FinishSceneLoad()
    {
        var finished = state;
        (finished.HasBundle, finished.HasTerrain) = (false, false);
        if (StatHelper.Current.enableFpsPanel)
            StaticPanel.Show();
        else
            StaticPanel.Hide();
        DropConfig();
        ShowProgress(SceneStage.End);
        if (finished != state)
            return;
        Application.LoadingPriority = LoadingPriority.Normal;
        StatManager.Current.LogStatEvent($"Scene {sceneName} is there");
        ClientLog.Info("Scene {0} is there after {1:F2} s", sceneName, GameClock.RealTime - switchStartTime);
        SceneBundleLoader.Current.StaticBatchScene();
    }

    void DropConfig()
    {
        if (PlatformInfo.Current.IsLowMemoryDevice())
            SceneConfigLoader.DropAll();
        else if (!keptScenes.Contains(sceneName))
            SceneConfigLoader.Drop(sceneName, configName);
    }

    /// <summary>What one switch has reached.</summary>
    sealed class SwitchState
    {
        public bool HasBundle;
        public bool HasConfig;
        public bool HasResources;
        public bool HasScene;
        public bool HasTerrain;

        /// <summary>The scripts have been told that the scene can be loaded.</summary>
        public bool IsReady;

        public bool IsEntered;
    }
}
