/*
 * Tests mirrors in water by rendering small scenes and looking at single pixels. AddEye, AddFloor
 * and AddBox build a scene whose water lies at height zero, so the image of a point is found by
 * negating its y. Look renders a frame and reads the screen, and Pixel, Seen and SeenMirrored find
 * the pixel where a place should appear. PlanarReflection mirrors a whole scene, while the script
 * call SetPlaneReflection mirrors only the hero. Count listens on the static Camera.BeforeRender,
 * which tests set back to null when they are done counting.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class MirrorTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    /// <summary>
    /// Width and height of the screen in pixels. AddEye sets the screen to it, and Read and Pixel
    /// rely on that.
    /// </summary>
    const int Side = 240;

    static readonly Colour Red = new(1, 0, 0), Blue = new(0, 0, 1), Green = new(0, 1, 0), Grey = new(0.5f, 0.5f, 0.5f);

    [Fact]
    public void A_floor_mirrors_the_scene_above_it_while_the_camera_moves() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var eye = AddEye();
        var (left, right) = (AddBox(new Vector3(-1, 1, 0), Red), AddBox(new Vector3(1, 1, 0), Blue));
        // Lies under the floor, where only a mirror that fails to cut off what is below the water
        // would show it. The search for green pixels further down checks this.
        AddBox(new Vector3(0, -0.6f, 0), Green);
        var floor = AddFloor();
        floor.AddComponent<PlanarReflection>();
        floor.AddComponent<WaterTile>();
        // A second water tile that borrows the mirror of the first one. The mirrored scene must
        // still be drawn just once a frame for both.
        var other = AddFloor();
        other.Transform.Position = new Vector3(0, 0, 30);
        other.AddComponent<WaterTile>().reflection = floor.FindComponent<PlanarReflection>();
        floor.FindComponent<PlanarReflection>()!.sharedMaterial = floor.FindComponent<Renderer>()!.SharedMaterial;
        // Counting starts before the first frame, so that the number of frames and of mirror
        // renders can be compared directly.
        var drawn = Count("Mirrored scene");
        world.Frames(2);
        var frames = 2;
        foreach (var place in new[] { new Vector3(0, 3, -7), new(-2, 2.5f, -6), new(2, 4, -6), new(0, 6, -3) })
        {
            eye.Transform.Position = place;
            eye.Transform.LookAt(new Vector3(0, -0.5f, 0));
            // The eye moves and the picture is taken in the same frame, so a mirror that lags one
            // frame behind would show the boxes in the wrong place.
            var picture = Look(world);
            frames++;
            Assert.Equal((Red, Blue), (Seen(picture, eye, left.Position), Seen(picture, eye, right.Position)));
            Assert.Equal((Red, Blue), (SeenMirrored(picture, eye, left), SeenMirrored(picture, eye, right)));
            Assert.DoesNotContain(picture, static pixel => pixel.G > pixel.R + 60 && pixel.G > pixel.B + 60);
        }

        // Two frames at the start and one for each of the four places make 6.
        Assert.Equal(frames, drawn());

        // Edge on and from below there is no mirror to look at.
        foreach (var height in new[] { 0.07f, 0, -3, float.NaN })
        {
            eye.Transform.Position = new Vector3(0, height, -7);
            world.Frames(1);
        }

        Assert.Equal(frames, drawn());
        // Stops the counting, since the hook is static and would outlive this test.
        Camera.BeforeRender = null;
        eye.Transform.Position = new Vector3(0, 3, -7);
        eye.Transform.LookAt(new Vector3(0, -0.5f, 0));
        floor.FindComponent<PlanarReflection>()!.Enabled = false;
        // Without the mirror component the same spot must lose its red, which shows that the red
        // came from the mirror.
        Assert.NotEqual(Red, SeenMirrored(Look(world), eye, left));
    });

    [Fact]
    public void A_mirror_waits_for_a_camera_and_goes_with_its_object() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var floor = AddFloor();
        // The mirror sits on an object of its own, apart from the water, so that it can be
        // switched off while the floor stays.
        var mirror = new SceneObject("Mirror").AddComponent<PlanarReflection>();
        mirror.sharedMaterial = floor.FindComponent<Renderer>()!.SharedMaterial;
        floor.AddComponent<WaterTile>().reflection = mirror;
        var box = AddBox(new Vector3(0, 1, 0), Red);
        // Frames without any camera must pass without harm.
        world.Frames(2);
        // The second round shows that a new camera is found after the first one was destroyed.
        foreach (var _ in new[] { 1, 2 })
        {
            var eye = AddEye();
            Assert.Equal(Red, SeenMirrored(Look(world), eye, box));
            mirror.SceneObject.SetActive(false);
            Assert.NotEqual(Red, SeenMirrored(Look(world), eye, box));
            // Switching the mirror off must also take away the object that draws for it.
            Assert.Null(SceneObject.Find("Mirrored scene"));
            mirror.SceneObject.SetActive(true);
            EngineObject.DestroyNow(eye.SceneObject);
            world.Frames(1);
        }

        // As in a cutscene.
        var first = AddEye();
        world.Frames(1);
        // The first camera is only switched off and still exists, so the mirror must turn to the
        // one that is active now.
        first.SceneObject.SetActive(false);
        var second = AddEye();
        second.Transform.Position = new Vector3(3, 4, -6);
        second.Transform.LookAt(Vector3.Zero);
        Assert.Equal(Red, SeenMirrored(Look(world), second, box));
    });

    [Fact]
    public void Only_the_hero_is_mirrored_in_water_thirty_times_a_second() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        // Called while there is neither an eye nor a floor. It must leave no mirror behind,
        // because the plain picture below is compared with the one after the mirror has been
        // ended.
        world.Run("ClientUtil.SetPlaneReflection(true, 256, 'Floor')");
        var eye = AddEye();
        AddFloor();
        AddBox(new Vector3(1, 1, 0), Blue);
        world.Run("spawn('hero', 0)");
        world.RunUntil("#ready == 1");
        // A hero standing still makes pictures comparable pixel by pixel.
        world.Run("hero = ready[1] hero:SetAnimationSpeed(0) hero:SetPositionXYZ(-0.8, 0.3, 0)");
        world.Frames(2);
        var plain = Look(world);
        var drawn = Count("Mirrored main role");

        // Also while a panel has the camera switched off.
        eye.Enabled = false;
        world.Run("ClientUtil.SetPlaneReflection(true, 512, 'Floor') ClientUtil.SetPlaneReflection(true, 0, 'Floor')");
        eye.Enabled = true;
        // Each round lasts one second of game time. At 144 and 60 frames the mirror keeps to 30
        // renders, at 20 it can have no more than one a frame. One more or less is allowed, since
        // a round may begin between two renders.
        foreach (var (frameRate, expected) in new[] { (144, 30), (60, 30), (20, 20) })
        {
            GameClock.CaptureFrameRate = frameRate;
            var before = drawn();
            world.Frames(frameRate);
            Assert.InRange(drawn() - before, expected - 1, expected + 1);
        }

        // The picture that is shown was taken from elsewhere: still the hero is where he belongs.
        GameClock.CaptureFrameRate = 1000;
        foreach (var x in new[] { 0, 0.3f, 0.6f })
        {
            eye.Transform.Position = new Vector3(x, 3, -7);
            var shown = Look(world);
            // The image of a point one unit above the place where the hero was put.
            var place = Pixel(eye, new Vector3(-0.8f, -1.3f, 0));
            // Compared with the background grey, which the water would show there if the hero were
            // missing.
            Assert.True(Distance(shown[place], (Colour32)Grey) > 60, $"{x}: {shown[place]}");
        }

        // Back to where the plain picture was taken, at a frame rate that renders the mirror in
        // each frame, so that both pictures can be compared.
        eye.Transform.Position = new Vector3(0, 3, -7);
        GameClock.CaptureFrameRate = 20;
        var mirrored = Look(world);
        // The spot where the blue box would be mirrored looks as it did without a mirror.
        Assert.Equal(plain[Pixel(eye, new Vector3(1, -1, 0))], mirrored[Pixel(eye, new Vector3(1, -1, 0))]);
        world.Run("ClientUtil.SetPlaneReflection(false, 512, 'Floor')");
        Assert.Equal(plain, Look(world));
        Assert.Null(SceneObject.Find("Mirrored main role"));
        Camera.BeforeRender = null;
    });

    [Fact]
    public void Water_mirrors_the_hero_until_a_script_ends_it_whichever_camera_looks() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        AddFloor();
        world.Run("hero = spawn('hero', 0)");
        world.RunUntil("#ready == 1");
        world.Run("hero:SetAnimationSpeed(0) hero:SetPositionXYZ(0, 0.3, 0)");
        // Both eyes stand in the same place, so whichever is active must give the same picture.
        var (first, second) = (AddEye(), AddEye());
        second.SceneObject.SetActive(false);
        var plain = Look(world);
        world.Run("ClientUtil.SetPlaneReflection(true, 256, 'Floor')");
        var mirrored = Look(world);
        Assert.NotEqual(plain, mirrored);

        first.SceneObject.SetActive(false);
        // Two frames pass without an active camera, and the mirror must come back with it.
        world.Frames(2);
        first.SceneObject.SetActive(true);
        Assert.Equal(mirrored, Look(world));

        first.SceneObject.SetActive(false);
        second.SceneObject.SetActive(true);
        Assert.Equal(mirrored, Look(world));
        // Ending takes neither a size nor a name.
        world.Run("ClientUtil.SetPlaneReflection(false, 0, nil)");
        second.SceneObject.SetActive(false);
        first.SceneObject.SetActive(true);
        Assert.Equal(plain, Look(world));
    });

    [Fact]
    public void Waves_over_the_water_show_in_it() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var eye = AddEye();
        var water = AddFloor();
        (water.FindComponent<Renderer>()!.SharedMaterial!.Colour, RenderSettings.AmbientSky) = (Red, Colour.White);
        // AddFloor makes still water, so waves have to be asked for.
        water.FindComponent<Renderer>()!.SharedMaterial!.SetFloat("_Waves", 1);
        water.AddComponent<WaterRipples>();
        world.Frames(1);
        // Rendered directly and not through world.Frames, so that no world update comes between
        // the two pictures and only the ripple texture differs.
        eye.Render();
        var still = Read();
        var crests = new Texture2D(8, 8, TextureFormat.Rgba32, mipChain: false);
        // Sets four red pixels along the diagonal and leaves the rest of the texture alone.
        for (var i = 0; i < 8; i += 2)
            crests.SetPixel(i, i, Red);
        crests.Apply();
        Shader.SetGlobalTexture("_Ripples", crests);
        eye.Render();
        // At least an eighth of the picture must change, that is more than 7200 of 57600 pixels.
        Assert.True(Read().Zip(still).Count(static pixel => pixel.First != pixel.Second) > Side * Side / 8);
    });

    /// <summary>Waves show what lies beyond the picture, too.</summary>
    [Fact]
    public void Waves_mirror_as_much_at_the_edges_of_the_screen_as_elsewhere() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var eye = AddEye();
        eye.Transform.Position = new Vector3(0, 4, -2);
        eye.Transform.LookAt(Vector3.Zero);
        // A red ceiling far wider than the view. Wherever a wave bends the look, the mirror should
        // meet red, so a darker pixel means that the picture of the mirror was too small.
        AddBox(new Vector3(0, 30, 0), Red).LocalScale = new Vector3(200, 1, 200);
        var water = AddFloor();
        var material = water.FindComponent<Renderer>()!.SharedMaterial!;
        material.SetFloat("_Waves", 1);
        water.AddComponent<PlanarReflection>().sharedMaterial = material;
        water.AddComponent<WaterTile>();
        world.Frames(2);
        Assert.DoesNotContain(Look(world), static pixel => pixel.R < 200);
    });

    [Fact]
    public void Odd_wishes_do_no_harm() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var eye = AddEye();
        AddFloor();
        // Has a mirror and a water tile but no renderer, so neither finds a material on its own
        // object.
        var bare = new SceneObject("Bare", typeof(PlanarReflection), typeof(WaterTile));
        _ = new SceneObject("No material", typeof(MeshRenderer));
        // Sizes and names are script text, hence the inner quotes and the bare nil. The cases are
        // a huge, a zero and a negative size, an object without a material, an unknown name and no
        // name.
        foreach (var (size, name) in new[]
            { ("100000", "'Floor'"), ("0", "'Bare'"), ("-5", "'No material'"), ("1", "'nobody'"), ("1", "nil") })
        {
            world.Run($"ClientUtil.SetPlaneReflection(true, {size}, {name})");
            world.Frames(3);
        }

        // A material whose shader is not the one for water, followed by a screen of a single
        // pixel.
        bare.FindComponent<PlanarReflection>()!.sharedMaterial = new Material(Shader.Find("Unlit")!);
        Runtime.Current.Rendering.ScreenSize = (1, 1);
        world.Frames(2);
        // Destroys the floor's material while the floor still uses it, and later the only camera
        // as well.
        EngineObject.DestroyNow(SceneObject.Find("Floor")!.FindComponent<Renderer>()!.SharedMaterial, assets: true);
        world.Frames(2);
        EngineObject.DestroyNow(eye.SceneObject);
        // Begins and ends within one script, with no frame and no camera in between, and must
        // leave no object behind.
        world.Run("ClientUtil.SetPlaneReflection(true, 512, 'Floor') ClientUtil.SetPlaneReflection(false, 512, 'Floor')");
        world.Frames(2);
        Assert.Null(SceneObject.Find("Mirrored main role"));
    });

    /// <summary>
    /// Adds a main camera that looks down on the floor from in front. Tests that do not move it get
    /// pictures from the same place, which they can compare as a whole.
    /// </summary>
    static Camera AddEye()
    {
        Runtime.Current.Rendering.ScreenSize = (Side, Side);
        var eye = new SceneObject("Eye") { Tag = "MainCamera" }.AddComponent<Camera>();
        (eye.ClearMode, eye.BackgroundColour) = (ClearMode.Colour, Grey);
        eye.Transform.Position = new Vector3(0, 3, -7);
        eye.Transform.LookAt(new Vector3(0, -0.5f, 0));
        return eye;
    }

    static SceneObject AddFloor()
    {
        var floor = new SceneObject("Floor", typeof(MeshFilter), typeof(MeshRenderer));
        floor.Layer = GameDefines.Current.LayerWater;
        // One square of 20 by 20 around the origin, from -10 to 10, at height zero.
        floor.FindComponent<MeshFilter>()!.SharedMesh = new MeshBuilder()
            .AddGrid(1, 1, static (u, v) => (new Vector3(u - 0.5f, 0, v - 0.5f) * 20, Vector3.UnitY)).Build("Floor");
        // Black, smooth and fully shining, so that the colours seen in the water come from the
        // mirror and not from the water itself.
        var polished = new Material(ShaderRegistry.Current.FindShader("Scene/Water")!) { Colour = Colour.Black };
        polished.SetFloat("_Waves", 0);
        polished.SetFloat("_Shine", 1);
        floor.FindComponent<MeshRenderer>()!.SharedMaterial = polished;
        return floor;
    }

    static Transform AddBox(Vector3 place, Colour colour)
    {
        var box = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        // Unlit, so that a pixel of the box has exactly the given colour.
        box.FindComponent<MeshRenderer>()!.SharedMaterial = new Material(Shader.Find("Unlit")!) { Colour = colour };
        box.Transform.Position = place;
        return box.Transform;
    }

    static Func<int> Count(string camera)
    {
        var count = 0;
        // Assigned and not added, so a new counter replaces the one before it.
        Camera.BeforeRender = eye => count += eye.SceneObject.Name == camera ? 1 : 0;
        return () => count;
    }

    /// <summary>
    /// Moves the world on by one frame, so callers that count frames must count each call.
    /// </summary>
    static Colour32[] Look(EntityWorld world)
    {
        world.Frames(1);
        return Read();
    }

    static Colour32[] Read()
    {
        var picture = new Texture2D(Side, Side);
        picture.ReadPixels(new Rect(0, 0, Side, Side), 0, 0);
        return picture.GetPixels32();
    }

    /// <summary>
    /// Index into the rows of Read. A point at 120.7, 80.2 gives 80 * 240 + 120 = 19320. The place
    /// must lie within the picture, as nothing is clipped here.
    /// </summary>
    static int Pixel(Camera eye, Vector3 place)
    {
        var point = eye.WorldToScreen(place);
        return (int)point.Y * Side + (int)point.X;
    }

    static Colour Seen(Colour32[] picture, Camera eye, Vector3 place) => picture[Pixel(eye, place)];

    /// <summary>
    /// Holds only for water at height zero: a box at -1, 1, 0 is looked for at -1, -1, 0.
    /// </summary>
    static Colour SeenMirrored(Colour32[] picture, Camera eye, Transform box) =>
        Seen(picture, eye, box.Position * new Vector3(1, -1, 1));

    /// <summary>
    /// Sum of the differences of the three colour channels, from 0 to 765, leaving out alpha.
    /// </summary>
    static int Distance(Colour32 first, Colour32 second) =>
        Math.Abs(first.R - second.R) + Math.Abs(first.G - second.G) + Math.Abs(first.B - second.B);
}
