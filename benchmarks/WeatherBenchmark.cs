/*
 * Times a frame without weather, then with rain, then with snow, all in one running game. Rain is
 * given wet materials, lightning and Lua functions before it starts, and is released before the
 * snow so that its cost does not count twice. Wait lets frames pass between starting the weather
 * and measuring it.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo.Benchmarks;

/// <summary>What rain and snow with all their parts add to a frame, drawing apart.</summary>
internal static class WeatherBenchmark
{
    const int Frames = 2000, Materials = 20;

    public static void Run()
    {
        Runtime.Reset();
        _ = new Client();
        using var game = new EffectGame();
        using var scripts = new LuaVmState();
        SceneBundleLoader.Current.LoadShaderBundle();
        _ = new SceneObject("Camera", typeof(Camera)) { Tag = "MainCamera" };
        AnimationBenchmark.Measure("a frame without weather", Frames, EffectGame.Frame);

        var rain = RainManager.Current;
        for (var i = 0; i < Materials; i++)
            rain.RegisterWetMaterial($"{i}", new Material(ShaderRegistry.Current.FindShader("Scene/Ground")!));
        rain.SetIntensityParams(true, 0, 6, 0.1f, 0.1f);
        rain.SetLightningParams(true, 20, 2, 1);
        rain.SetWetParams(true, 1000, 1);
        // The Lua functions do nothing, so what they add is the call into Lua and not the work of
        // a script.
        rain.SetIntensityRiseFunction(scripts.DoString<LuaFunctionRef>("return function() end"));
        rain.SetLightningFunction(scripts.DoString<LuaFunctionRef>("return function() end"));
        rain.StartRain();
        Wait("drops");
        AnimationBenchmark.Measure("with rain, target 0.05 ms more", Frames, EffectGame.Frame);

        RainManager.Release();
        var snow = SnowManager.Current;
        snow.CreateSnowCamera(30, 5, 80, 0, 0, 0, 0);
        snow.StartSnow();
        Wait("flakes");
        AnimationBenchmark.Measure("with snow", Frames, EffectGame.Frame);
        SnowManager.Release();
    }

    static void Wait(string name)
    {
        // Runs frames until the object exists. The name must be one that the started weather gives
        // to an object, or the loop does not end.
        while (SceneObject.Find(name) == null)
            EffectGame.Frame();
    }
}
