using System.Buffers.Binary;
using static StbTrueTypeSharp.StbTrueType;

namespace Kelmo.Engine;

/// <summary>The outlines of one font file. Lengths are fractions of the font size.</summary>
internal sealed unsafe class FontFace
{
    const float Slant = 0.2f;

    readonly byte[] data;
    readonly stbtt_fontinfo info = new();
    readonly float unit;

    FontFace(byte[] pinned, int offset)
    {
        data = pinned;
        if (stbtt_InitFont(info, Start, offset) == 0)
            throw new InvalidDataException("not a font with outlines");
        unit = stbtt_ScaleForMappingEmToPixels(info, 1);
        int ascent, descent, gap;
        stbtt_GetFontVMetrics(info, &ascent, &descent, &gap);
        Ascent = ascent * unit;
        LineHeight = (ascent - descent + gap) * unit;
    }

    public float Ascent { get; }

    public float LineHeight { get; }

    byte* Start => (byte*)System.Runtime.CompilerServices.Unsafe.AsPointer(ref data[0]);

    /// <param name="index">Which font of a collection.</param>
    public static FontFace Read(ReadOnlySpan<byte> file, int index = 0)
    {
        var pinned = GC.AllocateUninitializedArray<byte>(file.Length, pinned: true);
        file.CopyTo(pinned);
        return new FontFace(pinned, CheckedStart(pinned, index));
    }

    /// <summary>0 when the font lacks the character.</summary>
    public int FindGlyph(int character) => stbtt_FindGlyphIndex(info, character);

    public float Advance(int glyph)
    {
        int advance, bearing;
        stbtt_GetGlyphHMetrics(info, glyph, &advance, &bearing);
        return advance * unit;
    }

    /// <summary>
    /// Coverage of a glyph at a size in pixels. The font's own outlines are slanted and thickened for a style.
    /// </summary>
    public GlyphBitmap Draw(int glyph, int size, FontStyle style)
    {
        stbtt_vertex* shape;
        var count = stbtt_GetGlyphShape(info, glyph, &shape);
        if (count == 0)
            return default;
        try
        {
            if ((style & FontStyle.Italic) != 0)
                SlantShape(shape, count);
            var bitmap = Draw(shape, count, size * unit);
            return (style & FontStyle.Bold) != 0 ? bitmap.Thickened(Thickness(size)) : bitmap;
        }
        finally
        {
            stbtt_FreeShape(info, shape);
        }
    }

    /// <summary>What bold adds to the width of a glyph, in pixels.</summary>
    public static float Thickness(int size) => size < 16 ? 0.6f : MathF.Round(size / 20f);

    static GlyphBitmap Draw(stbtt_vertex* shape, int count, float scale)
    {
        int minX = int.MaxValue, minY = int.MaxValue, maxX = int.MinValue, maxY = int.MinValue;
        for (var i = 0; i < count; i++)
        {
            Include(shape[i].x, shape[i].y);
            if (shape[i].type >= 3)
                Include(shape[i].cx, shape[i].cy);
            if (shape[i].type >= 4)
                Include(shape[i].cx1, shape[i].cy1);
        }

        var left = (int)MathF.Floor(minX * scale);
        var top = (int)MathF.Floor(-maxY * scale);
        var width = (int)MathF.Ceiling(maxX * scale) - left;
        var height = (int)MathF.Ceiling(-minY * scale) - top;
        if (width <= 0 || height <= 0)
            return default;
        var pixels = new byte[width * height];
        fixed (byte* target = pixels)
        {
            var bitmap = new stbtt__bitmap { w = width, h = height, stride = width, pixels = target };
            stbtt_Rasterize(&bitmap, 0.35f, shape, count, scale, scale, 0, 0, left, top, 1, null, false);
        }

        return new GlyphBitmap(left, -top, width, height, pixels);

        void Include(int x, int y)
        {
            (minX, maxX) = (Math.Min(minX, x), Math.Max(maxX, x));
            (minY, maxY) = (Math.Min(minY, y), Math.Max(maxY, y));
        }
    }

    static void SlantShape(stbtt_vertex* shape, int count)
    {
        for (var i = 0; i < count; i++)
        {
            shape[i].x += (short)(shape[i].y * Slant);
            shape[i].cx += (short)(shape[i].cy * Slant);
            shape[i].cx1 += (short)(shape[i].cy1 * Slant);
        }
    }

    /// <summary>The reader of outlines trusts the file, so every table must lie within it.</summary>
    static int CheckedStart(byte[] file, int index)
    {
        if (file.Length < 12)
            throw new InvalidDataException("too short for a font");
        fixed (byte* start = file)
        {
            var offset = 0;
            if (file.AsSpan().StartsWith("ttcf"u8))
            {
                var fonts = BinaryPrimitives.ReadUInt32BigEndian(file.AsSpan(8));
                if (index < 0 || index >= fonts || 12 + 4L * fonts > file.Length)
                    throw new InvalidDataException($"no font {index} in the collection");
                offset = BinaryPrimitives.ReadInt32BigEndian(file.AsSpan(12 + 4 * index));
            }

            if (offset < 0 || offset > file.Length - 12)
                throw new InvalidDataException("the font starts outside its file");
            var tables = BinaryPrimitives.ReadUInt16BigEndian(file.AsSpan(offset + 4));
            if (offset + 12L + 16L * tables > file.Length)
                throw new InvalidDataException("the list of tables is cut off");
            for (var i = 0; i < tables; i++)
            {
                var entry = file.AsSpan(offset + 12 + 16 * i);
                long from = BinaryPrimitives.ReadUInt32BigEndian(entry[8..]);
                long length = BinaryPrimitives.ReadUInt32BigEndian(entry[12..]);
                if (from + length > file.Length)
                    throw new InvalidDataException("a table is cut off");
            }

            return offset;
        }
    }
}
