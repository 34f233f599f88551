/*
 * Checks where RichTextLines.Break ends a line, using parts with fixed widths instead of a font.
 * Each sign of the sample becomes one RenderElement, Break gives each its Line, and the parts are
 * joined again by line, with a comma between lines.
 */
using System.Runtime.InteropServices;

namespace Kelmo.Tests;

/// <summary>
/// A comma may also belong to the text: "ab,c,d" means the lines "ab,c" and "d". A long word moves
/// down whole when 30 of 90 units stand before it, but is cut after 30 of 100 or 20 of 90. At width
/// 0 each line still gets one sign.
/// </summary>
public sealed class RichTextLineTests
{
    /// <summary>Letters are 10 units wide, Chinese signs and emojis 20; | is a picture of 30, / a line break.</summary>
    [Theory]
    [InlineData("ab cd", 40, "ab ,cd")]
    [InlineData("ab-cd", 40, "ab-,cd")]
    [InlineData("ab,cd", 40, "ab,c,d")]
    [InlineData("中文字符", 50, "中文,字符")]
    [InlineData("中文 word", 70, "中文 ,word")]
    [InlineData("中abcdefgh", 80, "中abcdef,gh")]
    [InlineData("x中abcdefgh", 90, "x中,abcdefgh")]
    [InlineData("a bcdefghij", 90, "a bcdefgh,ij")]
    [InlineData("aa bcdefgh", 90, "aa ,bcdefgh")]
    [InlineData("aa bcdefghi", 100, "aa bcdefgh,i")]
    [InlineData("éa öü ñ", 40, "éa ,öü ñ")]
    [InlineData("это ссылка", 90, "это ,ссылка")]
    [InlineData("το ἔργον", 70, "το ,ἔργον")]
    [InlineData("so “it’s…” ok", 90, "so ,“it’s…” ,ok")]
    [InlineData("ab😀😀", 50, "ab😀,😀")]
    [InlineData("ab|cd", 60, "ab|c,d")]
    [InlineData("ab |cd", 50, "ab ,|cd")]
    [InlineData("a b//c", 90, "a b,/,/c")]
    [InlineData("a b/cd ef", 40, "a b,/cd ,ef")]
    [InlineData("abc", 0, "a,b,c")]
    public void Lines_break_where_readers_expect_it(string text, float width, string lines)
    {
        var parts = new List<RenderElement>();
        for (int i = 0, length; i < text.Length; i += length)
        {
            length = char.IsSurrogate(text[i]) ? 2 : 1;
            var type = text[i] switch
            {
                '|' => RichTextElementType.Image,
                '/' => RichTextElementType.Newline,
                _ => RichTextElementType.Text,
            };
            parts.Add(new RenderElement
            {
                Source = type == RichTextElementType.Text
                    ? new RichTextRun { Text = text, FontName = null }
                    : new RichTextElement { type = type },
                Start = i,
                Length = length,
                Width = text[i] switch { '|' => 30, '/' => 0, >= '\u2e80' => 20, _ => 10 },
            });
        }

        // The span is the list's own storage, so the lines that Break sets can be read from the
        // list.
        RichTextLines.Break(CollectionsMarshal.AsSpan(parts), width);
        Assert.Equal(
            lines,
            string.Join(',', parts.GroupBy(static part => part.Line)
                .Select(line => string.Concat(line.Select(part => text.Substring(part.Start, part.Length))))));
    }
}
