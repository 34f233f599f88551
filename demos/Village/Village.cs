/*
 * Assembles the village: light, ground, houses and trees, a screen fed by a second camera, twenty
 * villagers and the main camera. Build creates the shared material first, because the instance
 * method Add and the villagers use it, and hands the sun from AddLight to AddCamera for the
 * shadows. Buildings, Figure and Grounds supply meshes and textures. One seeded random generator
 * runs through AddBuildings and AddVillagers, so their order affects how the scene looks.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class Village : Demo
{
    static readonly Colour[] Dyes =
    [
        new(0.66f, 0.22f, 0.2f), new(0.27f, 0.4f, 0.6f), new(0.88f, 0.83f, 0.73f), new(0.32f, 0.5f, 0.4f),
        new(0.52f, 0.4f, 0.57f), new(0.8f, 0.6f, 0.34f), new(0.38f, 0.41f, 0.47f),
    ];

    /// <summary>
    /// The fixed seed repeats the same scene on each run. One more or one fewer draw changes what
    /// comes after it.
    /// </summary>
    readonly Random random = new(4);
    Material material = null!;

    public override string Summary => "twenty villagers on a square in the sun, and a screen that shows them from above";

    public override void Build()
    {
        material = new Material(ShaderHost.ReadEmbedded(typeof(Village).Assembly, "Lit.shader"));
        var sun = AddLight();
        AddGround();
        AddBuildings();
        AddScreen();
        AddVillagers();
        AddCamera(sun);
    }

    static Light AddLight()
    {
        var sun = (Light)new SceneObject("Sun").AddComponent(typeof(Light));
        sun.Transform.EulerAngles = new Vector3(42, 52, 0);
        (sun.Colour, sun.Intensity) = (new Colour(1, 0.88f, 0.7f), 0.95f);
        RenderSettings.AmbientSky = new Colour(0.46f, 0.53f, 0.66f);
        RenderSettings.AmbientEquator = new Colour(0.4f, 0.41f, 0.45f);
        RenderSettings.AmbientGround = new Colour(0.3f, 0.27f, 0.22f);
        (RenderSettings.Fog, RenderSettings.FogStart, RenderSettings.FogEnd) = (true, 20, 100);
        // Set before the sky is made, which takes its horizon and ground from it, so that distant
        // things fade into the same colour.
        RenderSettings.FogColour = new Colour(0.78f, 0.84f, 0.88f);
        RenderSettings.Skybox = new Material(Shader.Find("Sky")!);
        RenderSettings.Skybox.SetColour("_Horizon", RenderSettings.FogColour);
        RenderSettings.Skybox.SetColour("_Ground", RenderSettings.FogColour);
        return sun;
    }

    static void AddCamera(Light sun)
    {
        // Needs no position, because Stroll places the camera.
        var eye = new SceneObject("Camera", typeof(Camera), typeof(Stroll), typeof(SunShadow), typeof(AfternoonLight))
        {
            Tag = "MainCamera",
        };
        ((SunShadow)eye.FindComponent(typeof(SunShadow))!).Sun = sun;
        ((Camera)eye.FindComponent(typeof(Camera))!).FieldOfView = 42;
    }

    void AddGround()
    {
        var grass = Add("Grass", new MeshBuilder().AddGrid(8, 8,
            (u, v) => (new Vector3(u - 0.5f, 0, v - 0.5f) * 240, Vector3.UnitY)).Build("Grass"), default);
        // Lies 0.02 above the grass; at equal height the two surfaces would flicker.
        var square = Add("Square", new MeshBuilder().AddGrid(1, 1,
            (u, v) => (new Vector3(u - 0.5f, 0, v - 0.5f) * 26, Vector3.UnitY)).Build("Square"),
            new Vector3(0, 0.02f, 0));
        // A copy of the material, since a texture set on the shared one would show on houses and
        // villagers too. Forty repeats over 240 units make a tile 6 units wide.
        grass.SharedMaterial = new Material(material) { MainTexture = Grounds.Grass(), MainTextureScale = new Vector2(40) };
        square.SharedMaterial = new Material(material) { MainTexture = Grounds.Paving(), MainTextureScale = new Vector2(5) };
    }

    void AddBuildings()
    {
        var (large, small) = (Buildings.House(9, 6), Buildings.House(6.5f, 5));
        Add("Hall", large, new Vector3(-7.5f, 0, 15), 0);
        Add("Inn", small, new Vector3(-16.5f, 0, 6), -75);
        Add("Shop", small, new Vector3(16, 0, 8), 70);
        Add("Barn", small, new Vector3(17, 0, -4), 95);
        Add("Mill", small, new Vector3(-17, 0, -5), -95);
        Colour[] leaves = [new(0.93f, 0.62f, 0.7f), new(0.4f, 0.55f, 0.24f), new(0.55f, 0.62f, 0.26f)];
        // Three meshes are made once and shared by the trees; their random numbers are drawn here,
        // ahead of the loop.
        var trees = leaves.Select(colour => Buildings.Tree(random, colour)).ToArray();
        for (var i = 0; i < 90; i++)
        {
            // Turns by about 137.5 degrees each time while the distance grows, which scatters the
            // trees without visible rows. The first eight stand close, at 14.5 to 17.3, and use
            // the first leaf colour; the others start at 26.6.
            var angle = i * 2.39996f;
            var distance = i < 8 ? 14.5f + i * 0.4f : 21 + i * 0.7f;
            var place = new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle)) * distance;
            // Leaves the side toward the camera open. At x 0 trees behind z -6 are dropped, at x
            // 20 those behind z 2. Skipped trees draw no random numbers.
            if (place.Z < MathF.Abs(place.X) * 0.4f - 6)
                continue;
            var tree = Add("Tree", trees[i < 8 ? 0 : random.Next(trees.Length)], place, random.Next(360));
            tree.Transform.LocalScale = new Vector3(1 + random.NextSingle() * 0.7f);
        }
    }

    /// <summary>A camera above the square draws into the picture that hangs in the frame.</summary>
    void AddScreen()
    {
        const float width = 5.4f;
        var place = new Vector3(4.2f, 0, 11);
        Add("Frame", Buildings.Frame(width), place, 14);
        // 640 by 360 has the frame's ratio of 16 to 9, so the picture is not stretched.
        var picture = new RenderTexture(640, 360, 24);
        var above = (Camera)new SceneObject("Above").AddComponent(typeof(Camera));
        above.Transform.Position = new Vector3(0, 17, -9);
        above.Transform.LookAt(new Vector3(0, 0, 0.5f));
        (above.TargetTexture, above.Depth, above.FieldOfView) = (picture, -1, 50);

        var screen = SceneObject.CreatePrimitive(PrimitiveKind.Quad);
        screen.Name = "Screen";
        screen.Transform.LocalScale = new Vector3(width, width * 9 / 16, 1);
        screen.Transform.EulerAngles = new Vector3(0, 14, 0);
        // The height is 2 plus half the picture's, about 3.52. Forward is read after the turn has
        // been set, so the picture moves 0.05 out of the frame along its own facing and clears the
        // board.
        screen.Transform.Position = place + new Vector3(0, 2 + width * 9 / 32, 0) - screen.Transform.Forward * 0.05f;
        ((MeshRenderer)screen.FindComponent(typeof(MeshRenderer))!).SharedMaterial =
            new Material(Shader.Find("Unlit")!) { MainTexture = picture };
    }

    void AddVillagers()
    {
        var (farmer, scholar) = (Figure.BuildMesh(hasHat: true), Figure.BuildMesh(hasHat: false));
        for (var i = 0; i < 20; i++)
        {
            // Every third villager is a farmer. With seven dyes, the seven farmers each get a
            // different one.
            var villager = Figure.Add($"Villager {i + 1}", i % 3 == 0 ? farmer : scholar, material, Dyes[i % Dyes.Length]);
            villager.Transform.LocalScale = new Vector3(0.93f + random.NextSingle() * 0.14f);
            if (i < 13)
            {
                (villager.Radius, villager.Start) = (3 + i % 4 * 1.9f, i * 83);
                // Neighbouring rings go opposite ways, and outer ones faster: villager 5 is on
                // ring 1, with radius 4.9 and speed -1.02.
                villager.Speed = (i % 4 % 2 == 0 ? 1 : -1) * (0.9f + i % 4 * 0.12f);
            }
            else
            {
                // The last seven stand in groups of three, three and one. For i 17 this is group
                // 1, member 1, at angle 160.
                var (group, member) = ((i - 13) / 3, (i - 13) % 3);
                var middle = new Vector3(group * 4.4f - 4.6f, 0, group == 1 ? -4.6f : -2.2f);
                var angle = member * 120 + group * 40;
                // Steps back 0.75 from the group's middle against the direction of the angle, so
                // that looking along that angle means facing the middle.
                villager.Centre = middle - Vector3.Transform(Vector3.UnitZ, Maths.FromEuler(new Vector3(0, angle, 0))) * 0.75f;
                villager.Start = angle;
            }
        }
    }

    /// <summary>
    /// The turn is in degrees about the vertical axis. The renderer is returned so that callers can
    /// replace the shared material, as the ground does.
    /// </summary>
    MeshRenderer Add(string name, Mesh mesh, Vector3 place, float turn = 0)
    {
        var made = new SceneObject(name, typeof(MeshFilter), typeof(MeshRenderer));
        made.Transform.SetPositionAndRotation(place, Maths.FromEuler(new Vector3(0, turn, 0)));
        ((MeshFilter)made.FindComponent(typeof(MeshFilter))!).SharedMesh = mesh;
        var renderer = (MeshRenderer)made.FindComponent(typeof(MeshRenderer))!;
        renderer.SharedMaterial = material;
        return renderer;
    }
}
