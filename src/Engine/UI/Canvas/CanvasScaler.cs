/*
 * Works out how many pixels one unit of a root canvas takes, and its reference pixels per unit,
 * and writes both to the canvas. Setters go through Store, which asks the canvas to place itself
 * again only when a value really changed. Enabling registers the scaler with its canvas and places
 * it as well. Apply then chooses the calculation, first by the canvas's render mode and then by
 * the scale mode.
 */
using System.Numerics;

namespace Kelmo.Engine;

public enum CanvasScaleMode
{
    ConstantPixels = 0,
    WithScreenSize = 1,
    Physical = 2,
}

public enum ScreenMatchMode
{
    WidthOrHeight = 0,

    /// <summary>The canvas is never smaller than the reference.</summary>
    Expand = 1,

    /// <summary>The canvas is never larger than the reference.</summary>
    Shrink = 2,
}

public enum PhysicalUnit
{
    Centimetres = 0,
    Millimetres = 1,
    Inches = 2,
    Points = 3,
    Picas = 4,
}

/// <summary>Decides how many pixels a unit of its canvas takes.</summary>
public class CanvasScaler : UiComponent
{
    /// <summary>
    /// Lower limits applied by the setters. The reference sides are divisors in Apply, so a side of
    /// zero would give no finite ratio.
    /// </summary>
    const float SmallestScale = 0.01f, SmallestSide = 0.01f;

    [Stored("ScaleMode")]
    CanvasScaleMode scaleMode;

    [Stored("ReferencePixelsPerUnit")]
    float referencePixelsPerUnit = 100;

    [Stored("ScaleFactor")]
    float scaleFactor = 1;

    [Stored("ReferenceResolution")]
    Vector2 referenceResolution = new(800, 600);

    [Stored("MatchMode")]
    ScreenMatchMode matchMode;

    [Stored("MatchWidthOrHeight")]
    float matchWidthOrHeight;

    [Stored("PhysicalUnit")]
    PhysicalUnit physicalUnit = PhysicalUnit.Points;

    [Stored("FallbackDpi")]
    float fallbackDpi = 96;

    [Stored("DefaultSpriteDpi")]
    float defaultSpriteDpi = 96;

    [Stored("DynamicPixelsPerUnit")]
    float dynamicPixelsPerUnit = 1;

    public CanvasScaleMode ScaleMode
    {
        get => scaleMode;
        set => Store(ref scaleMode, value);
    }

    public float ReferencePixelsPerUnit
    {
        get => referencePixelsPerUnit;
        set => Store(ref referencePixelsPerUnit, value);
    }

    /// <summary>In constant pixels.</summary>
    public float ScaleFactor
    {
        get => scaleFactor;
        set => Store(ref scaleFactor, Math.Max(value, SmallestScale));
    }

    public Vector2 ReferenceResolution
    {
        get => referenceResolution;
        set => Store(ref referenceResolution, Vector2.Max(value, new Vector2(SmallestSide)));
    }

    public ScreenMatchMode MatchMode
    {
        get => matchMode;
        set => Store(ref matchMode, value);
    }

    /// <summary>0 keeps the reference width, 1 its height.</summary>
    public float MatchWidthOrHeight
    {
        get => matchWidthOrHeight;
        set => Store(ref matchWidthOrHeight, value);
    }

    public PhysicalUnit PhysicalUnit
    {
        get => physicalUnit;
        set => Store(ref physicalUnit, value);
    }

    /// <summary>For screens that do not tell their own.</summary>
    public float FallbackDpi
    {
        get => fallbackDpi;
        set => Store(ref fallbackDpi, value);
    }

    public float DefaultSpriteDpi
    {
        get => defaultSpriteDpi;
        set => Store(ref defaultSpriteDpi, Math.Max(value, 1));
    }

    /// <summary>How finely text is drawn on a canvas in the world.</summary>
    public float DynamicPixelsPerUnit
    {
        get => dynamicPixelsPerUnit;
        set => Store(ref dynamicPixelsPerUnit, value);
    }

    /// <summary>
    /// Does nothing on a nested canvas: only the root receives a scale. The screen size matters in
    /// WithScreenSize alone; the other modes leave it unused.
    /// </summary>
    internal void Apply(Vector2 screen)
    {
        if (!IsRunning || OwnRect?.OwnCanvas is not { IsRoot: true } canvas)
            return;
        var pixelsPerUnit = referencePixelsPerUnit;
        float scale;
        if (canvas.RenderMode == CanvasRenderMode.InWorld)
        {
            // In the world there is no screen to fit, so the scale mode is not even looked at.
            scale = dynamicPixelsPerUnit;
        }
        else if (scaleMode == CanvasScaleMode.WithScreenSize)
        {
            scale = ScaleFor(screen / referenceResolution);
        }
        else if (scaleMode == CanvasScaleMode.Physical)
        {
            // With points on a 96 dpi screen the scale is 96 / 72, about 1.33 pixels a unit. With
            // the default 100 pixels per unit and a sprite dpi of 96, pixelsPerUnit becomes 100 *
            // 72 / 96 = 75.
            var unitsPerInch = UnitsPerInch;
            scale = (Screen.Dpi > 0 ? Screen.Dpi : fallbackDpi) / unitsPerInch;
            pixelsPerUnit *= unitsPerInch / defaultSpriteDpi;
        }
        else
        {
            scale = scaleFactor;
        }

        canvas.ScaleFactor = scale;
        canvas.ReferencePixelsPerUnit = pixelsPerUnit;
    }

    protected internal override void OnEnabled()
    {
        if (OwnRect?.OwnCanvas is not { } canvas)
            return;
        canvas.Scaler = this;
        canvas.Place();
    }

    /// <summary>
    /// Puts back 1 and 100, the same values the fields here start with, so the last computed scale
    /// does not stay on the canvas once nothing updates it.
    /// </summary>
    protected internal override void OnDisabled()
    {
        if (OwnRect?.OwnCanvas is not { } canvas)
            return;
        canvas.Scaler = null;
        canvas.ScaleFactor = 1;
        canvas.ReferencePixelsPerUnit = 100;
    }

    private protected override void OnAttached() => RequireRect();

    /// <summary>
    /// How many of the chosen units make an inch. Centimetres, and any value outside the enum, take
    /// the last arm.
    /// </summary>
    float UnitsPerInch => physicalUnit switch
    {
        PhysicalUnit.Millimetres => 25.4f,
        PhysicalUnit.Inches => 1,
        PhysicalUnit.Points => 72,
        PhysicalUnit.Picas => 6,
        _ => 2.54f,
    };

    /// <summary>
    /// Takes screen size over reference size for each axis. A 1600 x 600 screen against 800 x 600
    /// gives (2, 1): Expand takes 1, Shrink takes 2, and a match of 0.5 gives about 1.41. Blending
    /// logarithms treats doubling and halving as equal steps: ratios 2 and 0.5 meet at 1 halfway,
    /// where a plain mean would give 1.25.
    /// </summary>
    float ScaleFor(Vector2 ratio) => matchMode switch
    {
        ScreenMatchMode.Expand => Math.Min(ratio.X, ratio.Y),
        ScreenMatchMode.Shrink => Math.Max(ratio.X, ratio.Y),
        _ => MathF.Pow(2, float.Lerp(MathF.Log2(ratio.X), MathF.Log2(ratio.Y), matchWidthOrHeight)),
    };

    /// <summary>
    /// Setters limit their value before it gets here, so the comparison sees what would really be
    /// stored. While the component is not running only the field changes; OnEnabled places the
    /// canvas later.
    /// </summary>
    void Store<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (IsRunning)
            OwnRect?.OwnCanvas?.Place();
    }
}
