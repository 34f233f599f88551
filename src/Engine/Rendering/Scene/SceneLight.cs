/*
 * Keeps the lights and the surroundings of a scene and writes them into the value structs that
 * shaders get. Write fills in sun, ambient colours and fog; WriteLamps picks the other lights that
 * reach the camera's view. The sun is chosen anew each time MainLight is read, so changes to the
 * lights need no call here.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Sun, ambient light, sky and fog of the present scene.</summary>
internal sealed class SceneLight
{
    /// <summary>
    /// Cosine of 30 degrees, about 0.866, used for all spot lamps alike.
    /// </summary>
    static readonly float EdgeOfCone = MathF.Cos(MathF.PI / 6);

    /// <summary>
    /// Working list of WriteLamps, kept to save allocations and refilled by each call.
    /// </summary>
    readonly List<(float Distance, Light Lamp)> lamps = [];

    /// <summary>Switched-on lights, oldest first.</summary>
    public List<Light> Lights { get; } = [];

    public Light? Sun { get; set; }
    public Material? Skybox { get; set; }
    public AmbientMode AmbientMode { get; set; }
    public Colour AmbientSky { get; set; } = new(0.42f, 0.48f, 0.55f);
    public Colour AmbientEquator { get; set; } = new(0.32f, 0.34f, 0.36f);
    public Colour AmbientGround { get; set; } = new(0.2f, 0.19f, 0.17f);
    public float AmbientIntensity { get; set; } = 1;
    public Colour SubtractiveShadowColour { get; set; } = new(0.42f, 0.48f, 0.63f);

    /// <summary>Kept for whoever asks: the three colours light the scene.</summary>
    public LightProbe AmbientProbe { get; set; }

    public ReflectionLook Reflections { get; } = new();

    public bool HasFog { get; set; }
    public FogMode FogMode { get; set; }
    public Colour FogColour { get; set; } = new(0.5f, 0.5f, 0.5f);
    public float FogDensity { get; set; } = 0.01f;
    public float FogStart { get; set; }
    public float FogEnd { get; set; } = 300;

    /// <summary>The chosen sun, else the brightest directional light.</summary>
    public Light? MainLight
    {
        get
        {
            // The chosen sun counts only while it is alive and active; its kind is not checked.
            if (Sun is { } chosen && chosen.IsAlive && chosen.IsActiveAndEnabled)
                return chosen;
            Light? brightest = null;
            // Only a greater intensity replaces the present choice, so the earlier light wins a
            // tie. Null when there is no directional light.
            foreach (var light in Lights)
                if (light.Kind == LightKind.Directional && (brightest is null || light.Intensity > brightest.Intensity))
                    brightest = light;
            return brightest;
        }
    }

    public void Write(ref CameraValues values)
    {
        // Without a main light the sun's fields keep what the caller had in them.
        if (MainLight is { } sun)
        {
            // Negated, so the vector points from the scene toward the sun.
            values.SunDirection = new Vector4(-sun.Transform.Forward, 0);
            values.SunColour = sun.Colour * sun.Intensity;
        }

        // Flat mode uses the sky colour for all three directions.
        var isFlat = AmbientMode == AmbientMode.Flat;
        values.AmbientSky = AmbientSky * AmbientIntensity;
        values.AmbientEquator = (isFlat ? AmbientSky : AmbientEquator) * AmbientIntensity;
        values.AmbientGround = (isFlat ? AmbientSky : AmbientGround) * AmbientIntensity;
        values.FogColour = FogColour;
        // Modes other than the two exponential ones count as linear. The first number of Fog is 0
        // without fog, else the mode's number plus one.
        var mode = FogMode is FogMode.Exponential or FogMode.ExponentialSquared ? FogMode : FogMode.Linear;
        values.Fog = new Vector4(HasFog ? (int)mode + 1 : 0, FogDensity, FogStart, FogEnd);
    }

    /// <summary>Lamps that shine into the picture. False when there are none.</summary>
    public bool WriteLamps(ref LightValues values, in CameraValues camera)
    {
        lamps.Clear();
        var frustum = new Frustum(camera.ViewProjection);
        var eye = new Vector3(camera.Position.X, camera.Position.Y, camera.Position.Z);
        // A lamp outside the view stays while its range reaches in: with range 10, depth -8 is
        // kept and -10 is not. The test for a range above 0 also protects the division below.
        foreach (var light in Lights)
            if (light.Kind != LightKind.Directional && light.Range > 0 && light.Intensity > 0
                && frustum.Depth(light.Transform.Position) > -light.Range)
                lamps.Add((Vector3.Distance(light.Transform.Position, eye), light));
        // Sorting matters only when some must be dropped: then the nearest stay. Otherwise the
        // order of Lights is kept.
        if (lamps.Count > LightValues.MostLamps)
            lamps.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
        values.LampCount = Math.Min(lamps.Count, LightValues.MostLamps);
        for (var i = 0; i < values.LampCount; i++)
        {
            // Range 10 gives 0.01 as the last number of Place. Lamps that are not spots get a zero
            // direction and the edge -1, below any cosine a cone test could yield.
            var lamp = lamps[i].Lamp;
            values.Lamps[i] = new LightValues.Lamp
            {
                Place = new Vector4(lamp.Transform.Position, 1 / (lamp.Range * lamp.Range)),
                Colour = lamp.Colour * lamp.Intensity,
                Cone = lamp.Kind == LightKind.Spot ? new Vector4(lamp.Transform.Forward, EdgeOfCone) : -Vector4.UnitW,
            };
        }

        return lamps.Count > 0;
    }
}
