using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// A font that draws characters when they are first needed, or one with a fixed texture of characters.
/// </summary>
public sealed partial class Font : EngineObject
{
    const int StandardSize = 16;

    readonly int fontSize = StandardSize;
    string[] fontNames = [];
    CharacterInfo[] characters = [];
    Dictionary<int, CharacterInfo>? fixedCharacters;
    GlyphSource? source;
    int reportedVersion;

    public Font() : this("")
    {
    }

    /// <param name="name">An installed font; the standard font stands in for one that is missing.</param>
    public Font(string name) : this([name], StandardSize)
    {
    }

    Font(string[] names, int size)
    {
        Name = names.FirstOrDefault() ?? "";
        fontNames = names;
        fontSize = size > 0 ? size : StandardSize;
    }

    public static Font? CreateDynamic(string name, int size) => CreateDynamic([name], size);

    /// <summary>The first name that is installed and has a character draws it.</summary>
    public static Font? CreateDynamic(string[] names, int size) => new(names, size);

    /// <summary>Four a character.</summary>
    public static int MaxVertices(string text) => text.Length * 4;

    public bool HasCharacter(char character) =>
        fixedCharacters?.ContainsKey(character) ?? Source.Has(character);

    public static string[] InstalledNames() => FontLibrary.Installed
        .Select(font => font.Names.FirstOrDefault()).OfType<string>()
        .Distinct().Order(StringComparer.Ordinal).ToArray();

    public static string[] InstalledPaths() => FontLibrary.Installed.Select(font => font.Path).Distinct().ToArray();

    /// <param name="size">0 is the font's own.</param>
    public bool GetCharacter(char character, out CharacterInfo info, int size = 0, FontStyle style = FontStyle.Normal)
    {
        if (fixedCharacters != null)
            return fixedCharacters.TryGetValue(character, out info);
        var pixels = Math.Min(size > 0 ? size : fontSize, GlyphSource.MostSize);
        var glyph = Draw(character, pixels, style);
        info = new CharacterInfo
        {
            Index = character,
            Size = size,
            Style = style,
            Advance = (int)Advance(character, pixels, style),
            MinX = (int)glyph.Left,
            MaxX = (int)(glyph.Left + glyph.Width),
            MinY = (int)(glyph.Top - glyph.Height),
            MaxY = (int)glyph.Top,
            UvMin = glyph.UvMin,
            UvMax = glyph.UvMax,
        };
        return Source.Has(character);
    }

    public void RequestCharacters(string text, int size = 0, FontStyle style = FontStyle.Normal)
    {
        if (fixedCharacters != null)
            return;
        for (var i = 0; i < text.Length; i++)
            Draw(TextGenerator.CharacterAt(text, i), size > 0 ? size : fontSize, style);
    }

    /// <summary>Holds the texture of the characters. A fixed font needs one of its own.</summary>
    public Material? Material
    {
        get
        {
            if (material == null && IsDynamic)
            {
                material = new Material(Canvas.DefaultMaterial()) { Name = Name }.ForAll();
                UpdateTexture();
            }

            return material.OrNull();
        }
        set
        {
            material = value;
            TellRebuilt();
        }
    }

    public string[] FontNames
    {
        get => (string[])fontNames.Clone();
        set
        {
            fontNames = (string[])value.Clone();
            source = null;
            TellRebuilt();
        }
    }

    public bool IsDynamic => fixedCharacters == null;

    public int Ascent => (int)MathF.Round(Source.Ascent * fontSize);

    public int FontSize => fontSize;

    /// <summary>The characters of a fixed texture. Writing any makes the font a fixed one.</summary>
    public CharacterInfo[] Characters
    {
        get => (CharacterInfo[])characters.Clone();
        set
        {
            characters = (CharacterInfo[])value.Clone();
            fixedCharacters = characters.Length == 0 ? null : [];
            foreach (var character in characters)
                fixedCharacters![character.Index] = character;
            TellRebuilt();
        }
    }

    public int LineHeight => (int)MathF.Round(Source.LineHeight * fontSize);

    /// <summary>Runs when places in a font's texture changed: what was built with them has to be built again.</summary>
    public static event Action<Font> TextureRebuilt
    {
        add => Runtime.Current.Canvases.TextureRebuilt += value;
        remove => Runtime.Current.Canvases.TextureRebuilt -= value;
    }

    GlyphSource Source => source ??= new GlyphSource(
        fontNames.Select(FontLibrary.Find).Append(FontLibrary.Standard).OfType<FontFace>().Distinct().ToArray());

    internal override long HeldBytes => source?.Atlas.Picture.Bytes.LongLength ?? 0;

    /// <summary>From the base line to the top of a line, in pixels.</summary>
    internal float AscentAt(int size) => MathF.Round(Source.Ascent * size);

    internal float LineHeightAt(int size) => MathF.Round(Source.LineHeight * size);

    internal float Advance(int character, int size, FontStyle style)
    {
        if (fixedCharacters == null)
            return Source.Advance(character, size, style);
        return fixedCharacters.TryGetValue(character, out var info) ? info.Advance * Stretch(size) : 0;
    }

    /// <summary>
    /// May move other characters in the texture; <see cref="TextureRebuilt"/> then runs at the next chance.
    /// </summary>
    internal FontGlyph Draw(int character, int size, FontStyle style)
    {
        if (fixedCharacters != null)
            return fixedCharacters.TryGetValue(character, out var info) ? Fixed(info, Stretch(size)) : default;
        var drawn = Source.DrawnSize(size);
        var glyph = Source.Draw(character, drawn, style);
        var stretch = size == drawn ? 1 : (float)size / drawn;
        var unit = Source.Atlas.PixelSize;
        return new FontGlyph(
            glyph.Left * stretch, glyph.Top * stretch, glyph.Width * stretch, glyph.Height * stretch,
            glyph.UvMin * unit, glyph.UvMax * unit);
    }

    /// <summary>Changes with every move of characters in the texture.</summary>
    internal int TextureVersion => fixedCharacters == null ? Source.Version : 0;

    /// <summary>Tells the labels when characters moved since the last call.</summary>
    internal bool ReportMoves()
    {
        if (reportedVersion == TextureVersion)
            return false;
        reportedVersion = TextureVersion;
        Guard.Tell(Runtime.Current.Canvases.TextureRebuilt, this);
        return true;
    }

    /// <summary>All characters are others now: whatever shows some is built again.</summary>
    void TellRebuilt()
    {
        Runtime.Current.Canvases.Fonts.Tell(this);
        Guard.Tell(Runtime.Current.Canvases.TextureRebuilt, this);
    }

    static FontGlyph Fixed(in CharacterInfo info, float stretch) => new(
        info.MinX * stretch, info.MaxY * stretch, (info.MaxX - info.MinX) * stretch, (info.MaxY - info.MinY) * stretch,
        info.UvMin, info.UvMax);

    float Stretch(int size) => (float)size / fontSize;
}
