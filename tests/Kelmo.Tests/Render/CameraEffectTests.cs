/*
 * Renders a small scene on the engine's thread and compares its pixels before, during and after
 * camera effects. Tests on a StillVillage keep one picture as plain, switch effects through
 * CameraEffectControl in Lua, and expect the very same bytes once an effect is over. That works
 * only because nothing else in the village moves. Look also moves time on by a frame, so each
 * picture taken counts towards the length of a running effect.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>
/// xUnit does not run the tests of one collection in parallel, so these classes can share the
/// engine thread that is passed in.
/// </summary>
[Collection("Engine")]
public sealed class CameraEffectTests(EngineThread engine)
{
    /// <summary>
    /// Calls that start and end each effect, without the CameraEffectControl prefix, which the
    /// tests add. The timed grey fade is ended by SetGrayScreen(false). A pair added here is tried
    /// alone, together with the others, and with the camera put away.
    /// </summary>
    static readonly (string On, string Off)[] Switches =
    [
        ("SetRedScreen(true)", "SetRedScreen(false)"),
        ("SetGrayScreen(true)", "SetGrayScreen(false)"),
        ("StartGrayFade(2, 0.8)", "SetGrayScreen(false)"),
        ("SetBlurScreen(true)", "SetBlurScreen(false)"),
        ("SetRapidBlur(true, 2, 1, 2)", "SetRapidBlur(false)"),
        ("SetScreenFadeOut(true, 2)", "SetScreenFadeOut(false, 0)"),
    ];

    [Fact]
    public void Effects_come_and_go_without_a_trace() => engine.Run(() =>
    {
        using var village = new StillVillage();
        var plain = StillVillage.Look();
        // The appended pair switches everything on, then everything off, to show that effects do
        // not disturb one another's end.
        foreach (var (on, off) in Switches.Append((All(static pair => pair.On), All(static pair => pair.Off))))
        {
            village.Run("CameraEffectControl." + on);
            StillVillage.Step(3);
            var changed = StillVillage.Look();
            Assert.True(StillVillage.Difference(plain, changed) > 20, on);
            // The effect must change the scene and still leave the panel visible.
            Assert.True(StillVillage.ShowsPanel(changed), on);
            village.Run("CameraEffectControl." + off);
            Assert.Equal(plain, StillVillage.Look());
        }

        village.Run("CameraEffectControl.SetBlurScreen(true) CameraEffectControl.RemoveAllEffects()");
        Assert.Equal(plain, StillVillage.Look());
        // The components themselves have to be gone; a disabled one would give the same picture
        // but fail here.
        Assert.Empty(StillVillage.Eye.Components(typeof(ImageEffectBase)));

        // Puts the prefix only between calls, since the loop already adds the first:
        // "SetRedScreen(true) CameraEffectControl.SetGrayScreen(true)" and so on.
        static string All(Func<(string On, string Off), string> choose) =>
            string.Join(" CameraEffectControl.", Switches.Select(choose));
    });

    [Theory]
    [InlineData(20)]
    [InlineData(60)]
    public void Grey_fades_in_and_out_and_works_again(int frameRate) => engine.Run(() =>
    {
        using var village = new StillVillage(frameRate);
        village.Run("CameraEffectControl.StartGrayFade(2, 1)");
        // One picture a frame, for two seconds and two frames more: 42 pictures at a rate of 20.
        // The greyest should come halfway, at index 18 to 20, and the last must be as colourful as
        // any.
        var colour = Enumerable.Range(0, frameRate * 2 + 2).Select(_ => Colourfulness(StillVillage.Look())).ToList();
        Assert.InRange(colour.IndexOf(colour.Min()), frameRate - 2, frameRate);
        Assert.Equal(colour[^1], colour.Max());

        // For good, also while it fades.
        foreach (var before in (string[])["", "CameraEffectControl.StartGrayFade(0.5, 0.3)"])
        {
            village.Run(before);
            // Five frames are at most 0.25 seconds, so the fade of 0.5 seconds in the second round
            // is still under way when grey is switched on for good.
            StillVillage.Step(5);
            village.Run("CameraEffectControl.SetGrayScreen(true)");
            var grey = StillVillage.Look();
            Assert.Equal(0, Colourfulness(grey));
            // A whole second, longer than the earlier fade, which must not take the grey away when
            // its time is up.
            StillVillage.Step(frameRate);
            Assert.Equal(grey, StillVillage.Look());
        }
    });

    /// <summary>As behind a panel that covers everything.</summary>
    [Fact]
    public void Effects_end_while_the_camera_is_put_away() => engine.Run(() =>
    {
        using var village = new StillVillage();
        var (plain, eye) = (StillVillage.Look(), StillVillage.Eye);
        // Everything after the first argument, as the wave is switched off with the same values it
        // was switched on with.
        const string wave = ", 1, Vector2.New(0.5, 0.5), 0.02, 3, 1, 1.5)";
        foreach (var (on, off) in Switches.Append(("SetScreenWave(true" + wave, "SetScreenWave(false" + wave)))
        {
            village.Run("CameraEffectControl." + on);
            StillVillage.Step(3);
            // The effect is switched off while its camera is inactive, so it cannot count on
            // another rendered frame to tidy up. Its traces would show once the camera returns.
            eye.SetActive(false);
            village.Run("CameraEffectControl." + off);
            StillVillage.Step();
            eye.SetActive(true);
            Assert.Equal(plain, StillVillage.Look());
        }

        // Nothing switches this fade off. It is under way when the camera goes, and soon after the
        // return the picture must be plain.
        village.Run("CameraEffectControl.StartGrayFade(1, 1)");
        StillVillage.Step(10);
        eye.SetActive(false);
        StillVillage.Step();
        eye.SetActive(true);
        StillVillage.Step(20);
        Assert.Equal(plain, StillVillage.Look());
    });

    [Fact]
    public void Another_shader_counts_from_the_next_switching_on() => engine.Run(() =>
    {
        using var village = new StillVillage();
        var plain = StillVillage.Look();
        village.Run("CameraEffectControl.SetGrayScreen(true)");
        var grey = StillVillage.Look();
        // This shader passes the picture through unchanged, so which shader is in use can be seen:
        // grey means the old one, plain the new one. The new one must wait until the effect is
        // switched off and on.
        StillVillage.Eye.FindComponent<GrayScreenEffect>()!.shader = Shader.Read(
            "[shader Same]\n_Texture = texture white\n[pass 0]\n[fragment]\nvoid main() { oColour = texture(_Texture, vUv); }",
            "same");
        Assert.Equal(grey, StillVillage.Look());
        village.Run("CameraEffectControl.SetGrayScreen(false) CameraEffectControl.SetGrayScreen(true)");
        Assert.Equal(plain, StillVillage.Look());
    });

    [Fact]
    public void Red_flashes_each_time() => engine.Run(() =>
    {
        using var village = new StillVillage();
        var plain = StillVillage.Look();
        // The flash ends by itself, between 20 and 60 frames after the call. The second round
        // shows that it can be started again without SetRedScreen(false).
        for (var time = 0; time < 2; time++)
        {
            village.Run("CameraEffectControl.SetRedScreen(true)");
            StillVillage.Step(20);
            Assert.True(StillVillage.Difference(plain, StillVillage.Look()) > 20);
            StillVillage.Step(40);
            Assert.Equal(plain, StillVillage.Look());
        }
    });

    [Fact]
    public void Lightning_follows_its_curve() => engine.Run(() =>
    {
        // At 100 frames a second each step is 0.01 seconds, so the frame counts below read as
        // hundredths.
        using var village = new StillVillage(frameRate: 100);
        var bolt = SceneObject.CreatePrimitive(PrimitiveKind.Quad);
        // The effect is to find the bolt by this name under the camera and switch its renderer,
        // which therefore starts disabled.
        bolt.Name = RainLightScreenEffect.BoltName;
        bolt.Transform.SetParent(StillVillage.Eye.Transform, false);
        var renderer = bolt.FindComponent<MeshRenderer>()!;
        renderer.Enabled = false;
        var plain = StillVillage.Look();
        var flash = StillVillage.Eye.AddComponent<RainLightScreenEffect>();
        flash.Flash(1.5f, 2, 4, isLong: false);
        // Frames are counted from the row before, so the rows look at 0.19, 0.30, 0.44, 0.55 and
        // 0.80 seconds. The bolt is seen, hidden and seen again.
        foreach (var (frames, brightness, isSeen) in
            new[] { (19, 2.52f, false), (11, 2.2f, true), (14, 1.64f, true), (11, 2.3f, false), (25, 2.14f, true) })
        {
            StillVillage.Step(frames);
            Assert.Equal(brightness, flash.Brightness, 0.05f);
            Assert.Equal(isSeen, renderer.Enabled);
        }

        Assert.True(StillVillage.Scene(StillVillage.Look()).Average(static part => part)
            > StillVillage.Scene(plain).Average(static part => part) * 1.2);
        // About 1.01 seconds in, counting the frame of the picture above, the effect must have
        // disabled itself and the bolt.
        StillVillage.Step(20);
        Assert.False(flash.Enabled || renderer.Enabled);
        Assert.Equal(plain, StillVillage.Look());
    });

    [Theory]
    [InlineData(typeof(BloomEffectSec))]
    [InlineData(typeof(BloomEffect))]
    [InlineData(typeof(FastBloomEffect))]
    public void What_is_bright_glows(Type effect) => engine.Run(() =>
    {
        var target = Scenery.Target(64);
        var camera = Scenery.Camera(target);
        Scenery.Quad(Colour.White);
        var bloom = camera.SceneObject.AddComponent(effect);
        if (bloom is BloomEffectSec strong)
            (strong.Threshold, strong.diffusion) = (0.5f, 9);
        camera.Render();
        // Some light has to reach this pixel, while the corner stays dark; dividing by 8 lets
        // values up to 7 pass.
        Assert.True(Scenery.PixelOf(target, 20, 32).R > 5);
        Assert.Equal(0, Scenery.PixelOf(target, 1, 1).B / 8);

        // With a single pixel, sizes divided for a blur could come to 0. It is enough that
        // rendering does not fail.
        camera.TargetTexture = Scenery.Target(1);
        camera.Render();
    });

    [Fact]
    public void Odd_wishes_do_no_harm() => engine.Run(() =>
    {
        using var village = new StillVillage();
        // Clears the lines heard so far, as the counts below include only those of this test.
        EngineEar.Forget();
        // In Lua 0 / 0 is not a number and 1 / 0 is infinity. Each value is tried in each of the
        // three places.
        village.Run("""
            for _, value in ipairs { 0, -1, 1e6, 0 / 0, 1 / 0 } do
                CameraEffectControl.SetRapidBlur(true, value, 1, 1)
                CameraEffectControl.SetRapidBlur(true, 1, value, 1)
                CameraEffectControl.SetRapidBlur(true, 1, 1, value)
            end
            """);
        StillVillage.Step();
        village.Run("CameraEffectControl.SetRapidBlur(false)");

        // The ring ends at once, after the grey effect's turn in this frame.
        village.Run("""
            CameraEffectControl.SetGrayScreen(true)
            CameraEffectControl.SetGrayScreen(false)
            """);
        var plain = StillVillage.Look();
        // The callback starts a grey fade of no length. It must be over at once and not leave a
        // grey frame behind.
        village.Run("""
            CameraEffectControl.SetScreenDistortion4(true, Vector2.New(0, 0), 1, 1, 1, 1, 0, 1, 1, 1, function()
                CameraEffectControl.StartGrayFade(0, 1)
            end)
            """);
        Assert.Equal(plain, StillVillage.Look());

        // Replaces the blur's shader by one that cannot be compiled. The picture must then stay
        // plain, and two frames may log the failure only once.
        ShaderRegistry.Current.RegisterShader(
            Shader.Read("[shader Screen/BlurScreenEffect]\n[pass 0]\n[fragment]\nnonsense", "broken"));
        village.Run("CameraEffectControl.SetBlurScreen(true)");
        Assert.Equal(plain, StillVillage.Look());
        Assert.Equal(plain, StillVillage.Look());
        Assert.Single(EngineEar.Lines);

        village.Run("""
            for _, effect in ipairs { 'SetRedScreen', 'SetGrayScreen', 'SetRapidBlur' } do
                CameraEffectControl[effect](true)
            end
            CameraEffectControl.SetScreenFadeOut(Engine.SceneObject.New('no camera'), true, 1)
            """);
        // The camera is destroyed with several effects still on; neither the next frame nor the
        // calls that then find no camera may raise an error.
        EngineObject.DestroyNow(StillVillage.Eye);
        StillVillage.Step();
        village.Run("""
            assert(not CameraEffectControl.HasMainCamera() and CameraEffectControl.MainCameraObject() == nil)
            CameraEffectControl.SetRedScreen(true)
            CameraEffectControl.StartGrayFade(1, 1)
            CameraEffectControl.SetRapidBlur(true)
            CameraEffectControl.SetScreenFadeOut(true, 1)
            CameraEffectControl.RemoveAllEffects()
            """);
        StillVillage.Step();
        // Since the broken shader's line, only one more may have been logged.
        Assert.Equal(2, EngineEar.Lines.Count);
    });

    [Fact]
    public void The_net_over_the_picture_covers_it()
    {
        // The sizes count corners, not cells: 2 x 2 gives four corners from -1 to 1, row by row
        // from the bottom left, and a single cell. Its two triangles both run clockwise.
        var mesh = PictureGrid.Build(2, 2);
        Assert.Equal([new(-1, -1, 0), new(1, -1, 0), new(-1, 1, 0), new Vector3(1, 1, 0)], mesh.Vertices);
        Assert.Equal([0, 2, 3, 0, 3, 1], mesh.Triangles);
    }

    /// <summary>
    /// Sums the gap between the strongest and weakest channel of each pixel of three bytes: (200,
    /// 100, 50) adds 150, and a grey pixel adds 0.
    /// </summary>
    static int Colourfulness(byte[] picture) =>
        StillVillage.Scene(picture).Chunk(3).Sum(static pixel => pixel.Max() - pixel.Min());
}
