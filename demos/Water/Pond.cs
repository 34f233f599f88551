/*
 * Builds a scene with a round hollow in a meadow, water in it, three crates that keep dropping in,
 * and a figure that walks round the shore. Build takes the shared material from the stage first,
 * replaces the flat ground with its own land, and then adds the rest. Radius ties the parts
 * together: the land, the water, the walker's path and the ring of grass are reckoned from it, so
 * a change moves them all. After that, components such as Dropping, Buoyancy and Treading carry on
 * frame by frame.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class Pond : Demo
{
    /// <summary>
    /// The hollow begins 0.6 outside Radius and the water lies 0.3 below the meadow, so the
    /// shoreline comes out at about 3.9 from the middle.
    /// </summary>
    const float Radius = 4.2f, Depth = 2.4f, WaterLevel = -0.3f;

    public override string Summary => "crates that fall into a pond and float, a mirror, and grass that bends below feet";

    public override void Build()
    {
        var material = Stage.Build(new Vector3(0, 3.6f, -10.5f), new Vector3(0, -0.2f, 0));
        // The stage's own flat ground goes, because Land makes the ground here, with the hollow in
        // it.
        foreach (var flat in new[] { "Grass", "Paving" })
            EngineObject.DestroyNow(SceneObject.Find(flat));
        var green = new Material(material) { MainTexture = Grounds.Grass(), MainTextureScale = new Vector2(24) };
        Stage.Add(new MeshBuilder().AddGrid(160, 160, Land).Build("Land"), green, default);
        AddWater();

        // Tufts would throw the shadows of whole sheets.
        EngineObject.DestroyNow(Camera.Main!.SceneObject.FindComponent<SunShadow>());
        var splash = Splash();
        for (var i = 0; i < 3; i++)
            AddCrate(material, splash, i);
        // The path lies 5.4 from the middle, past 4.8 where the hollow ends, so the walker stays
        // on ground of height 0 and need not ask Height.
        var walker = Figure.Add("Walker", Figure.BuildMesh(hasHat: true), material, new Colour(0.66f, 0.22f, 0.2f));
        (walker.Radius, walker.Speed, walker.Start) = (Radius + 1.2f, 1.3f, 150);
        AddGrass(walker.Transform);
    }

    /// <summary>A hollow in a meadow.</summary>
    static (Vector3 Place, Vector3 Normal) Land(float u, float v)
    {
        var at = new Vector2(u - 0.5f, v - 0.5f) * 60;
        // The normal comes from the heights 0.1 to either side along x and z. The differences span
        // 0.2, which is therefore the upward part; level ground gives (0, 1, 0).
        return (new Vector3(at.X, Height(at), at.Y), Vector3.Normalize(new Vector3(
            Height(at - Vector2.UnitX * 0.1f) - Height(at + Vector2.UnitX * 0.1f), 0.2f,
            Height(at - Vector2.UnitY * 0.1f) - Height(at + Vector2.UnitY * 0.1f))));
    }

    static float Height(Vector2 at)
    {
        // Runs from 0 at 4.8 from the middle to 1 at 0.6 and is clamped beyond, then eased so that
        // rim and bed join without a crease. Halfway, at 2.7, part is 0.5 and the height -1.2; the
        // bed lies at -2.4.
        var part = Math.Clamp((Radius + 0.6f - at.Length()) / Radius, 0, 1);
        return -Depth * part * part * (3 - 2 * part);
    }

    static void AddWater()
    {
        var material = new Material(ShaderHost.ReadEmbedded(typeof(Pond).Assembly, "scene_water.shader"));
        // A square of side 10.4 reaches 5.2 from the middle. The land is back at height 0 by 4.8,
        // above the water, so it hides the square's edges.
        var surface = new MeshBuilder()
            .AddGrid(1, 1, static (u, v) => (new Vector3(u - 0.5f, 0, v - 0.5f) * (2 * Radius + 2), Vector3.UnitY))
            .Build("Water");
        var water = Stage.Add(surface, material, new Vector3(0, WaterLevel, 0)).SceneObject;
        water.Layer = ClientParts.Of<GameDefines>().LayerWater;
        // The trigger hangs down from the surface, from -0.3 to -2.7, and so reaches just below
        // the bed.
        var room = water.AddComponent<BoxCollider>();
        (room.IsTrigger, room.Size, room.Centre) =
            (true, new Vector3(2 * Radius + 2, Depth, 2 * Radius + 2), new Vector3(0, -Depth / 2, 0));
        water.AddComponent<PlanarReflection>().sharedMaterial = material;
        water.AddComponent<WaterTile>();
    }

    /// <summary>Drops that fly up, from a template that is never seen itself.</summary>
    static SceneObject Splash()
    {
        var splash = new SceneObject("Splash");
        // Switched off before it gets its particles, so that the template does not play by itself.
        // The crates share this one object.
        splash.SetActive(false);
        var drops = Stage.AddParticles(splash.Transform, default, Vector3.UnitY);
        (drops.Loop, drops.Duration, drops.EmissionRate, drops.StartLifetime) = (false, 0.15f, 400, 0.8f);
        (drops.StartSpeed, drops.Angle, drops.Gravity, drops.Variation) = (3.2f, 35, 8, 0.6f);
        (drops.StartSize, drops.Radius) = (0.09f, 0.3f);
        return splash;
    }

    static void AddCrate(Material material, SceneObject splash, int number)
    {
        var size = new Vector3(0.9f, 0.5f, 0.9f);
        var wood = new MeshBuilder { Colour = new Colour(0.62f, 0.44f, 0.25f, 0) }.AddBox(default, size);
        // The colour counts for the boxes added from here on: the two straps, which stand out 0.02
        // from the crate. The collider keeps to the plain box.
        wood.Colour = new Colour(0.45f, 0.3f, 0.17f, 0);
        foreach (var side in new[] { -0.32f, 0.32f })
            wood.AddBox(new Vector3(side, 0, 0), new Vector3(0.1f, 0.54f, 0.94f));
        // The place does not matter, as Dropping moves the crate above the pond in its first
        // frame; it needs the Rigidbody added below.
        var crate = Stage.Add(wood.Build("Crate"), material, default).SceneObject;
        crate.AddComponent<BoxCollider>().Size = size;
        var body = crate.AddComponent<Rigidbody>();
        (body.Mass, body.Drag, body.AngularDrag) = (40, 0.5f, 1);
        crate.AddComponent<Buoyancy>().Density = 500;
        crate.AddComponent<RippleCreator>().SplashEffect = splash;
        crate.AddComponent<Dropping>().Number = number;
    }

    static void AddGrass(Transform walker)
    {
        ModelResourceManager.Current.AddImageTexture("grass", Tuft());
        var grass = CellQuadScatter.Current;
        // The scatter is shared, so tufts from before must go first.
        grass.Clear();
        // A fixed seed gives the same meadow in each run.
        var random = new Random(5);
        for (var i = 0; i < 700; i++)
        {
            var (sine, cosine) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            // From 6 up to 12 from the middle, so the ring starts just outside the walker's path.
            var far = Radius + 1.8f + random.NextSingle() * 6;
            grass.Spawn(new Vector3(sine * far, -0.2f, cosine * far));
        }

        walker.SceneObject.AddComponent<Treading>();
    }

    static Texture2D Tuft()
    {
        // The picture must be embedded under just this name; otherwise the stream is null and the
        // next line throws.
        using var file = typeof(Pond).Assembly.GetManifestResourceStream("grass.png")!;
        var bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        var tuft = new Texture2D(1, 1);
        tuft.LoadImage(bytes);
        return tuft;
    }
}
