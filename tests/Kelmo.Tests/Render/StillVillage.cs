using Kelmo.Demos;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>
/// The village of the demos while nobody moves, with a white panel in the lower left corner, and scripts that change how the
/// main camera shows it.
/// </summary>
sealed class StillVillage : IDisposable
{
    public const int Width = 320, Height = 180, PanelSide = 20;

    readonly ScriptHost host;

    public StillVillage(int frameRate = 20)
    {
        _ = new Client();
        ProjectLayers.Fill();
        host = new ScriptHost();
        LuaBindingRegistrar.RegisterAll(host.State);
        LuaDelegateFactory.Init();
        (Runtime.Current.Rendering.ScreenSize, GameClock.CaptureFrameRate) = ((Width, Height), frameRate);
        Sight.Close();
        new Village().Build();
        EngineObject.DestroyNow(Eye.FindComponent<AfternoonLight>());
        var panel = new SceneObject("Canvas").AddComponent<Canvas>();
        panel.RenderMode = CanvasRenderMode.OverScreen;
        var paper = new SceneObject("Panel", typeof(UiRect), typeof(Image));
        paper.Transform.SetParent(panel.Transform, false);
        ((UiRect)paper.Transform).SetInset(UiEdge.Left, 0, PanelSide);
        ((UiRect)paper.Transform).SetInset(UiEdge.Bottom, 0, PanelSide);
        Step(2);
        foreach (var moving in Runtime.Current.Objects.All<ScriptComponent>())
            moving.Enabled = moving is not (Stroll or Villager or SunShadow);
        SceneObject.Find("Above")!.SetActive(false);
    }

    public static SceneObject Eye => Camera.Main!.SceneObject;

    public void Dispose()
    {
        host.State.Dispose();
        EngineThread.EndWorld();
    }

    public void Run(string script) => host.RunScript(script);

    public double Number(string expression) => host.State.DoString<double>("return " + expression);

    public static void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            Runtime.Current.Step();
            Client.UpdateManagers();
        }
    }

    /// <summary>The next frame; three bytes a pixel, the bottom row first.</summary>
    public static byte[] Look() => Sight.Of(static () => Step()).Bytes;

    /// <summary>Greatest difference between two pictures; the panel does not count.</summary>
    public static int Difference(byte[] before, byte[] after) =>
        Scene(before).Zip(Scene(after), static (first, second) => Math.Abs(first - second)).Max();

    /// <summary>Without the rows of the panel.</summary>
    public static IEnumerable<byte> Scene(byte[] picture) => picture.Skip(PanelSide * Width * 3);

    public static bool ShowsPanel(byte[] picture) => picture.Take(PanelSide * 3).All(static part => part == 255);
}
