using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Draws the world as seen along the forward axis of its object. Angles in degrees, distances in metres.</summary>
public sealed partial class Camera : SwitchableComponent
{
    const string MainTag = "MainCamera";

    float[] layerCullDistances = new float[Layers.Count];
    RenderTexture? targetTexture;
    DrawTarget? buffers;

    /// <summary>Runs before any camera looks for what it sees.</summary>
    public static Action<Camera>? BeforeCull
    {
        get => Rendering.BeforeCull;
        set => Rendering.BeforeCull = value;
    }

    public static Action<Camera>? BeforeRender
    {
        get => Rendering.BeforeRender;
        set => Rendering.BeforeRender = value;
    }

    public static Action<Camera>? AfterRender
    {
        get => Rendering.AfterRender;
        set => Rendering.AfterRender = value;
    }

    /// <summary>The oldest switched-on camera whose object is tagged "MainCamera".</summary>
    public static Camera? Main
    {
        get
        {
            // Asked for many times a frame: an enumerator would be garbage.
            var cameras = Rendering.Cameras;
            for (var i = 0; i < cameras.Count; i++)
                if (cameras[i].Tag == MainTag)
                    return cameras[i];
            return null;
        }
    }

    /// <summary>The camera that is being drawn, else the one that was made current.</summary>
    public static Camera? Current => Rendering.Current?.Camera ?? Rendering.Chosen;

    public static int EnabledCount => Rendering.Cameras.Count;

    public static Camera[] AllEnabled => [.. Rendering.Cameras];

    [Stored]
    public float NearClip { get; set; } = 0.3f;

    [Stored]
    public float FarClip { get; set; } = 1000;

    [Stored]
    public int RenderingPath { get; set; }

    /// <summary>The only one there is, whatever was asked for.</summary>
    public int ActualRenderingPath => 1;

    [Stored]
    public bool AllowHdr { get; set; } = true;

    [Stored]
    public bool AllowMultisample { get; set; } = true;

    [Stored]
    public bool AllowDynamicResolution { get; set; }

    public bool ForceIntermediateTexture { get; set; }

    /// <summary>Half the height of what an orthographic camera sees.</summary>
    [Stored]
    public float OrthographicSize { get; set; } = 5;

    [Stored]
    public bool Orthographic { get; set; }

    public int OpaqueSort { get; set; }

    public int TransparencySort { get; set; }

    public Vector3 TransparencySortAxis { get; set; } = Vector3.UnitZ;

    /// <summary>Cameras are drawn from the lowest to the highest; of equals, the older one first.</summary>
    [Stored]
    public float Depth { get; set; }

    /// <summary>One bit for each layer.</summary>
    [Stored]
    public int CullingMask { get; set; } = -1;

    [Stored]
    public int EventMask { get; set; } = -1;

    public bool SphericalLayerCull { get; set; }

    public int Kind { get; set; }

    /// <summary>For each of the 32 layers, how far it is seen; 0 stands for the far plane.</summary>
    public float[] LayerCullDistances
    {
        get => [.. layerCullDistances];
        set => layerCullDistances = value.Length == Layers.Count
            ? [.. value]
            : throw new ArgumentException($"there are {Layers.Count} layers, not {value.Length}", nameof(value));
    }

    [Stored]
    public bool OcclusionCulling { get; set; } = true;

    [Stored]
    public Colour BackgroundColour { get; set; } = new(0.19f, 0.3f, 0.47f, 0);

    [Stored]
    public ClearMode ClearMode { get; set; }

    public int DepthTextureMode { get; set; }

    public bool ClearStencilAfterLighting { get; set; }

    /// <summary>Part of the target that the camera fills; its sides run from 0 to 1 from the bottom left.</summary>
    [Stored]
    public Rect ViewportRect { get; set; } = new(0, 0, 1, 1);

    public Rect PixelRect
    {
        get
        {
            var area = Output.Part(ViewportRect);
            return new Rect(area.X, area.Y, area.Width, area.Height);
        }
        set
        {
            var (width, height) = (Output.Main.Width, Output.Main.Height);
            ViewportRect = new Rect(value.X / width, value.Y / height, value.Width / width, value.Height / height);
        }
    }

    [Stored]
    public RenderTexture? TargetTexture
    {
        get => targetTexture.OrNull();
        set => (targetTexture, buffers) = (value, null);
    }

    public int TargetDisplay { get; set; }

    public SceneHandle Scene { get; set; }

    public int PixelWidth => (int)PixelRect.Width;

    public int PixelHeight => (int)PixelRect.Height;

    public int ScaledPixelWidth => PixelWidth;

    public int ScaledPixelHeight => PixelHeight;

    /// <summary>What the camera draws into just now; none is the screen.</summary>
    public RenderTexture? ActiveTexture => TargetTexture;

    /// <summary>Where the camera was told to draw; none leaves it to whoever draws it.</summary>
    internal DrawTarget? Target
    {
        get
        {
            if (targetTexture != null)
                return new DrawTarget(targetTexture);
            return buffers is { } pair && (pair.Colour ?? pair.Depth) != null ? pair : null;
        }
    }

    static RenderSystem Rendering => Runtime.Current.Rendering;

    DrawTarget Output => Target ?? new DrawTarget(Rendering.Screen);

    /// <summary>Colour and depth may belong to different textures.</summary>
    public void SetTargetBuffers(RenderBuffer[] colours, RenderBuffer depth) =>
        SetTargetBuffers(colours.Length > 0 ? colours[0] : default, depth);

    public void SetTargetBuffers(RenderBuffer colour, RenderBuffer depth)
    {
        targetTexture = null;
        buffers = colour.Owner == null && depth.Owner == null ? null : new DrawTarget(colour.Owner, depth.Owner);
    }

    /// <summary>What is drawn at once, outside of any camera's drawing, is seen from this one.</summary>
    public static void MakeCurrent(Camera? camera) => Rendering.Chosen = camera;

    /// <summary>Fills as many places as the array has.</summary>
    public static int FillEnabled(Camera[] into)
    {
        var count = Math.Min(into.Length, EnabledCount);
        for (var i = 0; i < count; i++)
            into[i] = Rendering.Cameras[i];
        return count;
    }

    private protected override void OnActivated() => Rendering.Add(this);

    private protected override void OnDeactivated() => Rendering.Remove(this);
}
