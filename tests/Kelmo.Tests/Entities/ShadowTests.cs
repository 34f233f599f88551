/*
 * Checks the kinds of shadow a hero can throw by comparing pixels of small pictures. Build sets up
 * a sloping ground, a camera and a motionless hero, and defines the Lua globals hero, roles and
 * ground that the scripts in Shadows use. A test takes a plain picture with Look, switches a
 * shadow on, takes another one, and Shade lists the pixels that became darker. Since nothing else
 * moves, those pixels are the shadow. Further tests cover cameras, frame rates and senseless
 * arguments.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class ShadowTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    /// <summary>
    /// Width and height of the pictures. Pixel p lies in column p % 240 and row p / 240, which the
    /// tests use to find the middle of a shadow.
    /// </summary>
    const int Side = 240;

    /// <summary>
    /// Tests pick entries by index, so the order matters. Entry 1 sets the global shadow and entry
    /// 2 the global plane; entry 4 uses plane without setting it, so whoever takes it alone has to
    /// set it first. Each Off has to undo its On.
    /// </summary>
    static readonly (string Name, string On, string Off)[] Shadows =
    [
        ("disc", "hero:SetBlobShadow(true)", "hero:SetBlobShadow(false)"),
        ("projected", """
            shadow = CharacterShadow.Instance()
            shadow.CullingMask, shadow.IgnoreLayers = roles, ground
            shadow:EnableShadow(hero, 20, 256, 0, 0, 2)
            shadow:SetOffsetAndColor(Vector3.New(-3, 4, 1), Colour.New(0.4, 0.4, 0.5, 1))
            """, "shadow:DisableShadow()"),
        ("planar", """
            plane = CharacterPlaneShadow.Instance()
            assert(plane:Enable(true, Colour.New(0, 0, 0.1, 0.6), Vector4.New(3, -4, -1, 0), roles, hero))
            assert(CharacterPlaneShadow.GetShadowCamera() ~= nil)
            """, "plane:Enable(false, Colour.New(0, 0, 0, 0), Vector4.New(0, 0, 0, 0), 0, nil)"),
        ("shadow map", "ScreenEffectManager.EnableShadow(hero, Vector3.New(-3, 4, 1), Colour.New(0.6, 0, 0, 1))",
            "ScreenEffectManager.DisableShadow(hero)"),
        ("planar, over the finished picture", """
            CharacterPlaneShadow.OpenHandlePostEffect = false
            plane:Enable(true, Colour.New(0, 0, 0.1, 0.6), Vector4.New(3, -4, -1, 0), roles, hero)
            """, "plane:SetEnabled(false)"),
    ];

    [Fact]
    public void Shadows_lie_on_the_slope_away_from_the_light() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build(world);
        world.Run("ScreenEffectManager.SetNoOpSwitch(true)");
        foreach (var (name, on, off) in Shadows)
        {
            // Taken anew for each kind, with the previous one switched off.
            var plain = Look(world);
            world.Run(on);
            world.Frames(2);
            var shade = Shade(plain, Look(world));
            Assert.True(shade.Count > 50, name);
            // The average column and row of the dark pixels, as the middle of the shadow.
            var (left, low) = (shade.Average(static pixel => pixel % Side), shade.Average(static pixel => pixel / Side));
            // The light comes from the left, at X -3, so a thrown shadow lies right of the middle
            // column 120, while the disc stays under the hero.
            Assert.True(name == "disc" ? left is > 95 and < 115 : left > 125, $"{name}: {left}");
            Assert.InRange(low, 90, 105);

            // Whoever jumps leaves the shadow on the ground.
            world.Run("hero:SetPositionXYZ(0, 0.6, 0)");
            var jump = Look(world);
            world.Run("hero:SetPositionXYZ(0, 0, 0)");
            // Looks at the pixels of the old shadow and counts those that are still dark. A shadow
            // that rose with the body would leave them. The limit is lower for thrown shadows,
            // which shift along the ground.
            Assert.True(shade.Count(pixel => jump[pixel].R < plain[pixel].R - 20) > (name == "disc" ? 30 : 5), name);
            world.Run(off);
            world.Frames(1);
            Assert.Empty(Shade(plain, Look(world)));
        }
    });

    /// <summary>The planar ones have a camera of their own.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    public void Shadows_keep_to_the_part_of_the_screen_that_the_camera_fills(int kind) => engine.Run(() =>
    {
        const float low = 0.2f, height = 0.8f;
        using var world = new EntityWorld(game);
        Build(world);
        // Place begins with Off, which needs this global before any On has set it.
        world.Run("plane = CharacterPlaneShadow.Instance()");
        var whole = Place();
        Camera.Main!.ViewportRect = new Rect(0.25f, low, 0.5f, height);
        var part = Place();
        // The field of view is vertical, so both axes shrink with the height of 0.8. The strip is
        // centred across, at 0.25 + 0.5 / 2, so X shrinks towards 120, while Y starts at 240 * 0.2
        // = 48. A middle at (140, 100) should move to (136, 128), give or take 3 pixels.
        Assert.Equal(Side / 2 + (whole.X - Side / 2) * height, part.X, 3f);
        Assert.Equal(Side * low + whole.Y * height, part.Y, 3f);

        (float X, float Y) Place()
        {
            world.Run(Shadows[kind].Off);
            world.Frames(2);
            var plain = Look(world);
            world.Run(Shadows[kind].On);
            world.Frames(2);
            var shade = Shade(plain, Look(world));
            return ((float)shade.Average(static pixel => pixel % Side), (float)shade.Average(static pixel => pixel / Side));
        }
    });

    [Fact]
    public void No_shadow_is_left_when_a_disc_took_the_place_of_the_map() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build(world);
        world.Run("ScreenEffectManager.SetNoOpSwitch(true)");
        var plain = Look(world);
        // The second call, with 0 at the end, replaces the shadow map by a disc. Switching off for
        // another entity must not take it away from the hero.
        world.Run("""
            local light, dark = Vector3.New(-3, 4, 1), Colour.New(0.6, 0, 0, 1)
            ScreenEffectManager.EnableShadow(hero, light, dark)
            ScreenEffectManager.EnableShadow(hero, light, dark, 0)
            ScreenEffectManager.DisableShadow(SceneEntity.New())
            """);
        world.Frames(2);
        Assert.True(Shade(plain, Look(world)).Count > 50);
        world.Run("ScreenEffectManager.DisableShadow(hero)");
        // Neither the disc nor the map that came before it may be left.
        Assert.Empty(Shade(plain, Look(world)));
    });

    [Fact]
    public void The_disc_goes_when_a_hero_throws_a_real_shadow() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build(world);
        world.Run(Shadows[1].On);
        world.Frames(2);
        var shadow = Look(world);
        world.Run("shadow:DisableShadow() hero:SetBlobShadow(true)");
        world.Frames(2);
        Assert.NotEqual(shadow, Look(world));
        world.Run(Shadows[1].On);
        world.Frames(2);
        // Equal to the pixel, so the disc switched on in between has gone without being asked to.
        Assert.Equal(shadow, Look(world));
    });

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void The_disc_throws_no_shadow(int kind) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build(world);
        world.Run("plane = CharacterPlaneShadow.Instance()");
        var plain = Look(world);
        world.Run(Shadows[kind].On);
        world.Frames(2);
        // The pixels that the shadow of the body darkens without a disc.
        var body = Shade(plain, Look(world));
        world.Run("hero:SetBlobShadow(true)");
        world.Frames(2);
        var both = Look(world);
        // The disc is asked for once more after the shadow is off, so this picture holds it alone;
        // the next check makes sure of that.
        world.Run(Shadows[kind].Off + " hero:SetBlobShadow(true)");
        world.Frames(2);
        var disc = Look(world);
        Assert.True(Shade(plain, disc).Count > 50);
        // What is darker with both than with the disc alone must belong to the shadow of the body.
        // Any other pixel would be a shadow of the disc.
        Assert.Empty(Shade(disc, both).Except(body));
    });

    /// <summary>That is such a disc, too.</summary>
    [Fact]
    public void What_stands_in_for_a_missing_model_throws_no_shadow() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build(world);
        world.Run("ghost = spawn('nobody')");
        world.RunUntil("ghost:UsesDefaultModel()");
        world.Run("ghost:SetPositionXYZ(0.5, 1, 0) roles = -1 - roles - ground");
        world.Frames(2);
        var plain = Look(world);
        world.Run(Shadows[2].On);
        world.Frames(2);
        Assert.Empty(Shade(plain, Look(world)));
    });

    [Fact]
    public void Ground_that_is_only_a_collider_bears_shadows() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build(world);
        var ground = SceneObject.Find("Cube")!;
        ground.Tag = "Ground";
        // The collider takes its mesh from the filter, so this has to come before the filter is
        // destroyed.
        ground.AddComponent<MeshCollider>().Mesh = ground.FindComponent<MeshFilter>()!.SharedMesh;
        EngineObject.DestroyNow(ground.FindComponent<MeshRenderer>());
        EngineObject.DestroyNow(ground.FindComponent<MeshFilter>());
        var plain = Look(world);
        world.Run(Shadows[1].On);
        world.Frames(2);
        Assert.True(Shade(plain, Look(world)).Count > 50);
    });

    [Theory]
    [InlineData("ScreenEffectManager.SetHeightFog(true, 8, 0, 60, 3, 30, Colour.New(1, 1, 1, 1), false, false)")]
    [InlineData("ScreenEffectManager.SetBloom(true, 5, 0.9, 0.2, 0, 7, Colour.New(0, 0, 0, 0), false)")]
    [InlineData("CameraEffectControl.SetScreenWave(true, 1, Vector2.New(0.5, 0.5), 0.001, 3, 0, 1)")]
    [InlineData("CameraEffectControl.SetGrayScreen(true)")]
    public void The_planar_shadow_lies_behind_bodies_whatever_else_is_on(string look) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build(world);
        world.Run("ScreenEffectManager.SetNoOpSwitch(true) " + look);
        world.Frames(2);
        var plain = Look(world);
        world.Run(Shadows[2].On);
        world.Frames(2);
        var shade = Shade(plain, Look(world));
        Assert.True(shade.Count > 50);

        var body = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        // Between the camera and the shadow, so the cube covers most of it.
        body.Transform.Position = new Vector3(0.6f, 0.8f, -1.6f);
        var covered = Look(world);
        world.Run(Shadows[2].Off);
        world.Frames(2);
        // Both pictures have the cube, so what differs is the part of the shadow that still shows.
        // If it were drawn over the cube, nearly all of it would.
        Assert.True(Shade(Look(world), covered).Count < shade.Count / 4);
        world.Run("plane:Enable(true, Colour.New(0, 0, 0.1, 0.6), Vector4.New(3, -4, -1, 0), roles, hero)");
        CameraEffectControl.Current.SetRainLight(0.2f, 1, 4);
        EngineObject.DestroyNow(body);
        world.Frames(20);
        // With the cube gone the shadow has to be back at its old size, within 5 pixels, whatever
        // the rain light does.
        Assert.Equal(shade.Count, Shade(plain, Look(world)).Count, 5.0);
    });

    /// <summary>From afar both see nearly the same.</summary>
    [Theory]
    [InlineData("ScreenEffectManager.EnableShadow(hero, Vector3.New(-3, 4, 1), Colour.New(0.6, 0, 0, 1))")]
    [InlineData("ScreenEffectManager.SetHeightFog(true, 8, 0.3, 200, 99, 30, Colour.New(1, 1, 1, 1), false, false)")]
    [InlineData("ScreenEffectManager.SetDepthOfField(true, hero, 1, 0, 2, 8, 4)")]
    public void Orthographic_cameras_show_what_others_do(string look) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build(world);
        var eye = Camera.Main!;
        // The camera now stands about 100 away. Half of 2.6 degrees gives a half height of 100 *
        // tan(1.3) = 2.27, the orthographic size, so both ways of looking frame the same piece of
        // the scene.
        eye.Transform.Position -= eye.Transform.Forward * 94;
        (eye.NearClip, eye.FarClip, eye.FieldOfView, eye.OrthographicSize) = (1, 200, 2.6f, 2.27f);
        world.Run(look);
        var usual = Look(world);
        eye.Orthographic = true;
        var flat = Look(world);
        // Counts pixels whose green differs by more than 10; up to 200 of the 57600 may, since the
        // perspective is not quite flat.
        var different = usual.Zip(flat).Count(static pair => Math.Abs(pair.First.G - pair.Second.G) > 10);
        Assert.InRange(different, 0, 200);
    });

    [Fact]
    public void Everybody_keeps_the_disc_when_another_one_gets_his() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        world.Run("first, second = spawn('hero'), spawn('baker')");
        world.RunUntil("#ready == 2");
        // Giving the second one a disc leaves the first one his, and switching off takes away the
        // latest alone.
        world.Run("""
            local shadow = CharacterShadow.Instance()
            shadow:UseBlobShadow(first)
            shadow:UseBlobShadow(second)
            assert(first:GetBlobShadowNode().Active and second:GetBlobShadowNode().Active)
            shadow:DisableShadow()
            assert(first:GetBlobShadowNode().Active and not second:GetBlobShadowNode().Active)
            """);
    });

    [Fact]
    public void The_projected_shadow_is_drawn_thirty_times_a_second() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build(world);
        var count = 0;
        // Counts how often the camera of the projected shadow draws. The hook is static and would
        // go on counting in other tests, so it is cleared at the end.
        Camera.BeforeRender = eye => count += eye.SceneObject.Name == "Character shadow" ? 1 : 0;
        world.Run("shadow = CharacterShadow.Instance() assert(shadow.CullingMask == -1 and shadow.IgnoreLayers == -1)");
        world.Run(Shadows[1].On);
        // As many frames as the rate make one second. At 144 and 60 that is 30 drawings; at 20
        // there are fewer frames than that, so each of them draws.
        foreach (var (frameRate, expected) in new[] { (144, 30), (60, 30), (20, 20) })
        {
            GameClock.CaptureFrameRate = frameRate;
            count = 0;
            world.Frames(frameRate);
            Assert.InRange(count, expected - 1, expected + 1);
        }

        // The masks that were set are still there. Once the hero is released, the camera must not
        // draw at all.
        world.Run("assert(shadow.CullingMask == roles and shadow.IgnoreLayers == ground) hero:Release()");
        count = 0;
        world.Frames(20);
        Assert.Equal(0, count);
        Camera.BeforeRender = null;
    });

    [Fact]
    public void Odd_wishes_do_no_harm() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build(world);
        // Without an entity both ways of enabling raise an error, except the one with 0 at the
        // end, which puts up with nil. Passing the function itself to pcall keeps that error from
        // ending the script.
        world.Run("""
            shadow, plane = CharacterShadow.Instance(), CharacterPlaneShadow.Instance()
            none, off = Colour.New(0, 0, 0, 0), Vector3.New(0, 0, 0)
            shadow:SetOffsetAndColor(off, none)
            shadow:UseBlobShadow(nil)
            assert(not pcall(shadow.EnableShadow, shadow, nil))
            assert(not pcall(ScreenEffectManager.EnableShadow, nil, off, none))
            ScreenEffectManager.EnableShadow(nil, off, none, 0)
            ScreenEffectManager.DisableShadow(nil)
            empty = SceneEntity.New()
            """);
        // From here on there is no ground to receive a shadow. Apart from the Lua asserts the test
        // checks no values: it passes when no call and no frame fails.
        EngineObject.DestroyNow(SceneObject.Find("Cube"));
        foreach (var who in new[] { "hero", "empty" })
        {
            // Zero, negative, huge and not a number, each used for all sizes at once.
            foreach (var size in new[] { "0", "-1", "100000", "0 / 0" })
            {
                world.Run($"""
                    shadow:EnableShadow({who}, {size}, {size}, {size}, {size}, {size})
                    shadow:SetOffsetAndColor(off, none)
                    ScreenEffectManager.EnableShadow({who}, Vector3.New({size}, 1, 0), none, {size}, {size})
                    plane:Enable(true, none, Vector4.New({size}, 0, 0, 0), -1, {who})
                    """);
                world.Frames(2);
            }
        }

        // The hero is released in the same frame in which all three shadows were switched on for
        // him.
        world.Run("""
            shadow:EnableShadow(hero)
            plane:Enable(true, none, Vector4.New(0, 1, 0, 0), -1, hero)
            ScreenEffectManager.EnableShadow(hero, off, none)
            hero:Release()
            CharacterPlaneShadow.RenderInto(nil)
            """);
        world.Frames(2);
        // The frames that follow, and the calls after them, have to manage without a main camera.
        EngineObject.DestroyNow(Camera.Main!.SceneObject);
        world.Frames(2);
        world.Run("""
            CharacterPlaneShadow.PlaneShadowCam = nil
            assert(CharacterPlaneShadow.GetShadowCamera() == nil)
            plane:Enable(true, none, Vector4.New(0, 1, 0, 0), -1, nil)
            ScreenEffectManager.EnableShadow(empty, off, none)
            ScreenEffectManager.DisableShadow(empty)
            """);
        world.Frames(2);
    });

    /// <summary>Pixels that became darker.</summary>
    static List<int> Shade(Colour32[] before, Colour32[] after) =>
        [.. Enumerable.Range(0, before.Length).Where(pixel => after[pixel].R < before[pixel].R - 20)];

    /// <summary>
    /// Everything the tests share. The cube becomes the sloping ground, and a camera of its own
    /// replaces the one that was there.
    /// </summary>
    static void Build(EntityWorld world)
    {
        // Not kept; what counts is what its construction leaves in the scene.
        _ = new EntityPictures(16, 16, new(0, 2, -8), new(0, 1, 0));
        EngineObject.DestroyNow(SceneObject.Find("Camera"));
        var slope = SceneObject.Find("Cube")!;
        slope.Transform.EulerAngles = new Vector3(0, 0, 15);
        slope.AddComponent<BoxCollider>();
        var eye = new SceneObject("Eye") { Tag = "MainCamera" }.AddComponent<Camera>();
        (eye.FieldOfView, eye.Transform.Position) = (40, new Vector3(0, 3, -6));
        (eye.ClearMode, eye.BackgroundColour) = (ClearMode.Colour, new Colour(0.7f, 0.8f, 0.85f));
        eye.Transform.LookAt(new Vector3(0.3f, 0.6f, 0));
        // Has to match Look, which reads a square of this size from the screen.
        Runtime.Current.Rendering.ScreenSize = (Side, Side);
        // Masks have a bit for each layer, so a layer number becomes a power of two: layer 3 would
        // be 8.
        world.Run("""
            local defines = GameDefines.New()
            roles, ground = 2 ^ defines.LayerMainRole, 2 ^ defines.LayerGround
            spawn('hero', 0)
            """);
        world.RunUntil("#ready == 1");
        // Stops the animation, as a moving body would change pixels between two pictures and pass
        // for a shadow.
        world.Run("hero = ready[1] hero:SetAnimationSpeed(0)");
        world.Frames(3);
    }

    /// <summary>
    /// Draws one frame first, so that what a script has just changed is in the picture. Tests count
    /// on that frame in addition to their own.
    /// </summary>
    static Colour32[] Look(EntityWorld world)
    {
        world.Frames(1);
        var picture = new Texture2D(Side, Side);
        picture.ReadPixels(new Rect(0, 0, Side, Side), 0, 0);
        return picture.GetPixels32();
    }
}
