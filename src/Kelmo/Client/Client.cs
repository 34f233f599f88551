using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// The client: it owns its managers and the order of a frame. The first frames bring it up, every later one calls the
/// managers in their order. A new client begins from nothing.
/// </summary>
public sealed partial class Client : ClientParts
{
    const int ScriptLayerFrame = 2;

    /// <summary>In seconds. What takes longer waits for something else than frames.</summary>
    const float LongestStart = 5;

    static readonly Step[] Managers =
    [
        new("update flow", static time => UpdateFlow.Current.Update(time)),
        new("entities", static _ => EntityManager.Current.UpdateAll()),
        new("effects", static time => EffectManager.Current.Update(time)),
        new("scene caches", static _ => SceneCacheControl.Current.Update()),
        new("back key", static time => SceneTouchLayer.Current.HandleBackKey(time)),
        new("area of interest", static _ => AoiManager.Current.Update()),
        new("HTTP", static _ => HttpWorkerPool.Current.Update()),
        new("update downloads", static _ => UpdateDownloadManager.Current.Update()),
        new("resource index", static _ => DownloadManager.Current.Update()),
        new("unzip", static _ => UnzipWorker.Current.Update()),
        new("frame rate", static _ => FrameRateMonitor.Current.Tick()),
        new("scattered quads", static _ => CellQuadScatter.Current.Update()),
        new("camera effects", static _ => CameraEffectControl.Current.Update()),
        new("path results", static _ => NavigationManager.PumpPathResults()),
        new("scene switch", static _ => TerrainHelper.Current.UpdateStages()),
        new("model templates", static _ => TemplateFactoryManager.Current.Tick()),
        new("model cache", static _ => ModelResourceManager.Current.Tick()),
        new("power saving", static _ => PowerSaveMode.Current.Tick()),
    ];

    static readonly Step[] LateManagers =
    [
        new("entity callbacks", static _ => EntityManager.Current.FlushReadyCallbacks()),
        new("bundle batches", static _ => BatchManager.Current.Update()),
        new("scripts' late function", static time => ScriptHost.Current?.LateTick(time)),
        new("entities, late", static _ => EntityManager.Current.UpdateLate()),
    ];

    static readonly Step LuaTick = new("scripts' frame function", static time => ScriptHost.Current?.Tick(time));

    bool isPaused;
    bool isStarted;
    int frameCount;
    double lastLuaTick;

    /// <summary>Takes the place of the client that ran before.</summary>
    public Client() => Begin();

    public static Client Current => (Client)Running;

    /// <summary>
    /// Behind the loading screen nobody waits for pictures but for the next step, except while an update downloads or
    /// something is asked.
    /// </summary>
    static bool IsComingUp => GameClock.RealTime < LongestStart
        && ClientParts.Find<UILoadPanel>().OrNull() is { IsAsking: false } && !UpdateFlow.Current.IsLong;

    /// <summary>The frame loop stands still, the staged start included.</summary>
    public void Pause() => isPaused = true;

    public void Resume() => isPaused = false;

    internal void Create() => Run(Creation);

    internal void RunFrame()
    {
        ApplicationHost.IsHurried = IsComingUp;
        if (isPaused)
            return;
        if (!isStarted)
        {
            frameCount++;
            if (frameCount == ScriptLayerFrame)
                Run(ScriptLayer);
            if (frameCount <= ScriptLayerFrame)
                return;
            Run(Services);
            isStarted = true;
        }

        var switches = StatHelper.Current;
        if (switches.mLuaMgrUpdate)
            TickScripts();
        if (switches.mKelmoUpdate)
            UpdateManagers();
        MemoryPolicy.Update();
        StatManager.RollFrame();
        PlatformSdkBridge.Current.Tick();
    }

    internal void RunLate()
    {
        if (!isPaused && isStarted)
            UpdateLateManagers();
    }

    internal void End() => Run(Ending);

    /// <summary>What the managers do in each frame, for tools and tests that bring up a part of the client only.</summary>
    internal static void UpdateManagers() => Run(Managers);

    internal static void UpdateLateManagers() => Run(LateManagers);

    internal void TickScripts()
    {
        // Runs at a fixed frame rate are the same for scripts each time.
        var now = GameClock.CaptureFrameRate > 0 ? GameClock.ExactUnscaledTime : GameClock.ExactRealTime;
        var interval = GraphicsQuality.Current.mMinUpdateInterval;
        if (interval > 0 && lastLuaTick > 0 && now - lastLuaTick < interval)
            return;
        var time = (float)(now - lastLuaTick);
        lastLuaTick = now;
        LuaTick.Run(time);
    }

    static void Run(Step[] steps)
    {
        var time = GameClock.FrameTime;
        foreach (var step in steps)
            step.Run(time);
    }

    /// <summary>One call of the client. When it fails, the others go on.</summary>
    sealed class Step(string name, Action<float> call)
    {
        readonly string title = $"The client's step \"{name}\"";

        public bool Run(float time)
        {
            try
            {
                call(time);
                RepeatedErrors.Current.End(title);
                return true;
            }
            catch (Exception exception)
            {
                RepeatedErrors.Current.Add(title, exception);
                return false;
            }
        }
    }
}
