namespace Kelmo.Engine;

/// <summary>Light, fog and sky that a scene brings along: they become the render settings when its object is switched
/// on.</summary>
public sealed class SceneLook : ScriptComponent
{
    public Colour AmbientSky = new(0.42f, 0.48f, 0.55f);
    public Colour AmbientEquator = new(0.32f, 0.34f, 0.36f);
    public Colour AmbientGround = new(0.2f, 0.19f, 0.17f);
    public bool Fog;
    public FogMode FogMode;
    public Colour FogColour = new(0.5f, 0.5f, 0.5f);
    public float FogStart;
    public float FogEnd = 300;
    public float FogDensity = 0.01f;
    public Material? Skybox;

    protected internal override void OnEnabled()
    {
        // Scripts may have dimmed the scene before.
        (RenderSettings.AmbientMode, RenderSettings.AmbientIntensity) = (AmbientMode.ThreeColours, 1);
        RenderSettings.AmbientSky = AmbientSky;
        RenderSettings.AmbientEquator = AmbientEquator;
        RenderSettings.AmbientGround = AmbientGround;
        RenderSettings.Fog = Fog;
        RenderSettings.FogMode = FogMode;
        RenderSettings.FogColour = FogColour;
        RenderSettings.FogStart = FogStart;
        RenderSettings.FogEnd = FogEnd;
        RenderSettings.FogDensity = FogDensity;
        RenderSettings.Skybox = Skybox;
    }
}
