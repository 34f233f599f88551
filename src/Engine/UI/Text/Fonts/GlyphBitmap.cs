namespace Kelmo.Engine;

/// <summary>
/// Coverage of a glyph, upper row first. Left and top count from the pen on the base line, top upwards.
/// </summary>
internal readonly record struct GlyphBitmap(int Left, int Top, int Width, int Height, byte[]? Pixels)
{
    /// <summary>The strokes grow to the right by a part of a pixel or more.</summary>
    public GlyphBitmap Thickened(float by)
    {
        if (Pixels == null)
            return this;
        var whole = (int)by;
        var rest = by - whole;
        var width = Width + whole + 1;
        var pixels = new byte[width * Height];
        for (var y = 0; y < Height; y++)
        {
            var from = Pixels.AsSpan(y * Width, Width);
            var to = pixels.AsSpan(y * width, width);
            for (var x = 0; x < Width; x++)
            {
                for (var shift = 0; shift <= whole; shift++)
                    to[x + shift] = Math.Max(to[x + shift], from[x]);
                to[x + whole + 1] = Math.Max(to[x + whole + 1], (byte)(from[x] * rest));
            }
        }

        return this with { Width = width, Pixels = pixels };
    }
}
