using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Draws characters of some faces on demand, each once for a size and style, into one picture.</summary>
internal sealed class GlyphSource
{
    /// <summary>Larger texts are drawn at this size and stretched.</summary>
    public const int MostSize = 256;

    /// <summary>After which coarse letters may be drawn finely again: some minutes, as it takes a moment.</summary>
    const int CoarseFrames = 10_000;

    const int PageSize = 256;

    readonly FontFace[] faces;

    /// <summary>By character: every text asks for each of its own.</summary>
    readonly Outline[]?[] outlines = new Outline[]?[0x110000 / PageSize];

    readonly Dictionary<long, FontGlyph> glyphs = [];
    int clearedInFrame = -1;

    /// <summary>How often all sizes are halved, as more characters are on the screen than fit.</summary>
    int coarseness;

    /// <param name="faces">The first that has a character draws it.</param>
    public GlyphSource(params FontFace[] faces) => this.faces = faces;

    public GlyphAtlas Atlas { get; } = new();

    /// <summary>Rises when coordinates in the picture that were given out no longer hold.</summary>
    public int Version { get; private set; }

    public float Ascent => faces.Length > 0 ? faces[0].Ascent : 0.8f;

    public float LineHeight => faces.Length > 0 ? faces[0].LineHeight : 1;

    static int Frame => Runtime.Current.Clock.FrameCount;

    /// <summary>At which the characters of a text are drawn, to be stretched.</summary>
    public int DrawnSize(int size) => size < 1 ? size : Math.Max(Math.Min(size, MostSize) >> coarseness, 1);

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

    /// <summary>Its place in the picture is in pixels, too.</summary>
    /// <param name="size">In pixels, as <see cref="DrawnSize"/> says.</param>
    public FontGlyph Draw(int character, int size, FontStyle style)
    {
        if (character <= ' ' || size < 1)
            return default;
        var key = (long)character + ((long)size << 32) + ((long)(style & FontStyle.BoldAndItalic) << 48);
        if (glyphs.TryGetValue(key, out var glyph))
            return glyph;
        ref readonly var outline = ref Find(character);
        var bitmap = outline.Face?.Draw(outline.Number, size, style) ?? default;
        if (bitmap.Pixels != null && Math.Max(bitmap.Width, bitmap.Height) < GlyphAtlas.FirstSide)
            glyph = Store(bitmap);
        glyphs[key] = glyph;
        return glyph;
    }

    FontGlyph Store(in GlyphBitmap bitmap)
    {
        if (coarseness > 0 && Frame - clearedInFrame > CoarseFrames)
            Clear();
        var picture = Atlas.Picture;
        int x, y;
        while (!Atlas.TryAdd(bitmap, out x, out y))
            Clear();
        if (Atlas.Picture != picture)
            Version++;
        return new FontGlyph(
            bitmap.Left, bitmap.Top, bitmap.Width, bitmap.Height,
            new Vector2(x, y), new Vector2(x + bitmap.Width, y + bitmap.Height));
    }

    /// <summary>What is on the screen is drawn anew. If that does not fit either, within the same frame, it gets coarser.</summary>
    void Clear()
    {
        coarseness = clearedInFrame == Frame ? coarseness + 1 : 0;
        clearedInFrame = Frame;
        glyphs.Clear();
        Atlas.Clear();
        Version++;
    }

    /// <summary>Characters that no face has are drawn as the first face's sign for that.</summary>
    ref readonly Outline Find(int character)
    {
        ref var outline = ref (outlines[character / PageSize] ??= new Outline[PageSize])[character % PageSize];
        if (outline.Face != null)
            return ref outline;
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
        return ref outline;
    }

    readonly record struct Outline(FontFace? Face, int Number, float Advance);
}
