/*
 * Builds the text demo, runs five frames and reads the screen back, to check at two screen sizes
 * that each listed part of the page shows enough bright pixels and none of pure magenta. The test
 * body runs through EngineThread.Run.
 */
using Kelmo.Demos;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class TextDemoTests(EngineThread engine)
{
    /// <summary>Left, top, width and height in units of 1280 x 720.</summary>
    static readonly (int, int, int, int)[] Parts =
    [
        (28, 24, 588, 40), (28, 110, 588, 40), (28, 170, 588, 50), (20, 388, 298, 316), (330, 388, 298, 316),
        .. Enumerable.Range(0, 8).Select(static i => (650 + i % 2 * 310, 16 + i / 2 * 56, 200, 50)),
        .. Enumerable.Range(0, 6).Select(static i => (700 + i % 3 * 205, 260 + i / 3 * 226, 100, 170)),
    ];

    [Theory]
    [InlineData(640, 360)]
    [InlineData(1920, 1080)]
    public void Every_part_of_the_page_is_seen(int width, int height) => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (width, height);
        Demo.Find("text")!.Build();
        for (var i = 0; i < 5; i++)
            Runtime.Current.Step();
        var picture = Runtime.Current.Rendering.ReadScreen();
        var unit = width / 1280f;
        foreach (var (left, top, partWidth, partHeight) in Parts)
        {
            var bright = 0;
            for (var y = (int)(top * unit); y < (top + partHeight) * unit; y++)
            {
                for (var x = (int)(left * unit); x < (left + partWidth) * unit; x++)
                {
                    // The picture counts rows from the bottom and Parts from the top, so y is
                    // turned over: at height 360, y = 0 reads row 359.
                    Colour32 pixel = picture[x, height - 1 - y];
                    Assert.NotEqual(new Colour32(255, 0, 255), pixel);
                    bright += Math.Max(pixel.R, pixel.B) > 140 ? 1 : 0;
                }
            }

            // More than one pixel in 200 must be bright: 588 x 40 at unit 0.5 covers 5880 pixels,
            // so 30 are needed.
            Assert.True(bright > partWidth * partHeight * unit * unit / 200, $"nothing is seen at {left}, {top}");
        }
    });
}
