/*
 * Measures a character with a text generator the first time a font, size, font style and code
 * point come together, and answers from a dictionary after that.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Sizes of single characters in units, measured once for all rich texts.</summary>
sealed class CharacterSizes
{
    readonly TextGenerator generator = new();
    readonly Dictionary<(int Font, int Size, FontStyle Style, int Character), (int Width, int Height)> known = [];

    public (int Width, int Height) Of(in RichTextStyle style, ReadOnlySpan<char> character)
    {
        // A surrogate pair becomes one code point: D83D DE00 gives 1F600. An empty span would
        // throw here.
        var code = character.Length > 1 ? char.ConvertToUtf32(character[0], character[1]) : character[0];
        var key = (style.Font.OrNull()?.InstanceId() ?? 0, style.Size, style.FontStyle, code);
        if (known.TryGetValue(key, out var size))
            return size;
        var text = character.ToString();
        var settings = new TextGenerationSettings
        {
            Font = style.Font, FontSize = style.Size, FontStyle = style.FontStyle, Scale = 1,
            HorizontalOverflow = HorizontalOverflow.Overflow, VerticalOverflow = VerticalOverflow.Overflow,
        };
        // The casts cut off fractions: 12.8 becomes 12.
        size = ((int)generator.PreferredWidth(text, settings), (int)generator.PreferredHeight(text, settings));
        known.Add(key, size);
        return size;
    }
}
