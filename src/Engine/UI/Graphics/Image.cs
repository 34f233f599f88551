/*
 * Holds the sprite and its settings, and answers layout and pointer queries about them. Setters
 * that affect the picture store the value and mark the graphic; the canvas update later calls
 * FillMesh, which reads these fields. Shown is the common source for mesh, texture, preferred size
 * and hit test: the override first, then the sprite, passing over unloaded ones. OnCreated runs
 * AfterDeserialise, which brings the stored fill origin and amount into range.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Shows a sprite: stretched, with fixed edges, as tiles, or filled by a fraction.</summary>
public partial class Image : MaskableGraphic, ILayoutElement, ILocationFilter
{
    [Stored("Sprite")]
    Sprite? sprite;

    [Stored("OverrideSprite")]
    Sprite? overrideSprite;

    [Stored("Kind")]
    ImageKind kind;

    [Stored("PreserveAspect")]
    bool preserveAspect;

    [Stored("FillCentre")]
    bool fillCentre = true;

    [Stored("FillMethod")]
    FillMethod fillMethod = FillMethod.Radial360;

    [Stored("FillAmount")]
    float fillAmount = 1;

    [Stored("FillClockwise")]
    bool fillClockwise = true;

    /// <summary>
    /// Its meaning depends on the fill method: 0 or 1 picks an end of an axis, 0 to 3 a corner,
    /// side or direction of a radial fill.
    /// </summary>
    [Stored("FillOrigin")]
    int fillOrigin;

    [Stored("AlphaThreshold")]
    float alphaThreshold;

    /// <summary>
    /// Matters for the simple kind, and there if the sprite has an outline.
    /// </summary>
    [Stored("UseSpriteMesh")]
    bool useSpriteMesh;

    /// <summary>
    /// Set after the first warning about an unreadable texture, as the hit test may run again and
    /// again.
    /// </summary>
    bool isReported;

    public virtual void BeforeSerialise()
    {
    }

    /// <summary>Repairs stored numbers that no fill has.</summary>
    public virtual void AfterDeserialise()
    {
        // An axis has two ends, a radial fill four starting places. A stored origin of 3 with a
        // horizontal fill therefore becomes 0.
        var origins = fillMethod is FillMethod.Horizontal or FillMethod.Vertical ? 2 : 4;
        if (fillOrigin < 0 || fillOrigin >= origins)
            fillOrigin = 0;
        fillAmount = Math.Clamp(fillAmount, 0, 1);
    }

    public override void SetNativeSize()
    {
        if (Shown is not { } shown)
            return;
        // Both anchors are put on one point before the size is set. A sprite 200 pixels wide at 2
        // pixels per unit gets a width of 100.
        UiRect.AnchorMax = UiRect.AnchorMin;
        UiRect.SizeDelta = shown.Rect.Size / PixelsPerUnit;
        MarkAllDirty();
    }

    /// <summary>
    /// Nothing is worked out ahead: PreferredSize uses the current sprite at each read.
    /// </summary>
    public virtual void CalculateInputHorizontal()
    {
    }

    public virtual void CalculateInputVertical()
    {
    }

    /// <summary>With a threshold, only where the sprite is at least that opaque.</summary>
    public virtual bool IsLocationValid(Vector2 screenPoint, Camera? camera)
    {
        // The texture is not read where the threshold already decides: at 0 or less all points
        // pass, above 1 no opacity can reach it.
        if (alphaThreshold <= 0)
            return true;
        if (alphaThreshold > 1)
            return false;
        // Without a sprite or its texture there is no opacity to ask for, and the point counts as
        // a hit.
        if (Shown is not { Texture: { } texture } shown)
            return true;
        if (!texture.IsReadable)
        {
            if (!isReported)
                EngineLog.Write($"{this} takes clicks everywhere: {texture.Name} is not readable", LogKind.Warning);
            isReported = true;
            return true;
        }

        if (!UiRectUtility.ScreenToLocal(UiRect, screenPoint, camera, out var point))
            return false;
        // PixelAt counts from the corner of the drawn part, so that corner is taken off first. The
        // sprite's own corner in the texture is then added: pixel 32 of a sprite that starts at 64
        // is 96, or 0.375 of a texture 256 wide.
        var pixel = shown.Rect.MinCorner + PixelAt(shown, point - DrawnRect(shown).MinCorner);
        var place = pixel / new Vector2(texture.Width, texture.Height);
        return texture.GetPixelBilinear(place.X, place.Y).A >= alphaThreshold;
    }

    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            if (ReferenceEquals(sprite, value))
                return;
            sprite = value;
            // Another sprite can change the preferred size, the texture coordinates and the
            // texture, hence layout, vertices and material.
            MarkAllDirty();
        }
    }

    /// <summary>Shown instead of the sprite while it is set. Reads as the one that is shown.</summary>
    public Sprite? OverrideSprite
    {
        get => overrideSprite.OrNull() ?? sprite;
        set
        {
            // Compares the field, not what the getter returns. Setting none removes the override
            // and brings the sprite back.
            if (ReferenceEquals(overrideSprite, value))
                return;
            overrideSprite = value;
            MarkAllDirty();
        }
    }

    public ImageKind Kind
    {
        get => kind;
        set => Store(ref kind, value);
    }

    public bool PreserveAspect
    {
        get => preserveAspect;
        set => Store(ref preserveAspect, value);
    }

    public bool FillCentre
    {
        get => fillCentre;
        set => Store(ref fillCentre, value);
    }

    public FillMethod FillMethod
    {
        get => fillMethod;
        set
        {
            if (fillMethod == value)
                return;
            // The same origin number means another place in another method, so it starts again at
            // 0. It is written directly because Store marks the vertices right after.
            fillOrigin = 0;
            Store(ref fillMethod, value);
        }
    }

    public float FillAmount
    {
        get => fillAmount;
        // Clamped before the comparison, so setting 1.5 on a full image causes no rebuild.
        set => Store(ref fillAmount, Math.Clamp(value, 0, 1));
    }

    public bool FillClockwise
    {
        get => fillClockwise;
        set => Store(ref fillClockwise, value);
    }

    public int FillOrigin
    {
        get => fillOrigin;
        set => Store(ref fillOrigin, value);
    }

    public float AlphaThreshold
    {
        get => alphaThreshold;
        // Read by the hit test alone, so nothing needs to be drawn again.
        set => alphaThreshold = value;
    }

    public bool UseSpriteMesh
    {
        get => useSpriteMesh;
        set => Store(ref useSpriteMesh, value);
    }

    public static Material DefaultSplitAlphaMaterial => Canvas.DefaultCompressedMaterial();

    /// <summary>
    /// A sprite brings its own texture. Unloaded sprites give black; with none ever set, the
    /// material's texture comes before the common default.
    /// </summary>
    public override Texture? MainTexture => Shown is { } shown ? shown.Texture
        : IsLost ? Texture2D.Black
        : Material?.MainTexture.OrNull() ?? GraphicDefaults.Texture;

    public bool HasBorder => Shown is { } shown && shown.Border != Vector4.Zero;

    /// <summary>Pixels of the sprite that make one unit of the canvas.</summary>
    public float PixelsPerUnit => (Shown?.PixelsPerUnit ?? Sprite.StandardPixelsPerUnit)
        / (Canvas?.ReferencePixelsPerUnit ?? Sprite.StandardPixelsPerUnit);

    public override Material? Material
    {
        get => base.Material;
        set => base.Material = value;
    }

    public virtual float MinWidth => 0;
    public virtual float PreferredWidth => PreferredSize.X;
    public virtual float FlexibleWidth => -1;
    public virtual float MinHeight => 0;
    public virtual float PreferredHeight => PreferredSize.Y;
    public virtual float FlexibleHeight => -1;
    public virtual int LayoutPriority => 0;

    protected internal override void OnCreated() => AfterDeserialise();

    Sprite? Shown => overrideSprite.OrNull() ?? sprite.OrNull();

    /// <summary>All sprites were unloaded: then nothing is seen, not a plain rectangle.</summary>
    bool IsLost => Shown is null && (sprite is not null || overrideSprite is not null);

    /// <summary>Stretched kinds want the whole sprite, those with fixed edges room for the edges.</summary>
    Vector2 PreferredSize
    {
        get
        {
            if (Shown is not { } shown)
                return Vector2.Zero;
            // Borders of 20 and 30 pixels at 2 pixels per unit ask for a width of 25.
            var size = kind is ImageKind.Sliced or ImageKind.Tiled
                ? new Vector2(shown.Border.X + shown.Border.Z, shown.Border.Y + shown.Border.W)
                : shown.Rect.Size;
            return size / PixelsPerUnit;
        }
    }

    /// <summary>
    /// An equal value returns early and causes no rebuild. The field is written before the mark,
    /// whose listeners may read it.
    /// </summary>
    void Store<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkVerticesDirty();
    }
}
