/*
 * Checks the waves, distortions and blurs that scripts start on the main camera: that they show,
 * end on time, tell their function once and leave the picture as it was. Switches pairs a script
 * that starts an effect with one that stops it, and two tests go through the pairs, singly and all
 * together. The others measure the end in frames or send odd values. Time is counted in frames of
 * a fixed rate given to StillVillage, so the numbers of steps hold only for that rate.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class WaveAndBlurTests(EngineThread engine)
{
    /// <summary>
    /// Script text that is pasted into the calls of Switches; other tests define a script global of
    /// the same name and value instead.
    /// </summary>
    const string Middle = "Vector2.New(0.5, 0.5)";

    /// <summary>Each with the frame in which it is looked at.</summary>
    static readonly (string On, string Off, int Frame)[] Switches =
    [
        ($"CameraEffectControl.SetScreenDistortion(true, {Middle}, 0.01, 1.34, 0.4, 0.02, nil)",
            $"CameraEffectControl.SetScreenDistortion(false, {Middle}, 0, 0, 0, 0, nil)", 14),
        ($"CameraEffectControl.SetScreenDistortion2Default(true, {Middle}, 0.1, 0.01, 1.34, 0.2, 0, 1, nil)",
            $"CameraEffectControl.SetScreenDistortion2Default(false, {Middle}, 0, 0, 0, 0, nil)", 12),
        ($"CameraEffectControl.SetScreenDistortion3Default(true, {Middle}, 0.03, 1.34, 0.2, 0, 1, 1.5, nil)",
            $"CameraEffectControl.SetScreenDistortion3Default(false, {Middle}, 0, 0, 0, 0, 0, 0, nil)", 12),
        ($"CameraEffectControl.SetScreenDistortion4(true, {Middle}, 0, 0.03, 1.5, 0.4, 0, 1, 1.5, 1, nil)",
            $"CameraEffectControl.SetScreenDistortion4(false, {Middle}, 0, 0, 0, 0, 0, 0, 0, 0, nil)", 12),
        ("CameraEffectControl.StartScreenWaterWave(60, -30, 1, 0.3, 0.6, nil)",
            "CameraEffectControl.DisableScreenWaterWave()", 10),
        ($"CameraEffectControl.SetScreenWave(true, 1, {Middle}, 0.02, 3, 1, 1.5)",
            $"CameraEffectControl.SetScreenWave(false, 0, {Middle}, 0, 0, 0, 0)", 3),
        ("CameraEffectControl.AddTwirlEffects()", "CameraEffectControl.RemoveAllEffects()", 10),
        ("CameraEffectControl.SetMotionBlur(true, 4, 0.26, 2.94, 1, 0.02, nil)",
            "CameraEffectControl.SetMotionBlur(false, 0, 0, 0, 0, 0, nil)", 4),
        ("CameraEffectControl.SetMotionBlurSec(true, 4, 0.26, 2.94, 0.2, 0.2, 1, 0.02, nil)",
            "CameraEffectControl.SetMotionBlurSec(false, 0, 0, 0, 0, 0, 0, 0, nil)", 8),
        ("CameraEffectControl.SetMotionBlurSec(true, 4, 0.26, 0, 0.2, 0.2, 1, 0.02, nil)",
            "CameraEffectControl.SetMotionBlurSec(false, 0, 0, 0, 0, 0, 0, 0, nil)", 8),
        ("ScreenEffectManager.StartTimedBlur(true, 4, 0.26, 2.94, 1, 0, nil)",
            "ScreenEffectManager.StartTimedBlur(false, 0, 0, 0, 0, 0, nil)", 3),
        ("ScreenEffectManager.StartScreenWavePass(true, 60, -30, 1, 0.3, 0.6, nil)",
            "ScreenEffectManager.StartScreenWavePass(false, 0, 0, 0, 0, 0, nil)", 10),
        ($"ScreenEffectManager.SetScreenWave(true, {Middle}, 0.02, 3, 1, 1.5)",
            $"ScreenEffectManager.SetScreenWave(false, {Middle}, 0, 0, 0, 0)", 3),
        ("if not entity then entity = SceneEntity.New() entity:InitFromTemplate(1, nil) end "
            + "ScreenEffectManager.SetDepthOfField(true, entity, 1, 0.2, 0.6, 3, 2)",
            "ScreenEffectManager.SetDepthOfField(false, nil, 0, 0, 0, 0, 0)", 2),
    ];

    [Fact]
    public void Each_distorts_the_picture_and_leaves_it_as_it_was() => engine.Run(() =>
    {
        using var village = new StillVillage(30);
        // The plain picture is taken with this switch on, so it has gone the same way as the
        // changed ones.
        village.Run("ScreenEffectManager.SetNoOpSwitch(true)");
        var plain = StillVillage.Look();
        // The pairs share one village and one plain picture, so an effect that left something
        // behind would also upset the pairs after it.
        foreach (var (on, off, frame) in Switches)
        {
            village.Run(on);
            StillVillage.Step(frame);
            // Look runs one more frame, so the picture is that of frame + 1 after the start.
            var changed = StillVillage.Look();
            Assert.True(StillVillage.Difference(plain, changed) > 20, on);
            // The panel must stay white, so effects may bend the scene but not what is drawn over
            // it.
            Assert.True(StillVillage.ShowsPanel(changed), on);
            Assert.True(IsUpright(changed), on);
            village.Run(off);
            Assert.InRange(StillVillage.Difference(plain, StillVillage.Look()), 0, 1);
        }
    });

    /// <summary>In frames from the call on. Rings and what fades count frames, all else counts seconds.</summary>
    [Theory]
    [InlineData("CameraEffectControl.SetScreenDistortion(true, Middle, 0.01, 1.34, 1, 0.1, done)", 26, 29)]
    [InlineData("CameraEffectControl.SetScreenDistortion2Default(true, Middle, 0, 0.01, 1.34, 1, 0, 2, done)", 23, 23)]
    [InlineData("CameraEffectControl.SetScreenDistortion3Default(true, Middle, 0, 0.01, 1.5, 1, 0, 1, 1, 2, done)", 152, 152)]
    [InlineData("CameraEffectControl.SetScreenDistortion4(true, Middle, 0, 0.01, 1.5, 1, 9, 1, 1, 1, done)", 152, 152)]
    [InlineData("CameraEffectControl.SetScreenDistortion4(true, Middle, 2, 0.01, 1.5, 1, 0, 1, 1, 1, done)", 1, 1)]
    [InlineData("CameraEffectControl.StartScreenWaterWave(60, -30, 1, 0.3, 0.6, done)", 151, 301)]
    [InlineData("CameraEffectControl.SetMotionBlur(true, 4, 0.26, 2.94, 0.2, 0.1, done)", 23, 32)]
    [InlineData("CameraEffectControl.SetMotionBlurSec(true, 4, 0.26, 2.94, 0.2, 0.3, 1, 0.1, done)", 34, 68)]
    [InlineData("ScreenEffectManager.StartTimedBlur(true, 4, 0.26, 2.94, 0.2, 0, done)", 20, 26)]
    [InlineData("ScreenEffectManager.StartScreenWavePass(true, 60, -30, 1, 0.3, 0.6, done)", 91, 181)]
    public void The_end_is_heard_once_and_in_its_frame(string start, int at30, int at60) => engine.Run(() =>
    {
        // Two rates tell seconds from frames. The water wave ends after 151 and 301 frames, five
        // seconds and one frame at both rates, while 23 and 23 is a plain count of frames. The
        // timed blur fits a mixture, 14 frames and 0.2 seconds: 14 + 6 = 20 and 14 + 12 = 26.
        foreach (var (frameRate, expected) in new[] { (30, at30), (60, at60) })
        {
            // Disposed at the end of each round, so the world of one rate is over before the next
            // begins.
            using var village = new StillVillage(frameRate);
            // Both names and the function are globals, because the start and the count are read by
            // later scripts.
            village.Run("""
                Middle, count = Vector2.New(0.5, 0.5), 0
                function done() count = count + 1 end
                """);
            (Camera.Main!.CullingMask, Runtime.Current.Rendering.ScreenSize) = (0, (16, 9));
            // The second run shows that an effect can be started again after it has ended. It
            // waits for the count to go from 1 to 2.
            for (var run = 0; run < 2; run++)
            {
                village.Run(start);
                var frames = 0;
                // The limit of 400 lies above the longest expected run, 301, so an end that never
                // comes fails the check below instead of hanging.
                for (; frames < 400 && village.Number("count") == run; frames++)
                    StillVillage.Step();

                // The clock's sums differ a little from run to run.
                Assert.InRange(frames, expected - run, expected);
            }

            // Waits on to show that the function is not called again afterwards.
            StillVillage.Step(20);
            Assert.Equal(2, village.Number("count"));
        }
    });

    [Fact]
    public void A_blur_that_waits_does_not_follow_one_that_came_before_it() => engine.Run(() =>
    {
        using var village = new StillVillage(30);
        // Asks for a blur that begins only after a second. The next call starts one on the same
        // camera at once and must take the place of the waiting one.
        village.Run("CameraEffectControl.SetMotionBlur(true, 4, 0.1, 1, 0, 1, nil)");
        CameraEffectControl.Current.SetMotionBlurOn(StillVillage.Eye, 4, 0.1f, 1, 0);
        var blur = StillVillage.Eye.FindComponent<MotionBlurScreenEffect>()!;
        Assert.True(blur.Enabled);
        StillVillage.Step(20);
        // The 40 frames in all are 1.3 seconds at this rate, longer than the wait, so a blur that
        // still came late would be caught here.
        for (var frame = 0; frame < 20; frame++)
        {
            Assert.False(blur.Enabled);
            StillVillage.Step();
        }
    });

    [Fact]
    public void What_is_switched_off_stays_silent_and_a_function_may_fail_or_start_the_next() => engine.Run(() =>
    {
        using var village = new StillVillage(30);
        (Camera.Main!.CullingMask, Runtime.Current.Rendering.ScreenSize) = (0, (16, 9));
        // The function raises an error when called, so a call would show up among the engine's
        // lines. Switching off the timed blur returns the same object that switching it on gave.
        village.Run("""
            Middle = Vector2.New(0.5, 0.5)
            function never() error('called') end
            CameraEffectControl.SetScreenDistortion(true, Middle, 0.1, 1, 1, 0.1, never)
            CameraEffectControl.SetScreenDistortion(false, Middle, 0, 0, 0, 0, nil)
            CameraEffectControl.SetMotionBlur(true, 4, 0.1, 1, 0, 0, never)
            CameraEffectControl.SetScreenDistortion4(true, Middle, 0, 0.1, 1, 1, 0, 1, 1, 1, never)
            CameraEffectControl.StartScreenWaterWave(60, -30, 1, 0.3, 0.6, never)
            local blur = ScreenEffectManager.StartTimedBlur(true, 4, 0.1, 1, 0, 0, never)
            assert(ScreenEffectManager.StartTimedBlur(false, 0, 0, 0, 0, 0, nil) == blur)
            """);
        StillVillage.Step(2);
        village.Run("""
            CameraEffectControl.SetScreenDistortion4(false, Middle, 0, 0, 0, 0, 0, 0, 0, 0, nil)
            CameraEffectControl.DisableScreenWaterWave()
            """);
        // Clears the lines so far, so the check after 200 frames sees only what these frames have
        // written.
        EngineEar.Forget();
        StillVillage.Step(200);
        Assert.Empty(EngineEar.Lines);
        // Announced before the script, because the errors come from functions that the engine
        // calls in later frames.
        EngineEar.Expect("this one fails");
        // The first call is made by the script itself, and pcall swallows its error. It starts an
        // effect whose end calls the function again, which starts another; the third call starts
        // none. That makes a count of 3 but only two errors in the lines. The next effect is
        // started before the error is raised, so the failure must not stop the chain.
        village.Run("""
            count = 0
            function again()
                count = count + 1
                if count < 3 then
                    CameraEffectControl.SetScreenDistortion4(true, Middle, 0, 0.1, 0.45, 1, 0, 1, 1, 1, again)
                end
                error('this one fails')
            end
            pcall(again)
            """);
        // Long enough for one effect to end but not for the second, which the 20 further frames
        // allow for.
        StillVillage.Step(11);
        Assert.Equal(2, village.Number("count"));
        StillVillage.Step(20);
        Assert.Equal(3, village.Number("count"));
        Assert.Equal(2, EngineEar.Lines.Count(static line => line.Text.Contains("this one fails")));
    });

    [Fact]
    public void Air_shimmers_where_it_is_now_and_every_time() => engine.Run(() =>
    {
        const int layer = 30;
        using var village = new StillVillage(30);
        // Registers the picture under the path that belongs to the name used in the script, so no
        // file is needed.
        ModelResourceManager.Current.AddImageTexture(PackageLayout.EffectTexture("noise"), Noise());
        var air = SceneObject.CreatePrimitive(PrimitiveKind.Quad);
        var eye = Camera.Main!.Transform;
        (air.Layer, Camera.Main.CullingMask) = (layer, ~(1 << layer));
        air.Transform.SetParent(eye, false);
        var plain = StillVillage.Look();
        const string on = "CameraEffectControl.SetMaskScreenDistortion(true, 0.1, 0.1, 0, 0.4, false, 'noise', 4, 1)";
        // The quad is in view, but its layer is not yet the one for distortion, and the camera
        // leaves that layer out. The picture must therefore be exactly plain.
        Place(-1);
        village.Run(on);
        StillVillage.Step(2);
        Assert.Equal(plain, StillVillage.Look());
        // Used as a layer number here, not as a set of bits.
        GameDefines.Current.LayerDistortionMask = layer;
        foreach (var side in new[] { -1, 1 })
        {
            village.Run(on);
            // The quad first stands on the other side and is moved just before the picture is
            // taken. Changes on its new side alone show that its place is read in that very frame
            // and not kept from an earlier one.
            Place(-side);
            StillVillage.Step(2);
            Place(side);
            var changed = StillVillage.Look();
            Assert.True(Changes(plain, changed, side) > 500);
            Assert.Equal(0, Changes(plain, changed, -side));
            // With the three frames before, that makes 18, or 0.6 seconds, by which the shimmer
            // must be over. The second round then shows that it can start anew.
            StillVillage.Step(15);
            Assert.Equal(plain, StillVillage.Look());
        }

        // A noise picture that does not exist may cost a little precision but must not spoil the
        // view.
        village.Run("CameraEffectControl.SetMaskScreenDistortion(true, 0.1, 0.1, 0, 1, true, 'no such noise', 0, 0)");
        StillVillage.Step(2);
        Assert.InRange(StillVillage.Difference(plain, StillVillage.Look()), 0, 3);

        // At 1.2 to the side a quad of width 1 reaches from 0.7 to 1.7, so it stays within one
        // half of the picture.
        void Place(int side) => air.Transform.LocalPosition = new Vector3(side * 1.2f, 0, 2);
    });

    [Fact]
    public void All_at_once_while_the_window_changes() => engine.Run(() =>
    {
        using var village = new StillVillage(30);
        village.Run("ScreenEffectManager.SetNoOpSwitch(true)");
        var plain = StillVillage.Look();
        var (pictures, objects) = Count();
        for (var time = 0; time < 3; time++)
        {
            // All effects start within one script. The entity for the depth of field is a global
            // made only once, so later rounds add no further one to the count.
            village.Run(string.Join('\n', Switches.Select(static pair => pair.On)));
            StillVillage.Step(4);
            foreach (var size in new[] { (64, 300), (1, 1), (1280, 3), (StillVillage.Width, StillVillage.Height) })
            {
                // The last size is the usual one, which the comparisons below need, as they cut
                // the picture by fixed sides.
                Runtime.Current.Rendering.ScreenSize = size;
                StillVillage.Step(2);
            }

            var changed = StillVillage.Look();
            Assert.True(StillVillage.ShowsPanel(changed) && IsUpright(changed));
            village.Run(string.Join('\n', Switches.Select(static pair => pair.Off)));
            Assert.InRange(StillVillage.Difference(plain, StillVillage.Look()), 0, 1);
            StillVillage.Step(40);
            // The first round may create things that are kept for reuse, so the count after it is
            // the measure. Rounds two and three must not add to it.
            if (time == 0)
                (pictures, objects) = Count();
        }

        Assert.Equal((pictures, objects), Count());

        static (int Pictures, int Objects) Count()
        {
            // Collects first, so that what only waits for the collector is not taken for something
            // kept.
            GC.Collect();
            return (
                Runtime.Current.Objects.All<RenderTexture>().Count(static picture => picture.IsCreated()),
                Runtime.Current.Objects.All<EngineObject>().Count);
        }
    });

    [Fact]
    public void Odd_wishes_do_no_harm() => engine.Run(() =>
    {
        using var village = new StillVillage();
        // A small screen is enough, as no picture is compared here; Look's helpers would not fit
        // this size.
        Runtime.Current.Rendering.ScreenSize = (64, 36);
        GameDefines.Current.LayerDistortionMask = 30;
        // The values are texts, so the script itself works out the undefined and infinite ones.
        foreach (var value in new[] { "0", "-1", "1e6", "0 / 0", "1 / 0", "-1 / 0" })
        {
            village.Run($$"""
                local v = {{value}}
                local place = Vector2.New(v, v)
                CameraEffectControl.SetScreenDistortion(true, place, v, v, v, v, nil)
                CameraEffectControl.SetScreenDistortion2Default(true, place, v, v, 1, v, v, v, nil)
                CameraEffectControl.SetScreenDistortion3Default(true, place, 0, v, 1, v, v, v, v, v, nil)
                CameraEffectControl.SetScreenDistortion4(true, place, 0, v, 1, v, v, v, v, v, nil)
                CameraEffectControl.StartScreenWaterWave(v, v, v, v, v, nil)
                CameraEffectControl.SetScreenWave(true, v, place, v, v, v, v)
                CameraEffectControl.SetMaskScreenDistortion(true, v, v, 0, 1, true, nil, v, v)
                CameraEffectControl.SetMotionBlurOn(CameraEffectControl.MainCameraObject(), v, v, v, v)
                CameraEffectControl.SetMotionBlurSec(true, v, v, v, v, v, 1, 0.001, nil)
                ScreenEffectManager.StartTimedBlur(true, v, v, v, v, v, nil):SetParams(v, v)
                ScreenEffectManager.StartScreenWavePass(true, v, v, v, v, v, nil)
                ScreenEffectManager.SetScreenWave(true, place, v, v, v, v)
                ScreenEffectManager.SetDepthOfField(true, SceneEntity.New(), v, v, v, v, v)
                """);
            StillVillage.Step(3);
        }

        // A pass that was made without a camera has to accept parameters too.
        village.Run("TimedBlurPass.New():SetParams(1, 2)");
        EngineObject.DestroyNow(StillVillage.Eye);
        // Without a main camera, starting a blur gives nil instead of an error, and the other
        // calls simply return.
        village.Run("""
            assert(ScreenEffectManager.StartTimedBlur(true, 4, 1, 1, 1, 1, nil) == nil)
            assert(CameraEffectControl.SetMotionBlur(true, 4, 1, 1, 1, 1, nil) == nil)
            CameraEffectControl.AddTwirlEffects()
            CameraEffectControl.DisableScreenWaterWave()
            """);
        StillVillage.Step();
    });

    static Texture2D Noise()
    {
        const int side = 16;
        var noise = new Texture2D(side, side, TextureFormat.Rgba32, mipChain: false);
        // White falls on each third pixel counted through the rows. As 16 is no multiple of 3, the
        // pattern shifts from row to row: white starts at x = 0, then 2, then 1. The noise thus
        // varies in both directions.
        for (var i = 0; i < side * side; i++)
            noise.SetPixel(i % side, i / side, i % 3 == 0 ? Colour.White : Colour.Black);
        noise.Apply();
        return noise;
    }

    /// <summary>Pixels that differ in the left (-1) or right half.</summary>
    static int Changes(byte[] before, byte[] after, int side) => Enumerable.Range(0, before.Length / 3).Count(pixel =>
        pixel % StillVillage.Width < StillVillage.Width / 2 == side < 0 && before[pixel * 3] != after[pixel * 3]);

    /// <summary>The sky is bluer than the ground.</summary>
    static bool IsUpright(byte[] picture) => Blueness(picture.TakeLast(picture.Length / 8)) > Blueness(
        picture.Skip(StillVillage.PanelSide * StillVillage.Width * 3).Take(picture.Length / 8));

    /// <summary>
    /// Sums blue minus red, which may be negative. The sums can be compared only because both
    /// strips are equally long: an eighth of the picture, 7200 pixels, taken from the top and from
    /// just above the panel.
    /// </summary>
    static long Blueness(IEnumerable<byte> picture) =>
        picture.Chunk(3).Sum(static pixel => (long)pixel[2] - pixel[0]);
}
