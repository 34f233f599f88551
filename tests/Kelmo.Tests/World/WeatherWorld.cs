/*
 * Builds a whole client with its Lua state, resource files and the village scene, so that weather
 * tests can run scripts against it. The constructor registers the bindings before it runs the
 * helper script, which asks for the managers at once, and ends by entering the village. Afterwards
 * a test calls Run, moves frames with Step or RunUntil, and reads results from Lua or from
 * pictures. Dispose ends the engine's world as well, so only one of these should live at a time.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>A client in the village of the sample game, whose scripts make the weather.</summary>
sealed class WeatherWorld : IDisposable
{
    const int Width = 160, Height = 90;

    /// <summary>
    /// hear returns a function that adds its name to the list heard, and enter changes to the
    /// village and sets isThere when loading is finished.
    /// </summary>
    const string Helpers = """
        rain, snow, wind, heard = RainManager.Instance(), SnowManager.Instance(), GlobalWindManager.Instance(), {}
        function hear(name) return function() heard[#heard + 1] = name end end

        function enter()
            local helper = TerrainHelper.Instance()
            isThere = false
            helper:ChangeSceneSimple('village', 'village', Vector3.New(0, 0, 0), function() end,
                function() helper:DownloadSceneResources(function() end) end,
                function(stage)
                    if stage == 'FinishSceneLoad' then
                        isThere = true
                        helper:EndSceneChange()
                    end
                end, function() end)
        end
        """;

    readonly ScriptHost host;
    readonly ResourceWorld files;

    public WeatherWorld(VillageGame game, int frameRate = 20)
    {
        _ = new Client();
        ProjectLayers.Fill();
        host = new ScriptHost();
        files = new ResourceWorld();
        game.Install(files);
        Sight.Close();
        (Runtime.Current.Rendering.ScreenSize, GameClock.CaptureFrameRate) = ((Width, Height), frameRate);
        LuaBindingRegistrar.RegisterAll(host.State);
        LuaDelegateFactory.Init();
        DownloadManager.Current.StartWorkers();
        SceneBundleLoader.Current.LoadShaderBundle();
        ClientFrames.Begin();
        // Keeps the driver when the scene changes, which the constructor does a moment later.
        EngineObject.Keep(SceneObject.Find("Driver")!);
        host.RunScript(Helpers);
        Enter();
    }

    public static SceneObject Eye => Camera.Main!.SceneObject;

    public void Dispose()
    {
        // The Lua state goes first, while the files and the engine it refers to still exist.
        host.State.Dispose();
        files.Dispose();
        EngineThread.EndWorld();
    }

    public void Enter()
    {
        Run("enter()");
        RunUntil(() => Get<bool>("isThere"));
    }

    public void Run(string script) => host.RunScript(script);

    public T Get<T>(string expression) => host.RunScript<T>("return " + expression)!;

    /// <summary>What scripts have heard since the last time.</summary>
    public string Heard()
    {
        var names = Get<string>("table.concat(heard, ' ')");
        Run("heard = {}");
        return names;
    }

    public static void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
            Runtime.Current.Step();
    }

    /// <summary>
    /// Steps a frame before each question, so at least one frame passes even if the condition
    /// already holds.
    /// </summary>
    public void RunUntil(Func<bool> isSo) => files.RunUntil(() =>
    {
        Step();
        return isSo();
    });

    /// <summary>How bright the next frame is.</summary>
    public static double Light() => Look().Average(static part => part);

    /// <summary>The scene as it is at a certain time, so that only what was changed differs.</summary>
    public static byte[] LookAtOneMoment()
    {
        // With time at zero a frame is still drawn but nothing moves on. The scale goes back to 1
        // whatever it was before.
        GameClock.TimeScale = 0;
        var picture = Look();
        GameClock.TimeScale = 1;
        return picture;
    }

    public static void Save(string file) => File.WriteAllBytes(file, PictureFile.EncodePng(Sight.Of(static () => Step())));

    static byte[] Look() => Sight.Of(static () => Step()).Bytes;
}
