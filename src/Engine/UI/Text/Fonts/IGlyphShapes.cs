using static StbTrueTypeSharp.StbTrueType;

namespace Kelmo.Engine;

/// <summary>The outlines of a font's glyphs.</summary>
internal interface IGlyphShapes
{
    /// <summary>In the font's own units; empty for a glyph that shows nothing. Holds until the next call.</summary>
    Span<stbtt_vertex> Shape(int glyph);
}
