/*
 * Checks the sun's shadows: their place and strength, who casts and receives them, which cameras
 * see them, and what happens while shaders are being prepared or memory is short. Most tests build
 * a Scene, change one thing, and read the middle row of pixels through Look or three pixels of it
 * through Seen. The scene's own shader writes nothing but SunSeen, so brightness is the shadow
 * value itself. At a slope of 45 degrees the wall's shadow is as long as the wall is high, ten
 * pixels, and column 37 lies in its middle.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>
/// A wall of a metre on a floor, seen from above by the main camera: a pixel is a tenth of a metre. The sun stands in the
/// west; what it lights is white, and shade black.
/// </summary>
[Collection("Engine")]
public sealed class ShadowTests(EngineThread engine)
{
    /// <summary>
    /// In pixels: the picture is 64 wide, the wall stands at column 32, and ten pixels make a
    /// metre.
    /// </summary>
    const int Side = 64, Middle = Side / 2, Metre = 10;

    /// <summary>
    /// The end is 32 + 10 / tan(slope): column 42 for 45 degrees and about 59 for 20, still inside
    /// the picture. The place of 5000 tests precision far from the origin, and the mirror of -1
    /// turns the winding of the wall's triangles round without changing its shape.
    /// </summary>
    [Theory]
    [InlineData(45, 0, 1)]
    [InlineData(20, 0, 1)]
    [InlineData(45, 5000, 1)]
    [InlineData(45, 0, -1)]
    public void The_shadow_of_a_thin_wall_begins_at_its_foot_and_ends_where_its_height_says(int slope, float place, float mirror) =>
        engine.Run(() =>
        {
            var scene = new Scene(slope, new Vector3(place, 0, -place));
            scene.Wall.Transform.LocalScale *= mirror;
            var end = Middle + Metre / MathF.Tan(slope * Maths.DegreesToRadians);
            var row = scene.Look();
            for (var x = 0; x < Side; x++)
                if (MathF.Abs(x - Middle) > 1 && MathF.Abs(x - end) > 2)
                    Assert.Equal((x, x > Middle && x < end ? 0 : 255), (x, row[x]));
        });

    [Fact]
    public void Renderers_and_the_sun_say_who_casts_shadows_and_where_they_fall() => engine.Run(() =>
    {
        var scene = new Scene(45);
        Assert.Equal((255, 255, 0), scene.Seen());

        scene.Sun.ShadowStrength = 0.6f;
        // A strength of 0.6 leaves 0.4 of the light, and 0.4 * 255 = 102.
        Assert.Equal((255, 255, 102), scene.Seen());
        scene.Sun.ShadowStrength = 1;

        scene.Floor.ReceiveShadows = false;
        Assert.Equal((255, 255, 255), scene.Seen());
        scene.Floor.ReceiveShadows = true;

        scene.Wall.ShadowCasting = 0;
        Assert.Equal((255, 255, 255), scene.Seen());
        scene.Wall.ShadowCasting = 1;

        // Lying over the floor, with its face down.
        var (sheet, top) = (Scenery.Quad(Colour.White, new Vector3(0, 1, 0)), scene.Wall);
        top.Enabled = false;
        sheet.Transform.Rotation = Maths.FromEuler(new Vector3(-90, 0, 0));
        // The sheet hangs a metre up, so at 45 degrees its shadow is centred ten pixels east,
        // hence Seen(Metre). From above, its back is neither drawn nor casts anything.
        Assert.Equal((255, 255, 255), scene.Seen(Metre));
        // With 2, the back casts as well, while the camera still looks through it at the lit
        // floor.
        sheet.ShadowCasting = 2;
        Assert.Equal((255, 255, 0), scene.Seen(Metre));
        (sheet.ShadowCasting, sheet.Transform.Rotation) = (1, Maths.FromEuler(new Vector3(90, 0, 0)));
        sheet.SharedMaterial = new Material(Shader.Find("Unlit")!) { Colour = Colour.Black };
        // Face up and black, the sheet now shows itself in the middle, and its shadow beside it.
        Assert.Equal((255, 0, 0), scene.Seen(Metre));
        // With 3, the sheet casts its shadow without being drawn: the middle shows the floor
        // again.
        sheet.ShadowCasting = 3;
        Assert.Equal((255, 255, 0), scene.Seen(Metre));
        sheet.SharedMaterial = new Material(Shader.Find("Standard Transparent")!);
        // A transparent material casts nothing, even with 3 still set.
        Assert.Equal((255, 255, 255), scene.Seen(Metre));

        // Beside the picture: it must go on moving as long as its shadow may be seen.
        scene.Wall.Transform.Position = new Vector3(-8, 0, 0);
        (top.Enabled, top.ShadowCasting) = (true, 0);
        scene.Look();
        Assert.False(top.IsVisible);
        top.ShadowCasting = 1;
        scene.Look();
        Assert.True(top.IsVisible);
    });

    [Fact]
    public void Edges_stand_still_while_the_camera_moves() => engine.Run(() =>
    {
        var scene = new Scene(37);
        // Turned off the axes, the edge cuts the pixels and the shadow map at a slant, where a
        // shift of the map would make it flicker.
        scene.Wall.Transform.Rotation = Maths.FromEuler(new Vector3(0, 30, 0));
        var before = scene.Look();
        for (var step = 1; step < 8; step++)
        {
            // One pixel a step, so what was at column x + step must now be at x. The inner loop
            // ends at Side - step, as the old row has no columns beyond.
            scene.Eye.Transform.Position += new Vector3(1f / Metre, 0, 0);
            var row = scene.Look();
            for (var x = 0; x < Side - step; x++)
                Assert.InRange(row[x] - before[x + step], -1, 1);
        }
    });

    /// <summary>With several samples, the middle of a pixel may lie beside the surface that colours it.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void Hollow_ground_has_no_dots_where_its_surfaces_meet(int samples) => engine.Run(() =>
    {
        // The ground has 31 * 31 vertices, two metres apart, shaped as a trough along z with small
        // waves. Eastward it falls by less than 0.4 a metre, while the sun at 40 degrees falls by
        // 0.84, so no part may shade another and any dark pixel is an error.
        const int cells = 30;
        var scene = new Scene(40);
        scene.Wall.Enabled = false;
        var places = Enumerable.Range(0, (cells + 1) * (cells + 1)).Select(static i => (X: i % (cells + 1), Z: i / (cells + 1)));
        scene.Floor.FindComponent<MeshFilter>()!.SharedMesh = new Mesh
        {
            Vertices = [.. places.Select(static at => new Vector3(
                at.X * 2 - cells, 0.02f * (at.X - 15) * (at.X - 15) + 0.3f * MathF.Sin(at.Z + at.X * 0.7f), at.Z * 2 - 20))],
            Triangles = [.. places.Where(static at => at.X < cells && at.Z < cells).Select(static at => at.Z * (cells + 1) + at.X)
                .SelectMany(static i => new[] { i, i + cells + 1, i + cells + 2, i, i + cells + 2, i + 1 })],
        };
        // The floor was a cube stretched a thousandfold; the mesh already has its size in metres.
        scene.Floor.Transform.LocalScale = Vector3.One;
        (scene.Eye.Orthographic, scene.Eye.FieldOfView, scene.Eye.BackgroundColour) = (false, 50, Colour.White);
        scene.Eye.TargetTexture!.Samples = samples;
        scene.Eye.Transform.SetPositionAndRotation(new Vector3(0, 8, -12), Maths.FromEuler(new Vector3(30, 0, 0)));
        Runtime.Current.Step();

        RenderTexture.Active = scene.Eye.TargetTexture;
        // One byte a pixel, so the minimum looks at brightness alone. The background is white and
        // cannot lower it.
        var picture = Runtime.Current.Rendering.ReadActive(new PixelArea(0, 0, Side, Side), TextureFormat.R8);
        Assert.InRange(picture.Bytes.Min(), 253, 255);
    });

    /// <summary>
    /// Shadows are made around the main camera. With it 40 metres off, the other camera still sees
    /// them; at 40 + 60 = 100 metres its view is without shadows, which means fully lit and not
    /// black.
    /// </summary>
    [Fact]
    public void Cameras_near_the_main_one_see_its_shadows_and_others_none() => engine.Run(() =>
    {
        var scene = new Scene(45);
        var other = Scenery.Camera(Scenery.Target(Side), depth: -1);
        other.OrthographicSize = scene.Eye.OrthographicSize;
        other.Transform.SetPositionAndRotation(scene.Eye.Transform.Position, scene.Eye.Transform.Rotation);
        scene.Eye.Transform.Position += new Vector3(40, 0, 0);
        Runtime.Current.Step();
        Assert.Equal(0, Scenery.PixelOf(other.TargetTexture, Middle + Metre / 2, Middle).R);

        scene.Eye.Transform.Position += new Vector3(60, 0, 0);
        Runtime.Current.Step();
        Assert.Equal(255, Scenery.PixelOf(other.TargetTexture, Middle + Metre / 2, Middle).R);
    });

    [Fact]
    public void Holes_of_a_shader_are_holes_in_its_shadow_but_for_those_that_only_the_eye_needs() => engine.Run(() =>
    {
        var scene = new Scene(45);
        // Now two metres high about the same centre, the wall reaches from -0.5 to 1.5. The shader
        // cuts away what is below 0.5, so the shadow should lie between 0.5 and 1.5 metres east.
        scene.Wall.Transform.LocalScale = new Vector3(0.2f, 2, 5);
        scene.Wall.SharedMaterial = new Material(Shader.Read("""
            [shader Test/Holes]
            [pass 0]
            [shared]
            varying float vHeight;
            [vertex]
            void main() { vHeight = ToWorld(aPosition).y; gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
            [fragment]
            void main()
            {
                oColour = vec4(1);
                if (vHeight < 0.5) discard;
            #ifndef _SHADOW
                discard;
            #endif
            }
            """, "holes"));
        // Whole-number division gives column 32 + 2, where light comes through the hole, and below
        // 32 + 7, in the shade of the upper part. The middle is the lit floor, since the wall
        // discards itself unless _SHADOW is defined.
        Assert.Equal((255, 255, 255), scene.Seen(Metre / 4));
        Assert.Equal((255, 255, 0), scene.Seen(Metre * 3 / 4));
    });

    [Fact]
    public void A_scene_looks_as_before_until_its_shadows_are_ready() => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (Side, Side);
        // With no time allowed a frame, making ready spreads over several steps, and the states in
        // between can be seen.
        FirstSight.Current.Milliseconds = 0;
        var scene = new Scene(45);
        scene.Eye.TargetTexture = null;
        scene.Sun.ShadowStrength = 0;
        var seen = new List<int>();
        for (var frame = 0; frame < 50; frame++)
        {
            if (frame == 10)
                scene.Sun.ShadowStrength = 1;
            Runtime.Current.Step();
            seen.Add(Scenery.PixelOf(null, Middle + Metre / 2, Middle).R);
        }

        // Keeps the values that differ from the one before. The first 0 is the black picture
        // before anything is ready, as the sun has no shadows yet; the last 0 is the shade.
        Assert.Equal([0, 255, 0], seen.Where((shade, frame) => frame == 0 || shade != seen[frame - 1]));
        // Frame 10 is the one that turns the shadows on; it must still show the old, lit floor.
        Assert.Equal(255, seen[10]);
        Assert.True(FirstSight.Current.IsComplete);
    });

    [Fact]
    public void Shadows_stay_while_other_light_and_other_keywords_are_made_ready() => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (Side, Side);
        FirstSight.Current.Milliseconds = 0;
        var scene = new Scene(45);
        scene.Eye.TargetTexture = null;
        // The wall's shader is the one here that declares WET. It ignores the sun, and the pixel
        // that is read lies on the floor.
        scene.Wall.SharedMaterial = new Material(Shader.Read("""
            [shader Test/Wet]
            keywords = WET
            [pass 0]
            [vertex]
            void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
            [fragment]
            void main() { oColour = vec4(1); }
            """, "wet"));
        var lamp = Scenery.Add<Light>("Lamp");
        lamp.Kind = LightKind.Point;
        // The calls build on each other, since what one has made ready stays for the next. First
        // black turns into light, then light into shade, and from then on the shade must hold
        // without a lit frame between.
        Assert.Equal([0, 255], ShadesUntilReady(hasShadows: false, hasLamp: true));
        Assert.Equal([255, 0], ShadesUntilReady(hasShadows: true, hasLamp: false));
        Assert.Equal([0], ShadesUntilReady(hasShadows: true, hasLamp: true));

        Shader.EnableKeyword("WET");
        Assert.Equal([0], ShadesUntilReady(hasShadows: true, hasLamp: true));

        // Gives the distinct values in the order in which they first appeared, so [0] means that
        // no frame was lit. The limit of 50 frames ends the loop if the work does not complete.
        IEnumerable<int> ShadesUntilReady(bool hasShadows, bool hasLamp)
        {
            (scene.Sun.ShadowStrength, lamp.Enabled) = (hasShadows ? 1 : 0, hasLamp);
            var seen = new List<int>();
            do
            {
                Runtime.Current.Step();
                seen.Add(Scenery.PixelOf(null, Middle + Metre / 2, Middle).R);
            }
            while (!FirstSight.Current.IsComplete && seen.Count < 50);
            return seen.Distinct();
        }
    });

    [Fact]
    public void Each_picture_that_a_script_takes_has_the_shadows_of_its_moment() => engine.Run(() =>
    {
        var scene = new Scene(45);
        Assert.Equal((255, 255, 0), scene.Seen());
        var cube = new CubeMap(Side, TextureFormat.Rgba32, false);
        // No step comes between these pictures, so a shadow kept for the whole frame would lie
        // where the wall stood before.
        for (var metres = 1; metres <= 3; metres++)
        {
            scene.Wall.Transform.Position = new Vector3(metres, 0.5f, 0);
            scene.Eye.Render();
            // The wall's top is lit and reaches one pixel east of its centre; shade starts there,
            // at columns 43, 53 and 63, the last being the edge of the picture.
            Assert.Equal(Middle + metres * Metre + 1, FirstShade(x => Scenery.PixelOf(scene.Eye.TargetTexture, x, Middle).R));

            // With perspective, from four metres above.
            scene.Wall.Transform.Position = new Vector3(-metres, 0.5f, 0);
            scene.Eye.RenderCubeMap(cube, 1 << 3);
            var pixels = cube.GetPixels(3);
            // A cube face sees 90 degrees, so at the height of the wall's top, four metres down,
            // 32 pixels are four metres and a metre is 8. The first shade is then at 25, 17 and 9.
            Assert.Equal(Middle + 1 - metres * Middle / 4, FirstShade(x => (int)(pixels[Middle * Side + x].R * 255)));
        }

        // First throws if no pixel is black, so a missing shadow fails the test as well.
        static int FirstShade(Func<int, int> brightness) => Enumerable.Range(0, Side).First(x => brightness(x) == 0);
    });

    [Fact]
    public void Shadows_are_drawn_once_a_frame_and_only_for_those_who_see_them() => engine.Run(() =>
    {
        var scene = new Scene(45);
        var sign = Scenery.Quad(Colour.White, new Vector3(0, 3, 0));
        (sign.SceneObject.Layer, sign.ShadowCasting) = (5, 0);
        var mirror = Scenery.Camera(Scenery.Target());
        (mirror.Enabled, mirror.CullingMask) = (false, 1 << 0);
        mirror.Transform.SetPositionAndRotation(scene.Eye.Transform.Position, scene.Eye.Transform.Rotation);
        // Gets the first preparations out of the way before draws are counted.
        scene.Look();

        // What the sun sees, near and far, is the floor and the wall.
        Assert.Equal(3 + 4, DrawsOf(Runtime.Current.Step));
        // The mask leaves out the sign on layer 5, so two draws are the floor and the wall: the
        // shadows of the step before are used again. The three in the step's 3 + 4 include the
        // sign.
        Assert.Equal(2, DrawsOf(() => FirstSight.Render(mirror)));
        Assert.Equal(3 + 4, DrawsOf(Runtime.Current.Step));
        Assert.Equal(0, Allocations.OfTenFrames(() =>
        {
            FirstSight.Render(mirror);
            Runtime.Current.Step();
        }));
        mirror.CullingMask = 1 << 5;
        // The sign alone is in view, and its shader needs no shadows, so none are drawn for it.
        Assert.Equal(1, DrawsOf(mirror.Render));
        Runtime.Current.Rendering.IsLookedAt = false;
        Assert.Equal(0, DrawsOf(() => FirstSight.Render(mirror)));

        static long DrawsOf(Action action)
        {
            var before = GraphicsDevice.Current!.DrawCount;
            action();
            return GraphicsDevice.Current.DrawCount - before;
        }
    });

    [Fact]
    public void Without_room_in_the_graphics_memory_there_are_no_shadows_instead_of_nothing_else() => engine.Run(() =>
    {
        var device = GraphicsDevice.Current!;
        var scene = new Scene(45);
        // The scene is drawn once without shadows, so that its own needs are met before the memory
        // is cut off. With a limit of 0, just the shadows are then left without room.
        scene.Sun.ShadowStrength = 0;
        scene.Look();
        scene.Sun.ShadowStrength = 1;
        var usual = device.MostMemory;
        device.MostMemory = 0;
        try
        {
            Assert.Equal((255, 255, 255), scene.Seen());
        }
        finally
        {
            // The device is shared with other tests, so the limit must come back even if the
            // assertion fails.
            device.MostMemory = usual;
        }

        // Shows that the failure is not final: with room again, the shadows appear.
        Assert.Equal((255, 255, 0), scene.Seen());
    });

    sealed class Scene
    {
        public Scene(int slope, Vector3 place = default)
        {
            Eye = Scenery.Camera(Scenery.Target(Side));
            Eye.SceneObject.Tag = "MainCamera";
            // The cast keeps the fraction: half the height is 3.2 metres, where whole numbers
            // would give 3 and break the ten pixels a metre.
            Eye.OrthographicSize = (float)Middle / Metre;
            Eye.Transform.SetPositionAndRotation(place + new Vector3(0, 5, 0), Maths.FromEuler(new Vector3(90, 0, 0)));
            Sun = Scenery.Add<Light>("Sun");
            Sun.ShadowStrength = 1;
            // The turn of 90 degrees sends the light east, and the slope tips it down.
            Sun.Transform.Rotation = Maths.FromEuler(new Vector3(slope, 90, 0));
            // The floor's centre is half a metre down, so its top lies at height 0, where the
            // wall's foot stands. Both move with place.
            Floor = Cube(place - new Vector3(0, 0.5f, 0), new Vector3(1000, 1, 1000));
            Wall = Cube(place + new Vector3(0, 0.5f, 0), new Vector3(0.2f, 1, 5));
        }

        public Camera Eye { get; }
        public Light Sun { get; }
        public MeshRenderer Floor { get; }
        public MeshRenderer Wall { get; }

        /// <summary>From west to east.</summary>
        public int[] Look()
        {
            // Draws a new frame first, so changes made since the last call are in the row.
            Runtime.Current.Step();
            return [.. Enumerable.Range(0, Side).Select(x => (int)Scenery.PixelOf(Eye.TargetTexture, x, Middle).R)];
        }

        /// <summary>West of the wall, on it, and so many pixels east of it.</summary>
        public (int, int, int) Seen(int east = Metre / 2)
        {
            // All three values come from one frame; east must stay below 32, or the index leaves
            // the row.
            var row = Look();
            return (row[Middle - Metre], row[Middle], row[Middle + east]);
        }

        static MeshRenderer Cube(Vector3 place, Vector3 size)
        {
            var cube = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
            (cube.Transform.Position, cube.Transform.LocalScale) = (place, size);
            var renderer = cube.FindComponent<MeshRenderer>()!;
            renderer.SharedMaterial = new Material(Shader.Read("""
                [shader Test/Sun]
                [pass 0]
                [vertex]
                void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
                [fragment]
                void main() { oColour = vec4(SunSeen()); }
                """, "sun"));
            return renderer;
        }
    }
}
