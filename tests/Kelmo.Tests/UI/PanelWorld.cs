/*
 * Gives UI tests a running client without a window: a test installs the game's files, runs scripts
 * in its own Lua state, steps frames by hand and sends pointer events. Install must come before
 * panels are opened. Runtime, UIRoot, the managers and ClientConfig are shared by the whole
 * process, so Dispose puts back what a test has changed. Scripts report through a log that Taken
 * empties.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Lua;

namespace Kelmo.Tests;

/// <summary>An installed game of panels, the UI over a screen of 1280 x 720, and scripts that use both.</summary>
public abstract class PanelWorld : IDisposable
{
    const string Support = """
        log = {}
        function note(text) log[#log + 1] = text end
        function taken() local text = table.concat(log, ' ') log = {} return text end

        -- A panel that puts itself on a layer and shows itself.
        function open(name, layer, settings)
            local panel = { isLayered = true, isResident = false, isCached = false }
            panel.viewPath, panel.viewTable = 'test/' .. name, {}
            for key, value in pairs(settings or {}) do panel[key] = value end
            function panel.OnResourcesLoaded() note(name .. ':resources') end
            function panel.OnLoaded()
                note(name .. ':loaded')
                local root = UI.UIRoot.Instance
                root:SetLayerInfo(panel.panel, layer)
                UI.UISceneObjectUtil.SetParent(panel.viewObject, root:GetLayerObject(layer))
                root:BindPanelView(panel.panel)
                panel.viewObject:SetActive(true)
                panel.panel:Show()
            end
            UI.UIRoot.Instance:OpenPanel(panel)
            return panel
        end

        function close(panel) UI.UIRoot.Instance:ClosePanel(panel.panel) end
        """;

    static readonly (int Width, int Height) Usual = (1280, 720);

    readonly ResourceWorld resources = new();

    protected PanelWorld()
    {
        (Runtime.Current.Rendering.ScreenSize, Runtime.Current.Clock.CaptureFrameRate) = (Usual, 60);
        // The root outlives a test, so only the first one finds no canvas and sets it up.
        if (UIRoot.Current.GetCanvas() == null)
            UIRoot.Current.Init();
        Lowest.SetActive(false);
        // Delegates and bindings are in place before the first script runs.
        LuaDelegateFactory.Init();
        LuaBindingRegistrar.RegisterAll(Scripts);
        Scripts.DoString(Support);
    }

    internal LuaVmState Scripts { get; } = new();

    internal ResourceWorld Resources => resources;

    /// <summary>Other tests may have left something there that takes all touches of the scene.</summary>
    static SceneObject Lowest => UIRoot.Current.GetLayerObject(0)!;

    internal static UIResManager Manager => UIResManager.Current;

    /// <summary>Nothing of a test's panels is left for the next one.</summary>
    public virtual void Dispose()
    {
        Runtime.Current.Rendering.ScreenSize = Usual;
        // The order matters: frames let closed panels go, Expire frees what they held, and the
        // scripts end after the last loader is done, as a loader may still have a script function
        // to call.
        Step(3);
        Manager.Expire(GameClock.RealTime + 1000);
        resources.RunUntil(() => Step() && BatchManager.Current.LoaderCount == 0);
        Lowest.SetActive(true);
        Scripts.Dispose();
        ClientConfig.OnDemandDownload.Value = false;
        resources.Dispose();
    }

    /// <summary>Puts the game into the package, except for some bundles that only the server has.</summary>
    internal void Install(params string[] served)
    {
        foreach (var (path, bytes) in PanelGame.Files)
        {
            // A name matches anywhere in a path, so "atlas/shapes" covers each file whose path
            // contains it. Without names everything is shipped.
            if (Array.Exists(served, path.Contains))
                resources.Serve(path, bytes);
            else
                resources.Ship(path, bytes);
        }

        resources.Restart();
        resources.PublishManifest();
        DownloadManager.Current.StartWorkers();
        ClientConfig.OnDemandDownload.Value = served.Length > 0;
    }

    /// <summary>
    /// Returns true so that it can stand before a condition, as in RunUntil(() =&gt; Step()
    /// &amp;&amp; ready).
    /// </summary>
    internal static bool Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            // Late managers run after the frame itself, so they see what the frame has changed.
            Runtime.Current.Step();
            Client.UpdateLateManagers();

            // Cameras take in what has moved, but here none draws.
            Runtime.Current.Rendering.Scene.Refresh();
        }

        return true;
    }

    internal void Run(string script) => Scripts.DoString(script);

    internal T Get<T>(string expression) => Scripts.DoString<T>("return " + expression)!;

    /// <summary>What the scripts have noted since the last call.</summary>
    internal string Taken() => Get<string>("taken()");

    /// <summary>Frames until the scripts have noted something that ends so.</summary>
    internal string WaitFor(string end)
    {
        var noted = "";
        // Taken empties the log each frame, so the notes are gathered here. With "box:resources"
        // in one frame and "box:loaded" in a later one, the result is "box:resources box:loaded".
        // A note followed by another in the same frame does not end the wait.
        resources.RunUntil(() => Step() && (noted = $"{noted} {Taken()}".Trim()).EndsWith(end));
        return noted;
    }

    internal static void MoveTo(float x, float y)
    {
        Runtime.Current.Input.Add(InputEvent.OfPointer(new Vector2(x, y)));
        Step();
    }

    internal static void Press()
    {
        Runtime.Current.Input.Add(InputEvent.OfButton(0, true));
        Step();
    }

    internal static void Release()
    {
        Runtime.Current.Input.Add(InputEvent.OfButton(0, false));
        Step();
    }

    /// <summary>
    /// Move, press and release take a frame each, so the UI sees three separate events. The pointer
    /// stays there afterwards.
    /// </summary>
    internal static void Click(float x, float y)
    {
        MoveTo(x, y);
        Press();
        Release();
    }
}
