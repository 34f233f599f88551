/*
 * Checks text layout: where lines break, how large a text measures, where its rectangles stand,
 * what tags do and how a font keeps its glyphs in one texture. A typical test changes settings,
 * calls Generate and reads Lines, Quads or FontSizeUsed, which describe the latest call, while
 * PreferredWidth and PreferredHeight return their measure directly. xUnit makes a new instance for
 * each case, so changed settings do not reach the next one. Dispose resets the runtime after each
 * case.
 */
using System.Diagnostics;
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class TextTests : IDisposable
{
    static readonly Font Font = new();

    readonly TextGenerator generator = new();
    /// <summary>
    /// The box is 200 units wide, which the line break cases rely on: ten wide signs of size 20
    /// fill one line.
    /// </summary>
    TextGenerationSettings settings = new()
    {
        Font = Font,
        FontSize = 20,
        Colour = Colour.White,
        LineSpacing = 1,
        Scale = 1,
        RichText = true,
        Pivot = new Vector2(0, 1),
        Extents = new Vector2(200, 100),
        VerticalOverflow = VerticalOverflow.Overflow,
    };

    public void Dispose() => Runtime.Reset();

    [Theory]
    [InlineData("one two", "one two")]
    [InlineData("The quick brown fox jumps over", "The quick brown fox |jumps over")]
    [InlineData("The quick brown fox <b>jumps</b> over", "The quick brown fox <b>|jumps</b> over")]
    [InlineData("a\n\nb\n", "a\n|\n|b\n|")]
    [InlineData("一二三四五六七八九，十一", "一二三四五六七八九，|十一")]
    [InlineData("一二三四五六七八九十，一", "一二三四五六七八九|十，一")]
    public void Lines_break_between_words_and_between_wide_signs(string text, string expected)
    {
        generator.Generate(text, settings);
        // A line's range includes the space or newline that ends it, and a newline at the very end
        // opens one more, empty line. In the last case ten signs would fit, but the comma may not
        // begin a line, so the tenth sign moves down with it.
        Assert.Equal(expected, string.Join("|", generator.Lines.Select(line => text[line.Start..line.End])));
        // Each char has its own rectangle, also inside tags and for newlines, so an index into the
        // text is an index into Quads.
        Assert.Equal(text.Length, generator.Quads.Length);
    }

    [Fact]
    public void A_text_keeps_its_rectangles_whatever_others_lay_out_or_measure_in_between()
    {
        generator.Generate("Hi there", settings);
        // This copy is compared with two later layouts of the same text, one after another
        // generator has measured a long line and one after it has laid out a different text.
        var quads = generator.Quads.ToArray();
        var other = new TextGenerator();
        other.PreferredWidth(new string('m', 10_000), settings);
        generator.Generate("Hi there", settings);
        Assert.Equal(quads, generator.Quads);
        other.Generate("Somebody else", settings);
        generator.Generate("Hi there", settings);
        Assert.Equal(quads, generator.Quads);
    }

    /// <summary>Anybody may write them into a chat.</summary>
    [Theory]
    [InlineData("x", "")]
    [InlineData("\n", "")]
    [InlineData("<", ">")]
    [InlineData("<b>", "</b>")]
    public void Texts_of_any_length_are_laid_out_in_no_time(string before, string after)
    {
        settings.VerticalOverflow = VerticalOverflow.Cut;
        var clock = Stopwatch.StartNew();
        // The pair of bold tags makes 14 million characters. Building the string counts into the
        // measured time too.
        generator.Generate(Repeated(before) + Repeated(after), settings);
        Assert.InRange(clock.Elapsed, TimeSpan.Zero, Patience.Limit); // without limits it takes hours

        static string Repeated(string part) => string.Concat(Enumerable.Repeat(part, 2_000_000));
    }

    [Fact]
    public void A_word_longer_than_the_line_is_cut()
    {
        // The word offers no space to break at, so the lines must split between its letters.
        settings.Extents = new Vector2(60, 100);
        generator.Generate("mmmmmmmmmm", settings);
        Assert.True(generator.Lines.Count >= 3);
        Assert.All(generator.Lines, line => Assert.InRange(line.Width, 1, 60));
    }

    [Fact]
    public void No_line_is_wider_than_its_room()
    {
        // The fixed seed gives the same 300 widths and texts on each run, so a failure can be
        // repeated.
        var random = new Random(1);
        for (var round = 0; round < 300; round++)
        {
            settings.Extents = new Vector2(random.Next(30, 90), 100);
            var text = new string(random.GetItems("mi ".AsSpan(), 25)).Trim();
            generator.Generate(text, settings);
            // The joined lines must equal the text, so a break may neither drop nor repeat a
            // character.
            Assert.Equal(text, string.Concat(generator.Lines.Select(line => text[line.Start..line.End])));
            Assert.All(generator.Lines, line => Assert.InRange(line.Width, 1, settings.Extents.X));
        }
    }

    /// <summary>Whole pixels of a small window are large steps.</summary>
    [Theory]
    [InlineData(0.45f)]
    [InlineData(0.7f)]
    [InlineData(1.5f)]
    public void A_text_is_as_wide_in_any_window(float scale)
    {
        const string text = "Fifteen illicit little lilies <b>fill</b> it, <size=11>immediately</size> 一二三四";
        settings.FontSize = 14;
        // Both values are taken at scale 1 and are the measure for the other scale. At 0.45 one
        // pixel is about 2.2 units, so rounding each advance to whole pixels would shift the width
        // and the breaks.
        var (width, breaks) = (generator.PreferredWidth(text, settings), Breaks());
        settings.Scale = scale;
        Assert.Equal(width, generator.PreferredWidth(text, settings), 0.01f);
        Assert.Equal(breaks, Breaks());
        // The left edges do stand on whole pixels: multiplied by the scale, each must be within
        // 0.01 of a whole number.
        Assert.All(generator.Quads.ToArray(), quad =>
            Assert.Equal(MathF.Round(quad.Min.X * scale), quad.Min.X * scale, 0.01f));

        int[] Breaks()
        {
            generator.Generate(text, settings);
            return [.. generator.Lines.Select(static line => line.End)];
        }
    }

    [Fact]
    public void One_character_measures_as_itself()
    {
        settings.LineSpacing = 0;
        settings.Extents = Vector2.Zero;
        settings.HorizontalOverflow = HorizontalOverflow.Overflow;
        var space = generator.PreferredWidth(" ", settings);
        Assert.InRange(space, 3, 12);
        // A space shows nothing but still needs the height of a full line.
        Assert.Equal(generator.PreferredHeight("x", settings), generator.PreferredHeight(" ", settings));
        Assert.InRange(generator.PreferredHeight("x", settings), 20, 32);

        // Without room nothing wraps, also when wrapping is on.
        settings.HorizontalOverflow = HorizontalOverflow.Wrap;
        settings.LineSpacing = 1;
        var oneLine = generator.PreferredHeight("x", settings);
        Assert.Equal(oneLine, generator.PreferredHeight("several words here", settings));
        Assert.Equal(3 * generator.PreferredHeight("x", settings), generator.PreferredHeight("a\nb\nc", settings));
    }

    [Theory]
    [InlineData(TextAnchor.UpperLeft)]
    [InlineData(TextAnchor.MiddleCentre)]
    [InlineData(TextAnchor.LowerRight)]
    public void Text_stands_where_its_anchor_says(TextAnchor anchor)
    {
        settings.Anchor = anchor;
        settings.Pivot = new Vector2(0.5f);
        settings.AlignByGeometry = true;
        generator.Generate("Hi\nthere", settings);
        // Characters that draw nothing, here the newline, have Min equal to Max and could falsify
        // the outer edges.
        var quads = generator.Quads.ToArray().Where(quad => quad.Min != quad.Max).ToArray();
        var (left, right) = (quads.Min(quad => quad.Min.X), quads.Max(quad => quad.Max.X));
        var (bottom, top) = (quads.Min(quad => quad.Min.Y), quads.Max(quad => quad.Max.Y));
        // With the pivot in the middle the box reaches from -100 to 100 and from -50 to 50, with y
        // upwards. At a corner the text must touch both edges exactly. In the centre the sum of
        // opposite edges is twice the offset, so a sum of 2 allows one unit.
        switch (anchor)
        {
            case TextAnchor.UpperLeft:
                Assert.Equal((-100, 50), (left, top));
                break;
            case TextAnchor.MiddleCentre:
                Assert.InRange(left + right, -2, 2);
                Assert.InRange(top + bottom, -2, 2);
                break;
            default:
                Assert.Equal((100, -50), (right, bottom));
                break;
        }
    }

    [Fact]
    public void Tags_style_the_text_and_take_no_room()
    {
        const string text = "a<color=#ff000080>b<size=40>c</size></color><b>d";
        generator.Generate(text, settings);
        var b = generator.Quads[text.IndexOf('b')];
        // Searching for the letter together with the closing tag passes over the c in the color
        // tag.
        var c = generator.Quads[text.IndexOf("c</")];
        Assert.Equal(new Colour32(255, 0, 0, 128), b.Colour);
        Assert.Equal(b.Colour, c.Colour);
        Assert.Equal(new Colour32(255, 255, 255), generator.Quads[0].Colour);
        // Size 40 against 20 doubles the scale of the letter; the factor 1.5 leaves room for the
        // different shapes of a and c.
        Assert.True(c.Max.Y - c.Min.Y > 1.5f * (generator.Quads[0].Max.Y - generator.Quads[0].Min.Y));
        // Index 2 lies inside the first tag, whose characters get empty rectangles.
        Assert.True(generator.Quads[2].Min == generator.Quads[2].Max);

        // The last tag never ends, so it is text.
        var bracket = generator.Quads[text.LastIndexOf('<')];
        Assert.True(bracket.Min != bracket.Max);
        settings.RichText = false;
        Assert.True(generator.PreferredWidth("<b>x</b>", settings) > 4 * generator.PreferredWidth("x", settings));
    }

    [Theory]
    [InlineData("\ud83d")]
    [InlineData("\ude00\ud83d\ud83d\ude00")]
    [InlineData("\0\u0001\uffff")]
    public void Broken_text_is_drawn_somehow(string text)
    {
        // Zero, negative and extreme sizes must still give one rectangle for each char, also for
        // halves of surrogate pairs.
        foreach (var size in (int[])[int.MinValue, -5, 0, 1, 3000, int.MaxValue])
        {
            settings.FontSize = size;
            generator.Generate(text, settings);
            Assert.Equal(text.Length, generator.Quads.Length);
            // The sum is finite only when both numbers are, so one check covers both.
            Assert.All(generator.Quads.ToArray(), quad => Assert.True(float.IsFinite(quad.Min.X + quad.Max.Y)));
        }
    }

    [Fact]
    public void Best_fit_finds_the_largest_size()
    {
        settings.BestFit = true;
        (settings.BestFitMin, settings.BestFitMax) = (10, 60);
        settings.VerticalOverflow = VerticalOverflow.Cut;
        generator.Generate("Some words that have to fit", settings);
        var chosen = generator.FontSizeUsed;
        Assert.InRange(chosen, 15, 40);
        // The text has 27 characters. Under Cut a size that is too large loses the end, and the
        // last line would stop earlier.
        Assert.Equal(27, generator.Lines[^1].End);

        settings.BestFit = false;
        settings.FontSize = chosen + 1;
        generator.Generate("Some words that have to fit", settings);
        // One size more must fail, either because the end is cut or because a line is wider than
        // 200. The count comes first, since an empty list has no last line.
        var hasAll = generator.Lines.Count > 0 && generator.Lines[^1].End == 27;
        Assert.False(hasAll && generator.Lines.All(line => line.Width <= 200));
    }

    [Fact]
    public void Glyphs_share_one_picture_that_grows()
    {
        var font = Font.CreateDynamic("WenQuanYi Micro Hei", 30)!;
        var rebuilt = 0;
        // The event is raised for any font, so only changes of this one are counted.
        void Count(Font changed) => rebuilt += changed == font ? 1 : 0;
        Font.TextureRebuilt += Count;
        try
        {
            font.RequestCharacters(string.Concat(Enumerable.Range(0x4e00, 1500).Select(i => (char)i)));
            font.ReportMoves();
            Assert.Equal(1, rebuilt);
            Assert.True(font.GetCharacter('\u4e00', out var info, 30));
            // This bounds the texture's width from the glyph's share of it: 30 pixels of 2048 are
            // about 0.015, while 30 of 256 would be 0.12.
            Assert.InRange(info.UvMax.X - info.UvMin.X, 0.01f, 0.04f);
            // A second report without new glyphs must not raise the event again.
            font.ReportMoves();
            Assert.Equal(1, rebuilt);

            // Three lines of a large screen in Chinese are empty when they do not all fit at once.
            Assert.True(HasAll());
            // The second pass must find all 1600 glyphs without touching the texture. A changed
            // version would mean that they push each other out.
            var version = font.TextureVersion;
            Assert.True(HasAll());
            Assert.Equal(version, font.TextureVersion);
        }
        finally
        {
            // The event is static, so a handler left here would outlive the test.
            Font.TextureRebuilt -= Count;
        }

        // Equal corners mean that the glyph has no area in the texture, which counts as missing
        // even if GetCharacter returns true.
        bool HasAll() => Enumerable.Range(0x4e00, 1600)
            .All(sign => font.GetCharacter((char)sign, out var info, 60) && info.UvMin != info.UvMax);
    }
}
