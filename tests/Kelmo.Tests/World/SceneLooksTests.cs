/*
 * Checks that effects started by scripts leave no trace in the picture. The Lua text defines
 * changes, a table of random effect calls, and finish, which switches them all off. The long test
 * takes a description and a picture before any change, then repeats rounds of random changes
 * followed by finish and compares both with the first. A second test does the same for ambient
 * light and a change of scene. Both run on the engine's thread through engine.Run and hold plants
 * and water still, because pictures are compared byte by byte.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>
/// Tests of one xUnit collection do not run side by side, which matters here because screen size,
/// render settings and shader keywords are shared by the whole runtime.
/// </summary>
[Collection("Engine")]
public sealed class SceneLooksTests(EngineThread engine, VillageGame game) : IClassFixture<VillageGame>
{
    /// <summary>Scripts do what they like with weather, shadows and the camera's picture, also from functions that these call.</summary>
    const string Game = """
        local r, fx, post, v2, colour = math.random, CameraEffectControl, ScreenEffectManager, Vector2.New, Colour.New
        local middle, white, clear = v2(0.5, 0.5), colour(1, 1, 1, 1), colour(0, 0, 0, 0)
        local plane, projected = CharacterPlaneShadow.Instance(), CharacterShadow.Instance()
        local light, odd = Vector3.New(-3, 4, 1), { 0 / 0, -1, 0, 1 / 0, 1000000 }
        hero = EntityManager.Instance():CreateEntity(
            1, 2, 'model/m_chest', function(it) it:SetPositionXYZ(31, 0, -42) isThere = true end, false)

        photo = Engine.SceneObject.New('photo'):AddComponent(UILib.RawImage.BoundType())
        local whole, part = Engine.Rect.New(0, 0, 1, 1), Engine.Rect.New(0.2, 0, 0.7, 0.9)

        function finish()
            rain.Release() snow.Release()
            plane:Enable(false, clear, Vector4.New(0, 0, 0, 0), 0, nil)
            projected:DisableShadow()
            hero:SetBlobShadow(false)
            fx.SetRapidBlur(false)
            fx.SetMaskScreenDistortion(false, 1, 1, 0, 1, false, '', 1, 1)
            fx.SetScreenDistortion2Default(false, middle, 1, 1, 1, 1, nil)
            fx.SetScreenDistortion3Default(false, middle, 1, 1, 1, 1, 1, 1, nil)
            fx.SetScreenDistortion4(false, middle, 1, 1, 1, 1, 1, 1, 1, 1, nil)
            fx.DisableScreenWaterWave()
            fx.SetScreenWave(false, 1, middle, 1, 1, 1, 1)
            fx.SetScreenFadeOut(false, 1)
            fx.RemoveAllEffects()
            post.RemoveEffect()
            ClientUtil.SetWetWeather(false)
            fx.MainCameraObject():SetActive(true)
            fx.MainCamera().ViewportRect = whole
        end

        local function anything() changes[r(#changes)]() end
        local ends = { finish, anything, fx.RemoveAllEffects, post.RemoveEffect, function() error('oops') end }
        local function done() return ends[r(#ends + 1)] end
        local function some(usual) return r(4) == 1 and odd[r(#odd)] or usual end
        local function on() return r(4) > 1 end

        changes = {
            function() fx.SetRedScreen(on()) end,
            function() fx.SetGrayScreen(on()) end,
            function() fx.StartGrayFade(some(0.2), 0.5) end,
            function() fx.SetBlurScreen(on()) end,
            function() fx.SetRapidBlur(on(), some(2), some(1), some(3)) end,
            function() fx.SetMotionBlur(on(), some(4), some(0.1), 2, 0.1, some(0.1), done()) end,
            function() fx.SetMotionBlurSec(on(), some(4), 0.2, 2, some(0.1), 0.1, some(0.3), 0.1, done()) end,
            function() fx.SetMotionBlurOn(fx.MainCameraObject(), 4, some(0.1), 2, 0.1) end,
            function() fx.SetMaskScreenDistortion(on(), 1, some(0.1), 0, some(0.4), on(), 'noise', some(2), 1) end,
            function() fx.SetScreenDistortion(on(), middle, some(0.1), 1.5, 0.4, some(0.1), done()) end,
            function() fx.SetScreenDistortion2Default(on(), middle, some(0.1), 1.5, some(0.4), 0, done()) end,
            function() fx.SetScreenDistortion3Default(on(), middle, some(0.1), 1.5, 0.4, 0, some(1), 1, done()) end,
            function() fx.SetScreenDistortion4(on(), middle, 0, some(0.1), 0.5, 0.4, 0, 1, 1.5, 1, done()) end,
            function() fx.StartScreenWaterWave(60, -30, some(1), 0.3, 0.5, done()) end,
            function() fx.SetScreenWave(on(), some(2), middle, 0.01, some(3), 1, 1) end,
            function() fx.SetScreenFadeOut(on(), some(0.5)) end,
            function() fx.AddTwirlEffects() end,
            function() post.SetBloom(on(), some(5), some(0.3), 0.1, 0, some(7), clear, on()) end,
            function() post.SetHeightFog(on(), some(8), 2, some(60), 14, 3, white, on(), on()) end,
            function() post.SetFogMode(some(2)) post.SetFxaa(on()) end,
            function() post.SetColourScreen(on(), some(0.2), 0.7, 1.4) end,
            function() post.SetDepthOfField(on(), hero, some(0.9), 0.2, 0.6, some(3), some(2)) end,
            function() post.SetScreenWave(on(), middle, 0.01, some(3), 1, 1) end,
            function() post.StartTimedBlur(on(), some(4), 0.26, 2.94, some(0.1), 0, done()) end,
            function() post.StartScreenWavePass(on(), 60, -30, 1, some(0.3), 0.5, done()) end,
            function() post.EnableShadow(hero, light, white, some(256), some(3)) end,
            function() post.DisableShadow(hero) end,
            function() projected:EnableShadow(hero, some(20), some(256), 0, 0, some(2)) end,
            function() projected:SetOffsetAndColor(light, white) end,
            function() plane:Enable(on(), white, Vector4.New(3, -4, -1, 0), -1, on() and hero or nil) end,
            function() plane:SetEnabled(on()) end,
            function() CharacterPlaneShadow.OpenHandlePostEffect = on() end,
            function() rain:StartRain() end,
            function() rain:StopRain() end,
            function() rain:SetLightningParams(on(), 0.1, some(1), some(0.5)) rain:SetLightningFunction(done()) end,
            function() rain:SetIntensityParams(on(), 0, some(8), 0.1, 0.1) rain:SetIntensityRiseFunction(done()) end,
            function() snow:CreateSnowCamera(30, 5, 80, 0, 0, 0, 0) snow:StartSnow() end,
            function() snow:StopSnow() end,
            function() ClientUtil.SetWetWeather(on()) end,
            function() ClientUtil.CaptureScreen(photo, nil, r(300), r(300)) end,
            function() fx.MainCameraObject():SetActive(on()) end,
            function() fx.MainCamera().ViewportRect = on() and whole or part end,
        }
        """;

    /// <summary>10,000 rounds in a long run.</summary>
    [Fact]
    public void The_last_picture_is_the_first_whatever_scripts_did() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game);
        EntityManager.Current.LoadModelManifest();
        // The script's some() returns an odd number such as NaN, -1 or infinity one time in four,
        // and done() picks a callback that may clean up, start another change, raise 'oops' or be
        // nil. An effect added to changes needs its counterpart in finish, or later rounds differ
        // from the first. The wind is off because it would move the picture.
        world.Run("wind:SetWindEnabled(false) isThere = false " + Game);
        // The hero is loaded in the background. Waiting for its callback makes sure that the first
        // picture already shows it.
        world.RunUntil(() => world.Get<bool>("isThere"));
        var size = Runtime.Current.Rendering.ScreenSize;
        // The seed fixes the frames and screen sizes chosen here. Which changes are made is drawn
        // by math.random within the script.
        var random = new Random(5);
        var (look, picture) = ("", Array.Empty<byte>());
        // One of the callbacks raises this error on purpose, so it has to be announced before the
        // first round.
        EngineEar.Expect("oops");
        for (var round = 0; round < Endurance.Choose(20, 10_000); round++)
        {
            // Round 0 makes no changes, so that its picture can serve as the measure for the
            // others.
            for (var i = 0; i < 15 && round > 0; i++)
            {
                world.Run("changes[math.random(#changes)]()");
                // Between 0 and 3 frames pass. With 0, the next change meets effects that have not
                // yet had a frame.
                WeatherWorld.Step(random.Next(4));
                // About one change in fifteen is followed by a new size, down to a single pixel,
                // while effects are running.
                if (random.Next(15) == 0)
                    Runtime.Current.Rendering.ScreenSize = (random.Next(1, 300), random.Next(1, 300));
            }

            // In rounds 9, 19 and so on the scene is entered anew with the effects still on, so
            // finish also has to work after a scene has gone.
            if (round % 10 == 9)
                world.Enter();
            world.Run("finish()");
            // Pictures of different sizes could not be equal, so the size returns before anything
            // is compared.
            Runtime.Current.Rendering.ScreenSize = size;
            // This comes after a possible Enter, which brings the scene's water and plants back in
            // motion.
            HoldStill();
            // A few frames let the effects that were just switched off fade from the picture.
            WeatherWorld.Step(3);
            if (round == 0)
                (look, picture) = (Describe(), WeatherWorld.LookAtOneMoment());
            // The description goes first, because a differing setting tells more than two unequal
            // byte arrays.
            Assert.Equal(look, Describe());
            Assert.Equal(picture, WeatherWorld.LookAtOneMoment());
        }
    });

    [Fact]
    public void A_dimmed_scene_leaves_the_next_one_as_it_is() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game);
        world.Run("wind:SetWindEnabled(false)");
        HoldStill();
        var picture = WeatherWorld.LookAtOneMoment();
        world.Run("Engine.RenderSettings.AmbientIntensity, Engine.RenderSettings.AmbientMode = 0.2, 1");
        // This makes sure that the dimming can be seen at all. Otherwise the last comparison would
        // hold even if nothing were reset.
        Assert.NotEqual(picture, WeatherWorld.LookAtOneMoment());
        // The script does not undo its settings, so entering the scene alone has to restore the
        // light.
        world.Enter();
        HoldStill();
        Assert.Equal(picture, WeatherWorld.LookAtOneMoment());
    });

    /// <summary>Plants and water move by themselves.</summary>
    static void HoldStill()
    {
        // A scene may lack water, and a renderer may have empty material slots, so both are passed
        // over. Setting the shared material stills all renderers that use it.
        SceneObject.Find("water").OrNull()?.SetActive(false);
        foreach (var renderer in Runtime.Current.Objects.All<Renderer>())
            foreach (var material in renderer.SharedMaterials)
                material.OrNull()?.SetFloat("_Sway", 0);
    }

    static string Describe()
    {
        // The main camera and the Sun must exist here. The count gives away helper cameras that
        // were left behind, and the target texture a main camera that still draws into an effect's
        // buffer.
        var (eye, sun) = (Camera.Main!, SceneObject.Find("Sun")!.FindComponent<Light>()!);
        var cameras = Runtime.Current.Objects.All<Camera>().Count(static camera => camera.IsActiveAndEnabled);
        return $"{cameras} {eye.TargetTexture} {eye.FieldOfView} {sun.Intensity} {Shader.IsKeywordEnabled("WET")} "
            + $"{RenderSettings.Fog} {RenderSettings.FogEnd} {RenderSettings.AmbientSky}";
    }
}
