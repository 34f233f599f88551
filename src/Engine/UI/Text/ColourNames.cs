/*
 * Turns a written colour into a Colour32. TryRead reads either hexadecimal digits after # or a
 * name from the table, ignoring case. Both ways end in one number with red in the top byte, then
 * green, blue and alpha, which is split into bytes last.
 */
using System.Globalization;

namespace Kelmo.Engine;

/// <summary>
/// Colours as people write them in texts: a name, or # with three, four, six or eight hexadecimal digits.
/// </summary>
public static class ColourNames
{
    static readonly Dictionary<string, uint> Known = new(StringComparer.OrdinalIgnoreCase)
    {
        ["aqua"] = 0x00ffffff, ["black"] = 0x000000ff, ["blue"] = 0x0000ffff, ["brown"] = 0xa52a2aff,
        ["cyan"] = 0x00ffffff, ["darkblue"] = 0x0000a0ff, ["fuchsia"] = 0xff00ffff, ["green"] = 0x008000ff,
        ["grey"] = 0x808080ff, ["lightblue"] = 0xadd8e6ff, ["lime"] = 0x00ff00ff, ["magenta"] = 0xff00ffff,
        ["maroon"] = 0x800000ff, ["navy"] = 0x000080ff, ["olive"] = 0x808000ff, ["orange"] = 0xffa500ff,
        ["purple"] = 0x800080ff, ["red"] = 0xff0000ff, ["silver"] = 0xc0c0c0ff, ["teal"] = 0x008080ff,
        ["white"] = 0xffffffff, ["yellow"] = 0xffff00ff,
    };

    /// <summary>
    /// Has to stand below Known, since static fields are set in the order of the text. It finds a
    /// span without making a string of it.
    /// </summary>
    static readonly Dictionary<string, uint>.AlternateLookup<ReadOnlySpan<char>> ByText =
        Known.GetAlternateLookup<ReadOnlySpan<char>>();

    public static bool TryRead(ReadOnlySpan<char> text, out Colour32 colour)
    {
        colour = default;
        uint number;
        if (text.StartsWith("#"))
        {
            var digits = text[1..];
            // Fails on no digits, signs, spaces and values beyond 32 bits. Long runs of leading
            // zeros do parse; the switch on the length turns them away.
            if (!uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out number))
                return false;
            switch (digits.Length)
            {
                case 3:
                    // #f80 becomes 0xf80f with an opaque alpha digit, then 0xff8800ff.
                    number = Doubled(number << 4 | 0xf);
                    break;
                case 4:
                    number = Doubled(number);
                    break;
                case 6:
                    number = number << 8 | 0xff;
                    break;
                case 8:
                    break;
                default:
                    return false;
            }
        }
        else if (!ByText.TryGetValue(text, out number))
        {
            return false;
        }

        colour = new Colour32((byte)(number >> 24), (byte)(number >> 16), (byte)(number >> 8), (byte)number);
        return true;
    }

    /// <summary>Each digit stands for two equal ones.</summary>
    static uint Doubled(uint digits)
    {
        uint result = 0;
        // Goes from the highest digit down; times 17 repeats a digit, as 8 * 17 = 136 = 0x88.
        for (var shift = 12; shift >= 0; shift -= 4)
            result = result << 8 | (digits >> shift & 15) * 17;
        return result;
    }
}
