using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Snow over the scene, with gusts. It needs a camera before it begins.</summary>
public sealed class SnowManager : FallingWeather
{
    public SnowManager()
        : base(
            "weather/snow",
            new Vector3(-4000, 0, 0),
            new FallLayers(top: 15, bottom: -20, distance: 35, speed: 10),
            new GroundLayer(delay: 1, lifetime: 10),
            new GustCurve(weakening: 0.1f))
    {
    }

    public static SnowManager Current => ClientParts.Component<SnowManager>();

    /// <summary>Ends the snow at once.</summary>
    public static void Release() => ClientParts.Find<SnowManager>().OrNull()?.End();

    public void StartSnow() => Begin();

    /// <summary>The flakes that are in the air still fall.</summary>
    public void StopSnow() => RunOut();

    /// <param name="count">Meshes of flakes in each layer, from the next snow on.</param>
    /// <param name="speed">Metres a second.</param>
    public void SetFallParams(int count, float speed) => SetDrops(count, speed);

    /// <param name="count">From the next snow on.</param>
    public void SetGroundParams(bool enabled, int count) => SetGround(enabled, count);

    /// <summary>Between gusts the air is still.</summary>
    /// <param name="peak">Wind at the height of a gust, in metres a second.</param>
    /// <param name="calm">Seconds between gusts.</param>
    /// <param name="hold">Seconds for which a gust keeps its strength.</param>
    public void SetIntensityParams(bool enabled, float peak, float calm, float hold) => SetGusts(enabled, 0, peak, calm, hold);

    /// <summary>Called at the beginning of each gust of this snow.</summary>
    public void SetIntensityRiseFunction(LuaFunctionRef? function) => SetGustFunction(function);

    /// <summary>For this snow, unless it has one already.</summary>
    public void CreateSnowCamera(float fieldOfView, float near, float far, float height, float pitch, float yaw, float roll) =>
        MakeCamera(fieldOfView, near, far, height, new Vector3(pitch, yaw, roll));

    private protected override (WeatherPieces Drops, WeatherPieces Ground) TakePieces(WWWLoader bundle) =>
        (new WeatherPieces(bundle, "flakes", "FallingDrops"), new WeatherPieces(bundle, "patches", "SnowPatches"));
}
