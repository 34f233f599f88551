/*
 * Reads glyph outlines from a font's "CFF " table with StbTrueType. The constructor walks the
 * table once and leaves in info pointers to the programs and the parts they share; Shape then runs
 * one program per call. Those pointers lead into the file's array, so it must be pinned and must
 * live as long as this object.
 */
using static StbTrueTypeSharp.StbTrueType;

namespace Kelmo.Engine;

/// <summary>Outlines in the compact format of OpenType fonts: small programs that draw a glyph each.</summary>
internal sealed unsafe class CubicShapes : IGlyphShapes
{
    const int Programs = 17, ProgramKind = 0x100 | 6, PartList = 0x100 | 36, PartOfGlyph = 0x100 | 37;

    /// <summary>
    /// Keeps the array alive: pinning stops it from moving, not from being collected.
    /// </summary>
    readonly byte[] file;
    readonly stbtt_fontinfo info = new();
    stbtt_vertex[] shape = [];

    /// <param name="pinned">The whole file, which does not move.</param>
    public CubicShapes(byte[] pinned, FontTable table)
    {
        file = pinned;
        var start = (byte*)System.Runtime.CompilerServices.Unsafe.AsPointer(ref file[table.Start]);
        info.cff = new stbtt__buf { data = start, size = table.Length };
        var all = info.cff;
        // Each index read moves the cursor behind it, so the order is fixed: names, settings,
        // strings, shared programs.
        stbtt__buf_seek(&all, table.Byte(2));
        stbtt__cff_get_index(&all);
        var settings = stbtt__cff_index_get(stbtt__cff_get_index(&all), 0);
        stbtt__cff_get_index(&all);
        info.gsubrs = stbtt__cff_get_index(&all);
        info.subrs = stbtt__get_subrs(all, settings);

        // An entry missing from the settings leaves its variable untouched, so these are the
        // defaults.
        uint programs = 0, kind = 2, parts = 0, partOfGlyph = 0;
        stbtt__dict_get_ints(&settings, Programs, 1, &programs);
        stbtt__dict_get_ints(&settings, ProgramKind, 1, &kind);
        stbtt__dict_get_ints(&settings, PartList, 1, &parts);
        stbtt__dict_get_ints(&settings, PartOfGlyph, 1, &partOfGlyph);
        if (kind != 2 || programs == 0 || parts != 0 && partOfGlyph == 0)
            throw new AssetFormatException("the font has no outlines that can be drawn");
        if (parts != 0)
        {
            stbtt__buf_seek(&all, (int)parts);
            info.fontdicts = stbtt__cff_get_index(&all);
            info.fdselect = stbtt__buf_range(&all, (int)partOfGlyph, (int)(all.size - partOfGlyph));
        }

        stbtt__buf_seek(&all, (int)programs);
        info.charstrings = stbtt__cff_get_index(&all);
    }

    public Span<stbtt_vertex> Shape(int glyph)
    {
        stbtt_vertex* drawn;
        var count = stbtt__GetGlyphShapeT2(info, glyph, &drawn);
        if (count <= 0)
            return [];
        // The library allocates the vertices outside the managed heap; they are copied before they
        // are freed, and each call gives a new array.
        shape = new Span<stbtt_vertex>(drawn, count).ToArray();
        stbtt_FreeShape(info, drawn);
        return shape;
    }
}
