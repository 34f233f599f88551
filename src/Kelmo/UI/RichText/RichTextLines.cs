namespace Kelmo;

/// <summary>Breaks rich text into lines: Latin, Greek and Cyrillic words mostly stay whole, others break anywhere.</summary>
static class RichTextLines
{
    /// <summary>So far back a space or a hyphen is looked for.</summary>
    const int LongestWord = 7;

    public static void Break(Span<RenderElement> elements, float width)
    {
        int line = 1, cursor = 0;
        for (var i = 0; i < elements.Length; i++)
        {
            var isBreak = elements[i].Source.type == RichTextElementType.Newline;
            if (isBreak || !(width >= cursor + elements[i].Width))
            {
                var first = isBreak ? i : FindWordStart(elements[..(i + 1)]);
                line++;
                cursor = 0;
                foreach (ref var moved in elements[first..i])
                {
                    moved.Line = line;
                    cursor += moved.Width;
                }
            }

            elements[i].Line = line;
            cursor += elements[i].Width;
        }
    }

    /// <summary>Their letters, dashes and quotation marks hold together, and so does everything of ASCII.</summary>
    internal static bool IsBreakable(ReadOnlySpan<char> text)
    {
        foreach (var unit in text)
            if (unit is >= '\u0250' and not (>= '\u0370' and <= '\u058f' or >= '\u1e00' and <= '\u1fff'
                or >= '\u2010' and <= '\u2027' or >= '\u2c60' and <= '\u2c7f' or >= '\ua720' and <= '\ua7ff'))
                return true;
        return false;
    }

    /// <summary>Where the next line begins when the last element does not fit.</summary>
    static int FindWordStart(ReadOnlySpan<RenderElement> elements)
    {
        var last = elements.Length - 1;
        var text = elements[last].Text;
        if (text.IsEmpty || IsBreakable(text))
            return last;
        var lineStart = last;
        while (lineStart > 0 && elements[lineStart - 1].Line == elements[last - 1].Line)
            lineStart--;
        for (var i = last - 1; i >= Math.Max(lineStart, last - LongestWord); i--)
            if (elements[i].Text is " " or "-")
            {
                if (i == 0)
                    break;
                return i + 1;
            }

        // The very first element of a text never ends a line by itself.
        for (var i = last - 1; i >= Math.Max(lineStart, 1); i--)
            if (IsBreakable(elements[i].Text))
                return i + 1;
        return last;
    }
}
