/*
 * Drives the graphics device directly, without camera or scene: it clears a small texture and
 * reads the bytes back.
 */
namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class DeviceTests(EngineThread engine)
{
    [Fact]
    public void A_cleared_target_reads_back() => engine.Run(() =>
    {
        var device = GraphicsDevice.Current!;
        using var texture = device.CreateTexture();
        device.SetPixels(texture, -1, 0, 4, 4, GraphicsFormat.Rgba8, []);
        device.SetTarget(texture, -1, null);
        device.Clear(new PixelArea(0, 0, 4, 4), ClearParts.Colour, new Colour(1, 0, 0));
        // Covers only rows 0 and 1, so the first pixel read turns green while the last, in row 3,
        // stays red.
        device.Clear(new PixelArea(0, 0, 4, 2), ClearParts.Colour, new Colour(0, 1, 0));

        var pixels = new byte[4 * 4 * 4];
        device.ReadPixels(new PixelArea(0, 0, 4, 4), GraphicsFormat.Rgba8, pixels);
        Assert.Equal([0, 255, 0, 255], pixels[..4]);
        Assert.Equal([255, 0, 0, 255], pixels[^4..]);
    });
}
