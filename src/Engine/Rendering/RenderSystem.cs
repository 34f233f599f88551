namespace Kelmo.Engine;

/// <summary>All that is drawn: what cameras see, shared values, and the order in which a frame is drawn.</summary>
internal sealed partial class RenderSystem
{
    readonly HashSet<string> reported = [];
    Material? brokenMaterial;
    DefaultTextures? textures;

    /// <summary>Throws while there is none: look at <see cref="GraphicsDevice.Current"/> first.</summary>
    public GraphicsDevice Device =>
        GraphicsDevice.Current ?? throw new InvalidOperationException("there is nothing to draw with");

    public RenderScene Scene { get; } = new();

    /// <summary>Values for every shader that reads a name without listing it.</summary>
    public PropertyValues Globals { get; } = new();

    public Keywords Keywords { get; } = new();

    public ShaderLibrary Shaders { get; } = new();

    public (int Least, int Most) AnisotropyLimits { get; set; } = (1, 16);

    /// <summary>Samples a pixel of the screen, from the next frame on.</summary>
    public int AntiAliasing { get; set; } = 1;

    public DefaultTextures Textures => textures ??= new DefaultTextures();

    public Primitives Primitives { get; } = new();

    public TextureArrivals Arrivals { get; } = new();

    public TemporaryTargets Temporaries { get; } = new();

    /// <summary>Drawn over the screen after all cameras. Their space is the screen in pixels, from the bottom left.</summary>
    public List<IDrawn> Overlays { get; } = [];

    public List<Projector> Projectors { get; } = [];

    public List<TrailRenderer> Trails { get; } = [];

    public SceneLight Light { get; } = new();

    public SunShadows Shadows => field ??= new SunShadows(this);

    public RadixSort Sort { get; } = new();

    public FirstSight FirstSight { get; } = new();

    public Material BrokenMaterial => brokenMaterial ??= new Material(Shaders.Broken).ForAll();

    /// <summary>Swaps front and back faces of everything drawn from now on, for mirrored pictures.</summary>
    public bool InvertsCulling { get; set; }

    public void LogOnce(string text)
    {
        if (reported.Add(text))
            EngineLog.Write(text, LogKind.Error);
    }
}
