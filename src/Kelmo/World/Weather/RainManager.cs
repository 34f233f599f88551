using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Rain over the scene, with gusts, splashes, lightning, and materials that become wet.</summary>
public sealed class RainManager : FallingWeather
{
    readonly RainLightning lightning = new();
    readonly WetMaterials wet = new();
    LuaFunctionRef? onLightning;

    public RainManager()
        : base(
            "weather/rain",
            new Vector3(-3000, 0, 0),
            new FallLayers(top: 30, bottom: -15, distance: 24, speed: 40),
            new GroundLayer(delay: 0.7f, lifetime: 1),
            new GustCurve(weakening: 0.2f))
    {
    }

    public static RainManager Current => ClientParts.Component<RainManager>();

    /// <summary>Ends the rain at once.</summary>
    public static void Release() => ClientParts.Find<RainManager>().OrNull()?.End();

    public void StartRain() => Begin();

    /// <summary>The drops that are in the air still fall.</summary>
    public void StopRain() => RunOut();

    /// <param name="count">Meshes of drops in each layer, from the next rain on.</param>
    /// <param name="speed">Metres a second.</param>
    public void SetDropParams(int count, float speed) => SetDrops(count, speed);

    /// <param name="interval">Seconds between strikes.</param>
    /// <param name="strength">By how much the picture grows brighter.</param>
    /// <param name="duration">Seconds.</param>
    public void SetLightningParams(bool enabled, float interval, float strength, float duration) =>
        (lightning.Enabled, lightning.Interval, lightning.Strength, lightning.Duration) = (enabled, interval, strength, duration);

    /// <param name="count">From the next rain on.</param>
    public void SetSplashParams(bool enabled, int count) => SetGround(enabled, count);

    /// <param name="floor">Wind between gusts, in metres a second.</param>
    /// <param name="peak">Wind at the height of a gust.</param>
    /// <param name="calm">Seconds between gusts.</param>
    /// <param name="hold">Seconds for which a gust keeps its strength.</param>
    public void SetIntensityParams(bool enabled, float floor, float peak, float calm, float hold) =>
        SetGusts(enabled, floor, peak, calm, hold);

    /// <summary>Switched off, the materials are dry at once.</summary>
    /// <param name="wetness">0 to 1; reached slowly.</param>
    /// <param name="wetValue">How much they shine.</param>
    public void SetWetParams(bool enabled, float wetness, float wetValue) => wet.Set(enabled, wetness, wetValue);

    /// <summary>Called at each strike of this rain.</summary>
    public void SetLightningFunction(LuaFunctionRef? function) => onLightning = function;

    /// <summary>Called at the beginning of each gust of this rain.</summary>
    public void SetIntensityRiseFunction(LuaFunctionRef? function) => SetGustFunction(function);

    /// <summary>For this rain, unless it has one already.</summary>
    public void CreateRainCamera(float fieldOfView, float near, float far, float height, float pitch, float yaw, float roll) =>
        MakeCamera(fieldOfView, near, far, height, new Vector3(pitch, yaw, roll));

    /// <summary>A material of the scene that becomes wet when it rains, if there is a wet variant of its shader.</summary>
    public void RegisterWetMaterial(string name, Material material) => wet.Register(name, material);

    /// <summary>Ends the rain at once and forgets the materials of the scene.</summary>
    internal static void LeaveScene()
    {
        Release();
        ClientParts.Find<RainManager>().OrNull()?.wet.Clear();
    }

    private protected override (WeatherPieces Drops, WeatherPieces Ground) TakePieces(WWWLoader bundle) =>
        (new WeatherPieces(bundle, "drops", "FallingDrops"), new WeatherPieces(bundle, "splash", "RainSplash"));

    private protected override void OnBegun(WWWLoader bundle, Transform mainCamera)
    {
        MakeCamera(30, 5, 50, 0, new Vector3(30, 0, 0));
        lightning.Build(bundle, mainCamera);
        wet.Begin(bundle.LoadAsset("wet", typeof(Texture2D)) as Texture);
    }

    private protected override void WhileFalling()
    {
        wet.Soak();
        if (lightning.Step())
            onLightning.Run();
    }

    private protected override void WhileRunningOut() => wet.Dry();

    private protected override void OnOver()
    {
        lightning.Clear();
        wet.Restore();
        onLightning?.Dispose();
        onLightning = null;
    }
}
