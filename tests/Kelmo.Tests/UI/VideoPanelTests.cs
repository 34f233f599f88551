using System.Diagnostics;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class VideoPanelTests : PanelWorld
{
    readonly GraphicsDevice device = new(NullOpenGl.FunctionAddress);
    readonly TemporaryFolder package = new();

    public VideoPanelTests()
    {
        ClientPaths.StreamingAssetsRoot = package.Root;
        Make(package["film.mp4"], "testsrc=s=64x48:r=30:d=3[v]");
        File.WriteAllText(package["text.mp4"], "no film at all");
        File.WriteAllBytes(package["cut.mp4"], File.ReadAllBytes(package["film.mp4"])[..5000]);
        Run("""
            panel = Engine.SceneObject.New('film')
            panel:AddComponent(Engine.UiRect.BoundType())
            image = panel:AddComponent(UILib.RawImage.BoundType())
            """);
    }

    public override void Dispose()
    {
        Run("Engine.EngineObject.Destroy(panel)");
        Step();
        base.Dispose();
        device.Dispose();
        package.Dispose();
    }

    [Fact]
    public void A_panel_plays_a_film_with_its_sound_until_it_is_closed()
    {
        Run("assert(ClientUtil.PlayVideo(panel, 'film.mp4', true, false))");
        var panel = Get<SceneObject>("panel");
        Resources.RunUntil(() => Step() && Get<bool>("image.Texture ~= nil"));
        var (video, sound) = (panel.FindComponent<VideoPlayer>()!, panel.FindComponent<AudioSource>()!);
        Assert.True(video.IsPlaying && sound.IsPlaying && !video.Loop);

        // Hidden, it stands still; shown again, it begins anew.
        panel.SetActive(false);
        Assert.False(video.IsPlaying || sound.IsPlaying);
        panel.SetActive(true);
        Resources.RunUntil(() => Step() && video.IsPlaying && sound.IsPlaying);
        Run("Engine.EngineObject.Destroy(panel)");
        Resources.RunUntil(() => Step() && !IsBeingRead());
        Assert.Equal(["cut.mp4", "film.mp4", "text.mp4"], Directory.GetFiles(package.Root).Select(Path.GetFileName).Order());
    }

    [Fact]
    public void The_next_film_in_an_image_ends_those_before_once_it_is_there()
    {
        Run("ClientUtil.PlayVideo(panel, 'film.mp4', true, true)");
        Resources.RunUntil(() => Step() && Get<bool>("image.Texture ~= nil"));
        Run("ClientUtil.PlayVideo(panel, 'missing.mp4', true) ClientUtil.PlayVideo(panel, 'film.mp4', true, false)");
        var panel = Get<SceneObject>("panel");
        Assert.True(panel.FindComponent<VideoPlayer>()!.IsPlaying);
        Resources.RunUntil(() => Step() && panel.Components<VideoBehaviour>().Length == 1);
        Step();
        var (video, sound) = (Assert.Single(panel.Components<VideoPlayer>()), Assert.Single(panel.Components<AudioSource>()));
        Assert.True(video.IsPlaying && sound.IsPlaying && !video.Loop);
        Assert.Same(video.TargetTexture, Get<UILib.RawImage>("image").Texture);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void It_may_be_closed_while_it_is_opened(int frames)
    {
        Run("assert(ClientUtil.PlayVideoFile(panel, 'film.mp4', true))");
        Step(frames);
        Run("Engine.EngineObject.DestroyNow(panel)");
        Resources.RunUntil(() => Step() && !IsBeingRead());
    }

    [Theory]
    [InlineData("missing.mp4")]
    [InlineData("text.mp4")]
    [InlineData("cut.mp4")]
    public void What_is_no_film_shows_nothing(string file)
    {
        Run($"assert(ClientUtil.PlayVideo(panel, '{file}'))");
        Step(2);
        Resources.RunUntil(() => Step() && !IsBeingRead());
        Assert.True(Get<bool>("image.Texture == nil"));
        Run("assert(not pcall(ClientUtil.PlayVideo, panel, '../film.mp4'))");
        Run("assert(not pcall(ClientUtil.PlayVideo, nil, 'film.mp4'))");
    }

    /// <summary>Some ffmpeg is at work on a file of this test.</summary>
    bool IsBeingRead() => Process.GetProcessesByName("ffmpeg").Any(process =>
    {
        try
        {
            return File.ReadAllText($"/proc/{process.Id}/cmdline").Contains(package.Root, StringComparison.Ordinal);
        }
        catch (IOException)
        {
            return false;
        }
    });

    /// <param name="graph">Makes the pictures, named v. A tone of three seconds goes with them.</param>
    internal static void Make(string file, string graph)
    {
        using var ffmpeg = Process.Start("ffmpeg", [
            "-v", "error", "-filter_complex", graph + ";sine=500:d=3[s]", "-map", "[v]", "-map", "[s]",
            "-pix_fmt", "yuv420p", file]);
        ffmpeg.WaitForExit();
        Assert.Equal(0, ffmpeg.ExitCode);
    }
}
