using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class VideoPictureTests(EngineThread engine)
{
    [Fact]
    public void A_film_fills_its_panel() => engine.Run(() =>
    {
        using var package = new TemporaryFolder();
        VideoPanelTests.Make(
            package["film.mp4"], "color=red:s=64x24:r=30:d=3[a];color=blue:s=64x24:r=30:d=3[b];[a][b]vstack[v]");
        _ = new Client();
        ClientPaths.StreamingAssetsRoot = package.Root;
        var runtime = Runtime.Current;
        (runtime.Rendering.ScreenSize, runtime.Clock.CaptureFrameRate) = ((320, 180), 10);
        new SceneObject("Camera").AddComponent<Camera>();
        var canvas = new SceneObject("Canvas").AddComponent<Canvas>();
        canvas.RenderMode = CanvasRenderMode.OverScreen;
        var image = new SceneObject("Film", typeof(UiRect)).AddComponent<UILib.RawImage>();
        image.Transform.SetParent(canvas.Transform, false);
        UIUtil.Stretch(image.UiRect);
        ClientUtil.PlayVideo(image.SceneObject, "film.mp4");
        for (var i = 0; i < 10; i++)
            runtime.Step();
        var screen = runtime.Rendering.ReadScreen();
        Colour32 upper = screen[10, 170], lower = screen[310, 10];
        Assert.True(upper is { R: > 220, B: < 40 } && lower is { R: < 40, B: > 220 }, $"{upper} above {lower}");
    });
}
