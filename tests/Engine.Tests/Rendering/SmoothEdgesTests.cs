/*
 * Checks multisampled drawing by the pixels that come back: an edge counts as smooth when some red
 * value lies well between dark and bright. Test bodies run through engine.Run, build a scene with
 * Scenery, draw it by Runtime.Current.Step or camera.Render, and read it with Pixels. Two random
 * tests compare whole runs as text instead: Play with one sample against four, and World in a used
 * runtime against a fresh one. Quality, the memory limit of the device and the current Runtime are
 * shared, so the order of changes matters.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>
/// xUnit runs the classes of one collection one after another, which tests that share
/// Runtime.Current and GraphicsDevice.Current need.
/// </summary>
[Collection("Engine")]
public sealed class SmoothEdgesTests(EngineThread engine)
{
    /// <summary>
    /// Play moves its quad by half units and halves viewports; with this side such edges must fall
    /// between pixels, or four samples would give other colours than one.
    /// </summary>
    const int Side = 16;

    /// <summary>
    /// 3 and 99 are unusual sample counts and must still give smooth edges rather than fail. In the
    /// last row the texture has samples, but the camera forbids their use.
    /// </summary>
    [Theory]
    [InlineData(1, true, false)]
    [InlineData(3, true, true)]
    [InlineData(99, true, true)]
    [InlineData(4, false, false)]
    public void Edges_are_smooth_where_the_texture_has_samples_and_the_camera_allows_them(
        int samples, bool isAllowed, bool isSmooth) => engine.Run(() =>
    {
        var target = Scenery.Target();
        target.Samples = samples;
        Scenery.Camera(target).AllowMultisample = isAllowed;
        Slope();
        Runtime.Current.Step();
        Assert.Equal(isSmooth, HasSmoothEdges(target));
    });

    [Fact]
    public void The_screen_and_pictures_that_pass_through_effects_take_the_samples_of_the_quality() => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (32, 32);
        var camera = Scenery.Camera();
        Slope();
        // Going 1, 4, 0 makes the screen gain samples and lose them again while the runtime goes
        // on. 0 has to look like 1.
        foreach (var samples in new[] { 1, 4, 0 })
        {
            Quality.AntiAliasing = samples;
            Runtime.Current.Step();
            Assert.Equal(samples > 1, HasSmoothEdges(null));
        }

        Quality.AntiAliasing = 4;
        camera.SceneObject.AddComponent(typeof(Copying));
        // The copying pass sends the picture through a texture, where smooth edges must survive.
        // Three frames go by first, so that what is set up once does not count among the
        // allocations, of which there may be none.
        for (var i = 0; i < 3; i++)
            Runtime.Current.Step();
        Assert.True(HasSmoothEdges(null));
        Assert.Equal(0, Allocations.OfTenFrames(Runtime.Current.Step));
    });

    [Fact]
    public void Holes_of_cut_out_pictures_have_smooth_edges() => engine.Run(() =>
    {
        var target = Scenery.Target();
        target.Samples = 4;
        Scenery.Camera(target);
        foreach (var type in new[] { "Opaque", "Cutout" })
        {
            var quad = Scenery.Quad(Colour.White);
            // The two shaders differ only in their RenderType tag. discard drops a whole pixel, so
            // the round hole has hard steps as Opaque even with 4 samples, and only the tag Cutout
            // must smooth them. The quad is not turned, so its own outline adds no values in
            // between.
            quad.SharedMaterial = new Material(Shader.Read($$"""
                [shader Test/Hole]
                tag RenderType = {{type}}
                [pass 0]
                [shared]
                varying vec2 vPlace;
                [vertex]
                void main() { vPlace = aPosition.xy; gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
                [fragment]
                void main()
                {
                    if (length(vPlace) > 0.4)
                        discard;
                    oColour = vec4(1);
                }
                """, "hole"));
            Runtime.Current.Step();
            Assert.Equal(type == "Cutout", HasSmoothEdges(target));
            // Otherwise the opaque quad would still be there when the cut-out one is drawn and
            // could cover its hole.
            EngineObject.DestroyNow(quad.SceneObject);
        }
    });

    [Fact]
    public void Without_room_for_its_samples_a_texture_goes_on_with_one() => engine.Run(() =>
    {
        var device = GraphicsDevice.Current!;
        var usual = device.MostMemory;
        var targets = new[] { new RenderTexture(512, 512, 24) { Samples = 4 }, new RenderTexture(512, 512, 24) { Samples = 4 } };
        var cameras = targets.Select(static target => Scenery.Camera(target)).ToArray();
        Slope();
        // This frame without samples creates the plain pictures, so they are part of UsedMemory
        // before the limit is set, and only the samples still need room.
        Array.ForEach(cameras, static camera => camera.AllowMultisample = false);
        Runtime.Current.Step();

        // What other tests have dropped would make room meanwhile.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        device.FreeReleased();
        Array.ForEach(cameras, static camera => camera.AllowMultisample = true);
        // Counting 4 bytes a sample for colour and 4 for depth, 512 x 512 pixels with 4 samples
        // take 8 MiB. 12 MiB more therefore hold the samples of one target but not of both.
        device.MostMemory = device.UsedMemory + (12 << 20);
        try
        {
            Runtime.Current.Step();
            Assert.Equal([true, false], targets.Select(HasSmoothEdges));
            // Switching the camera off matters as much as Release, since its next frame would ask
            // for the samples again. The second target has two frames to become smooth.
            targets[0].Release();
            cameras[0].Enabled = false;
            Runtime.Current.Step();
            Runtime.Current.Step();
            Assert.True(HasSmoothEdges(targets[1]));
        }
        finally
        {
            device.MostMemory = usual;
        }
    });

    [Fact]
    public void Depths_that_something_reads_while_it_is_drawn_are_whole_in_the_end() => engine.Run(() =>
    {
        var colour = new RenderTexture(32, 32, 0) { Samples = 4 };
        var depth = new RenderTexture(32, 32, 24, RenderFormat.Depth) { Samples = 4 };
        var camera = Scenery.Camera();
        (camera.NearClip, camera.FarClip) = (0, 20);
        camera.SetTargetBuffers(colour.ColourBuffer, depth.DepthBuffer);
        // The left quad shows the very depth texture that the camera is writing, so depths are
        // read in the middle of the drawing. What the right quad writes must still reach the
        // finished texture; the pixel checked, 24 of 32 across, lies on its side.
        Scenery.Quad(Colour.White, new Vector3(-1, 0, 0)).SharedMaterial!.MainTexture = depth;
        Scenery.Quad(Colour.White, new Vector3(1, 0, 0)).SharedMaterial!.RenderQueue = 2400;
        camera.Render();

        var seen = Scenery.Target();
        Graphics.Blit(depth, seen);
        // With clip planes at 0 and 20, a surface 10 units away has depth 0.5, which is 127.5 of
        // 255.
        Assert.InRange(Scenery.PixelOf(seen, 24, 16).R, 126, 129);
    });

    /// <summary>Where all edges lie between pixels, samples must not show, whatever comes after what.</summary>
    [Fact]
    public void Pictures_with_samples_hold_what_ordinary_ones_hold() => engine.Run(() =>
    {
        // The sample count never steers the random numbers, so both runs of a seed make the same
        // calls, and a difference in the text can only come from the samples.
        for (var seed = 0; seed < 60; seed++)
            Assert.Equal(Play(seed, samples: 1), Play(seed, samples: 4));
    });

    [Fact]
    public void Whatever_was_chosen_before_a_frame_looks_as_in_a_new_world() => engine.Run(() =>
    {
        // This world lives through all 60 seeds and carries along what earlier frames left behind,
        // while its rival for each seed is brand new.
        var old = new World();
        var runtime = Runtime.Current;
        for (var seed = 0; seed < 60; seed++)
        {
            var before = old.Draw(seed);
            // Without an argument, Reset starts an empty runtime for the new World. The call with
            // runtime then brings back the one in which old lives, ready for the next seed.
            Runtime.Reset();
            Assert.Equal(new World().Draw(seed), before);
            Runtime.Reset(runtime);
        }
    });

    /// <summary>
    /// Turned by 30 degrees, the edges cut through pixels: one sample gives plain steps, several
    /// give mixed values.
    /// </summary>
    static void Slope() => Scenery.Quad(Colour.White).Transform.EulerAngles = new Vector3(0, 0, 30);

    /// <summary>
    /// Takes null for the screen. Only red values from 21 to 234 count, so small deviations from
    /// black or white still pass as hard edges.
    /// </summary>
    static bool HasSmoothEdges(RenderTexture? target)
    {
        var pixels = Pixels(target == null ? Runtime.Current.Rendering.Screen : target);
        return pixels.Any(static pixel => pixel.R is > 20 and < 235);
    }

    static Colour32[] Pixels(RenderTexture target)
    {
        // ReadPixels reads the active target, so the target is made active for the moment, and the
        // former one is put back to leave the caller's drawing undisturbed.
        var before = RenderTexture.Active;
        RenderTexture.Active = target;
        var pixels = new Texture2D(target.Width, target.Height);
        pixels.ReadPixels(new Rect(0, 0, target.Width, target.Height), 0, 0);
        RenderTexture.Active = before;
        return pixels.GetPixels32();
    }

    /// <summary>What random callers leave in three pictures and a texture of depths.</summary>
    static string Play(int seed, int samples)
    {
        Runtime.Reset();
        var random = new Random(seed);
        var pictures = new RenderTexture[3];
        // The third picture has no depth of its own, so cameras and clears meet that case too.
        for (var i = 0; i < pictures.Length; i++)
            pictures[i] = new RenderTexture(Side, Side, i == 2 ? 0 : 24) { Samples = samples };
        var depth = new RenderTexture(Side, Side, 24, RenderFormat.Depth) { Samples = samples };
        var log = new System.Text.StringBuilder();
        var camera = Scenery.Camera();
        (camera.Enabled, camera.NearClip, camera.FarClip) = (false, 0, 20);
        var quad = Scenery.Quad(Colour.White);
        for (var step = 0; step < 25; step++)
        {
            var (target, other) = (pictures[random.Next(3)], pictures[random.Next(3)]);
            var colour = new Colour32((byte)random.Next(256), (byte)random.Next(256), (byte)random.Next(256));
            var kind = random.Next(12);
            // The kinds go into the text, so that a mismatch also shows which calls led up to it.
            log.Append(kind).Append(' ');
            switch (kind)
            {
                case < 5:
                    quad.Transform.Position = new Vector3(random.Next(-2, 3) / 2f, random.Next(-2, 3) / 2f, random.Next(8));
                    quad.SharedMaterial!.Colour = colour;
                    // One time in three the quad shows a picture, which may be the one being drawn
                    // into.
                    quad.SharedMaterial.MainTexture = random.Next(3) == 0 ? other : null;
                    camera.BackgroundColour = new Colour(0, random.Next(2), 1);
                    camera.ClearMode = (ClearMode)random.Next(1, 4);
                    camera.AllowMultisample = random.Next(3) > 0;
                    camera.ViewportRect = random.Next(2) == 0 ? new Rect(0, 0, 1, 1) : new Rect(random.Next(2) / 2f, 0, 0.5f, 0.5f);
                    // Kinds 0 to 2 use a picture with its own depth, 3 the shared depths with a
                    // default colour buffer, and 4 a picture's colour with the shared depths. This
                    // mixes buffers between targets from step to step.
                    if (kind < 3)
                        camera.TargetTexture = target;
                    else
                        camera.SetTargetBuffers(kind == 3 ? default : target.ColourBuffer, depth.DepthBuffer);
                    camera.Render();
                    break;
                // A picture is not copied onto itself: when both are the same, the step does
                // nothing but log its kind. Case 11 does likewise.
                case 5 when target != other:
                    Graphics.Blit(random.Next(3) == 0 ? depth : other, target);
                    break;
                case 6:
                    Graphics.SetTarget(target.ColourBuffer, random.Next(2) == 0 ? depth.DepthBuffer : target.DepthBuffer);
                    Graphics.Clear(random.Next(2) == 0, random.Next(2) == 0, colour);
                    break;
                case 7:
                    (random.Next(3) == 0 ? depth : target).Discard(random.Next(2) == 0, random.Next(2) == 0);
                    break;
                case 8:
                    // Twenty pixels are the first row of 16 and four of the next. Reading in the
                    // middle of a run also tests that drawing goes on properly afterwards.
                    log.Append(string.Join(',', Pixels(target)[..20]));
                    break;
                case 9:
                    (random.Next(3) == 0 ? depth : target).Release();
                    break;
                case 10:
                    RenderTexture.Active = target;
                    quad.SharedMaterial!.Colour = colour;
                    // DrawMeshNow is given no material, so it draws with the pass activated here,
                    // into the target made active above.
                    quad.SharedMaterial.ActivatePass(0);
                    Graphics.DrawMeshNow(
                        ((MeshFilter)quad.SceneObject.FindComponent(typeof(MeshFilter))!).SharedMesh!,
                        new Vector3(random.Next(3) / 2f, 0, random.Next(8)), Quaternion.Identity);
                    break;
                case 11 when target != other:
                    RenderTexture.Active = other;
                    Graphics.CopyActive(target);
                    break;
            }
        }

        // Pixels reads colours, so the depths are first drawn into an ordinary texture.
        var seen = new RenderTexture(Side, Side, 0);
        Graphics.Blit(depth, seen);
        foreach (var picture in pictures.Append(seen))
            log.Append('\n').AppendJoin(' ', Pixels(picture));
        return log.ToString();
    }

    /// <summary>Two cameras that look at a slope, on which the picture of a third one lies.</summary>
    sealed class World
    {
        readonly RenderTexture picture = Scenery.Target();
        readonly Camera[] cameras;
        readonly Copying[] passes;

        public World()
        {
            cameras = [Scenery.Camera(picture, -1), Scenery.Camera(), Scenery.Camera(depth: 1)];
            passes = [.. cameras.Select(static camera => (Copying)camera.SceneObject.AddComponent(typeof(Copying)))];
            Slope();
            var other = Scenery.Quad(Colour.White, new Vector3(0.3f, 0.2f, -1));
            other.Transform.EulerAngles = new Vector3(40, 20, 50);
            other.SharedMaterial!.MainTexture = picture;
        }

        public string Draw(int seed)
        {
            // All that varies between frames is set from the seed here. A setting left out would
            // keep its last value in the old world and its first one in the new.
            var random = new Random(seed);
            Quality.AntiAliasing = random.Next(5);
            picture.Samples = random.Next(5);
            Runtime.Current.Rendering.ScreenSize = (random.Next(20, 23), random.Next(20, 23));
            for (var i = 0; i < cameras.Length; i++)
            {
                var camera = cameras[i];
                camera.Enabled = random.Next(4) > 0;
                camera.AllowMultisample = random.Next(4) > 0;
                // The first two cameras clear to a colour, while the third may take any mode from
                // 1 to 3 and so draw over what the second left.
                camera.ClearMode = i == 2 ? (ClearMode)random.Next(1, 4) : ClearMode.Colour;
                camera.ViewportRect = random.Next(3) > 0 ? new Rect(0, 0, 1, 1) : new Rect(0.3f, 0, 0.5f, 0.8f);
                camera.Transform.Position = new Vector3(random.Next(4) * 0.1f, 0, -10);
                passes[i].Enabled = random.Next(3) == 0;
            }

            // The first camera may be off or fill only a part, and then the last seed's picture
            // would show through in the old world, where a new one has none.
            picture.Discard();
            Runtime.Current.Step();
            return string.Join(' ', Pixels(Runtime.Current.Rendering.Screen));
        }
    }

    /// <summary>
    /// Changes nothing in the picture, so whatever differs with it comes from the way through the
    /// extra texture.
    /// </summary>
    sealed class Copying : ScriptComponent
    {
        protected internal override void OnPicture(RenderTexture source, RenderTexture destination) =>
            Graphics.Blit(source, destination);
    }
}
