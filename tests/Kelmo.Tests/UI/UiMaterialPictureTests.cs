/*
 * Renders the demo page of the UI materials and judges each effect by measurements on the screen
 * picture. The whole test runs inside engine.Run. Columns stand for effects and rows for different
 * content; a Part cuts one cell out of the picture and offers averages over its pixels. Each
 * effect is compared with the plain cell of the same row, so the limits are ratios and not fixed
 * values.
 */
using Kelmo.Demos;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class UiMaterialPictureTests(EngineThread engine)
{
    const int Plain = 0, Blur = 1, Glass = 2, Discoloured = 3, Grey = 4, Luminance = 5, Dodge = 6, Dissolve = 7;

    [Fact]
    public void Each_material_does_what_its_name_says() => engine.Run(() =>
    {
        var runtime = Runtime.Current;
        runtime.Rendering.ScreenSize = (1280, 720);
        new UiMaterials().Build();
        for (var i = 0; i < 3; i++)
            runtime.Step();
        var screen = runtime.Rendering.ReadScreen();
        foreach (var (row, height) in new[] { (0, UiMaterials.Height), (1, 90), (2, 90) })
        {
            var parts = Enumerable.Range(0, 8).Select(column => new Part(screen, column, row, height)).ToArray();
            Assert.All(parts, static part => Assert.False(part.ShowsNeighbours));
            Assert.True(parts[Plain].Colours > 20);
            // Detail squares the difference between neighbours: one step of 100 gives 10000, ten
            // steps of 10 only 1000. Softer edges therefore lower it clearly.
            Assert.InRange(parts[Blur].Detail, 0, parts[Plain].Detail * 0.8);
            // Blurring spreads light without adding any, so the average may move by a tenth at
            // most.
            Assert.InRange(parts[Blur].Light, parts[Plain].Light * 0.9, parts[Plain].Light * 1.1);
            Assert.True(parts[Glass].DifferenceTo(parts[Plain]) > 2);
            Assert.InRange(parts[Glass].Light, parts[Plain].Light * 0.9, parts[Plain].Light * 1.1);
            Assert.InRange(parts[Discoloured].Colours, parts[Plain].Colours * 0.2, parts[Plain].Colours * 0.7);
            Assert.InRange(parts[Grey].Colours, 0, parts[Plain].Colours * 0.5);
            Assert.True(parts[Luminance].Light > parts[Plain].Light * 1.05);
            Assert.True(parts[Dodge].Light > parts[Plain].Light * 1.05);
            Assert.InRange(parts[Dissolve].Light, parts[Plain].Light * 0.3, parts[Plain].Light * 0.95);
        }

        // In row 3 the columns must equal the first one in each pixel.
        var plain = new Part(screen, Plain, 3, UiMaterials.Height);
        for (var column = 1; column < 8; column++)
            Assert.Equal(0, new Part(screen, column, 3, UiMaterials.Height).DifferenceTo(plain));
    });

    /// <summary>The page where one effect is seen. Averages over all pixels, 0 to 255.</summary>
    sealed class Part
    {
        readonly Colour32[] pixels;

        public Part(Picture screen, int column, int row, int height)
        {
            var (left, top) = (UiMaterials.Left + column * UiMaterials.Step, UiMaterials.Rows[row]);
            // Rows count from the top and the picture from the bottom, so y is turned round: 0
            // reads line Height - 1.
            pixels =
            [
                .. from y in Enumerable.Range(top, height)
                from x in Enumerable.Range(left, UiMaterials.Width)
                select (Colour32)screen[x, screen.Height - 1 - y],
            ];
        }

        public double Light => pixels.Average(static pixel => (pixel.R + pixel.G + pixel.B) / 3.0);

        /// <summary>
        /// The distance between the strongest and the weakest channel: 0 for any grey, 80 for (200,
        /// 150, 120).
        /// </summary>
        public double Colours => pixels.Average(static pixel =>
            Math.Max(pixel.R, Math.Max(pixel.G, pixel.B)) - Math.Min(pixel.R, Math.Min(pixel.G, pixel.B)));

        /// <summary>Steep edges count more than soft ones.</summary>
        public double Detail => pixels.Zip(pixels.Skip(1))
            .Average(static pair => Math.Pow(Difference(pair.First, pair.Second), 2));

        public bool ShowsNeighbours => pixels.Any(static pixel => pixel is { R: > 190, G: < 60, B: > 190 });

        public double DifferenceTo(Part other) =>
            pixels.Zip(other.pixels).Average(static pair => Difference(pair.First, pair.Second));

        /// <summary>
        /// Bytes are subtracted as int, so nothing wraps. The sum runs from 0 to 765.
        /// </summary>
        static double Difference(Colour32 a, Colour32 b) =>
            Math.Abs(a.R - b.R) + Math.Abs(a.G - b.G) + Math.Abs(a.B - b.B);
    }
}
