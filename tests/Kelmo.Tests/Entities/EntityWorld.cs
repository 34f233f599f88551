/*
 * Sets up a client with scripts and resources for one test and takes it down again. The
 * constructor installs the game's files before the model manifest is read, and runs the Lua
 * helpers last, when the bindings exist. Tests then alternate Run and Get with Frames or RunUntil,
 * since loading and animation advance only in frames.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>
/// A started client whose scripts see entities and whose frames keep them alive. Each test begins with a new one.
/// </summary>
sealed class EntityWorld : IDisposable
{
    /// <summary>
    /// done looks ready up when it is called, so a test may put a new table there to count afresh.
    /// </summary>
    const string Helpers = """
        entities, ready = EntityManager.Instance(), {}
        function spawn(name, kind, id, urgent)
            local function done(entity) ready[#ready + 1] = entity end
            return entities:CreateEntity(id or 1, kind or 2, name and 'model/m_' .. name, done, urgent or false)
        end
        """;

    readonly ScriptHost host;

    public EntityWorld(EntityGame game)
    {
        _ = new Client();
        host = new ScriptHost();
        Files = new ResourceWorld();
        game.Install(Files);
        DownloadManager.Current.StartWorkers();
        (GameClock.CaptureFrameRate, GameClock.FixedStep) = (50, SettingsScripts.FixedStep);
        LuaBindingRegistrar.RegisterAll(host.State);
        LuaDelegateFactory.Init();
        Assert.True(EntityManager.Current.LoadModelManifest());
        ClientFrames.Begin();
        host.RunScript(Helpers);
    }

    public ResourceWorld Files { get; }

    public void Dispose()
    {
        // Put back by hand because the setting is static and would reach the next test.
        ClientConfig.OnDemandDownload.Value = false;
        host.State.Dispose();
        Files.Dispose();
        EngineThread.EndWorld();
    }

    public void Run(string script) => host.RunScript(script);

    public T Get<T>(string expression) => host.RunScript<T>("return " + expression)!;

    /// <summary>Without showing it to the scripts: they might hold it.</summary>
    public SceneObject ModelOf(string entity) => Get<SceneEntity>(entity).GetModelNode()!;

    public void Frames(int count)
    {
        for (var i = 0; i < count; i++)
        {
            Runtime.Current.Step();
            // Runs after each step, so script references are collected as frames go by.
            host.State.Collect();
        }
    }

    /// <summary>Bytes that host and scripts really need.</summary>
    public long MeasureMemory()
    {
        // Several passes, because what one collector frees can release objects held by the other.
        for (var i = 0; i < 3; i++)
        {
            host.State.CollectGarbage();
            host.State.Collect();
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }

        return GC.GetTotalMemory(forceFullCollection: true);
    }

    /// <summary>
    /// Steps a frame before each check, so even a condition that already holds costs one frame.
    /// </summary>
    public void RunUntil(string condition) => Files.RunUntil(() =>
    {
        Frames(1);
        return Get<bool>(condition);
    });
}
