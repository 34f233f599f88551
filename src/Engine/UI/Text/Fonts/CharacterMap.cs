/*
 * Finds glyph numbers by reading the font's own table in place, without building a dictionary. The
 * constructor settles on one map, and Find looks at that map's form on each call to choose the way
 * to read it. Segments and groups have to be sorted by their last character, because both are
 * searched by halving in First.
 */
namespace Kelmo.Engine;

/// <summary>Leads from Unicode characters to the glyphs of a font, in the four forms that fonts use.</summary>
internal sealed class CharacterMap
{
    const int Bytes = 0, Segments = 4, OneRange = 6, Groups = 12;

    readonly FontTable table;

    public CharacterMap(FontTable maps)
    {
        const int unicode = 0, windows = 3;
        for (var i = 0; i < maps.Word(2); i++)
        {
            var entry = 4 + 8 * i;
            var isUnicode = maps.Word(entry) == unicode || maps.Word(entry) == windows && maps.Word(entry + 2) is 1 or 10;
            var map = maps.From(maps.Long(entry + 4));
            // A later map that fits replaces an earlier one, so the last one wins.
            if (isUnicode && map.Word(0) is Bytes or Segments or OneRange or Groups)
                table = map;
        }
    }

    /// <summary>0 when the font lacks the character.</summary>
    public int Find(int character) => table.Word(0) switch
    {
        Bytes => character < 256 ? table.Byte(6 + character) : 0,
        Segments => character < 0x10000 ? InSegments(character) : 0,
        OneRange => character >= table.Word(6) && character < table.Word(6) + table.Word(8)
            ? table.Word(10 + 2 * (character - table.Word(6)))
            : 0,
        Groups => InGroups((uint)character),
        _ => 0,
    };

    int InSegments(int character)
    {
        var count = table.Word(6) / 2;
        var segment = First(count, i => table.Word(14 + 2 * i) >= character);
        // Past the last segment this reads a value of another list, which the test on count then
        // discards.
        var start = table.Word(16 + 2 * (count + segment));
        if (segment == count || character < start)
            return 0;
        var shift = table.Word(16 + 2 * (2 * count + segment));
        var place = 16 + 2 * (3 * count + segment);
        // Zero means that the glyph follows from the character alone: 65 with a shift of 65507
        // gives 65572, which wraps to 36.
        if (table.Word(place) == 0)
            return character + shift & 0xFFFF;
        // The offset counts from the place where it is stored, not from the start of the table.
        var glyph = table.Word(place + table.Word(place) + 2 * (character - start));
        return glyph == 0 ? 0 : glyph + shift & 0xFFFF;
    }

    int InGroups(uint character)
    {
        long count = table.Long(12);
        var group = 16 + 12 * First(count, i => table.Long(16 + 12 * i + 4) >= character);
        var start = table.Long(group);
        // A group that starts at 0x1F600 with glyph 500 gives 502 for 0x1F602.
        return group == 16 + 12 * count || character < start ? 0 : (int)(table.Long(group + 8) + character - start) & 0xFFFF;
    }

    /// <summary>The first of so many for which the question is true; it stays true for all after that.</summary>
    static long First(long count, Func<long, bool> isReached)
    {
        // The answer is count when nothing fits; isReached is not asked about count itself, so it
        // stays within the list.
        long low = 0;
        for (var high = count; low < high;)
        {
            var middle = (low + high) / 2;
            if (isReached(middle))
                high = middle;
            else
                low = middle + 1;
        }

        return low;
    }
}
