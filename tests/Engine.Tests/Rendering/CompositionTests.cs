/*
 * Checks the order in which a camera's scripts, targets and picture passes act, by drawing plain
 * colours and reading pixels back. Most scripts add a primary colour through the shader in Adding,
 * so a final pixel tells which steps touched it: red, green and blue together give white.
 * OnBeforeRender may swap the target, OnAfterRender puts it back and shows the result, and
 * OnPicture then works on the finished picture. The tests change shared state such as
 * Runtime.Current and RenderTexture.Active; xUnit does not run classes of one collection in
 * parallel.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>Redirects, nested cameras and picture passes meet on one camera: the pixels tell whether the order holds.</summary>
[Collection("Engine")]
public sealed class CompositionTests(EngineThread engine)
{
    static readonly Colour32 Red = new(255, 0, 0), Green = new(0, 255, 0), Blue = new(0, 0, 255), White = new(255, 255, 255);

    [Fact]
    public void A_redirected_picture_passes_through_its_own_effect_then_through_the_passes() => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (32, 32);
        var camera = Scenery.Camera();
        Scenery.Quad(Red);
        Add<Redirect>(camera).Added = Green;
        Add<Pass>(camera).Added = Blue;
        Add<IdlePass>(camera);
        Runtime.Current.Step();

        // The centre gathers red from the quad, green from the redirect and blue from the pass;
        // the corner misses the quad, so it lacks red.
        Assert.Equal(White, Scenery.PixelOf(null, 16, 16));
        Assert.Equal(new Colour32(0, 255, 255), Scenery.PixelOf(null, 2, 2));
    });

    [Fact]
    public void Of_two_redirects_the_last_wins_and_draws_last() => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (32, 32);
        var camera = Scenery.Camera();
        Scenery.Quad(Red);
        Add<Redirect>(camera).Added = Green;
        Add<Redirect>(camera).Added = Blue;
        // Both scripts set the target before drawing, so only the second one's texture receives
        // the quad. Its blit also comes last and covers the first one's, giving red plus blue
        // without green. The second step repeats this once the temporaries have been released.
        Runtime.Current.Step();
        Runtime.Current.Step();

        Assert.Equal(new Colour32(255, 0, 255), Scenery.PixelOf(null, 16, 16));
    });

    [Theory]
    [InlineData(ClearMode.Depth, 255)]
    [InlineData(ClearMode.Colour, 0)]
    public void A_camera_with_passes_keeps_the_picture_beneath_when_it_clears_only_depth(ClearMode mode, int red) =>
        engine.Run(() =>
        {
            var target = Scenery.Target();
            Scenery.Camera(target, depth: -1).BackgroundColour = Red;
            var upper = Scenery.Camera(target, depth: 90);
            upper.ClearMode = mode;
            // The pass must start from what the lower camera left: red plus blue when only depth
            // is cleared, blue alone when colour is cleared too. The left half lies outside the
            // viewport and has to stay red.
            Add<Pass>(upper).Added = Blue;
            upper.ViewportRect = new Rect(0.5f, 0, 0.5f, 1);
            Runtime.Current.Step();

            Assert.Equal(Red, Scenery.PixelOf(target, 8, 8));
            Assert.Equal(new Colour32((byte)red, 0, 255), Scenery.PixelOf(target, 24, 8));
        });

    [Fact]
    public void A_camera_drawn_within_another_changes_nothing_around_it() => engine.Run(() =>
    {
        var (target, inner) = (Scenery.Target(), Scenery.Target(8));
        var camera = Scenery.Camera(target);
        Scenery.Quad(Red);
        var nested = Add<Nested>(camera);
        nested.Camera = Scenery.Camera(inner);
        nested.Camera.BackgroundColour = Green;
        // So small a view lets the quad fill the centre, hiding the green background; with blue
        // from the pass that makes (255, 0, 255).
        nested.Camera.OrthographicSize = 0.1f;
        // Disabled, the inner camera draws only when Nested calls Render, not a second time as
        // part of the step.
        nested.Camera.Enabled = false;
        Add<Pass>(nested.Camera).Added = Blue;
        Runtime.Current.Step();

        // Plain red shows that the inner camera's blue pass and its target did not leak into the
        // outer picture.
        Assert.Equal(Red, Scenery.PixelOf(target, 16, 16));
        Assert.Equal(new Colour32(255, 0, 255), Scenery.PixelOf(inner, 4, 4));
        Assert.Same(camera, nested.SeenAfter);
        Assert.Null(Camera.Current);
    });

    [Fact]
    public void A_blit_leaves_its_destination_active() => engine.Run(() =>
    {
        var (source, target) = (Scenery.Target(), Scenery.Target());
        RenderTexture.Active = source;
        Graphics.Clear(true, true, Red);
        Graphics.Blit(source, target);
        Assert.True(new Material(Shader.Find("Copy")!) { MainTexture = Texture2D.White }.ActivatePass(0));
        // No target is named here, so the triangle lands in whatever the blit left active. It
        // covers pixel (16, 16) but not (2, 2), where the copied red remains.
        Graphics.DrawMeshNow(new MeshBuilder().AddFace(default, new Vector3(0.5f, 0, 0), new Vector3(0, 0.5f, 0)).Build("mesh"),
            default, Quaternion.Identity);

        Assert.Same(target, RenderTexture.Active);
        Assert.Equal(White, Scenery.PixelOf(target, 16, 16));
        Assert.Equal(Red, Scenery.PixelOf(target, 2, 2));
        Assert.Throws<ArgumentException>(() => Graphics.Blit(target, target));
    });

    [Fact]
    public void Lines_after_a_camera_span_its_picture_from_the_bottom_left() => engine.Run(() =>
    {
        var target = Scenery.Target();
        Add<Underline>(Scenery.Camera(target));
        Runtime.Current.Step();

        // The line runs from x = 0 to 0.5 of the picture, so pixels 1 and 14 are hit and 18 is
        // not; row 24 would show a line measured from the top.
        Assert.Equal([Red, Red], [Scenery.PixelOf(target, 1, 8), Scenery.PixelOf(target, 14, 8)]);
        Assert.Equal([new Colour32(0, 0, 0), new Colour32(0, 0, 0)],
            [Scenery.PixelOf(target, 18, 8), Scenery.PixelOf(target, 1, 24)]);
    });

    [Fact]
    public void Colour_and_depth_go_to_textures_that_shaders_read() => engine.Run(() =>
    {
        var colour = new RenderTexture(32, 32, 0, RenderFormat.ArgbHalf);
        var depth = new RenderTexture(32, 32, 24, RenderFormat.Depth);
        var camera = Scenery.Camera();
        (camera.NearClip, camera.FarClip) = (0, 20);
        camera.SetTargetBuffers(colour.ColourBuffer, depth.DepthBuffer);
        Scenery.Quad(Red);
        Runtime.Current.Step();

        var seen = Scenery.Target();
        // Blitting turns depth into a colour that can be read back. With clip planes at 0 and 20
        // the quad lies about halfway, near 0.5 * 255 = 127.5, and the empty corner keeps the far
        // value, 255.
        Graphics.Blit(depth, seen);
        Assert.Equal(Red, Scenery.PixelOf(colour, 16, 16));
        Assert.InRange(Scenery.PixelOf(seen, 16, 16).R, 126, 129);
        Assert.Equal(255, Scenery.PixelOf(seen, 2, 2).R);
    });

    [Fact]
    public void Picture_passes_allocate_nothing() => engine.Run(() =>
    {
        var camera = Scenery.Camera();
        for (var i = 0; i < 3; i++)
            Add<Detour>(camera);
        // These frames come before the count, so what is created on first use does not show up as
        // a cost per frame.
        for (var i = 0; i < 3; i++)
            Runtime.Current.Step();
        Assert.Equal(0, Allocations.OfTenFrames(Runtime.Current.Step));
    });

    [Fact]
    public void A_camera_with_passes_that_draws_into_depth_alone_draws_without_them() => engine.Run(() =>
    {
        var depth = new RenderTexture(32, 32, 24, RenderFormat.Depth);
        var camera = Scenery.Camera(depth);
        (camera.NearClip, camera.FarClip) = (0, 20);
        Add<Pass>(camera).Added = Blue;
        Scenery.Quad(Red);
        // The first round draws into the depth texture as target, the second into its depth buffer
        // with a default colour buffer. Discard in between keeps the second from leaning on the
        // first one's picture. The quad's half depth must appear both times, although the camera
        // carries a pass.
        for (var run = 0; run < 2; run++)
        {
            camera.Render();
            var seen = Scenery.Target();
            Graphics.Blit(depth, seen);
            Assert.InRange(Scenery.PixelOf(seen, 16, 16).R, 126, 129);
            camera.SetTargetBuffers(default(RenderBuffer), depth.DepthBuffer);
            depth.Discard();
        }
    });

    /// <summary>
    /// Puts the script on the camera's own object, where Redirect looks the camera up again.
    /// </summary>
    static T Add<T>(Camera camera) where T : Component => (T)camera.SceneObject.AddComponent(typeof(T));

    /// <summary>
    /// Builds a material that copies a picture and adds a colour to it. Corner positions from -1 to
    /// 1 become texture coordinates from 0 to 1, and a sum above 1 is capped in an 8-bit target.
    /// Each call reads the shader and creates a material anew, so code that must not allocate has
    /// to keep the result.
    /// </summary>
    static Material Adding(Colour colour)
    {
        var material = new Material(Shader.Read("""
            [shader Test/Add]
            _Texture = texture white
            _Added = colour 0 0 0 0
            [pass 0]
            [shared]
            varying vec2 vUv;
            [vertex]
            void main() { vUv = aPosition.xy * 0.5 + 0.5; gl_Position = vec4(aPosition.xy, 0, 1); }
            [fragment]
            void main() { oColour = texture(_Texture, vUv) + _Added; }
            """, "add"));
        material.SetColour("_Added", colour);
        return material;
    }

    /// <summary>Sends the camera into a texture of its own, then shows that with a colour added.</summary>
    sealed class Redirect : ScriptComponent
    {
        RenderTexture? own;

        public Colour Added { get; set; }

        Camera Camera => (Camera)SceneObject.FindComponent(typeof(Camera))!;

        protected internal override void OnBeforeRender()
        {
            own = RenderTexture.GetTemporary(16, 16, 24);
            Camera.TargetTexture = own;
        }

        /// <summary>
        /// The target is given back before the blit, so that null means the camera's usual
        /// destination and not the temporary texture. The release comes last because the blit still
        /// reads from it.
        /// </summary>
        protected internal override void OnAfterRender()
        {
            Camera.TargetTexture = null;
            Graphics.Blit(own, null, Adding(Added));
            RenderTexture.ReleaseTemporary(own!);
        }
    }

    sealed class Pass : ScriptComponent
    {
        public Colour Added { get; set; }

        protected internal override void OnPicture(RenderTexture source, RenderTexture destination) =>
            Graphics.Blit(source, destination, Adding(Added), 0);
    }

    sealed class Underline : ScriptComponent
    {
        protected internal override void OnAfterRender()
        {
            new Material(Shader.Find("Lines")!).ActivatePass(0);
            // Adding half a pixel aims at the centre of row 8 in a picture 32 rows high, so
            // rounding cannot push the line into a neighbouring row.
            Graphics.DrawLinesNow([new Line(new Vector3(0, 8.5f / 32, 0), new Vector3(0.5f, 8.5f / 32, 0), Red)]);
        }
    }

    /// <summary>With a target of its own in between.</summary>
    sealed class Detour : ScriptComponent
    {
        /// <summary>
        /// Kept for the life of the script, since the allocation test would otherwise count a new
        /// material in each frame. The default colour adds nothing, so the picture goes through
        /// unaltered in colour.
        /// </summary>
        readonly Material material = Adding(default);

        protected internal override void OnPicture(RenderTexture source, RenderTexture destination)
        {
            var between = RenderTexture.GetTemporary(source.Width / 2, source.Height / 2);
            Graphics.Blit(source, between, material, 0);
            Graphics.Blit(between, destination, material);
            RenderTexture.ReleaseTemporary(between);
        }
    }

    /// <summary>
    /// Writes nothing to its destination, yet the first test expects the picture of the pass before
    /// it to survive.
    /// </summary>
    sealed class IdlePass : ScriptComponent
    {
        protected internal override void OnPicture(RenderTexture source, RenderTexture destination)
        {
        }
    }

    sealed class Nested : ScriptComponent
    {
        public Camera? Camera { get; set; }

        public Camera? SeenAfter { get; private set; }

        protected internal override void OnBeforeRender()
        {
            Camera!.Render();
            // Read right after the inner Render, this shows whether the outer camera has become
            // the current one again.
            SeenAfter = Kelmo.Engine.Camera.Current;
        }
    }
}
