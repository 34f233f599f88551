using System.Numerics;

namespace Kelmo.Engine;

/// <summary>The surface on which rectangles and graphics are drawn. A nested one takes most settings from its root.</summary>
public sealed partial class Canvas : SwitchableComponent
{
    CanvasRenderMode renderMode;
    float scaleFactor = 1;
    float referencePixelsPerUnit = 100;
    bool pixelPerfect;
    float planeDistance = 100;
    bool overrideSorting;
    int sortingOrder;
    CanvasChannels extraChannels;

    /// <summary>Runs before the canvases are brought up to date.</summary>
    public static event Action? WillRender;

    public static void UpdateAll() => Runtime.Current.Canvases.Update();

    public bool IsRoot => ParentCanvas == null;

    public Canvas RootCanvas
    {
        get
        {
            var root = this;
            while (root.ParentCanvas != null)
                root = root.ParentCanvas;
            return root;
        }
    }

    [Stored]
    public CanvasRenderMode RenderMode
    {
        get => IsRoot ? renderMode : RootCanvas.renderMode;
        set
        {
            if (renderMode == value)
                return;
            renderMode = value;
            Place();
            MarkOrderChanged();
        }
    }

    /// <summary>Pixels a unit, on canvases that follow the screen.</summary>
    [Stored]
    public float ScaleFactor
    {
        get => IsRoot ? scaleFactor : RootCanvas.scaleFactor;
        set
        {
            if (scaleFactor == value || !(value > 0))
                return;
            scaleFactor = value;
            Place();
            TellScaleChanged();
        }
    }

    /// <summary>Pixels of a picture that make one unit.</summary>
    [Stored]
    public float ReferencePixelsPerUnit
    {
        get => IsRoot ? referencePixelsPerUnit : RootCanvas.referencePixelsPerUnit;
        set
        {
            if (referencePixelsPerUnit == value)
                return;
            referencePixelsPerUnit = value;
            TellScaleChanged();
        }
    }

    [Stored]
    public bool OverridePixelPerfect { get; set; }

    [Stored]
    public bool PixelPerfect
    {
        get => IsRoot || OverridePixelPerfect ? pixelPerfect : ParentCanvas!.PixelPerfect;
        set
        {
            if (pixelPerfect == value)
                return;
            pixelPerfect = value;
            TellScaleChanged();
        }
    }

    /// <summary>From the camera to a canvas before it.</summary>
    [Stored]
    public float PlaneDistance
    {
        get => planeDistance;
        set
        {
            planeDistance = value;
            Place();
        }
    }

    /// <summary>A nested canvas sorts by itself. The setting waits while the canvas is a root.</summary>
    [Stored]
    public bool OverrideSorting
    {
        get => overrideSorting;
        set
        {
            if (overrideSorting == value)
                return;
            overrideSorting = value;
            MarkOrderChanged();
            ParentCanvas?.MarkOrderChanged();
        }
    }

    [Stored]
    public int SortingOrder
    {
        get => sortingOrder;
        set => sortingOrder = value;
    }

    [Stored]
    public CanvasChannels ExtraChannels
    {
        get => extraChannels;
        set
        {
            if (extraChannels == value)
                return;
            extraChannels = value;
            MarkJoin();
        }
    }

    internal static void RaiseWillRender()
    {
        if (WillRender == null)
            return;
        foreach (var listener in Delegate.EnumerateInvocationList(WillRender))
            Guard.Run(listener, static listener => listener());
    }
}
