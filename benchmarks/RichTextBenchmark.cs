/*
 * Times a rich text page on a canvas, with a graphics device that takes its functions from
 * NullOpenGl. Run sets up the scene once, and Report then fills the page 200 times in each of two
 * ways, stepping the runtime after each fill. Last, frames are timed with the page left alone.
 * Fill derives its text from the round number alone, so passing 0 each time gives the same text.
 */
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>A page of 2,000 characters in ten styles: built with other text, with the same, and left alone.</summary>
public static class RichTextBenchmark
{
    const int Characters = 2000, Styles = 10, Rounds = 200;

    static readonly string[] Words = ["Latin words and ", "中文字符，", "a hyphen-ated one, ", "数字 123 "];

    public static void Run()
    {
        EngineLog.PrintsLines = true;
        using var device = new GraphicsDevice(NullOpenGl.FunctionAddress);
        var canvas = new SceneObject("Canvas").AddComponent<Canvas>();
        canvas.RenderMode = CanvasRenderMode.OverScreen;
        var holder = new SceneObject("page", typeof(UiRect));
        holder.Transform.SetParent(canvas.Transform, false);
        var page = holder.AddComponent<UIRichText>();
        (page.rectWidth, page.defaultFont) = (600, Font.CreateDynamic("", 16));
        Action step = Runtime.Current.Step;

        Report("other text in each run", round => Fill(page, round));
        Report("the same text", _ => Fill(page, 0));
        var idle = Enumerable.Range(0, 100).Min(_ => ThreadClock.Time(step));
        Console.WriteLine($"{"a frame without changes",-26} best {idle:F3} ms");

        void Report(string what, Action<int> build)
        {
            double building = double.MaxValue, showing = double.MaxValue;
            for (var round = 0; round < Rounds; round++)
            {
                // Building and the frame after it are timed apart and keep their own minimum, so
                // the two printed figures may come from different rounds.
                var built = ThreadClock.Time(() => build(round));
                (building, showing) = (Math.Min(building, built), Math.Min(showing, ThreadClock.Time(step)));
            }

            Console.WriteLine($"{what,-26} built in {building:F2} ms, shown in {showing:F2} ms");
        }
    }

    static void Fill(UIRichText page, int round)
    {
        // The round only moves the starting point, so round 1 begins with the second word. Words
        // and styles repeat together after 40 steps. The last word may carry the length past
        // 2,000.
        for (int length = 0, i = round; length < Characters; i++)
        {
            var word = Words[i % Words.Length];
            length += word.Length;
            // The style changes every fourth word: i = 4 to 7 gives 1, and i = 40 gives 0 again.
            // Styles 1 to 6 switch on one flag each, the others none.
            var style = i / 4 % Styles;
            page.AddText(
                new Colour(1, style / 10f, 0), word, 18 + style % 3, style == 1, style == 2, style == 3, style == 4,
                style == 5, style == 6, Colour.Black, 1, Colour.Black, 1, -1, Colour.White, Colour.Black);
        }

        page.Build();
    }
}
