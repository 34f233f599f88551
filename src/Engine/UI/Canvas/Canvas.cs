using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// The surface on which rectangles and graphics are drawn. A nested one takes most settings from its root.
/// </summary>
public sealed partial class Canvas : SwitchableComponent
{
    [Stored("RenderMode")]
    CanvasRenderMode renderMode = CanvasRenderMode.InWorld;

    [Stored("ScaleFactor")]
    float scaleFactor = 1;

    [Stored("ReferencePixelsPerUnit")]
    float referencePixelsPerUnit = 100;

    [Stored("PixelPerfect")]
    bool pixelPerfect;

    [Stored("OverridePixelPerfect")]
    bool overridePixelPerfect;

    [Stored("PlaneDistance")]
    float planeDistance = 100;

    [Stored("OverrideSorting")]
    bool overrideSorting;

    [Stored("SortingOrder")]
    int sortingOrder;

    [Stored("SortingLayerName")]
    string sortingLayerName = SortingLayers.Default;

    [Stored("ExtraChannels")]
    CanvasChannels extraChannels;

    [Stored("Camera")]
    Camera? camera;

    public static Material DefaultMaterial() => Runtime.Current.Canvases.Materials.Standard;

    /// <summary>For pictures whose opacity lies in a texture of its own.</summary>
    public static Material DefaultCompressedMaterial() => Runtime.Current.Canvases.Materials.SplitAlpha;

    public static void UpdateAll() => Runtime.Current.Canvases.Update();

    public CanvasRenderMode RenderMode
    {
        get => IsRoot ? renderMode : RootCanvas.renderMode;
        set
        {
            if (renderMode == value)
                return;
            renderMode = value;
            Place();
            MarkBelow(Rect);
        }
    }

    public bool IsRoot => ParentCanvas == null;

    /// <summary>Of the screen, or of the camera's part of it.</summary>
    public Rect PixelRect =>
        RootCanvas.PixelCamera is { } through ? through.PixelRect : new Rect(Vector2.Zero, ScreenSize);

    /// <summary>Pixels a unit, on canvases that follow the screen.</summary>
    public float ScaleFactor
    {
        get => IsRoot ? scaleFactor : RootCanvas.scaleFactor;
        set
        {
            if (scaleFactor == value || !(value > 0 && float.IsFinite(value)))
                return;
            scaleFactor = value;
            Place();
            TellChanged();
        }
    }

    /// <summary>Pixels of a picture that make one unit.</summary>
    public float ReferencePixelsPerUnit
    {
        get => IsRoot ? referencePixelsPerUnit : RootCanvas.referencePixelsPerUnit;
        set
        {
            if (referencePixelsPerUnit == value)
                return;
            referencePixelsPerUnit = value;
            TellChanged();
        }
    }

    public bool OverridePixelPerfect
    {
        get => overridePixelPerfect;
        set
        {
            if (overridePixelPerfect == value)
                return;
            overridePixelPerfect = value;
            TellChanged();
        }
    }

    public bool PixelPerfect
    {
        get => IsRoot || overridePixelPerfect ? pixelPerfect : ParentCanvas!.PixelPerfect;
        set
        {
            if (pixelPerfect == value)
                return;
            pixelPerfect = value;
            TellChanged();
        }
    }

    /// <summary>From the camera to a canvas before it.</summary>
    public float PlaneDistance
    {
        get => planeDistance;
        set
        {
            planeDistance = value;
            Place();
        }
    }

    /// <summary>Place among the root canvases, from back to front.</summary>
    public int RenderOrder
    {
        get
        {
            var root = RootCanvas;
            var order = 0;
            foreach (var other in Runtime.Current.Canvases.Canvases)
                if (other.IsRoot && IsBehind(other, root))
                    order++;
            return order;
        }
    }

    /// <summary>A nested canvas sorts by itself. The setting waits while the canvas is a root.</summary>
    public bool OverrideSorting
    {
        get => overrideSorting;
        set
        {
            if (overrideSorting == value)
                return;
            overrideSorting = value;
            if (IsRoot)
                return;
            MarkOrderChanged();
            ParentCanvas!.MarkOrderChanged();
            TellChanged();
        }
    }

    public int SortingOrder
    {
        get => sortingOrder;
        set => sortingOrder = value;
    }

    public int TargetDisplay { get; set; }

    public int SortingLayerId
    {
        get => SortingLayers.Id(SortingLayerName);
        set => SortingLayerName = SortingLayers.Name(value);
    }

    public int CachedSortingLayer => SortingLayerId;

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

    public string SortingLayerName
    {
        get => Sorter.sortingLayerName;
        set => sortingLayerName = value ?? "";
    }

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

    /// <summary>
    /// The camera before which the canvas stands, or through which the pointer hits a canvas in the world.
    /// </summary>
    public Camera? Camera
    {
        get => IsRoot ? camera.OrNull() : RootCanvas.Camera;
        set
        {
            if (ReferenceEquals(camera, value))
                return;
            camera = value;
            Place();
            MarkBelow(Rect);
        }
    }

    public float SortingGridSize { get; set; } = 0.1f;

    /// <summary>Runs before the canvases are brought up to date.</summary>
    public static event Action WillRender
    {
        add => Runtime.Current.Canvases.WillRender += value;
        remove => Runtime.Current.Canvases.WillRender -= value;
    }
}
