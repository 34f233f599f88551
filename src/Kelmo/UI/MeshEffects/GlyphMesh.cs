using Kelmo;
using Kelmo.Engine;

namespace UILib;

/// <summary>
/// Changes characters in the mesh of a text: two triangles each, which begin at the upper left and go round clockwise.
/// </summary>
static class GlyphMesh
{
    const int CornersPerGlyph = 6;

    public static void ColourGlyphs(this VertexStream stream, Colour32 top, Colour32 bottom)
    {
        var vertices = stream.Vertices;
        var indices = stream.Indices;
        for (var i = 0; i < indices.Length; i++)
            vertices[indices[i]].Colour = i % CornersPerGlyph is 0 or 1 or 5 ? top : bottom;
    }

    /// <summary>Moves each character away from the one before. Lines begin where they began.</summary>
    public static void SpreadGlyphs(this VertexStream stream, Text? text, float space)
    {
        if (text == null)
            return;
        var before = UIListPool<int>.Get();
        text.CountInLines(before);
        var vertices = stream.Vertices;
        var indices = stream.Indices;
        for (var i = 0; i < before.Count && (i + 1) * CornersPerGlyph <= indices.Length; i++)
        {
            var glyph = indices.Slice(i * CornersPerGlyph, CornersPerGlyph);
            for (var corner = 0; corner < CornersPerGlyph; corner++)
                if (!glyph[..corner].Contains(glyph[corner]))
                    vertices[glyph[corner]].Position.X += space * before[i];
        }

        UIListPool<int>.Release(before);
    }
}
