using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class WeatherTests(EngineThread engine, VillageGame game) : IClassFixture<VillageGame>
{
    /// <summary>Leaves pictures of all weather in the folder "weather" beside the tests.</summary>
    [Fact]
    public void Pictures() => engine.Run(() =>
    {
        using var world = new WeatherWorld(game);
        var folder = Directory.CreateDirectory(Path.Combine(AppContext.BaseDirectory, "weather")).FullName;
        WeatherWorld.Step(5);
        WeatherWorld.Look(folder + "/dry.png");
        world.Run("rain:SetIntensityParams(true, 0, 12, 3, 5) rain:StartRain()");
        world.RunUntil(() => SceneObject.Find("drops") != null);
        WeatherWorld.Step(40);
        WeatherWorld.Look(folder + "/rain_calm.png");
        WeatherWorld.Step(60);
        WeatherWorld.Look(folder + "/rain_gust.png");
        world.Run("rain:SetLightningParams(true, 0.5, 2, 1)");
        WeatherWorld.Step(16);
        WeatherWorld.Look(folder + "/lightning.png");
        world.Run("RainManager.Release() snow:CreateSnowCamera(30, 5, 80, 0, 0, 0, 0) snow:StartSnow()");
        world.RunUntil(() => SceneObject.Find("flakes") != null);
        WeatherWorld.Step(100);
        WeatherWorld.Look(folder + "/snow.png");
        world.Run("SnowManager.Release() ClientUtil.SetWetWeather(true)");
        Shader.EnableKeyword("WET");
        WeatherWorld.Look(folder + "/wet.png");
    });
}
