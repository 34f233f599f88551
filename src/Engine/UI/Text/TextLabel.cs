/*
 * Shows a string as textured quads and reports to layout how much room it would like. Property
 * setters store a value and mark the label dirty; FillMesh later has CachedGenerator lay the text
 * out and writes four corners for each rectangle. Preferred sizes come from LayoutGenerator, fed
 * by the same GenerationSettings but with other extents. While active, the label is registered
 * with the canvas system's fonts under its current font, and FontTextureChanged discards the kept
 * layout and renews the mesh.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Shows a text. Scripts know it as Text.</summary>
public class TextLabel : MaskableGraphic, ILayoutElement
{
    [Stored("Font")]
    Font? font;

    [Stored("Text")]
    string text = "";

    [Stored("RichText")]
    bool richText = true;

    [Stored("BestFit")]
    bool bestFit;

    [Stored("BestFitMin")]
    int bestFitMin = 10;

    /// <summary>
    /// A value below BestFitMin counts as equal to it during layout: limits of 20 and 10 give size
    /// 20.
    /// </summary>
    [Stored("BestFitMax")]
    int bestFitMax = 40;

    [Stored("Alignment")]
    TextAnchor alignment;

    [Stored("AlignByGeometry")]
    bool alignByGeometry;

    /// <summary>
    /// In canvas units. At zero or less the generator takes the font's own size instead.
    /// </summary>
    [Stored("FontSize")]
    int fontSize = 14;

    [Stored("HorizontalOverflow")]
    HorizontalOverflow horizontalOverflow;

    [Stored("VerticalOverflow")]
    VerticalOverflow verticalOverflow;

    [Stored("LineSpacing")]
    float lineSpacing = 1;

    [Stored("FontStyle")]
    FontStyle fontStyle;

    /// <summary>
    /// The font this label is registered under now, or null. It is kept apart from the font field
    /// because removal needs the former font after that field has changed.
    /// </summary>
    Font? watched;

    /// <summary>The font has moved its characters: within a canvas update the mesh follows at once.</summary>
    public void FontTextureChanged()
    {
        if (!IsAlive)
            return;
        // Comes before the activity test, so that an inactive label forgets its layout too.
        CachedGenerator.Invalidate();
        if (!IsActive())
            return;
        if (Runtime.Current.Canvases.IsRebuildingGraphics)
            RefreshMesh();
        else
            MarkAllDirty();
    }

    /// <summary>
    /// Extents are in canvas units; the generator multiplies them by Scale. The whole value is also
    /// compared to decide whether a kept result still holds, so a difference in any setting costs a
    /// new layout.
    /// </summary>
    public TextGenerationSettings GenerationSettings(Vector2 extents) => new()
    {
        Font = font.OrNull(),
        Colour = Colour,
        FontSize = fontSize,
        FontStyle = fontStyle,
        LineSpacing = lineSpacing,
        RichText = richText,
        Anchor = alignment,
        AlignByGeometry = alignByGeometry,
        BestFit = bestFit,
        BestFitMin = bestFitMin,
        BestFitMax = bestFitMax,
        HorizontalOverflow = horizontalOverflow,
        VerticalOverflow = verticalOverflow,
        Extents = extents,
        Pivot = UiRect.Pivot,
        Scale = PixelsPerUnit,
    };

    /// <summary>
    /// Nothing to gather beforehand: preferred sizes are worked out when read, and LayoutGenerator
    /// keeps its last answers.
    /// </summary>
    public virtual void CalculateInputHorizontal()
    {
    }

    public virtual void CalculateInputVertical()
    {
    }

    /// <summary>The point of a rectangle, as fractions, at which text of this alignment is tied.</summary>
    public static Vector2 AnchorPivot(TextAnchor anchor) => (int)anchor is >= 0 and <= 8
        ? new Vector2((int)anchor % 3 * 0.5f, 1 - (int)anchor / 3 * 0.5f)
        : Vector2.Zero;

    public TextGenerator CachedGenerator { get; } = new();

    /// <summary>
    /// Measuring replaces a generator's lines and voids its result, so a separate one leaves the
    /// drawn layout intact.
    /// </summary>
    public TextGenerator LayoutGenerator { get; } = new();

    public override Texture? MainTexture => font.OrNull()?.Material?.MainTexture.OrNull()
        ?? Material?.MainTexture.OrNull()
        ?? Texture2D.White;

    public Font? Font
    {
        get => font;
        set
        {
            if (ReferenceEquals(font, value))
                return;
            font = value;
            // Must follow the assignment, since it reads the field.
            WatchFont();
            // More than Store marks, because MainTexture depends on the font as well.
            MarkAllDirty();
        }
    }

    public virtual string Text
    {
        get => text;
        set
        {
            // The generator reads the length of the text, so null must not get through.
            value ??= "";
            if (text == value)
                return;
            text = value;
            MarkVerticesDirty();
            MarkLayoutDirty();
        }
    }

    /// <summary>Whether tags style the text.</summary>
    public bool RichText
    {
        get => richText;
        set => Store(ref richText, value);
    }

    /// <summary>The largest font size between the two limits that fits the rectangle.</summary>
    public bool BestFit
    {
        get => bestFit;
        set => Store(ref bestFit, value);
    }

    public int BestFitMin
    {
        get => bestFitMin;
        set => Store(ref bestFitMin, value);
    }

    public int BestFitMax
    {
        get => bestFitMax;
        set => Store(ref bestFitMax, value);
    }

    public TextAnchor Alignment
    {
        get => alignment;
        set => Store(ref alignment, value);
    }

    /// <summary>Aligns what is seen of the characters, not the room that they take.</summary>
    public bool AlignByGeometry
    {
        get => alignByGeometry;
        set => Store(ref alignByGeometry, value);
    }

    public int FontSize
    {
        get => fontSize;
        set => Store(ref fontSize, value);
    }

    public HorizontalOverflow HorizontalOverflow
    {
        get => horizontalOverflow;
        set => Store(ref horizontalOverflow, value);
    }

    public VerticalOverflow VerticalOverflow
    {
        get => verticalOverflow;
        set => Store(ref verticalOverflow, value);
    }

    /// <summary>Times the font's line height.</summary>
    public float LineSpacing
    {
        get => lineSpacing;
        set => Store(ref lineSpacing, value);
    }

    public FontStyle FontStyle
    {
        get => fontStyle;
        set => Store(ref fontStyle, value);
    }

    public float PixelsPerUnit
    {
        get
        {
            if (Canvas is not { } canvas)
                return 1;
            if (font == null || font.IsDynamic)
                return canvas.ScaleFactor;
            // A font that is not dynamic is laid out at its own size in pixels: one of size 32
            // shown at 16 gives 2, and 16 * 2 is 32 again. Sizes below 1 give 1, which also avoids
            // dividing by zero.
            return fontSize < 1 || font.FontSize < 1 ? 1 : (float)font.FontSize / fontSize;
        }
    }

    public virtual float MinWidth => 0;
    /// <summary>
    /// Nothing wraps in this measurement, so the width is left out; constant extents keep the
    /// answer valid when the rectangle is resized.
    /// </summary>
    public virtual float PreferredWidth => LayoutGenerator.PreferredWidth(text, GenerationSettings(Vector2.Zero));
    public virtual float FlexibleWidth => -1;
    public virtual float MinHeight => 0;

    /// <summary>
    /// Lines wrap at the present width, so the width must be settled before this is read. Best fit
    /// is not tried here; FontSize counts.
    /// </summary>
    public virtual float PreferredHeight =>
        LayoutGenerator.PreferredHeight(text, GenerationSettings(new Vector2(UiRect.Size.X, 0)));

    public virtual float FlexibleHeight => -1;
    public virtual int LayoutPriority => 0;

    internal override bool SnapsToPixels => true;

    /// <summary>One quad for each UTF-16 unit: upper left, upper right, lower right, lower left.</summary>
    protected internal override void FillMesh(VertexStream stream)
    {
        CachedGenerator.Generate(text, GenerationSettings(UiRect.Size));
        // All generators share the array behind this span, so it must be used up before another
        // text is laid out. Without a font it is empty.
        var quads = CachedGenerator.Quads;
        var corners = stream.AddQuads(quads.Length);
        for (var i = 0; i < quads.Length; i++)
        {
            ref readonly var quad = ref quads[i];
            var (min, max, uvMin, uvMax) = (quad.Min, quad.Max, quad.UvMin, quad.UvMax);
            // Quad 2, for example, owns corners 8 to 11.
            var own = corners.Slice(i * 4, 4);
            own[0] = VertexStream.Corner(min.X, max.Y, quad.Colour, uvMin.X, uvMax.Y);
            own[1] = VertexStream.Corner(max.X, max.Y, quad.Colour, uvMax.X, uvMax.Y);
            own[2] = VertexStream.Corner(max.X, min.Y, quad.Colour, uvMax.X, uvMin.Y);
            own[3] = VertexStream.Corner(min.X, min.Y, quad.Colour, uvMin.X, uvMin.Y);
        }
    }

    protected internal override void OnEnabled()
    {
        CachedGenerator.Invalidate();
        base.OnEnabled();
        WatchFont();
    }

    protected internal override void OnDisabled()
    {
        // Unregisters only because IsActive is expected to be false by now.
        WatchFont();
        base.OnDisabled();
    }

    /// <summary>
    /// Brings the registration in line with the present font and activity. Repeated calls change
    /// nothing, and at most one font is held: going from A to B removes A and then adds B, while an
    /// inactive label only removes.
    /// </summary>
    void WatchFont()
    {
        var wanted = IsActive() ? font : null;
        if (ReferenceEquals(watched, wanted))
            return;
        var fonts = Runtime.Current.Canvases.Fonts;
        if (watched is not null)
            fonts.Remove(watched, this);
        watched = wanted;
        if (wanted is not null)
            fonts.Add(wanted, this);
    }

    /// <summary>
    /// Shared by the setters whose value affects the mesh and the preferred size but not the
    /// texture. An equal value marks nothing, which spares a rebuild.
    /// </summary>
    void Store<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkVerticesDirty();
        MarkLayoutDirty();
    }
}
