using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// One paragraph of texts in many styles, pictures and line breaks, which may answer clicks. Scripts read their own
/// markup, add the parts one by one and build.
/// </summary>
public partial class UIRichText : ScriptComponent, IClickHandler
{
    static readonly ClientValue<bool> loadsLater = new(false);
    static readonly ClientValue<string> standInAtlas = new("common");
    static readonly ClientValue<string> standInSprite = new("white");

    /// <summary>For scripts alone, as are the default size and colour.</summary>
    public string? richText;

    public RichTextAlignType alignType;

    /// <summary>Lines that have been there before keep theirs; the property changes all.</summary>
    public RichTextHAlign m_hAlignType;

    public RichTextVAlign m_vAlignType;

    /// <summary>At which lines break. 0 becomes the width of the rectangle.</summary>
    public float rectWidth;

    /// <summary>Of the lowest line.</summary>
    public int lineHeight;

    public int lineSpace = 2;

    /// <summary>Whether parts without a function of their own are hit by the pointer.</summary>
    public bool globalRaycastTarget;

    public int defaultTextSize = 20;
    public string defaultTextColor = "#FFFFFF";
    public Font? defaultFont;

    /// <summary>Gets the name of the object when something is clicked that has no function of its own.</summary>
    public LuaFunctionRef? onClick;

    public LuaFunctionRef? onRenderEnd;

    /// <summary>Real seconds from one sprite of a moving picture to the next.</summary>
    public float frameInterval = 0.3333f;

    readonly List<RichTextElement> elements = [];

    /// <param name="fontName">None for the default font.</param>
    public void AddText(
        Colour color, string? text, int size, bool b, bool i, bool underline, bool outline, bool shadow, bool gradient,
        Colour oColor, int oWidth, Colour sColor, float sX, float sY, Colour gColorTop, Colour gColorBottom,
        string? fontName = null, LuaFunctionRef? onClick = null) => elements.Add(new RichTextRun
        {
            type = RichTextElementType.Text,
            Color = color,
            onClick = onClick,
            Text = text,
            FontName = fontName,
            Style = new RichTextStyle
            {
                Size = size,
                Colour = color,
                IsBold = b,
                IsItalic = i,
                IsUnderlined = underline,
                Outline = outline ? new OutlineStyle(oColor, oWidth) : null,
                Shadow = shadow ? new ShadowStyle(sColor, new Vector2(sX, sY)) : null,
                Gradient = gradient ? new GradientStyle(gColorTop, gColorBottom) : null,
            },
        });

    /// <param name="spriteNames">Several take turns.</param>
    /// <param name="width">0 for the sprite's own.</param>
    public void AddImage(
        string atlas, string[]? spriteNames, LuaFunctionRef? onClick = null, int width = 0, int height = 0) =>
        elements.Add(new RichSpriteElement
        {
            type = RichTextElementType.Image,
            onClick = onClick,
            Atlas = atlas,
            SpriteNames = spriteNames,
            Width = width,
            Height = height,
        });

    public void AddNewline() => elements.Add(new RichTextElement { type = RichTextElementType.Newline });

    /// <summary>What is shown stays until the next build.</summary>
    public void ClearElements()
    {
        elements.Clear();
        ForgetBuild();
    }

    /// <summary>Shows what was added since the last build, in place of what that one showed.</summary>
    /// <param name="force">Makes no difference: no build shows anything twice.</param>
    public void Build(bool force = false)
    {
        elements.RemoveRange(0, builtCount);
        missingAtlases.Clear();
        Show(elements.Count);
    }

    public void OnPointerClick(PointerEvent? pointer) => onClick.Run(Name);

    public TextAnchor AlignmentToAnchor(int horizontal, int vertical) => (TextAnchor)(horizontal + 3 * vertical);

    public static bool USE_ASYNC_LOAD_SPRITE
    {
        get => loadsLater.Value;
        set => loadsLater.Value = value;
    }

    /// <summary>Atlas and sprite that are shown while a picture is on its way.</summary>
    public static string DEFAULT_IMAGE_ATLAS
    {
        get => standInAtlas.Value;
        set => standInAtlas.Value = value;
    }

    public static string DEFAULT_IMAGE_SPRITE
    {
        get => standInSprite.Value;
        set => standInSprite.Value = value;
    }

    public RichTextHAlign HorizontalAlign
    {
        get => m_hAlignType;
        set
        {
            m_hAlignType = value;
            AlignRows();
        }
    }

    public RichTextVAlign VerticalAlign
    {
        get => m_vAlignType;
        set
        {
            m_vAlignType = value;
            AlignRows();
        }
    }

    public string? Text
    {
        get => richText;
        set => richText = value;
    }

    public int ContentHeight { get; private set; }

    public int ContentWidth { get; private set; }

    protected override void OnCreated() => Prepare();

    protected override void OnFrame() => MovePictures();

    protected override void OnEnded()
    {
        ReleaseAtlases();
        ScriptCalls.Release(onClick, onRenderEnd);
    }
}
