namespace Kelmo.Engine;

/// <summary>Draws characters of some faces on demand, each once for a size and style, into one picture.</summary>
internal sealed class GlyphSource
{
    /// <summary>Larger texts are drawn at this size and stretched.</summary>
    public const int MostSize = 256;

    static readonly Glyph Blank = new(0, 0, 0, 0, 0, 0);

    readonly FontFace[] faces;
    readonly Dictionary<int, Outline> outlines = [];
    readonly Dictionary<long, Glyph> glyphs = [];
    int clearedInFrame = -1;

    /// <param name="faces">The first that has a character draws it.</param>
    public GlyphSource(params FontFace[] faces) => this.faces = faces;

    public GlyphAtlas Atlas { get; } = new();

    /// <summary>Rises when coordinates in the picture that were given out no longer hold.</summary>
    public int Version { get; private set; }

    public float Ascent => faces.Length > 0 ? faces[0].Ascent : 0.8f;

    public float LineHeight => faces.Length > 0 ? faces[0].LineHeight : 1;

    public bool Has(int character) => Find(character).Number != 0;

    /// <summary>Whole pixels from this character's pen to the next one's.</summary>
    public float Advance(int character, int size, FontStyle style)
    {
        if (character < ' ')
            return 0;
        var advance = Find(character).Advance * size;
        if ((style & FontStyle.Bold) != 0 && advance > 0)
            advance += FontFace.Thickness(size);
        return MathF.Round(advance);
    }

    /// <param name="size">In pixels, at most <see cref="MostSize"/>.</param>
    public Glyph Draw(int character, int size, FontStyle style)
    {
        if (character <= ' ' || size < 1)
            return Blank;
        var key = (long)character + ((long)size << 32) + ((long)(style & FontStyle.BoldAndItalic) << 48);
        if (glyphs.TryGetValue(key, out var glyph))
            return glyph;
        var outline = Find(character);
        var bitmap = outline.Face?.Draw(outline.Number, size, style) ?? default;
        if ((bitmap.Pixels == null ? Blank : Store(bitmap)) is not { } drawn)
            return Blank;
        glyphs[key] = drawn;
        return drawn;
    }

    /// <summary>None when there is no room in this frame.</summary>
    Glyph? Store(in GlyphBitmap bitmap)
    {
        var height = Atlas.Height;
        if (!Atlas.TryAdd(bitmap, out var x, out var y))
        {
            // What still does not fit after one clearing in a frame is left out: the frame must end.
            var frame = Runtime.Current.Clock.FrameCount;
            if (clearedInFrame == frame)
                return null;
            clearedInFrame = frame;
            glyphs.Clear();
            Atlas.Clear();
            Version++;
            if (!Atlas.TryAdd(bitmap, out x, out y))
                return Blank;
        }

        if (Atlas.Height != height)
            Version++;
        return new Glyph(bitmap.Left, bitmap.Top, bitmap.Width, bitmap.Height, x, y);
    }

    /// <summary>Characters that no face has are drawn as the first face's sign for that.</summary>
    Outline Find(int character)
    {
        if (outlines.TryGetValue(character, out var outline))
            return outline;
        foreach (var face in faces)
        {
            var number = face.FindGlyph(character);
            if (number == 0)
                continue;
            outline = new Outline(face, number, face.Advance(number));
            break;
        }

        if (outline.Face == null && faces.Length > 0)
            outline = new Outline(faces[0], 0, faces[0].Advance(0));
        outlines[character] = outline;
        return outline;
    }

    readonly record struct Outline(FontFace? Face, int Number, float Advance);
}
