/*
 * Measures the glyphs of one font and draws them as coverage bitmaps. Read copies the file into a
 * pinned array and chooses the reader of outlines by the table the font has. Callers turn a
 * character into a glyph with FindGlyph, then pass that glyph to Advance or Draw. Font units
 * become fractions of the size through unit, and pixels once multiplied by a size.
 */
using static StbTrueTypeSharp.StbTrueType;

namespace Kelmo.Engine;

/// <summary>The outlines of one font file. Lengths are fractions of the font size.</summary>
internal sealed unsafe class FontFace
{
    const float Slant = 0.2f;

    readonly FontTable widths;
    readonly int widthCount;
    readonly CharacterMap characters;
    readonly IGlyphShapes shapes;
    readonly float unit;

    FontFace(FontFile font, IGlyphShapes shapes)
    {
        this.shapes = shapes;
        characters = new CharacterMap(font["cmap"u8]);
        var lines = font["hhea"u8];
        (widths, widthCount) = (font["hmtx"u8], lines.Word(34));
        var perSize = font["head"u8].Word(18);
        // Checked before the division below, which would otherwise make every length infinite or
        // not a number.
        if (perSize == 0)
            throw new AssetFormatException("the font does not say how large it is");
        unit = 1f / perSize;
        Ascent = lines.Signed(4) * unit;
        // The depth below the base line is usually negative, so subtracting it adds: 1900, -500
        // and a gap of 0 at 2000 units give 1.2.
        LineHeight = (lines.Signed(4) - lines.Signed(6) + lines.Signed(8)) * unit;
    }

    public float Ascent { get; }

    public float LineHeight { get; }

    /// <param name="index">Which font of a collection.</param>
    /// <exception cref="AssetFormatException">The file holds no font that can be drawn.</exception>
    public static FontFace Read(ReadOnlySpan<byte> file, int index = 0)
    {
        // CubicShapes keeps raw pointers into this array, so the collector must not move it.
        var pinned = GC.AllocateUninitializedArray<byte>(file.Length, pinned: true);
        file.CopyTo(pinned);
        var font = new FontFile(pinned, index);
        if (font["glyf"u8].Length > 0)
            return new FontFace(font, new QuadraticShapes(font));
        if (font["CFF "u8].Length > 0)
            return new FontFace(font, new CubicShapes(pinned, font["CFF "u8]));
        throw new AssetFormatException("not a font with outlines");
    }

    /// <summary>0 when the font lacks the character.</summary>
    public int FindGlyph(int character) => characters.Find(character);

    /// <summary>The last width holds for all glyphs after it.</summary>
    public float Advance(int glyph) => widths.Word(4L * Math.Clamp(glyph, 0, Math.Max(widthCount - 1, 0))) * unit;

    /// <summary>
    /// Coverage of a glyph at a size in pixels. The font's own outlines are slanted and thickened for a style.
    /// </summary>
    public GlyphBitmap Draw(int glyph, int size, FontStyle style)
    {
        var shape = shapes.Shape(glyph);
        if (shape.IsEmpty)
            return default;
        // Slanting changes the outline and so comes before the bounds are measured; thickening
        // works on the finished pixels.
        if ((style & FontStyle.Italic) != 0)
            SlantShape(shape);
        var bitmap = Draw(shape, size * unit);
        return (style & FontStyle.Bold) != 0 ? bitmap.Thickened(Thickness(size)) : bitmap;
    }

    /// <summary>What bold adds to the width of a glyph, in pixels.</summary>
    public static float Thickness(int size) => size < 16 ? 0.6f : MathF.Round(size / 20f);

    /// <summary>
    /// Control points count towards the bounds, so the box may be larger than the ink but does not
    /// cut a curve.
    /// </summary>
    static GlyphBitmap Draw(Span<stbtt_vertex> shape, float scale)
    {
        int minX = int.MaxValue, minY = int.MaxValue, maxX = int.MinValue, maxY = int.MinValue;
        foreach (ref readonly var vertex in shape)
        {
            Include(vertex.x, vertex.y);
            if (vertex.type >= STBTT_vcurve)
                Include(vertex.cx, vertex.cy);
            if (vertex.type >= STBTT_vcubic)
                Include(vertex.cx1, vertex.cy1);
        }

        // Refuses glyphs larger than the atlas's first side before any pixels are allocated.
        if (Math.Max(maxX - minX, maxY - minY) * scale > GlyphAtlas.FirstSide)
            return default;
        var left = (int)MathF.Floor(minX * scale);
        // Rows run downwards while the font's y runs upwards, hence the minus signs. At scale
        // 1/64, a maxY of 700 gives top -11, and a minY of -100 puts the lower edge at 2: 13 rows.
        var top = (int)MathF.Floor(-maxY * scale);
        var width = (int)MathF.Ceiling(maxX * scale) - left;
        var height = (int)MathF.Ceiling(-minY * scale) - top;
        if (width <= 0 || height <= 0)
            return default;
        var pixels = new byte[width * height];
        fixed (byte* target = pixels)
        fixed (stbtt_vertex* first = shape)
        {
            var bitmap = new stbtt__bitmap { w = width, h = height, stride = width, pixels = target };
            stbtt_Rasterize(&bitmap, 0.35f, first, shape.Length, scale, scale, 0, 0, left, top, 1, null, false);
        }

        return new GlyphBitmap(left, -top, width, height, pixels);

        void Include(int x, int y)
        {
            (minX, maxX) = (Math.Min(minX, x), Math.Max(maxX, x));
            (minY, maxY) = (Math.Min(minY, y), Math.Max(maxY, y));
        }
    }

    /// <summary>
    /// Moves points sideways by a fifth of their height, in place: y 1000 goes 200 to the right, y
    /// -500 goes 100 to the left, and the base line stays.
    /// </summary>
    static void SlantShape(Span<stbtt_vertex> shape)
    {
        foreach (ref var vertex in shape)
        {
            vertex.x += (short)(vertex.y * Slant);
            vertex.cx += (short)(vertex.cy * Slant);
            vertex.cx1 += (short)(vertex.cy1 * Slant);
        }
    }
}
