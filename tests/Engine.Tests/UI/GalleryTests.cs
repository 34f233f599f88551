/*
 * Builds each demo whose type name begins with "Gallery", gives it 60 frames to come to rest, and
 * then measures what further frames cost. The counters are read before the measured frames, so
 * what the build itself cost does not count.
 */
using Kelmo.Demos;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class GalleryTests(EngineThread engine)
{
    public static TheoryData<string> Pages =>
        [.. Demo.All.Select(demo => demo.GetType().Name).Where(name => name.StartsWith("Gallery"))];

    [Theory]
    [MemberData(nameof(Pages))]
    public void A_page_takes_few_draws_and_a_still_one_costs_nothing(string page) => engine.Run(() =>
    {
        var runtime = Runtime.Current;
        (runtime.Rendering.ScreenSize, runtime.Clock.CaptureFrameRate) = ((1280, 720), 60);
        Demo.Find(page)!.Build();
        EventSystem.Current!.Select(null);
        Step(60);

        var (fills, joins, draws) = (runtime.Canvases.Fills, runtime.Canvases.Joins, GraphicsDevice.Current!.DrawCount);
        Assert.Equal(0, Allocations.OfTenFrames(runtime.Step));
        Assert.Equal((fills, joins), (runtime.Canvases.Fills, runtime.Canvases.Joins));
        // Whole numbers are divided, so a difference from 20 to 319 draws passes.
        Assert.InRange((GraphicsDevice.Current.DrawCount - draws) / 20, 1, 15);
    });

    static void Step(int frames)
    {
        for (var i = 0; i < frames; i++)
            Runtime.Current.Step();
    }
}
