/*
 * Checks textures and render targets by setting known pixels, drawing them with Graphics.Blit and
 * reading them back through ReadPixels or Scenery.PixelOf. Large pictures reach the device in
 * portions while Runtime.Current.Step runs, and the callback given to Arrivals tells when they are
 * done. The memory tests lower device.MostMemory or count textures, and put a changed limit back
 * in a finally block, since the device is shared. Where they need a settled count, they collect
 * garbage, wait for finalizers and call FreeReleased, in that order.
 */
namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class TextureTests(EngineThread engine)
{
    /// <summary>
    /// A row holds a format, its bytes per pixel and the error allowed per channel. Rgb565 has 5
    /// bits for red, so steps of 1/31 and a rounding error of up to 0.016, within 0.02. 0.25, 0.5
    /// and 0.75 are exact as floats, hence the 0 for RgbaFloat.
    /// </summary>
    [Theory]
    [InlineData(TextureFormat.Rgba32, 4, 0.01f)]
    [InlineData(TextureFormat.Rgb24, 3, 0.01f)]
    [InlineData(TextureFormat.Rgb565, 2, 0.02f)]
    [InlineData(TextureFormat.RgbaHalf, 8, 0.001f)]
    [InlineData(TextureFormat.RgbaFloat, 16, 0)]
    public void Pixels_survive_the_way_to_the_device_and_back(TextureFormat format, int bytes, float tolerance) =>
        engine.Run(() =>
        {
            // Three pixels make rows of 9 bytes in Rgb24 and 6 in Rgb565, which are no multiples
            // of 4, so a wrong row alignment on the way would show.
            var texture = new Texture2D(3, 2, format, false) { FilterMode = FilterMode.Point };
            var colour = new Colour(0.25f, 0.5f, 0.75f);
            texture.SetPixels(1, 0, 2, 1, [colour, Colour.White]);
            texture.Apply();
            // Rows are packed without padding: 6 pixels in Rgb24 are 18 bytes.
            Assert.Equal(6 * bytes, texture.GetRawData().Length);

            // Floats in between lose nothing, so what error remains comes from the tested format.
            var target = new RenderTexture(3, 2, 0, GraphicsFormat.RgbaFloat);
            Graphics.Blit(texture, target);
            var read = new Texture2D(3, 2, format, false);
            // Nothing sets RenderTexture.Active here: the read relies on Blit leaving its target
            // active.
            read.ReadPixels(new Rect(0, 0, 3, 2), 0, 0);
            Assert.Equal(texture.GetPixels(), read.GetPixels());
            var difference = read.GetPixel(1, 0) - colour;
            Assert.True(Math.Abs(difference.R) + Math.Abs(difference.G) + Math.Abs(difference.B) <= tolerance * 3);
        });

    [Fact]
    public void A_png_comes_back_upright_and_broken_bytes_are_refused() => engine.Run(() =>
    {
        var texture = new Texture2D(2, 2);
        // Four different pixels, one of them with its own alpha, betray a picture that is flipped
        // or has lost its alpha.
        texture.SetPixels32([new(1, 2, 3), new(4, 5, 6), new(7, 8, 9, 10), new(11, 12, 13)]);
        var png = texture.EncodePng();

        // The size differs on purpose, since LoadImage has to take it from the file.
        var loaded = new Texture2D(1, 1);
        Assert.True(loaded.LoadImage(png));
        Assert.Equal(texture.GetPixels32(), loaded.GetPixels32());

        // As screenshots are.
        var opaque = new Texture2D(3, 2, TextureFormat.Rgb24, false);
        new Random(1).NextBytes(opaque.Pixels.Bytes);
        Assert.True(loaded.LoadImage(opaque.EncodePng()));
        Assert.Equal(opaque.GetPixels32(), loaded.GetPixels32());

        // The header promises 2 x 2; with a side of 60000 it must fail before anything that large is allocated.
        var huge = (byte[])png.Clone();
        (huge[18], huge[19]) = (0xEA, 0x60);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.False(loaded.LoadImage(huge));
        Assert.False(loaded.LoadImage(png[..40]));
        Assert.False(loaded.LoadImage([]));
        Assert.True(GC.GetAllocatedBytesForCurrentThread() - before < 1 << 20);
        // Impossible sizes throw, whereas broken image bytes only make LoadImage return false.
        Assert.Throws<ArgumentOutOfRangeException>(() => new Texture2D(1, 1 << 20));
        Assert.Throws<ArgumentOutOfRangeException>(() => new RenderTexture(0, 4, 0));
    });

    [Fact]
    public void A_large_picture_comes_to_the_device_over_several_frames() => engine.Run(() =>
    {
        // Even with 0 here the picture has to arrive, but in portions: the loop below must take
        // more than 4 frames.
        FirstSight.Current.Milliseconds = 0;
        var picture = new Picture(1000, 801, TextureFormat.Rgba32);
        new Random(1).NextBytes(picture.Bytes);
        var (texture, hasArrived, frames) = (new Texture2D(Texture2D.LevelsOf(picture)), false, 0);
        Runtime.Current.Rendering.Arrivals.Add(texture, () => hasArrived = true);
        for (; !hasArrived; frames++)
            Runtime.Current.Step();
        Assert.True(frames > 4);
        Assert.Equal(picture.Bytes, Shown(1000, 801));
        // Level 2 is 250 x 200, as 1000 x 801 halves to 500 x 400 and again, rounding down. Drawn
        // at just that size, the texture should show about this level. Its red runs from 0 to 1
        // and is scaled to bytes, with 20 allowed either way.
        Assert.InRange(Shown(250, 200)[0] - texture.GetPixels(2)[0].R * 255, -20, 20);

        // It can be written and take another size like any other.
        texture.SetPixel(0, 0, Colour.White);
        texture.Apply();
        Assert.Equal(texture.GetRawData(), Shown(1000, 801));
        // The texture shrinks to 3 x 2 here, so the device must take up a new size after the slow
        // arrival.
        Assert.True(texture.LoadImage(new Texture2D(3, 2).EncodePng()));
        Assert.Equal(texture.GetRawData(), Shown(3, 2));

        // Reads back as Rgba32 without smaller levels, so the bytes are laid out as in
        // Picture.Bytes and can be compared directly.
        byte[] Shown(int width, int height)
        {
            Graphics.Blit(texture, new RenderTexture(width, height, 0));
            var read = new Texture2D(width, height, TextureFormat.Rgba32, false);
            read.ReadPixels(new Rect(0, 0, width, height), 0, 0);
            return read.GetRawData();
        }
    });

    /// <summary>Scripts find it among all textures.</summary>
    [Fact]
    public void A_picture_that_is_changed_on_its_way_to_the_device_holds_nobody_up() => engine.Run(() =>
    {
        FirstSight.Current.Milliseconds = 0;
        // Both changes pull the half-sent texture away. The callback must come all the same, or
        // whoever waits for it would wait for good.
        foreach (var change in new Action<Texture2D>[]
        {
            static texture => texture.Resize(3, 2),
            static texture => EngineObject.DestroyNow(texture, assets: true),
        })
        {
            var (texture, hasArrived) = (new Texture2D(Texture2D.LevelsOf(new Picture(999, 999, TextureFormat.Rgba32))), false);
            Runtime.Current.Rendering.Arrivals.Add(texture, () => hasArrived = true);
            // Memory on the device shows that the sending has begun. An early arrival ends the
            // wait too, and then the check for false below reports it.
            Assert.True(Patience.Until(() =>
            {
                Runtime.Current.Step();
                return hasArrived || texture.MemorySize > 0;
            }));
            // Six frames are too few for the whole picture, yet after the change six must be
            // enough. So it is the change that brings the callback, not the time.
            for (var i = 0; i < 6; i++)
                Runtime.Current.Step();
            Assert.False(hasArrived);
            change(texture);
            for (var i = 0; i < 6; i++)
                Runtime.Current.Step();
            Assert.True(hasArrived);
        }
    });

    [Fact]
    public void A_borrowed_target_is_clear_and_stays_out_until_it_is_returned() => engine.Run(() =>
    {
        var first = RenderTexture.GetTemporary(8, 8, 16);
        var second = RenderTexture.GetTemporary(8, 8, 16);
        Assert.NotSame(first, second);
        RenderTexture.Active = first;
        Graphics.Clear(true, true, Colour.White);
        RenderTexture.ReleaseTemporary(first);
        // Returning it twice must count once. Otherwise the same target could be lent to two
        // borrowers, which the last line of this test would notice.
        RenderTexture.ReleaseTemporary(first);

        var again = RenderTexture.GetTemporary(8, 8, 16);
        Assert.Same(first, again);
        // It went back white, so a clear pixel shows that it is wiped before it is lent again.
        Assert.Equal(default, Scenery.PixelOf(again, 4, 4));
        Assert.NotSame(again, RenderTexture.GetTemporary(8, 8, 16));
    });

    [Fact]
    public void Full_graphics_memory_leaves_new_textures_empty_until_others_are_gone() => engine.Run(() =>
    {
        var device = GraphicsDevice.Current!;

        // Little of what other tests have dropped goes meanwhile.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        device.FreeReleased();
        var (usual, before) = (device.MostMemory, device.UsedMemory);
        // first takes 1024 x 1024 x 4 bytes = 4 MiB of these 6. The others need more than the 2
        // MiB left but fit alone: the cube map, for one, has 6 x 400 x 400 x 4 bytes = 3.84
        // million before any smaller levels.
        device.MostMemory = before + (6 << 20);
        try
        {
            var first = new RenderTexture(1024, 1024, 0);
            Graphics.Blit(Texture2D.White, first);
            Texture[] others = [new RenderTexture(700, 700, 24), new Texture2D(1024, 1024), new CubeMap(400, TextureFormat.Rgba32, true)];
            foreach (var texture in others)
                texture.Ready(device);
            // Drawing into a target that got no memory must neither fail nor push the use above
            // the limit.
            Graphics.Blit(Texture2D.White, (RenderTexture)others[0]);
            Assert.Equal(1 << 22, first.MemorySize);
            Assert.True(device.UsedMemory <= device.MostMemory);

            first.Release();
            // No FreeReleased comes before this, so the new target's own request has to win back
            // the 4 MiB just released.
            Graphics.Blit(Texture2D.White, first = new RenderTexture(1024, 1024, 0));
            Assert.Equal(new Colour32(255, 255, 255), Scenery.PixelOf(first, 1000, 1000));

            // What found no room is shown when there is some.
            first.Release();
            // One texture at a time: each is destroyed at the end of its turn, and FreeReleased at
            // the start of the next gives its room back, as two of them would not fit together.
            // The size of 0 proves that it had found no room before.
            foreach (var texture in others)
            {
                device.FreeReleased();
                Assert.Equal(0, texture.MemorySize);
                texture.Ready(device);
                Assert.True(texture.MemorySize > 1 << 20);
                if (texture is RenderTexture drawn)
                {
                    Graphics.Blit(Texture2D.White, drawn);
                    Assert.Equal(new Colour32(255, 255, 255), Scenery.PixelOf(drawn, 600, 600));
                }

                EngineObject.DestroyNow(texture, assets: true);
            }
        }
        finally
        {
            device.MostMemory = usual;
        }
    });

    [Fact]
    public void Textures_that_nobody_holds_any_more_make_room_for_new_ones() => engine.Run(() =>
    {
        var device = GraphicsDevice.Current!;
        var usual = device.MostMemory;

        // The more a program holds, the longer .NET waits for garbage.
        var held = GC.AllocateUninitializedArray<byte>(300_000_000);
        // 20 MiB hold five targets of 4 MiB. Ten are made and none is released, so at the latest
        // the sixth needs the memory of dropped ones.
        device.MostMemory = device.UsedMemory + (20 << 20);
        try
        {
            for (var i = 0; i < 10; i++)
                Assert.Equal(new Colour32(255, 255, 255), Use());
        }
        finally
        {
            device.MostMemory = usual;
            // Without a use after the loop, the collector might take the array early, and the test
            // would lose its point.
            GC.KeepAlive(held);
        }

        // Inlined, the method could leave its target in a local or register of the caller, where
        // the collector would still find it alive.
        [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
        static Colour32 Use()
        {
            var target = new RenderTexture(1024, 1024, 0);
            Graphics.Blit(Texture2D.White, target);
            return Scenery.PixelOf(target, 1000, 1000);
        }
    });

    [Fact]
    public void Dropped_textures_give_their_graphics_memory_back() => engine.Run(() =>
    {
        var device = GraphicsDevice.Current!;
        var before = device.TextureCount;
        // The texture takes its place on the device in Ready and is unreachable as soon as Use
        // returns.
        Use();
        Assert.Equal(before + 1, device.TextureCount);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        // Only after the finalizers have run can the device know what was dropped, so this call
        // comes last.
        device.FreeReleased();
        // Textures dropped by other tests may go in the same collection, so the count can fall
        // below the earlier one.
        Assert.True(device.TextureCount <= before);

        [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
        static void Use() => new Texture2D(4, 4).Ready(GraphicsDevice.Current!);
    });

    [Fact]
    public void An_atlas_holds_every_picture_where_it_says() => engine.Run(() =>
    {
        var colours = new Colour[] { new(1, 0, 0), new(0, 1, 0), new(0, 0, 1) };
        // The sizes come to 4 x 8, 7 x 7 and 10 x 6, so mixed-up places would show in the sizes as
        // well as in the colours.
        var pictures = colours.Select((colour, index) => Filled(4 + index * 3, 8 - index, colour)).ToArray();
        var atlas = new Texture2D(1, 1);
        var places = atlas.Pack(pictures, 1);
        for (var i = 0; i < places.Length; i++)
        {
            // Places are fractions of the atlas, so they are multiplied by its size as it is after
            // packing, not by the 1 x 1 it began with.
            var (x, y) = ((int)(places[i].X * atlas.Width), (int)(places[i].Y * atlas.Height));
            var (width, height) = ((int)(places[i].Width * atlas.Width), (int)(places[i].Height * atlas.Height));
            Assert.Equal((pictures[i].Width, pictures[i].Height), (width, height));
            Assert.All(atlas.GetPixels(x, y, width, height), pixel => Assert.Equal(colours[i], pixel));
        }

        // Four pictures of 4 x 8 cover 128 pixels and an atlas of 8 x 8 has 64, so they can all
        // get a place only by shrinking. In 2 x 2 pixels five pictures cannot have even one each,
        // and Pack throws.
        Assert.Equal(4, new Texture2D(1, 1).Pack(Enumerable.Repeat(pictures[0], 4).ToArray(), 0, 8).Length);
        Assert.Throws<ArgumentException>(() => atlas.Pack(Enumerable.Repeat(pictures[0], 5).ToArray(), 0, 2));
        var list = new List<Rect>();
        // Two widths of 10 fill the first row of 20. The third picture starts a new one at y = 10,
        // below the taller of the two. A width of 21 fits in no row.
        Assert.True(Texture2D.LayOutAtlas([new(10, 10), new(10, 5), new(20, 5)], 0, 20, list));
        Assert.Equal([new Rect(0, 0, 10, 10), new Rect(10, 0, 10, 5), new Rect(0, 10, 20, 5)], list);
        Assert.False(Texture2D.LayOutAtlas([new(21, 1)], 0, 20, list));
    });

    [Fact]
    public void A_handle_shows_another_texture_and_a_wrong_one_is_refused() => engine.Run(() =>
    {
        var (red, green) = (Filled(2, 2, new Colour(1, 0, 0)), Filled(2, 2, new Colour(0, 1, 0)));
        green.UseNative(red.NativeHandle());
        // green already shows red, so the reverse would close a circle. The next two are refused
        // for other reasons: one number belongs to an object that is no texture, the other to
        // depths.
        Assert.Throws<ArgumentException>(() => red.UseNative(green.NativeHandle()));
        Assert.Throws<ArgumentException>(() => red.UseNative(new SceneObject().InstanceId()));
        Assert.Throws<ArgumentException>(() => red.UseNative(new RenderTexture(2, 2, 16).NativeDepthHandle()));
        Assert.Throws<ArgumentOutOfRangeException>(() => green.LoadRawData(red.NativeHandle(), 17));

        var target = new RenderTexture(2, 2, 0);
        Graphics.Blit(green, target);
        Assert.Equal(new Colour32(255, 0, 0), Scenery.PixelOf(target, 0, 0));
        // With red gone, green must fall back on its own pixels, which the borrowing has left
        // untouched.
        EngineObject.DestroyNow(red, true);
        Graphics.Blit(green, target);
        Assert.Equal(new Colour32(0, 255, 0), Scenery.PixelOf(target, 0, 0));
    });

    [Fact]
    public void Targets_of_odd_kinds_give_the_device_nothing_that_it_refuses() => engine.Run(() =>
    {
        var depth = new RenderTexture(8, 8, 24, RenderFormat.Depth) { UseMips = true };
        Scenery.Camera(depth);
        Runtime.Current.Step();
        Graphics.Blit(depth, Scenery.Target());

        var cube = new RenderTexture(8, 4, 24) { Dimension = TextureDimension.Cube };
        // Cube sides are square: becoming a cube turns 8 x 4 into 4 x 4, and setting the width
        // later takes the height along.
        Assert.Equal((4, 4), (cube.Width, cube.Height));
        cube.Width = 16;
        Assert.Equal(16, cube.Height);
        Assert.True(cube.Create());
    });

    [Theory]
    [InlineData(RenderFormat.Default)]
    [InlineData(RenderFormat.Depth)]
    public void A_cube_without_a_named_side_takes_its_first(RenderFormat format) => engine.Run(() =>
    {
        var cube = new RenderTexture(8, 8, 24, format) { Dimension = TextureDimension.Cube };
        var camera = Scenery.Camera(cube);
        camera.BackgroundColour = Colour.White;
        Runtime.Current.Step();
        // For depths it is enough that the camera could draw into the cube without failing.
        if (format == RenderFormat.Depth)
            return;

        var flat = Scenery.Target(8);
        Graphics.Blit(cube, flat);
        Assert.Equal(new Colour32(255, 255, 255), Scenery.PixelOf(flat, 4, 4));
        // The colours alternate, white, red and white again, so a copy that did nothing would be
        // noticed. The first source is an ordinary texture, the second a render target.
        Graphics.Blit(Filled(8, 8, new Colour(1, 0, 0)), cube);
        Assert.Equal(new Colour32(255, 0, 0), Scenery.PixelOf(cube, 4, 4));
        Graphics.Blit(flat, cube);
        Assert.Equal(new Colour32(255, 255, 255), Scenery.PixelOf(cube, 4, 4));
    });

    [Fact]
    public void Smaller_levels_that_nobody_asked_for_do_not_turn_a_target_black() => engine.Run(() =>
    {
        // With AutoMips off nobody fills the smaller levels. Shrinking 32 to 8 is a factor of 4,
        // which would normally be read from level 2, and that one has no picture.
        var source = new RenderTexture(32, 32, 0) { UseMips = true, AutoMips = false };
        Graphics.Blit(Filled(32, 32, Colour.White), source);
        var small = Scenery.Target(8);
        Graphics.Blit(source, small, new Material(Shader.Find("Copy")!));
        Assert.Equal(new Colour32(255, 255, 255), Scenery.PixelOf(small, 4, 4));
    });

    [Fact]
    public void What_a_picture_pass_drops_reads_as_clear() => engine.Run(() =>
    {
        // Drops the left half of an 8 pixel wide target, so x = 1 stays undrawn and x = 6 turns
        // green.
        var material = new Material(Shader.Read("""
            [shader Test/Half]
            [pass 0]
            [vertex]
            void main() { gl_Position = vec4(aPosition.xy, 0, 1); }
            [fragment]
            void main() { if (gl_FragCoord.x < 4) discard; oColour = vec4(0, 1, 0, 1); }
            """, "half"));
        // Leaves red behind in a target that is lent again below. If the old contents were kept,
        // the dropped half would show that red instead of clear.
        var used = RenderTexture.GetTemporary(8, 8);
        Graphics.Blit(Filled(8, 8, new Colour(1, 0, 0)), used);
        RenderTexture.ReleaseTemporary(used);

        var target = RenderTexture.GetTemporary(8, 8);
        Assert.Same(used, target);
        Graphics.Blit(null, target, material);
        Assert.Equal([default, new Colour32(0, 255, 0)], [Scenery.PixelOf(target, 1, 4), Scenery.PixelOf(target, 6, 4)]);
    });

    [Fact]
    public void A_target_that_shows_itself_reads_as_clear_while_it_is_drawn() => engine.Run(() =>
    {
        var target = Scenery.Target();
        Scenery.Camera(target).BackgroundColour = new Colour(0, 1, 0);
        // The quad shows the target it is drawn into. Its pixels must come out as all zero, while
        // the corner beside it keeps the green background.
        Scenery.Quad(Colour.White).SharedMaterial!.MainTexture = target;
        Runtime.Current.Step();
        Assert.Equal([default, new Colour32(0, 255, 0)], [Scenery.PixelOf(target, 16, 16), Scenery.PixelOf(target, 2, 2)]);

        var other = Scenery.Target();
        // Once the drawing is over, the target can be read as usual again.
        Graphics.Blit(target, other, new Material(Shader.Find("Copy")!));
        Assert.Equal(new Colour32(0, 255, 0), Scenery.PixelOf(other, 2, 2));
    });

    /// <summary>
    /// SetPixels gets one colour for each pixel, and Apply follows so that a later Blit shows them.
    /// </summary>
    static Texture2D Filled(int width, int height, Colour colour)
    {
        var texture = new Texture2D(width, height);
        texture.SetPixels(Enumerable.Repeat(colour, width * height).ToArray());
        texture.Apply();
        return texture;
    }
}
