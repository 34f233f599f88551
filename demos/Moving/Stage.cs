/*
 * Sets up the surroundings that the moving demos share: light, fog, sky, ground, trees and the
 * main camera. Build comes first, since it creates the camera that demos then find as Camera.Main,
 * and returns the lit material for their own meshes. Add places a mesh as an object, and
 * AddParticles hangs a particle system below one. The render settings are global, so a demo that
 * wants others must change them after Build.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>A small paved place among trees, for whatever moves on it.</summary>
internal static class Stage
{
    const int DotSize = 32;

    /// <summary>Lit by the sun; the mesh's vertices bring the colours.</summary>
    public static Material Build(Vector3 eye, Vector3 target)
    {
        var material = new Material(ShaderHost.ReadEmbedded(typeof(Stage).Assembly, "Lit.shader"));
        var sun = new SceneObject("Sun").AddComponent<Light>();
        sun.Transform.EulerAngles = new Vector3(46, 40, 0);
        (sun.Colour, sun.Intensity) = (new Colour(1, 0.9f, 0.74f), 0.95f);
        RenderSettings.AmbientSky = new Colour(0.46f, 0.53f, 0.66f);
        RenderSettings.AmbientEquator = new Colour(0.42f, 0.43f, 0.46f);
        (RenderSettings.Fog, RenderSettings.FogStart, RenderSettings.FogEnd) = (true, 12, 60);
        RenderSettings.FogColour = new Colour(0.8f, 0.85f, 0.87f);
        RenderSettings.Skybox = new Material(Shader.Find("Sky")!);
        // Sky and ground take the fog's colour at the horizon, so the far meadow melts into the
        // sky without a visible edge.
        RenderSettings.Skybox.SetColour("_Horizon", RenderSettings.FogColour);
        RenderSettings.Skybox.SetColour("_Ground", RenderSettings.FogColour);

        // The square is 120 wide, so its sides lie 60 from the middle, which is where the fog
        // ends.
        var grass = new MeshBuilder()
            .AddGrid(1, 1, static (u, v) => (new Vector3(u - 0.5f, 0, v - 0.5f) * 120, Vector3.UnitY))
            .Build("Grass");
        var green = new Material(material) { MainTexture = Grounds.Grass(), MainTextureScale = new Vector2(24) };
        Add(grass, green, default);
        // Outline points are radius and height. This one goes up the edge and then in to the
        // middle, a disc raised by 0.05; things that stand on it need that height.
        var paving = new MeshBuilder()
            .AddLathe(default, 48, new(5.2f, 0), new(5.2f, 0.05f), new(0, 0.05f))
            .Build("Paving");
        Add(paving, new Material(material) { Colour = new Colour(0.72f, 0.69f, 0.64f) }, default);
        // The fixed seed gives the same tree and the same places on every run. The tree draws from
        // it first, so a change to its use of random numbers also moves the wood.
        var random = new Random(3);
        var tree = Buildings.Tree(random, new Colour(0.4f, 0.55f, 0.24f));
        for (var i = 0; i < 24; i++)
        {
            // 24 steps of 0.262 make 6.288, just about a full circle, with 15 degrees between
            // trees. The distance lies between 10 and 18, well outside the paving.
            var (sine, cosine) = MathF.SinCos(i * 0.262f);
            var place = new Vector3(sine, 0, cosine) * (10 + random.NextSingle() * 8);
            // All trees share one mesh; turning each by another 70 degrees hides that.
            Add(tree, material, place).LocalEulerAngles = new Vector3(0, i * 70, 0);
        }

        var camera = new SceneObject("Camera", typeof(Camera), typeof(SunShadow), typeof(AfternoonLight));
        // The tag makes this the camera that Camera.Main returns.
        camera.Tag = "MainCamera";
        camera.Transform.Position = eye;
        camera.Transform.LookAt(target);
        camera.FindComponent<Camera>()!.FieldOfView = 40;
        // The shadow has no light until it is given one, so a new sun must be handed over here
        // too.
        camera.FindComponent<SunShadow>()!.Sun = sun;
        return material;
    }

    public static Transform Add(Mesh mesh, Material material, Vector3 place)
    {
        var made = new SceneObject(mesh.Name, typeof(MeshFilter), typeof(MeshRenderer));
        made.Transform.Position = place;
        made.FindComponent<MeshFilter>()!.SharedMesh = mesh;
        made.FindComponent<MeshRenderer>()!.SharedMaterial = material;
        return made.Transform;
    }

    /// <summary>Particles below another object, which are seen as soft dots.</summary>
    public static ParticleSystem AddParticles(Transform parent, Vector3 place, Vector3 direction)
    {
        var made = new SceneObject("Particles", typeof(ParticleRenderer));
        // The parent is set without keeping the world position, so place and direction are set
        // afterwards, the place being measured from the parent.
        made.Transform.SetParent(parent, false);
        made.Transform.LocalPosition = place;
        made.Transform.Forward = direction;
        made.FindComponent<ParticleRenderer>()!.SharedMaterial =
            new Material(Shader.Find("Unlit Transparent")!) { MainTexture = SoftDot() };
        return made.AddComponent<ParticleSystem>();
    }

    static Texture2D SoftDot()
    {
        var pixels = new Colour32[DotSize * DotSize];
        for (var i = 0; i < pixels.Length; i++)
        {
            // Maps pixel centres to -1..1 about the middle: column 0 gives 0.5 / 16 - 1 = -0.97.
            // In the corners the length is above 1, and Max holds the base at 0, because a
            // negative one raised to 0.7 is not a number.
            var place = new Vector2(i % DotSize + 0.5f, i / DotSize + 0.5f) / (DotSize / 2f) - Vector2.One;
            pixels[i] = new Colour(1, 1, 1, MathF.Pow(Math.Max(0, 1 - place.Length()), 0.7f));
        }

        // Clamping keeps one edge of the dot from bleeding into the opposite one.
        var picture = new Texture2D(DotSize, DotSize) { WrapMode = TextureWrapMode.Clamp };
        picture.SetPixels32(pixels);
        picture.Apply();
        return picture;
    }
}
