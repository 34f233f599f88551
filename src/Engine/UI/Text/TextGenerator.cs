using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>
/// Lays out a text: breaks lines, aligns them and gives each character its rectangle. Keeps the last result.
/// </summary>
public sealed partial class TextGenerator
{
    const int MostPixels = 10_000;

    /// <summary>The rest of a longer text is not shown: nobody reads it, and all would wait for it.</summary>
    const int MostCharacters = 100_000;

    const char Replacement = '\ufffd';

    // Needed only while a text is laid out, so all share them.
    static readonly TextMarkup Markup = new();
    static Look[] looks = [];
    static float[] advances = [];

    // The last result of all of them: whoever draws a text takes its rectangles over at once.
    static TextQuad[] quads = [];
    static int lastResult = 1;

    readonly List<TextLine> lines = [];
    readonly List<float> pens = [];
    string whole = "";
    string text = "";
    TextGenerationSettings settings;
    Font font = null!;
    int fontVersion;
    int baseSize;
    bool hasMarkup;
    float wholeWidth;
    int result;
    bool brokeWord;
    (string? Text, TextGenerationSettings Settings, float Result) measuredWidth;
    (string? Text, TextGenerationSettings Settings, float Result) measuredHeight;

    /// <summary>What best fit chose, else the size asked for; in canvas units.</summary>
    internal int FontSizeUsed { get; private set; }

    /// <summary>Until another text is laid out.</summary>
    internal ReadOnlySpan<TextQuad> Quads => font == null ? [] : quads.AsSpan(0, text.Length);

    internal IReadOnlyList<TextLine> Lines => lines;

    internal void Invalidate()
    {
        result = 0;
        measuredWidth = measuredHeight = default;
    }

    /// <summary>
    /// The code point at a place, halves of pairs apart: the second half is nothing, a lone one a sign for it.
    /// </summary>
    internal static int CharacterAt(string text, int index)
    {
        var unit = text[index];
        if (!char.IsSurrogate(unit))
            return unit;
        if (char.IsHighSurrogate(unit) && index + 1 < text.Length && char.IsLowSurrogate(text[index + 1]))
            return char.ConvertToUtf32(unit, text[index + 1]);
        return IsSecondHalf(text, index) ? 0 : Replacement;
    }

    /// <summary>Within a sign of two units.</summary>
    internal static bool IsSecondHalf(string text, int index) =>
        index > 0 && index < text.Length && char.IsSurrogatePair(text[index - 1], text[index]);

    /// <summary>One rectangle for each UTF-16 unit, tags and line ends included. Nothing without a font.</summary>
    internal void Generate(string wanted, in TextGenerationSettings with)
    {
        if (result == lastResult && wanted == whole && with == settings && font.TextureVersion == fontVersion)
            return;
        Prepare(wanted, with);
        pens.Clear();
        lines.Clear();
        if (font == null)
            return;
        var room = settings.Extents * settings.Scale;
        var limit = WrapsAt(room.X);
        if (settings.BestFit)
            ChooseSize(room, limit);
        BreakLines(limit);
        PlaceLines(room);
        PlaceCharacters();
        fontVersion = font.TextureVersion;
        result = ++lastResult;
    }

    /// <summary>
    /// Width of the longest line when nothing wraps. Layouts ask for it several times, so the last answer is kept.
    /// </summary>
    public float PreferredWidth(string wanted, in TextGenerationSettings with)
    {
        if (measuredWidth.Text == wanted && measuredWidth.Settings == with)
            return measuredWidth.Result;
        Prepare(wanted, with);
        measuredWidth = (wanted, with, 0);
        if (font == null)
            return 0;
        BreakLines(0);
        measuredWidth.Result = WidestLine() / settings.Scale;
        return measuredWidth.Result;
    }

    /// <summary>
    /// Height of all lines at the width of the extents. The last line counts whole, whatever the spacing.
    /// </summary>
    public float PreferredHeight(string wanted, in TextGenerationSettings with)
    {
        if (measuredHeight.Text == wanted && measuredHeight.Settings == with)
            return measuredHeight.Result;
        Prepare(wanted, with);
        measuredHeight = (wanted, with, 0);
        if (font == null)
            return 0;
        BreakLines(WrapsAt(settings.Extents.X * settings.Scale));
        measuredHeight.Result = HeightOf(lines.Count) / settings.Scale;
        return measuredHeight.Result;
    }

    /// <summary>The pen before a character, or behind the last one, on the upper edge of its line.</summary>
    internal Vector2 CursorAt(int index)
    {
        if (lines.Count == 0)
            return Vector2.Zero;
        index = Math.Clamp(index, 0, text.Length);
        var line = lines[LineOf(index)];
        return new Vector2(index < pens.Count ? pens[index] : line.Left + line.Width, line.Top);
    }

    internal int LineOf(int index)
    {
        for (var i = lines.Count - 1; i > 0; i--)
            if (index >= lines[i].Start)
                return i;
        return 0;
    }

    /// <summary>The character whose left edge is nearest to a point.</summary>
    internal int IndexAt(Vector2 point)
    {
        var line = 0;
        while (line + 1 < lines.Count && point.Y < lines[line + 1].Top)
            line++;
        return IndexAt(point.X, line);
    }

    internal int IndexAt(float x, int line)
    {
        if (line >= lines.Count)
            return 0;
        var (start, end) = (lines[line].Start, lines[line].End);

        // Behind the last character of a line that goes on lies the next line.
        if (line < lines.Count - 1 && end > start)
            end--;
        for (var i = start; i < end; i++)
        {
            if (IsSecondHalf(text, i))
                continue;
            var right = i + 1 < lines[line].End ? pens[i + 1] : lines[line].Left + lines[line].Width;
            if (x < (pens[i] + right) / 2)
                return i;
        }

        return end;
    }

    internal void CountInLines(List<int> into)
    {
        foreach (var line in lines)
        {
            var before = 0;
            for (var i = line.Start; i < line.End; i++)
            {
                into.Add(before);
                if (i + 1 < line.End && pens[i + 1] > pens[i])
                    before++;
            }
        }
    }

    /// <summary>Around the characters of a range, one rectangle a line.</summary>
    internal Rect[] Areas(int start, int end)
    {
        var areas = new List<Rect>();
        foreach (var line in lines)
        {
            var (from, to) = (Math.Max(start, line.Start), Math.Min(end, line.End));
            if (from >= to)
                continue;
            var right = to < line.End ? pens[to] : line.Left + line.Width;
            areas.Add(Rect.MinMax(pens[from], line.Top - line.Height, right, line.Top));
        }

        return [.. areas];
    }

    static bool IsSpace(char character) => character is ' ' or '\t' or '\u3000';

    void Prepare(string wanted, in TextGenerationSettings with)
    {
        result = 0;
        whole = wanted;
        text = wanted.Length > MostCharacters ? wanted[..MostCharacters] : wanted;
        settings = with;
        settings.Scale = with.Scale > 0 && float.IsFinite(with.Scale) ? with.Scale : 1;
        font = with.Font.OrNull()!;
        if (font == null)
            return;
        settings.FontSize = with.FontSize > 0 ? with.FontSize : font.FontSize;
        hasMarkup = with.RichText && text.Contains('<');
        if (hasMarkup)
            Markup.Read(text);
        SetSize(settings.FontSize);
    }

    float WrapsAt(float width) => settings.HorizontalOverflow == HorizontalOverflow.Overflow ? 0 : width;

    int ToPixels(int size) => (int)Math.Clamp(MathF.Round(size * settings.Scale), 1, MostPixels);

    /// <summary>Half a unit too much still fits.</summary>
    float Tolerance => 0.5f * settings.Scale;

    /// <summary>Looks and advances of all characters at a size in canvas units.</summary>
    void SetSize(int size)
    {
        FontSizeUsed = size;
        baseSize = ToPixels(size);
        if (advances.Length < text.Length)
        {
            advances = new float[Math.Max(text.Length, 16)];
            looks = new Look[advances.Length];
            Array.Resize(ref quads, advances.Length);
        }

        looks.AsSpan(0, text.Length).Fill(new Look(size, baseSize, settings.FontStyle, settings.Colour));
        if (hasMarkup)
            ApplyMarkup();
        wholeWidth = 0;
        for (var i = 0; i < text.Length; i++)
        {
            ref readonly var look = ref looks[i];
            wholeWidth += advances[i] = look.IsTag ? 0
                : text[i] == '\t' ? 4 * font.Advance(' ', look.Units, look.Style) * settings.Scale
                : font.Advance(CharacterAt(text, i), look.Units, look.Style) * settings.Scale;
        }
    }

    void ApplyMarkup()
    {
        // Outer spans stand last and are applied first, so that inner ones win.
        for (var i = Markup.Spans.Count - 1; i >= 0; i--)
        {
            var span = Markup.Spans[i];
            foreach (ref var look in looks.AsSpan(span.Start, span.End - span.Start))
            {
                look = span.Kind switch
                {
                    TextMarkup.TagKind.Bold => look with { Style = look.Style | FontStyle.Bold },
                    TextMarkup.TagKind.Italic => look with { Style = look.Style | FontStyle.Italic },
                    TextMarkup.TagKind.Size when span.Size > 0 =>
                        look with { Units = Math.Min(span.Size, MostPixels), Size = ToPixels(span.Size) },
                    TextMarkup.TagKind.Colour => look with { Colour = span.Colour },
                    _ => look,
                };
            }
        }

        foreach (var (start, end) in Markup.Tags)
            foreach (ref var look in looks.AsSpan(start, end - start))
                look = look with { IsTag = true };
    }

    /// <summary>The largest size that fits the rectangle without breaking a word, else the smallest.</summary>
    void ChooseSize(Vector2 room, float limit)
    {
        var low = Math.Clamp(settings.BestFitMin, 1, MostPixels);
        var high = Math.Clamp(settings.BestFitMax, low, MostPixels);
        while (low < high)
        {
            var middle = (low + high + 1) / 2;
            SetSize(middle);
            BreakLines(limit);
            if (!brokeWord && HeightOf(lines.Count) <= room.Y + 0.5f && WidestLine() <= room.X + Tolerance)
                low = middle;
            else
                high = middle - 1;
        }

        SetSize(low);
    }

    float WidestLine()
    {
        var width = 0f;
        foreach (var line in lines)
            width = Math.Max(width, line.Width);
        return width;
    }

    float HeightOf(int count)
    {
        var height = 0f;
        for (var i = 0; i < count; i++)
            height += i < count - 1 ? MathF.Round(lines[i].Height * settings.LineSpacing) : lines[i].Height;
        return height;
    }

    /// <param name="Units">The size by which the character takes room: texts are laid out alike in all windows.</param>
    /// <param name="Size">In pixels, in which it is drawn.</param>
    readonly record struct Look(int Units, int Size, FontStyle Style, Colour32 Colour, bool IsTag = false);
}
