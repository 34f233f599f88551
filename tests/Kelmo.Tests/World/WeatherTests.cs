/*
 * Runs Lua scripts that start, change and stop rain, snow, wind and lightning in a village scene,
 * and checks what then exists, how bright or different the picture is and which callbacks were
 * heard. Each test builds a WeatherWorld on the engine thread and disposes of it at its end.
 * Loading takes an unknown number of frames, so a test first waits with RunUntil and only then
 * counts frames with Step. Object counts taken before and after show whether the weather leaves
 * anything behind.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class WeatherTests(EngineThread engine, VillageGame game) : IClassFixture<VillageGame>
{
    /// <summary>
    /// One frame lasts 0.05 seconds, so 20 steps are one second. The step counts below are worked
    /// out from this and must change with it.
    /// </summary>
    const int FrameRate = 20;

    /// <summary>Gusts after 2 seconds and strikes after 3.</summary>
    const string StormyRain = """
        rain:SetIntensityParams(true, 0, 8, 2, 1)
        rain:SetLightningParams(true, 3, 1, 1)
        rain:SetIntensityRiseFunction(hear('gust'))
        rain:SetLightningFunction(hear('strike'))
        rain:StartRain()
        """;

    const string Snow = "snow:CreateSnowCamera(30, 5, 80, 0, 0, 0, 0) snow:StartSnow()";

    /// <summary>
    /// Rain and snow both answer to this name, so it tells that something falls but not which.
    /// </summary>
    static bool IsFalling => SceneObject.Find("Layer") != null;

    static int ObjectCount => Runtime.Current.Objects.All<SceneObject>().Count;

    /// <summary>Degrees by which the drops lean.</summary>
    static float Slant => MathF.Asin(SceneObject.Find("Layer")!.Transform.Rotation.Z) * 2 * 180 / MathF.PI;

    [Fact]
    public void Each_rain_slants_in_gusts_strikes_and_runs_out() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game, FrameRate);
        var objects = ObjectCount;
        // The second round repeats all of it, so anything the first left behind would show in the
        // counts, the lean or the names heard.
        for (var time = 0; time < 2; time++)
        {
            world.Run(StormyRain);
            world.RunUntil(() => IsFalling);
            // Counted from the first frame with a layer, 39 frames are 1.95 seconds, just short of
            // the gust at 2. Four more make 2.15.
            WeatherWorld.Step(39);
            Assert.Equal(("", 0), (world.Heard(), Slant));
            WeatherWorld.Step(4);
            Assert.Equal("gust", world.Heard());
            WeatherWorld.Step(15);
            Assert.Equal("", world.Heard());
            // Taking the light also steps the scene. With it about 59 frames, 2.95 seconds, have
            // passed, still before the strike at 3; the six that follow go beyond it.
            var before = WeatherWorld.Light();
            WeatherWorld.Step(6);
            Assert.Equal("strike", world.Heard());
            // Slant doubles an arcsine because the Z of a rotation about that axis is the sine of
            // half the angle: 0.0985 stands for about 11.3 degrees.
            Assert.InRange(Slant, 11, 11.5f);
            Assert.True(WeatherWorld.Light() > before * 1.1);

            // A start that comes right after a stop must not call the rain back: it still falls
            // after 5 frames, and after 30 its objects are gone.
            world.Run("rain:StopRain() rain:StartRain()");
            WeatherWorld.Step(5);
            Assert.True(IsFalling);
            WeatherWorld.Step(25);
            Assert.Equal(objects, ObjectCount);
            Assert.Equal("", world.Heard());
        }
    });

    [Fact]
    public void Lightning_ends_with_its_rain() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game, FrameRate);
        var before = WeatherWorld.Light();
        world.Run("rain:SetSplashParams(false, 0) rain:SetLightningParams(true, 1, 3, 4) rain:StartRain()");
        // The condition measures the light of a new frame each time, so the wait ends in the
        // middle of a flash. The release then has to take the flash away at once, to within 5
        // percent.
        world.RunUntil(() => WeatherWorld.Light() > before * 1.3);
        world.Run("RainManager.Release()");
        Assert.InRange(WeatherWorld.Light(), before * 0.95, before * 1.05);
    });

    [Fact]
    public void Snow_falls_slower_and_needs_a_camera() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game, FrameRate);
        var objects = ObjectCount;
        world.Run("snow:SetIntensityParams(true, 10, 1, 1) snow:SetIntensityRiseFunction(hear('gust')) " + Snow);
        world.RunUntil(() => IsFalling);
        WeatherWorld.Step(44);
        Assert.Equal("gust", world.Heard());
        // A lean near 45 degrees means that the flakes drift sideways about as fast as they fall.
        Assert.InRange(Slant, 44, 45.1f);
        world.Run("snow:StopSnow()");
        // Snow ends slowly: it is still there after 2 seconds and gone after 4.
        WeatherWorld.Step(40);
        Assert.True(IsFalling);
        WeatherWorld.Step(40);
        Assert.Equal(objects, ObjectCount);

        // No CreateSnowCamera comes before this start, and the camera made earlier does not
        // outlast the stop, so nothing may appear.
        world.Run("snow:StartSnow()");
        WeatherWorld.Step(40);
        Assert.Equal(objects, ObjectCount);
    });

    [Fact]
    public void Splashes_lie_on_hills() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game, FrameRate);
        // Makes sure that there is a hill at this place; on flat ground the test would prove
        // nothing.
        Assert.True(Ground.Find(-17.5f, -43.5f, out var hill) && hill.Point.Y > 4);
        var above = hill.Point + new Vector3(0, 4, 0);
        WeatherWorld.Eye.Transform.SetPositionAndRotation(above, Maths.FromEuler(new Vector3(50, -90, 0)));
        world.Run("rain:SetDropParams(0, 40) rain:SetSplashParams(true, 10) rain:StartRain()");
        world.RunUntil(() => SceneObject.Find("splash") != null);
        WeatherWorld.Step(200);
        var splashes = WeatherWorld.LookAtOneMoment();
        world.Run("rain:SetSplashParams(false, 10)");
        // Time stands still for both pictures, so the switch alone makes them differ. Splashes
        // hidden below the slope would leave them alike. The limit is a mean over all bytes: one
        // level on every twentieth byte reaches 0.05.
        Assert.True(Difference(splashes, WeatherWorld.LookAtOneMoment()) > 0.05);
    });

    [Fact]
    public void Materials_are_wet_while_it_rains() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game, FrameRate);
        var ground = SceneObject.Find("ground")!.FindComponent<MeshRenderer>()!.SharedMaterial!;
        var dry = ground.Shader;
        // Has no wet counterpart: it is registered like the ground, but must keep its shader
        // throughout.
        var plain = new Material(Shader.Find("Unlit")!);
        RainManager.Current.RegisterWetMaterial("ground", ground);
        RainManager.Current.RegisterWetMaterial("plain", plain);
        string[] ends = ["rain:SetWetParams(false, 0.2, 1)", "RainManager.Release()", "rain:StopRain()"];
        foreach (var end in ends)
        {
            world.Run("rain:SetWetParams(true, 0.2, 1) rain:StartRain()");
            world.RunUntil(() => ground.Shader != dry);
            Assert.Equal("Scene/Ground Wet", ground.Shader!.Name);
            WeatherWorld.Step(20);
            Assert.InRange(ground.GetFloat(ShaderRegistry.WetAmountId), 0.005f, 0.01f);
            world.Run(end);
            // Switching wetness off and releasing the rain must bring the dry shader back without
            // a single frame; only a stop is given 40 frames, as the rain runs out first.
            WeatherWorld.Step(end.Contains("Stop") ? 40 : 0);
            Assert.Equal(dry, ground.Shader);
            Assert.Equal("Unlit", plain.Shader!.Name);
            // The first way out leaves the rain running, so each round ends with a release and the
            // next starts from nothing.
            world.Run("RainManager.Release()");
        }
    });

    [Fact]
    public void A_change_of_scene_ends_all_weather() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game, FrameRate);
        world.Run("rain:StartRain() " + Snow);
        world.RunUntil(() => SceneObject.Find("drops") != null && SceneObject.Find("flakes") != null);
        // No frame is stepped before the check, so the call itself has to remove both kinds of
        // weather.
        world.Run("TerrainHelper.Instance():StopWeather()");
        Assert.False(IsFalling);

        // Also when the scripts forget to end it: it goes with the scene's camera.
        world.Run("rain:StartRain()");
        world.RunUntil(() => IsFalling);
        world.Enter();
        WeatherWorld.Step(2);
        Assert.False(IsFalling);
        world.Run("rain:StartRain()");
        world.RunUntil(() => IsFalling);
    });

    [Fact]
    public void Starts_stops_and_odd_wishes_in_any_order_do_no_harm() => engine.Run(() =>
    {
        // In Lua 0 / 0 is no number and 1 / 0 is infinite, so the managers get both, along with
        // zero, negative and huge values. Some callbacks raise errors, and others release or
        // restart the rain from within its own call.
        string[] wishes =
        [
            "rain:StartRain()", "rain:StartRain()", "rain:StopRain()", "RainManager.Release()",
            "snow:StartSnow()", "snow:StopSnow()", "SnowManager.Release()", "snow:CreateSnowCamera(30, 5, 80, 0, 0, 0, 0)",
            "rain:CreateRainCamera(0, -1, 0 / 0, 1 / 0, 0, 0, 0)", "rain:SetDropParams(0, 0)", "rain:SetDropParams(-1, -1)",
            "rain:SetDropParams(1000000, 0 / 0)", "snow:SetFallParams(3, 1 / 0)", "rain:SetSplashParams(true, 1000000)",
            "rain:SetSplashParams(false, -1)", "snow:SetGroundParams(true, 0)", "rain:SetIntensityParams(true, 0 / 0, -1, 0, 0)",
            "rain:SetLightningParams(true, 0, 0 / 0, 0)", "rain:SetLightningFunction(function() error('oops') end)",
            "snow:SetIntensityRiseFunction(function() error('oops') end)", "rain:SetIntensityRiseFunction(RainManager.Release)",
            "rain:SetLightningFunction(function() rain:StopRain() rain:StartRain() end)",
        ];
        using var world = new WeatherWorld(game, FrameRate);
        var objects = ObjectCount;
        EngineEar.Forget();
        EngineEar.Expect("oops");

        // Whether one of the wishes below comes so far depends on how fast the rain is loaded.
        world.Run("""
            rain:SetLightningParams(true, 0, 1, 0)
            rain:SetLightningFunction(function() error('oops') end)
            rain:StartRain()
            """);
        world.RunUntil(static () => EngineEar.Lines.Exists(static line => line.Text.Contains("oops")));
        // A fixed seed gives the same order on each run, so a failure can be repeated. Next(4)
        // gives 0 to 3 frames; with 0, two wishes meet within one frame.
        var random = new Random(3);
        for (var i = 0; i < 400; i++)
        {
            world.Run(wishes[random.Next(wishes.Length)]);
            WeatherWorld.Step(random.Next(4));
        }

        Assert.DoesNotContain(EngineEar.Lines, static line => line.Kind == LogKind.Error);
        // The wishes may have left odd drop and splash values behind, so usable ones are set
        // before the closing check that an ordinary storm still works.
        world.Run("""
            RainManager.Release() SnowManager.Release()
            rain:SetDropParams(2, 40) rain:SetSplashParams(true, 4)
            """);
        Assert.Equal(objects, ObjectCount);
        world.Run(StormyRain);
        world.RunUntil(() => IsFalling);
        // 65 frames are 3.25 seconds, enough for the gust at 2 and the strike at 3.
        WeatherWorld.Step(65);
        Assert.Equal("gust strike", world.Heard());
    });

    [Fact]
    public void Without_bundle_or_camera_nothing_falls() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game, FrameRate);
        var objects = ObjectCount;
        var bundle = ClientPaths.StreamingAssetsRoot + "/" + PackageLayout.Bundle("weather/rain");
        // With the bundle moved away the start finds nothing to load. Once it is back, a new start
        // must work, so the failure may not be remembered.
        File.Move(bundle, bundle + ".away");
        world.Run("rain:StartRain()");
        WeatherWorld.Step(20);
        Assert.Equal(objects, ObjectCount);
        File.Move(bundle + ".away", bundle);
        world.Run("rain:StartRain()");
        world.RunUntil(() => IsFalling);

        // It stays with the camera with which it began.
        var second = new SceneObject("Second", typeof(Camera)) { Tag = "MainCamera" };
        WeatherWorld.Step(2);
        Assert.True(IsFalling);
        // Eye is looked up as the main camera and still gives the first one here. The rain has to
        // end with it and not move over to the second.
        EngineObject.DestroyNow(WeatherWorld.Eye);
        WeatherWorld.Step(1);
        Assert.False(IsFalling);
        EngineObject.DestroyNow(second);
        world.Run("rain:StartRain() " + Snow);
        WeatherWorld.Step(40);
        Assert.False(IsFalling);
    });

    [Fact]
    public void Fifty_starts_and_stops_leave_everything_level() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game, FrameRate);
        // Five rounds come first, so that what is loaded once and then kept is not taken for a
        // loss in the fifty that are measured.
        Cycle(5);
        var objects = ObjectCount;
        LostMemory.AssertNone(1_000_000, () => Cycle(50));
        Assert.Equal(objects, ObjectCount);

        void Cycle(int times)
        {
            for (var i = 0; i < times; i++)
            {
                // The two texts are joined without a space, which Lua accepts, as a closing
                // bracket ends the call before it.
                world.Run(StormyRain + Snow);
                world.RunUntil(() => SceneObject.Find("drops") != null && SceneObject.Find("flakes") != null);
                world.Run("RainManager.Release() SnowManager.Release()");
            }
        }
    });

    [Fact]
    public void Plants_follow_the_wind_and_copies_differ() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game, FrameRate);
        WeatherWorld.Step();
        var first = Wind();
        WeatherWorld.Step(5);
        Assert.NotEqual(first, Wind());

        // With the wind switched off the vectors stay as scripts set them, so the next two
        // pictures differ only by the bend.
        world.Run("wind:SetWindEnabled(false) wind:SetGlobalWindVectors(Vector4.New(0, 0, 0, 0), Vector4.New(0, 0, 0, 0))");
        var still = WeatherWorld.LookAtOneMoment();
        world.Run("wind:SetGlobalWindVectors(Vector4.New(3, 0, 0, 0), Vector4.New(0, 0, 0, 0))");
        var bent = WeatherWorld.LookAtOneMoment();
        Assert.True(Difference(still, bent) > 1);
        world.Run("""
            SceneMaterialJitter.Instance():ApplyRandomFloat('tree', 'tree', '_Sway', 0.2, 3)
            SceneMaterialJitter.Instance():ApplyRandomFloat('nobody', 'tree', '_Sway', 0, 3)
            """);
        // Compared with the bent picture, so the new difference comes from the sway given to the
        // trees. The call for 'nobody' must pass without an error.
        Assert.True(Difference(bent, WeatherWorld.LookAtOneMoment()) > 0.3);

        world.Run("wind:SetWindEnabled(true)");
        WeatherWorld.Step();
        Assert.NotEqual(new Vector4(3, 0, 0, 0), Wind());

        static Vector4 Wind() => Shader.GetGlobalVector("_Wind");
    });

    [Fact]
    public void A_scene_that_is_entered_in_wet_weather_shines_and_flashes() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game, FrameRate);
        world.Run("wind:SetWindEnabled(false)");
        var dry = WeatherWorld.LookAtOneMoment();
        // Only a scene that is entered afterwards turns wet; the present one must look as before,
        // to within one level.
        world.Run("ClientUtil.SetWetWeather(true)");
        Assert.InRange(Difference(dry, WeatherWorld.LookAtOneMoment()), 0, 1);

        world.Enter();
        var sun = SceneObject.Find("Sun")!.FindComponent<Light>()!;
        var own = sun.Intensity;
        Assert.True(Difference(dry, WeatherWorld.LookAtOneMoment()) > 3);
        var flashes = new List<int>();
        for (var frame = 0; frame < 25 * FrameRate; frame++)
        {
            Runtime.Current.Step();
            // A flash lasts several frames, so one is noted only if more than a second has passed
            // since the last one noted. 25 seconds must hold exactly two, the first between frames
            // 158 and 224.
            if (sun.Intensity > own * 1.5f && (flashes.Count == 0 || frame - flashes[^1] > FrameRate))
                flashes.Add(frame);
        }

        Assert.Equal(2, flashes.Count);
        Assert.InRange(flashes[0], 7.9f * FrameRate, 11.2f * FrameRate);

        // Whoever dims the sun meanwhile, and puts it back, is not disturbed.
        foreach (var strength in new[] { own * 0.8f, own })
        {
            // Waits for a flash and sets the sun in the middle of it. A second later the value
            // must stand, so the flash may not write back the strength it found.
            world.RunUntil(() => sun.Intensity > own * 1.5f);
            sun.Intensity = strength;
            WeatherWorld.Step(FrameRate);
            Assert.Equal(strength, sun.Intensity);
        }

        world.RunUntil(() => sun.Intensity > own * 1.5f);
        world.Run("ClientUtil.SetWetWeather(false)");
        Assert.InRange(Difference(dry, WeatherWorld.LookAtOneMoment()), 0, 1);
        Assert.Equal(own, sun.Intensity);
    });

    /// <summary>Leaves pictures of all weather in the folder "weather" beside the tests.</summary>
    [Fact]
    public void Pictures() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game, FrameRate);
        var folder = Directory.CreateDirectory(Path.Combine(AppContext.BaseDirectory, "weather")).FullName;
        Runtime.Current.Rendering.ScreenSize = (960, 540);
        var ground = SceneObject.Find("ground")!.FindComponent<MeshRenderer>()!;
        RainManager.Current.RegisterWetMaterial("ground", ground.SharedMaterial!);
        LookAtSquare();
        world.Run("""
            ScreenEffectManager.SetColourScreen(true, 0.6, 0.65, 1)
            rain:SetDropParams(4, 40)
            rain:SetIntensityParams(true, 0, 14, 3, 5)
            rain:StartRain()
            """);
        world.RunUntil(() => IsFalling);
        WeatherWorld.Step(45);
        WeatherWorld.Save(folder + "/rain.png");
        WeatherWorld.Step(50);
        WeatherWorld.Save(folder + "/gust.png");
        // An interval of 0 brings a strike with the next frame, and 100 then keeps others away
        // while the picture waits half a second.
        world.Run("rain:SetLightningParams(true, 0, 0.6, 1)");
        WeatherWorld.Step();
        world.Run("rain:SetLightningParams(true, 100, 0.6, 1)");
        WeatherWorld.Step(10);
        WeatherWorld.Save(folder + "/lightning.png");
        world.Run("RainManager.Release() snow:SetFallParams(4, 10) " + Snow);
        world.RunUntil(() => IsFalling);
        WeatherWorld.Step(100);
        WeatherWorld.Save(folder + "/snow.png");
        world.Run("SnowManager.Release() ClientUtil.SetWetWeather(true)");
        world.Enter();
        // Entering the scene replaces its camera, so the view is set again.
        LookAtSquare();
        WeatherWorld.Save(folder + "/wet.png");

        static void LookAtSquare() =>
            WeatherWorld.Eye.Transform.SetPositionAndRotation(new Vector3(31, 3, -47), Maths.FromEuler(new Vector3(8, 0, 0)));
    });

    /// <summary>Of all bytes, on average.</summary>
    static double Difference(byte[] first, byte[] second) =>
        first.Zip(second, static (a, b) => Math.Abs(a - b)).Average();
}
