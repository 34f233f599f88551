using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The client driver. It owns the frame loop: the first frames bring the client up, every later one calls the managers
/// in their order.
/// </summary>
public sealed partial class KelmoProxy : ScriptComponent
{
    /// <summary>Tells servers and reports which build this is.</summary>
    internal const int BuildCode = 51457;

    const int ScriptLayerFrame = 2;

    static readonly Step[] Managers =
    [
        new("update flow", static time => UpdateFlow.CurrentInstance.Update(time)),
        new("entities", static _ => EntityManager.CurrentInstance.UpdateAll()),
        new("effects", static time => EffectManager.CurrentInstance.Update(time)),
        new("scene caches", static _ => SceneCacheControl.CurrentInstance.Update()),
        new("back key", static time => SceneTouchLayer.CurrentInstance.HandleBackKey(time)),
        new("area of interest", static _ => AoiManager.CurrentInstance.Update()),
        new("HTTP", static _ => HttpWorkerPool.CurrentInstance.Update()),
        new("update downloads", static _ => UpdateDownloadManager.CurrentInstance.Update()),
        new("resource index", static _ => ResourceIndexManager.CurrentInstance.Update()),
        new("unzip", static _ => UnzipWorker.CurrentInstance.Update()),
        new("frame rate", static _ => FrameRateMonitor.CurrentInstance.Tick()),
        new("scattered quads", static _ => CellQuadScatter.CurrentInstance.Animate()),
        new("camera effects", static _ => CameraEffectControl.UpdateDelays()),
        new("path results", static _ => NavigationManager.PumpPathResults()),
        new("scene switch", static _ => TerrainHelper.CurrentInstance.UpdateStages()),
        new("model templates", static _ => TemplateFactoryManager.CurrentInstance.Tick()),
        new("model cache", static _ => ModelResourceManager.CurrentInstance.Tick()),
        new("power saving", static _ => PowerSaveMode.Instance().Tick()),
    ];

    static readonly Step[] LateManagers =
    [
        new("entity callbacks", static _ => EntityManager.CurrentInstance.FlushReadyCallbacks()),
        new("bundle batches", static _ => BatchManager.Instance.Update()),
        new("scripts' late function", static time => ScriptHost.Instance?.LateTick(time)),
    ];

    static readonly Step LuaTick = new("scripts' frame function", static time => ScriptHost.Instance?.Tick(time));

    static ScriptComponent? runner;
    static bool mPaused;

    bool mStarted;
    int mFrameCount;
    float mLastLuaTickTime;

    /// <summary>The scripts have asked for a restart: from now on they are told that they reconnect.</summary>
    public static bool IsReConnect { get; set; }

    /// <summary>Errors of the engine also go to the client's log.</summary>
    public static bool m_upload_host_error { get; set; }

    /// <summary>Runs the routines: the driver, or an object of its own where there is none, as in tools.</summary>
    static ScriptComponent Runner
    {
        get
        {
            if (runner == null)
            {
                var holder = new SceneObject(nameof(KelmoProxy));
                Keep(holder);
                runner = holder.AddComponent<ScriptComponent>();
            }

            return runner;
        }
    }

    /// <summary>The frame loop stands still, the staged start included.</summary>
    public static void Pause() => mPaused = true;

    public static void Resume() => mPaused = false;

    public static new Routine StartRoutine(IEnumerator steps) => Runner.StartRoutine(steps);

    public static new void StopRoutine(Routine routine) => Runner.StopRoutine(routine);

    /// <summary>For steps that wait for asynchronous operations or real seconds.</summary>
    public static Routine RunTimedRoutine(IEnumerator steps) => Runner.StartTimedRoutine(steps);

    protected override void OnFrame()
    {
        if (mPaused)
            return;
        if (!mStarted)
        {
            mFrameCount++;
            if (mFrameCount == ScriptLayerFrame)
                Run(ScriptLayer);
            if (mFrameCount <= ScriptLayerFrame)
                return;
            Run(Services);
            mStarted = true;
        }

        var statistics = StatHelper.CurrentInstance();
        if (statistics.mLuaMgrUpdate)
            TickScripts(GameClock.RealTime);
        if (statistics.mKelmoUpdate)
            Run(Managers);
        UpdateGcPolicy();
        PlatformSdkBridge.CurrentInstance.Tick();
    }

    protected override void OnLate()
    {
        if (!mPaused && mStarted)
            Run(LateManagers);
    }

    /// <summary>The same function for both: it is not told which.</summary>
    protected override void OnPause(bool isPaused) => ScriptHost.Instance?.CallFunction("Game.Pause");

    protected override void OnQuit() => Run(Ending);

    void TickScripts(float now)
    {
        var interval = GraphicsQuality.mMinUpdateInterval;
        if (interval > 0 && mLastLuaTickTime > 0 && now - mLastLuaTickTime < interval)
            return;
        var time = now - mLastLuaTickTime;
        mLastLuaTickTime = now;
        LuaTick.Run(time);
    }

    static void Run(Step[] steps)
    {
        var time = GameClock.FrameTime;
        foreach (var step in steps)
            step.Run(time);
    }

    /// <summary>One call of the driver. When it fails, the others go on.</summary>
    sealed class Step(string name, Action<float> call)
    {
        public void Run(float time)
        {
            try
            {
                call(time);
            }
            catch (Exception exception)
            {
                ClientLog.Error("The client's step \"{0}\" failed: {1}", name, exception);
            }
        }
    }
}
