using System.Numerics;

namespace Kelmo.Engine;

public enum HorizontalOverflow
{
    Wrap = 0,
    Overflow = 1,
}

public enum VerticalOverflow
{
    Cut = 0,
    Overflow = 1,
}

/// <summary>Everything that decides how a text is laid out. Lengths in canvas units.</summary>
public record struct TextGenerationSettings
{
    public Font? Font;
    public Colour Colour;
    public int FontSize;
    public FontStyle FontStyle;
    public float LineSpacing;
    public bool RichText;
    public TextAnchor Anchor;
    public bool AlignByGeometry;
    public bool BestFit;
    public int BestFitMin;
    public int BestFitMax;
    public HorizontalOverflow HorizontalOverflow;
    public VerticalOverflow VerticalOverflow;

    /// <summary>Width and height of the rectangle; a width of 0 wraps nothing.</summary>
    public Vector2 Extents;

    public Vector2 Pivot;

    /// <summary>Pixels a unit: glyphs are drawn for this many.</summary>
    public float Scale;
}
