using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Lets a scene shine and ripple when it is entered in wet weather, and its light flicker as if lightning struck.
/// </summary>
public sealed class WetEffectSetting : ScriptComponent
{
    const string Keyword = "WET";

    static readonly int BumpTex = Shader.PropertyId("_WetBumpTex");
    static readonly int BumpTiling1 = Shader.PropertyId("_WetBumpTiling1");
    static readonly int BumpTiling2 = Shader.PropertyId("_WetBumpTiling2");
    static readonly int Factor = Shader.PropertyId("_WetFactor");
    static readonly int RippleTex = Shader.PropertyId("_RippleTex");
    static readonly int RippleTiling = Shader.PropertyId("_RippleTiling");
    static readonly int RippleSpeed = Shader.PropertyId("_RippleSpeed");
    static readonly int RippleStrength = Shader.PropertyId("_RippleStrength");
    static readonly int SpecularColour = Shader.PropertyId("_WetSpecular");

    public Texture? wetBumpTex;

    /// <summary>The normals are read twice, in squares of this many a metre (x, y) that wander (z, w).</summary>
    public Vector4 wetBumpTillingOffset1 = new(0.52f, 0.15f, 0.12f, 0.13f);

    public Vector4 wetBumpTillingOffset2 = new(0.23f, 0.21f, -0.13f, -0.12f);

    /// <summary>How much the ground mirrors.</summary>
    public float wetFactor = 0.2f;

    public Texture? rippleTex;
    public Vector4 rippleTillingOffset = new(40, 40, 0, 0);
    public float rippleSpeed = 30;
    public float rippleStrength = 0.4f;
    public Colour specularColor = Colour.White;

    /// <summary>Seconds from one flash to the next, and how many more at most.</summary>
    public float thunderInterval = 8;

    public float thunderOffset = 3;

    /// <summary>The light's strength during a flash, as part of its own.</summary>
    public AnimationCurve? lightCurve;

    [Stored("_mainLight")]
    Light? mainLight;

    bool isWet;
    float nextFlash;

    /// <summary>Of the light when it does not flash; none while it does not.</summary>
    float? ownIntensity;

    float flashIntensity;

    protected override void OnEnabled()
    {
        isWet = WetWeather.IsOn;
        if (!isWet)
            return;
        Publish();
        PlanFlash();
    }

    protected override void OnFrame()
    {
        if (!isWet)
            return;
        if (!WetWeather.IsOn)
            Dry();
        else if (mainLight != null && lightCurve is { Length: > 0 })
            Flash(mainLight, lightCurve);
    }

    protected override void OnDisabled() => Dry();

    void Publish()
    {
        Shader.EnableKeyword(Keyword);
        Shader.SetGlobalTexture(BumpTex, wetBumpTex);
        Shader.SetGlobalVector(BumpTiling1, wetBumpTillingOffset1);
        Shader.SetGlobalVector(BumpTiling2, wetBumpTillingOffset2);
        Shader.SetGlobalFloat(Factor, wetFactor);
        Shader.SetGlobalTexture(RippleTex, rippleTex);
        Shader.SetGlobalVector(RippleTiling, rippleTillingOffset);
        Shader.SetGlobalFloat(RippleSpeed, rippleSpeed);
        Shader.SetGlobalFloat(RippleStrength, rippleStrength);
        Shader.SetGlobalColour(SpecularColour, specularColor);
    }

    /// <summary>Until the component is switched on again, whatever the weather is.</summary>
    void Dry()
    {
        isWet = false;
        Shader.DisableKeyword(Keyword);
        EndFlash();
    }

    void Flash(Light light, AnimationCurve curve)
    {
        EndFlash(); // what follows reads the light's own strength
        var age = GameClock.Time - nextFlash;
        if (age > curve[curve.Length - 1].Time)
        {
            PlanFlash();
        }
        else if (age > 0)
        {
            ownIntensity = light.Intensity;
            light.Intensity = flashIntensity = light.Intensity * curve.Evaluate(age);
        }
    }

    /// <summary>Whoever has changed the light meanwhile keeps his change.</summary>
    void EndFlash()
    {
        if (ownIntensity is { } intensity && mainLight != null && mainLight.Intensity == flashIntensity)
            mainLight.Intensity = intensity;
        ownIntensity = null;
    }

    void PlanFlash() => nextFlash = GameClock.Time + thunderInterval + Random.Shared.NextSingle() * thunderOffset;
}
