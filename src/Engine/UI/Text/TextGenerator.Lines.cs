/*
 * Breaks a text into lines, places them in the rectangle and writes a quad and a pen position for
 * each character. BreakLines fills the lines, PlaceLines drops and positions them, and
 * PlaceCharacters draws from those positions, so they must run in this order. The lines follow
 * each other without gaps from character 0, and lines are dropped only from the end, so an index
 * into the text is also the index into quads and pens. PlaceCharacters turns pixels into canvas
 * units.
 */
using System.Numerics;

namespace Kelmo.Engine;

// Breaking and placing of lines. Everything here is in pixels until the last step.
public sealed partial class TextGenerator
{
    // Signs that belong to what stands before or behind them.
    const string NeverFirst = "!%),.:;?]}\u00b0\u2014\u2019\u201d\u2026\u3001\u3002\u3009\u300b\u300d\u300f\u3011\u3015"
        + "\u30fc\uff01\uff05\uff09\uff0c\uff0e\uff1a\uff1b\uff1f\uff3d\uff5d";
    const string NeverLast = "([{\u2018\u201c\u3008\u300a\u300c\u300e\u3010\u3014\uff08\uff3b\uff5b";

    /// <summary>Signs of scripts without spaces, between which a line may break anywhere.</summary>
    static bool IsWide(char character) => character >= '\u2e80' && !char.IsSurrogate(character);

    /// <param name="limit">Width at which lines wrap; 0 for none.</param>
    void BreakLines(float limit)
    {
        lines.Clear();
        brokeWord = false;
        if ((limit <= 0 || wholeWidth <= limit) && !text.Contains('\n'))
        {
            AddLine(0, text.Length, wholeWidth);
            return;
        }

        // A line may break before the character at chance, and widthAtChance is the width from
        // start up to there. The last character that is no tag is before, or -1 at the start of a
        // line.
        int start = 0, chance = 0, before = -1;
        float width = 0, widthAtChance = 0, most = limit + Tolerance;
        for (var i = 0; i < text.Length; i++)
        {
            if (looks[i].IsTag)
                continue;
            if (text[i] == '\n')
            {
                // The line break stays in the line it ends, so that no character is left without a
                // line. One at the very end of the text adds an empty line.
                AddLine(start, i + 1, width);
                start = chance = i + 1;
                before = -1;
                width = widthAtChance = 0;
                continue;
            }

            if (before >= 0 && MayBreakBetween(text[before], text[i]))
                (chance, widthAtChance) = (i, width);
            before = i;

            // What comes along from the line before may itself be too long.
            while (limit > 0 && width > 0 && width + advances[i] > most && !IsSpace(text[i]) && advances[i] > 0)
            {
                // No place to break since the start of the line, so the word is cut right before
                // this character. The loop asks for a width above 0, so each line gets at least
                // one character, however narrow the limit.
                if (chance <= start)
                {
                    brokeWord = true;
                    (chance, widthAtChance) = (i, width);
                }

                AddLine(start, chance, WithoutTrailingSpaces(start, chance, widthAtChance));
                start = chance;
                // The rest goes along to the new line: with 90 so far and the chance at 60, it
                // starts with 30.
                width -= widthAtChance;
                widthAtChance = 0;
            }

            width += advances[i];
        }

        AddLine(start, text.Length, width);
    }

    static bool MayBreakBetween(char before, char here)
    {
        if (char.IsAsciiLetterOrDigit(here) && char.IsAsciiLetterOrDigit(before))
            return false;
        // Of several spaces only the last may be followed by a break, so they stay at the end of
        // the line. This comes before the test for wide signs, which would allow a break at their
        // punctuation.
        if (IsSpace(here) || NeverFirst.Contains(here) || NeverLast.Contains(before))
            return false;
        // A hyphen allows a break before a letter but not before a digit, so "well-known" may part
        // and "3-5" may not.
        return IsSpace(before) || IsWide(here) || IsWide(before) || before == '-' && char.IsLetter(here);
    }

    /// <summary>
    /// Takes off spaces at the end so that they do not shift a centred or right-aligned line. Tags
    /// among them do not stop the search.
    /// </summary>
    float WithoutTrailingSpaces(int start, int end, float width)
    {
        for (var i = end - 1; i >= start && (looks[i].IsTag || IsSpace(text[i])); i--)
            width -= advances[i];
        return width;
    }

    /// <summary>The tallest character sets the height of its line.</summary>
    void AddLine(int start, int end, float width)
    {
        // Without markup the loop does not run and baseSize holds, as it does for a line that is
        // empty or has tags only.
        var size = 0;
        for (var i = start; i < end && hasMarkup; i++)
            if (!looks[i].IsTag)
                size = Math.Max(size, looks[i].Size);
        if (size == 0)
            size = baseSize;
        lines.Add(new TextLine(start, end, 0, 0, width, font.LineHeightAt(size), size));
    }

    /// <summary>
    /// Drops lines whose characters do not fit, aligns the rest within the rectangle around the pivot.
    /// </summary>
    void PlaceLines(Vector2 room)
    {
        var count = settings.VerticalOverflow == VerticalOverflow.Overflow ? lines.Count : CountFitting(room.Y);
        lines.RemoveRange(count, lines.Count - count);

        var alignment = settings.Anchor.Fractions();
        var left = -settings.Pivot.X * room.X;
        // Y points upwards from the pivot. With the pivot at 0.5, room of 100 and a block 40 high
        // in the middle, top is 50 - 60 * 0.5 = 20.
        var top = MathF.Round((1 - settings.Pivot.Y) * room.Y - (room.Y - HeightOf(count)) * alignment.Y);
        for (var i = 0; i < count; i++)
        {
            var line = lines[i];
            // Negative for a line wider than the room: 120 in 100 gives -10 when centred, so it
            // sticks out equally on both sides.
            var inset = (room.X - line.Width) * alignment.X;
            lines[i] = line with { Left = MathF.Round(left + inset), Top = top };
            top -= MathF.Round(line.Height * settings.LineSpacing);
        }
    }

    /// <summary>
    /// A line needs room for its character size only, not its full height. At size 20 and steps of
    /// 24, three lines fit into 68, as 48 + 20 = 68.
    /// </summary>
    int CountFitting(float height)
    {
        var (count, above) = (0, 0f);
        for (var i = 0; i < lines.Count; i++)
        {
            if (above + lines[i].Size <= height + 0.5f)
                count = i + 1;
            above += MathF.Round(lines[i].Height * settings.LineSpacing);
        }

        return count;
    }

    void PlaceCharacters()
    {
        // Drawing a new character may move those in the texture whose places are written down already.
        for (var attempt = 0; attempt < 2; attempt++)
        {
            var version = font.TextureVersion;
            DrawCharacters(1 / settings.Scale);
            if (font.TextureVersion == version)
                break;
        }

        // Only after drawing, which reads the lines in pixels, and before AlignInk, which works in
        // canvas units.
        ConvertLines(1 / settings.Scale);
        if (settings.AlignByGeometry)
            AlignInk();
        // Characters of dropped lines get quads without area at the last one drawn, or at zero if
        // there is none, so none keeps an old place.
        var end = pens.Count > 0 ? quads[pens.Count - 1].Min : Vector2.Zero;
        quads.AsSpan(pens.Count, text.Length - pens.Count).Fill(new TextQuad(end, end, default, default, settings.Colour));
    }

    void DrawCharacters(float unit)
    {
        // Emptied here because a second attempt would otherwise add every pen again.
        pens.Clear();
        foreach (var line in lines)
        {
            // All characters of a line stand on one base line, set by its tallest size.
            var baseLine = line.Top - font.AscentAt(line.Size);
            var pen = line.Left;
            for (var i = line.Start; i < line.End; i++)
            {
                pens.Add(pen * unit);
                quads[i] = QuadOf(i, pen, baseLine, unit);
                pen += advances[i];
            }
        }
    }

    void ConvertLines(float unit)
    {
        for (var i = 0; i < lines.Count; i++)
        {
            var line = lines[i];
            lines[i] = line with
            {
                Left = line.Left * unit, Top = line.Top * unit, Width = line.Width * unit, Height = line.Height * unit,
            };
        }
    }

    TextQuad QuadOf(int index, float pen, float baseLine, float unit)
    {
        ref readonly var look = ref looks[index];
        var glyph = look.IsTag ? default : font.Draw(CharacterAt(text, index), look.Size, look.Style);
        var corner = new Vector2(MathF.Round(pen) + glyph.Left, baseLine + glyph.Top - glyph.Height) * unit;
        return new TextQuad(
            corner, corner + new Vector2(glyph.Width, glyph.Height) * unit, glyph.UvMin, glyph.UvMax, look.Colour);
    }

    /// <summary>
    /// Moves each line, and the block as a whole, so that what is seen is aligned and not the room around it.
    /// </summary>
    void AlignInk()
    {
        var alignment = settings.Anchor.Fractions();
        var rect = new Rect(-settings.Pivot * settings.Extents, settings.Extents);
        float highest = float.NegativeInfinity, lowest = float.PositiveInfinity;
        foreach (var line in lines)
        {
            if (InkOf(line) is not { } ink)
                continue;
            (highest, lowest) = (Math.Max(highest, ink.MaxY), Math.Min(lowest, ink.MinY));
            Move(line, new Vector2(rect.X - ink.X + (rect.Width - ink.Width) * alignment.X, 0));
        }

        // True only if no line shows anything, as both limits are then still infinite.
        if (highest < lowest)
            return;
        // With the upper edge at 100, a height of 100 and ink from 60 to 90, the middle gives 10 -
        // 70 * 0.5 = -25, so the ink ends up from 35 to 65.
        var up = rect.MaxY - highest - (rect.Height - (highest - lowest)) * alignment.Y;
        foreach (var line in lines)
            Move(line, new Vector2(0, up));
    }

    /// <summary>
    /// Null when no character of the line covers an area, as with spaces only.
    /// </summary>
    Rect? InkOf(in TextLine line)
    {
        Rect? ink = null;
        for (var i = line.Start; i < line.End; i++)
        {
            var quad = quads[i];
            if (quad.Min == quad.Max)
                continue;
            ink = ink is not { } known
                ? new Rect(quad.Min, quad.Max - quad.Min)
                : Rect.MinMax(
                    Math.Min(known.X, quad.Min.X), Math.Min(known.Y, quad.Min.Y),
                    Math.Max(known.MaxX, quad.Max.X), Math.Max(known.MaxY, quad.Max.Y));
        }

        return ink;
    }

    /// <summary>
    /// Rounds to whole pixels so that glyphs stay on the pixel grid: at a scale of 2, 0.3 units are
    /// 0.6 pixels, which become 1 pixel or 0.5 units.
    /// </summary>
    void Move(in TextLine line, Vector2 by)
    {
        by = new Vector2(MathF.Round(by.X * settings.Scale), MathF.Round(by.Y * settings.Scale)) / settings.Scale;
        for (var i = line.Start; i < line.End; i++)
        {
            quads[i] = quads[i] with { Min = quads[i].Min + by, Max = quads[i].Max + by };
            pens[i] += by.X;
        }
    }
}
