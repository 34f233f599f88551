/*
 * Gives static access to the light, sky, fog and reflection settings of the running engine. It
 * holds no state: each property reads and writes the SceneLight of the current runtime's render
 * system, and those for reflections, halos and flares go one step further, to its Reflections. Two
 * properties, AmbientSky and AmbientLight, lead to the same value.
 */
namespace Kelmo.Engine;

/// <summary>Light, sky and fog of the present scene. Distances in metres.</summary>
public static class RenderSettings
{
    /// <summary>
    /// Only the switch: start, end, mode, colour and density are separate settings that this setter
    /// does not touch.
    /// </summary>
    public static bool Fog
    {
        get => Scene.HasFog;
        set => Scene.HasFog = value;
    }

    public static float FogStart
    {
        get => Scene.FogStart;
        set => Scene.FogStart = value;
    }

    public static float FogEnd
    {
        get => Scene.FogEnd;
        set => Scene.FogEnd = value;
    }

    public static FogMode FogMode
    {
        get => Scene.FogMode;
        set => Scene.FogMode = value;
    }

    public static Colour FogColour
    {
        get => Scene.FogColour;
        set => Scene.FogColour = value;
    }

    public static float FogDensity
    {
        get => Scene.FogDensity;
        set => Scene.FogDensity = value;
    }

    public static AmbientMode AmbientMode
    {
        get => Scene.AmbientMode;
        set => Scene.AmbientMode = value;
    }

    /// <summary>
    /// Shares its value with AmbientLight, so setting either changes what both return.
    /// </summary>
    public static Colour AmbientSky
    {
        get => Scene.AmbientSky;
        set => Scene.AmbientSky = value;
    }

    public static Colour AmbientEquator
    {
        get => Scene.AmbientEquator;
        set => Scene.AmbientEquator = value;
    }

    public static Colour AmbientGround
    {
        get => Scene.AmbientGround;
        set => Scene.AmbientGround = value;
    }

    public static float AmbientIntensity
    {
        get => Scene.AmbientIntensity;
        set => Scene.AmbientIntensity = value;
    }

    /// <summary>The same light from everywhere; the sky's colour when there are three.</summary>
    public static Colour AmbientLight
    {
        get => Scene.AmbientSky;
        // Assigns the sky's colour alone. The mode, equator and ground are not set here, so a
        // caller who wants even light from a three-colour scene must also set AmbientMode to Flat.
        set => Scene.AmbientSky = value;
    }

    public static Colour SubtractiveShadowColour
    {
        get => Scene.SubtractiveShadowColour;
        set => Scene.SubtractiveShadowColour = value;
    }

    public static Material? Skybox
    {
        get => Scene.Skybox;
        set => Scene.Skybox = value;
    }

    /// <summary>None leaves the choice to the engine: the brightest directional light.</summary>
    public static Light? Sun
    {
        get => Scene.Sun;
        set => Scene.Sun = value;
    }

    /// <summary>
    /// A read-only struct, handed out by value: to change one of its colours, build a new probe,
    /// for instance using a with expression, and assign it whole.
    /// </summary>
    public static LightProbe AmbientProbe
    {
        get => Scene.AmbientProbe;
        set => Scene.AmbientProbe = value;
    }

    /// <summary>
    /// From here to FlareFadeSpeed the values live in ReflectionLook, which keeps them as given.
    /// Null, its initial value, means no custom cube map.
    /// </summary>
    public static CubeMap? CustomReflection
    {
        get => Scene.Reflections.Custom;
        set => Scene.Reflections.Custom = value;
    }

    public static float ReflectionIntensity
    {
        get => Scene.Reflections.Intensity;
        set => Scene.Reflections.Intensity = value;
    }

    public static int ReflectionBounces
    {
        get => Scene.Reflections.Bounces;
        set => Scene.Reflections.Bounces = value;
    }

    public static int ReflectionMode
    {
        get => Scene.Reflections.Mode;
        set => Scene.Reflections.Mode = value;
    }

    /// <summary>
    /// Starts at 128 and counts pixels for each side, so 128 stands for faces of 128 by 128.
    /// </summary>
    public static int ReflectionResolution
    {
        get => Scene.Reflections.Resolution;
        set => Scene.Reflections.Resolution = value;
    }

    public static float HaloStrength
    {
        get => Scene.Reflections.HaloStrength;
        set => Scene.Reflections.HaloStrength = value;
    }

    public static float FlareStrength
    {
        get => Scene.Reflections.FlareStrength;
        set => Scene.Reflections.FlareStrength = value;
    }

    public static float FlareFadeSpeed
    {
        get => Scene.Reflections.FlareFadeSpeed;
        set => Scene.Reflections.FlareFadeSpeed = value;
    }

    /// <summary>
    /// Looked up on every access instead of being kept, so the properties follow whichever runtime
    /// is current. The first access may also create the render system, since Runtime.Rendering
    /// makes it on demand.
    /// </summary>
    static SceneLight Scene => Runtime.Current.Rendering.Light;
}
