/*
 * Takes the client from an up-to-date installation to running scripts, and through the same path
 * again after a restart. BeginGame starts the startup routine, which loads the scripts and runs
 * the main one; it then either reconnects or hands over to a second routine that waits for the
 * shaders and calls the scripts' start function. The gameStart field holds the routine in charge,
 * and code that resumes later compares it with the value it saw before, to notice that its start
 * was abandoned or replaced. Most steps run through Try, so one that throws does not break the
 * routine.
 */
using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

public sealed partial class Client
{
    const string MainScript = "main.lua";
    const string StartFunction = "Game.Start";
    const string ReconnectFunction = "Game.Reconnect";
    const string UpdateFunction = "Game.Update";
    const string LateUpdateFunction = "Game.LateUpdate";

    const string ShaderBundle = "shaders";

    static readonly Setting<bool> scriptSwitch = new("ClientConfig.ScriptSwitch", true);

    bool hasRunMainScript;

    /// <summary>Brings the game up after the last update.</summary>
    Routine? gameStart;

    /// <summary>The scripts have asked for a restart: from now on they are told that they reconnect.</summary>
    public bool IsReconnecting { get; private set; }

    /// <summary>The scripts have taken over.</summary>
    internal bool IsPlaying { get; private set; }

    /// <summary>Updates the client again without leaving it; the scripts are then loaded anew.</summary>
    public void Restart()
    {
        IsReconnecting = true;
        // The old scripts must not be called every frame while the update runs and before they are
        // loaded anew.
        SetFrameFunctions("", "");
        VoiceRecorder.Abandon();
        UILoadPanel.Current.Build();
        UILoadPanel.Current.Init();
        UpdateFlow.Current.Restart();
    }

    /// <summary>
    /// Turns an up-to-date installation into a running game, one step a frame, so that the loading screen goes on.
    /// </summary>
    public IEnumerator CreateStartupRoutine(bool resourcesUpdated)
    {
        LogTime($"The game starts; new resources: {resourcesUpdated}");
        UpdateEvents.Tell(UpdateEvents.Start, "begin");
        if (resourcesUpdated)
        {
            SettingsScripts.Load();
            yield return null;
        }

        var files = ScriptFileSystem.Current;
        // HasLoadFailures is only meaningful once the reload has finished, so the routine waits
        // for it here.
        yield return files.Reload();
        if (files.HasLoadFailures)
        {
            UpdateEvents.Tell(UpdateEvents.Start, "scripts_failed");
            ClientLog.Info("Some scripts could not be loaded.");
            // Lua is not started with an incomplete set of scripts; the repair takes over and this
            // routine ends.
            UpdateFlow.Current.Repair();
            yield break;
        }

        yield return null;
        LogTime("Scripts are there");
        Try("default font", static () => UIResManager.Current.LoadDefaultFont());
        LogTime("The font is there");
        var host = ScriptHost.Current!;
        // The flags are set before Lua starts and the main script runs, so that scripts can read
        // them from their first line.
        host.SetGlobalBoolean("HostFlag1", true);
        host.SetGlobalBoolean("HostFlag2", true);
        host.SetGlobalBoolean("HostFlag3", scriptSwitch);
        host.SetGlobalBoolean("HostFlag4", true);
        Try("Lua start", files.StartLua);
        Try("Lua delegates", files.InitLuaDelegates);
        yield return null;
        LogTime("The main script begins");
        // The start fails only if the main script threw and also left no start function behind. A
        // script that broke after defining Game.Start is still given its chance. After a restart
        // RunMainScriptOnce may return at once, which counts as success.
        if (!Try("main script", RunMainScriptOnce) && !host.FunctionExists(StartFunction))
        {
            UpdateFlow.Current.Fail(UpdateErrorCode.LS_SCRIPT_ERROR);
            yield break;
        }

        LogTime("The main script has run");
        yield return null;
        yield return null;
        if (resourcesUpdated)
        {
            Try("effect configuration", static () => EffectManager.Current.LoadEffectConfig());
            yield return null;
        }

        Try("model manifest", static () => EntityManager.Current.LoadModelManifest());
        Try("scene shaders", SceneBundleLoader.Current.LoadShaderBundle);
        // A first start skips this test. When reconnecting fails with the loading screen still
        // open, the start ends in an error; if the scripts have already closed it, the failure is
        // only logged.
        if (IsReconnecting && !Try("reconnect", Reconnect) && UILoadPanel.IsOpen)
        {
            // Nobody else would ever close the loading screen.
            SetFrameFunctions("", "");
            UpdateFlow.Current.Fail(UpdateErrorCode.LS_SCRIPT_ERROR);
            yield break;
        }

        // New resources make the shaders load again even if the registry already has them. Without
        // new resources, and with the shaders loaded, the game starts directly.
        if (IsReconnecting)
            ClientLog.Info("The game goes on.");
        else if (resourcesUpdated || !ShaderRegistry.Current.IsLoaded())
            LoadShadersAndStartGame();
        else
            StartGame();
        // Shader loading or the second routine may still be under way here. The early exits above
        // leave the flag as it was.
        UpdateFlow.Current.mFilesUpdated = false;
        LogTime("The start is done");
    }

    /// <summary>Waits for the shaders.</summary>
    public IEnumerator CreateGameStartRoutine()
    {
        while (!ShaderRegistry.Current.IsLoaded())
        {
            ClientLog.Info("The game waits for its shaders.");
            yield return null;
        }

        ClientLog.Info("The game begins.");
        StartLuaGame();
        UpdateEvents.Tell(UpdateEvents.Start, "game");
    }

    public void StartLuaGame()
    {
        var host = ScriptHost.Current!;
        // The start function may ask for a restart while it runs, so the routine in charge is
        // remembered before the call.
        var start = gameStart;
        // Neither a missing nor a failing start function ends the method: the frame functions are
        // set all the same.
        if (!host.FunctionExists(StartFunction))
            ClientLog.TellAuthor(
                "The scripts have no function {0}: the game begins by itself, or not at all.{1}", StartFunction, Alike(host));
        else if (!Try(StartFunction, () => host.CallFunction(StartFunction)))
            UILoadPanel.ShowScriptError();
        // Going on would set the frame functions that Restart has just cleared.
        if (gameStart != start)
        {
            ClientLog.Info("The game has asked for a restart instead.");
            return;
        }

        SetFrameFunctions(UpdateFunction, LateUpdateFunction);
        NetCallbacks.BindLuaReceiver();
        PlatformSdkBridge.Current.OnGameStarted();
        IsPlaying = true;
    }

    /// <summary>What the scripts call almost like the function that starts them.</summary>
    static string Alike(ScriptHost host)
    {
        using var game = host.State.GetTable("Game");
        // Takes the part after the last dot: "Game.Start" gives "Start".
        var wanted = StartFunction.Split('.')[^1];
        // Ignores case and outer underscores, so "_start" is found and reported as Game._start.
        // Without a Game table there is nothing to report.
        var alike = game?.FieldNames().Find(name => name.Trim('_').Equals(wanted, StringComparison.OrdinalIgnoreCase));
        return alike == null ? "" : $" There is Game.{alike}.";
    }

    public void RunMainScriptOnce()
    {
        if (hasRunMainScript)
            return;
        UILoadPanel.LeaveToScripts();
        ScriptHost.Current!.DoFileOnce(MainScript);
        // Set after the call, so a script that throws leaves the flag false.
        hasRunMainScript = true;
    }

    /// <summary>
    /// Overwrites the field without stopping a routine it may hold; AbandonGameStart does that.
    /// </summary>
    internal void BeginGame(bool resourcesUpdated) =>
        gameStart = ClientRoutines.Start(CreateStartupRoutine(resourcesUpdated));

    /// <summary>When the update begins again: the game comes up after it, not during it as well.</summary>
    internal void AbandonGameStart()
    {
        if (gameStart != null)
            ClientRoutines.Stop(gameStart);
        // Clearing the field also disarms a shader callback still pending, since the routine it
        // remembered no longer matches.
        gameStart = null;
    }

    void LoadShadersAndStartGame()
    {
        var start = gameStart;
        ShaderRegistry.Current.LoadShaders(ShaderBundle, () =>
        {
            if (gameStart != start)
                return;
            // Being called back does not prove that the shaders are there, so the registry is
            // asked again, and a repair follows if they are not.
            if (ShaderRegistry.Current.IsLoaded())
                StartGame();
            else
                UpdateFlow.Current.Repair();
        });
    }

    /// <summary>
    /// The waiting routine takes the startup routine's place in the field, so AbandonGameStart now
    /// stops this one.
    /// </summary>
    void StartGame() => gameStart = ClientRoutines.Start(CreateGameStartRoutine());

    static void Reconnect()
    {
        UILoadPanel.LeaveToScripts();
        var host = ScriptHost.Current!;
        host.ReloadScripts();
        // Throwing makes Try report the failure to the startup routine, which decides whether to
        // give up.
        if (!host.FunctionExists(ReconnectFunction))
            throw new MissingMethodException($"The scripts have no {ReconnectFunction}.");
        // Unlike in StartLuaGame, the frame functions and the receiver are in place before the
        // scripts are called.
        SetFrameFunctions(UpdateFunction, LateUpdateFunction);
        NetCallbacks.BindLuaReceiver();
        host.CallFunction(ReconnectFunction);
    }

    /// <summary>Empty for none.</summary>
    static void SetFrameFunctions(string update, string lateUpdate)
    {
        ScriptHost.Current!.SetUpdateFunction(update);
        ScriptHost.Current.SetLateUpdateFunction(lateUpdate);
    }

    /// <summary>A failure is logged, and the start goes on with the next step.</summary>
    static bool Try(string name, Action call) => new Step(name, _ => call()).Run(0);

    /// <summary>
    /// Three decimals: 12.3456 seconds appear as 12.346.
    /// </summary>
    static void LogTime(string what) => ClientLog.Info("{0:F3} s: {1}", GameClock.RealTime, what);
}
