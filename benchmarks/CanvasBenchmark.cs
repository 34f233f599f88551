/*
 * Measures the processor time that 5,000 images and 5,000 labels cost a frame under six kinds of
 * change. Run makes the device, lets Build fill the static lists and the page, and then calls
 * Report once for each kind. Report warms up and times Frame, which applies the change, updates
 * the canvases and draws. The static frame counter links them: the changes derive their values
 * from it, so that each frame differs from the last.
 */
using System.Diagnostics;
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>
/// Canvas work of a frame: layout, meshes, joining and the way to the device, whose calls do nothing.
/// </summary>
public static class CanvasBenchmark
{
    const int Graphics = 10_000, Frames = 200;

    static readonly List<TextLabel> Labels = [];
    /// <summary>
    /// Built ahead, so that changing all labels creates no strings inside the measured frames.
    /// </summary>
    static readonly string[] Texts = [.. Enumerable.Range(1000, Graphics / 2).Select(static i => $"number {i}")];
    static readonly List<Image> Images = [];
    static UiRect page = null!;
    static int frame;

    public static void Run()
    {
        EngineLog.PrintsLines = true;
        using var device = new GraphicsDevice(NullOpenGl.FunctionAddress);
        Build();
        Report("10,000 graphics, nothing changes", () => { });
        // The number differs from that of the frame before, so the label is never handed the text
        // it already shows.
        Report("one text changes", () => Labels[7].Text = (frame % 1000).ToString());
        Report("one graphic moves", () => Labels[7].UiRect.AnchoredPosition = new Vector2(frame % 2, 0));
        // Only the parent of all graphics moves, by one unit there and back; their own positions
        // stay as they are.
        Report("everything moves together", () => page.AnchoredPosition = new Vector2(frame % 2, 0));
        Report("all texts change", ChangeTexts);
        Report("everything changes", () =>
        {
            ChangeTexts();
            foreach (var image in Images)
                image.Colour = new Colour(1, 1, frame % 2);
        });
    }

    static void ChangeTexts()
    {
        // The texts shift by one label a frame: label 0 shows Texts[1] in frame 1 and Texts[2] in
        // frame 2.
        for (var i = 0; i < Labels.Count; i++)
            Labels[i].Text = Texts[(i + frame) % Texts.Length];
    }

    static void Report(string what, Action change)
    {
        // These frames are not measured. They leave the first layout, the compiling of methods and
        // the growth of buffers out of the figures.
        for (var i = 0; i < 100; i++)
            Frame(change);
        var canvases = Runtime.Current.Canvases;
        // Fills and Joins are running totals, so their values from before the loop are subtracted
        // at the end. The averages are integers: 100 joins in 200 frames print as 0.
        var (fills, joins) = (canvases.Fills, canvases.Joins);
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        var best = double.MaxValue;
        for (var i = 0; i < Frames; i++)
        {
            var start = Stopwatch.GetTimestamp();
            Frame(change);
            // The fastest frame is the one least disturbed by the collector or by other processes.
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        Console.WriteLine($"{what,-34} best {best:F3} ms, {(canvases.Fills - fills) / Frames} fills, "
            + $"{(canvases.Joins - joins) / Frames} joins, {allocated / Frames} bytes a frame");
    }

    static void Frame(Action change)
    {
        // Counted before the change runs, because the change reads the new number. The canvases
        // must be updated before the draw, or it would show the state before the change.
        frame++;
        change();
        Runtime.Current.Canvases.Update();
        Runtime.Current.Rendering.DrawFrame();
    }

    static void Build()
    {
        Runtime.Reset();
        Labels.Clear();
        var canvas = (Canvas)new SceneObject("Canvas").AddComponent(typeof(Canvas));
        canvas.RenderMode = CanvasRenderMode.OverScreen;
        page = Part(canvas, 0);
        var font = Font.CreateDynamic("", 16);
        for (var i = 0; i < Graphics / 2; i++)
            Images.Add((Image)Part(page, i).SceneObject.AddComponent(typeof(Image)));
        // Label i gets the same place as image i, so each text lies over an image.
        for (var i = 0; i < Graphics / 2; i++)
        {
            var label = (TextLabel)Part(page, i).SceneObject.AddComponent(typeof(TextLabel));
            (label.Font, label.Text) = (font, $"number {i}");
            Labels.Add(label);
        }
    }

    static UiRect Part(Component parent, int number)
    {
        // The object is created with a UiRect, which then serves as its Transform; the cast relies
        // on that.
        var rect = (UiRect)new SceneObject("part", typeof(UiRect)).Transform;
        rect.SetParent(parent.Transform, false);
        // Forty to a row, by integer division: number 85 is in column 5 of row 2, at (150, 50).
        rect.AnchoredPosition = new Vector2(number % 40 * 30, number / 40 * 25);
        return rect;
    }
}
