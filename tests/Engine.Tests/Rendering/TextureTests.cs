namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class TextureTests(EngineThread engine)
{
    [Theory]
    [InlineData(TextureFormat.Rgba32, 4, 0.01f)]
    [InlineData(TextureFormat.Rgb24, 3, 0.01f)]
    [InlineData(TextureFormat.Rgb565, 2, 0.02f)]
    [InlineData(TextureFormat.RgbaHalf, 8, 0.001f)]
    [InlineData(TextureFormat.RgbaFloat, 16, 0)]
    public void Pixels_survive_the_way_to_the_device_and_back(TextureFormat format, int bytes, float tolerance) =>
        engine.Run(() =>
        {
            var texture = new Texture2D(3, 2, format, false) { FilterMode = FilterMode.Point };
            var colour = new Colour(0.25f, 0.5f, 0.75f);
            texture.SetPixels(1, 0, 2, 1, [colour, Colour.White]);
            texture.Apply();
            Assert.Equal(6 * bytes, texture.GetRawData().Length);

            var target = new RenderTexture(3, 2, 0, GraphicsFormat.RgbaFloat);
            Graphics.Blit(texture, target);
            var read = new Texture2D(3, 2, format, false);
            read.ReadPixels(new Rect(0, 0, 3, 2), 0, 0);
            Assert.Equal(texture.GetPixels(), read.GetPixels());
            var difference = read.GetPixel(1, 0) - colour;
            Assert.True(Math.Abs(difference.R) + Math.Abs(difference.G) + Math.Abs(difference.B) <= tolerance * 3);
        });

    [Fact]
    public void A_png_comes_back_upright_and_broken_bytes_are_refused() => engine.Run(() =>
    {
        var texture = new Texture2D(2, 2);
        texture.SetPixels32([new(1, 2, 3), new(4, 5, 6), new(7, 8, 9, 10), new(11, 12, 13)]);
        var png = texture.EncodePng();

        var loaded = new Texture2D(1, 1);
        Assert.True(loaded.LoadImage(png));
        Assert.Equal(texture.GetPixels32(), loaded.GetPixels32());

        // The header promises 2 x 2; with a side of 60000 it must fail before anything that large is allocated.
        var huge = (byte[])png.Clone();
        (huge[18], huge[19]) = (0xEA, 0x60);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.False(loaded.LoadImage(huge));
        Assert.False(loaded.LoadImage(png[..40]));
        Assert.False(loaded.LoadImage([]));
        Assert.True(GC.GetAllocatedBytesForCurrentThread() - before < 1 << 20);
        Assert.Throws<ArgumentOutOfRangeException>(() => new Texture2D(1, 1 << 20));
        Assert.Throws<ArgumentOutOfRangeException>(() => new RenderTexture(0, 4, 0));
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
        RenderTexture.ReleaseTemporary(first);

        var again = RenderTexture.GetTemporary(8, 8, 16);
        Assert.Same(first, again);
        Assert.Equal(default, Scenery.PixelOf(again, 4, 4));
        Assert.NotSame(again, RenderTexture.GetTemporary(8, 8, 16));
    });

    [Fact]
    public void Dropped_textures_give_their_graphics_memory_back() => engine.Run(() =>
    {
        var device = GraphicsDevice.Current!;
        var before = device.TextureCount;
        Use();
        Assert.Equal(before + 1, device.TextureCount);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        device.FreeReleased();
        Assert.True(device.TextureCount <= before);

        [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
        static void Use() => new Texture2D(4, 4).Ready(GraphicsDevice.Current!);
    });
}
