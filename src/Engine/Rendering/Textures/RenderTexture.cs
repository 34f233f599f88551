namespace Kelmo.Engine;

/// <summary>
/// A picture that cameras and passes draw into and shaders read. Sides in pixels. What nobody drew yet reads as clear.
/// </summary>
public partial class RenderTexture : Texture
{
    RenderTextureDescriptor descriptor;
    RenderFormat? formatCode;
    GpuHandle? depth;
    ClearParts unwritten;
    bool isOld = true;
    bool needsMips;

    public RenderTexture(RenderTextureDescriptor descriptor)
    {
        CheckSize(descriptor.Width, descriptor.Height);
        this.descriptor = Squared(descriptor);
        WrapMode = TextureWrapMode.Clamp;
    }

    /// <summary>The same description, without the pixels.</summary>
    public RenderTexture(RenderTexture source) : this(source.descriptor)
    {
    }

    public RenderTexture(int width, int height, int depthBits) : this(width, height, depthBits, GraphicsFormat.Rgba8)
    {
    }

    public RenderTexture(int width, int height, int depthBits, GraphicsFormat format)
        : this(new RenderTextureDescriptor { Width = width, Height = height, DepthBits = depthBits, Format = format })
    {
    }

    public RenderTexture(int width, int height, int depthBits, RenderFormat format)
        : this(width, height, depthBits, Formats.Of(format)) => formatCode = format;

    public RenderTexture(int width, int height, int depthBits, RenderFormat format, ColourSpace colourSpace)
        : this(width, height, depthBits, format) => IsSrgb = colourSpace == ColourSpace.Gamma;

    /// <summary>The target that is drawn into and read from when nobody names one; none is what the camera draws into.</summary>
    public static RenderTexture? Active
    {
        get => Runtime.Current.Rendering.Active;
        set => Runtime.Current.Rendering.Active = value;
    }

    public override int Width
    {
        get => descriptor.Width;
        set => Descriptor = descriptor with { Width = value };
    }

    public override int Height
    {
        get => descriptor.Height;
        set => Descriptor = descriptor with { Height = value };
    }

    public override TextureDimension Dimension
    {
        get => descriptor.Dimension;
        set => Descriptor = descriptor with { Dimension = value };
    }

    public bool UseMips
    {
        get => descriptor.UseMips;
        set => Descriptor = descriptor with { UseMips = value };
    }

    public RenderFormat Format
    {
        get => formatCode ?? Formats.Drawable(descriptor.Format);
        set
        {
            Descriptor = descriptor with { Format = Formats.Of(value) };
            formatCode = value;
        }
    }

    /// <summary>Makes the smaller levels after every drawing.</summary>
    public bool AutoMips { get; set; } = true;

    public int VolumeDepth { get; set; } = 1;

    public bool BindMultisampled { get; set; }

    public bool RandomWrite { get; set; }

    public bool DynamicScale { get; set; }

    public int Memoryless { get; set; }

    public int VrUsage { get; set; }

    /// <summary>Follows from the sides; writing it changes nothing.</summary>
    public bool IsPowerOfTwo
    {
        get => int.IsPow2(Width) && int.IsPow2(Height);
        set { }
    }

    public int Depth
    {
        get => descriptor.DepthBits;
        set => Descriptor = descriptor with { DepthBits = value };
    }

    public RenderTextureDescriptor Descriptor
    {
        get => descriptor;
        set
        {
            CheckSize(value.Width, value.Height);
            value = Squared(value);
            if (descriptor == value)
                return;
            if (descriptor.Width != value.Width || descriptor.Height != value.Height)
                SizeChanges++;
            descriptor = value;
            formatCode = null;
            Release();
        }
    }

    public bool IsSrgb { get; }

    public RenderBuffer ColourBuffer => new(this);

    public RenderBuffer DepthBuffer => new(this);

    internal bool HasColour => descriptor.Format != GraphicsFormat.Depth;

    internal bool HasDepth => !HasColour || descriptor.DepthBits > 0;

    /// <summary>Taken from the pool and not handed back.</summary>
    internal bool IsBorrowed { get; set; }

    /// <summary>Drawings and clearings since the texture was made.</summary>
    internal long DrawCount { get; private set; }

    internal PixelArea Area => new(0, 0, Width, Height);

    private protected override bool HasMips => UseMips && HasColour;

    public void Discard() => Discard(true, true);

    /// <summary>The pixels are not needed any more: they read as clear until something is drawn.</summary>
    public void Discard(bool colour, bool depthToo)
    {
        if (colour && HasColour)
            unwritten |= ClearParts.Colour;
        if (depthToo && HasDepth)
            unwritten |= DepthParts;
    }

    /// <summary>The depth half has a handle of its own, which no texture can show.</summary>
    public nint NativeDepthHandle() => -InstanceId();

    /// <summary>Has no effect: pixels always stay until they are discarded.</summary>
    public void MarkRestoreExpected()
    {
    }

    public void SetGlobalProperty(string name) => Shader.SetGlobalTexture(name, this);

    /// <summary>Takes the graphics memory now instead of at the first drawing.</summary>
    public bool Create()
    {
        if (GraphicsDevice.Current is not { } device)
            return false;
        Ready(device);
        return true;
    }

    public void Release()
    {
        Free();
        depth?.Dispose();
        depth = null;
        ReleaseSamples();
        isOld = true;
    }

    public bool IsCreated() => !isOld;

    public void GenerateMips() => needsMips = HasMips;

    /// <summary>Unrolls a cube: the target's width goes once around, its middle looks forward.</summary>
    public void ToEquirectangular(RenderTexture target, Eye eye = Eye.Mono)
    {
        if (!IsCube)
            throw new InvalidOperationException($"{Name} is no cube");
        var material = new Material(Runtime.Current.Rendering.Shaders.Own("Unrolled"));
        material.SetTexture("_Around", this);
        Graphics.Blit(null, target, material, 0);
    }

    public static bool SupportsStencil(RenderTexture texture) => texture.HasDepth;

    public static void ReleaseTemporary(RenderTexture texture) => Runtime.Current.Rendering.Temporaries.Return(texture);

    public static RenderTexture GetTemporary(RenderTextureDescriptor descriptor) =>
        Runtime.Current.Rendering.Temporaries.Take(descriptor);

    public static RenderTexture GetTemporary(
        int width, int height, int depthBits = 0, RenderFormat format = RenderFormat.Default,
        ColourSpace colourSpace = ColourSpace.Default, int samples = 1, int memoryless = 0, int vrUsage = 0,
        bool dynamicScale = false) =>
        GetTemporary(new RenderTextureDescriptor
        {
            Width = width,
            Height = height,
            DepthBits = depthBits,
            Format = Formats.Of(format),
            Samples = samples,
        });

    /// <summary>The halves in graphics memory that the next drawing uses.</summary>
    /// <param name="covered">What that drawing writes whole.</param>
    /// <param name="intoSamples">After <see cref="TakeSamples"/> has found several.</param>
    /// <param name="old">What must be cleared before it.</param>
    internal (GpuHandle? Colour, GpuHandle? Depth) Attach(
        GraphicsDevice device, ClearParts used, ClearParts covered, bool intoSamples, out ClearParts old)
    {
        var own = Handle(device);
        Allocate(device, own);
        // One drawing covers one face of a cube; the others must not stay undefined.
        if (IsCube)
            ClearUnwritten(device, own);
        old = unwritten & used & ~covered;
        CatchUp(device, own, used & ~covered & ~unwritten, intoSamples);
        Renew(used, intoSamples);
        unwritten &= ~used;
        needsMips |= HasMips && AutoMips;
        DrawCount++;
        var (main, other) = intoSamples ? (samples, depthSamples) : (own, depth);
        return HasColour ? (main, other) : (null, main);
    }

    private protected override void Upload(GraphicsDevice device, GpuHandle target)
    {
        Allocate(device, target);
        ClearUnwritten(device, target);
        MixSamples(device, target);
        if (!needsMips)
            return;
        needsMips = false;
        device.GenerateMips(target, IsCube);
    }

    private protected override void OnEnd() => Release();

    /// <summary>All sides of a cube follow the one that changed.</summary>
    RenderTextureDescriptor Squared(RenderTextureDescriptor wanted)
    {
        if (wanted.Dimension != TextureDimension.Cube)
            return wanted;
        var side = wanted.Width != descriptor.Width ? wanted.Width : wanted.Height;
        return wanted with { Width = side, Height = side };
    }

    void ClearUnwritten(GraphicsDevice device, GpuHandle own)
    {
        if (unwritten == ClearParts.None)
            return;
        device.ClearTexture(HasColour ? own : null, IsCube, HasColour ? depth : own, Area, unwritten);
        Renew(unwritten, inSamples: false);
        unwritten = ClearParts.None;
        needsMips = HasMips;
    }

    void Allocate(GraphicsDevice device, GpuHandle own)
    {
        var size = (long)Width * Height * Formats.BytesPerPixel(descriptor.Format) * (IsCube ? 6 : 1);
        var depthSize = HasColour && HasDepth ? (long)Width * Height * 4 : 0;
        if (!isOld && !FindsRoom(device, size + depthSize))
            return;
        isOld = false;

        // A texture that lacks levels reads as black, also when nobody wants them made anew.
        needsMips = HasMips;
        var fits = HasRoom(device, own, size + depthSize);
        var (width, height) = fits ? (Width, Height) : (1, 1);
        for (var face = IsCube ? 0 : -1; face < (IsCube ? 6 : 0); face++)
            device.SetPixels(own, face, 0, width, height, descriptor.Format, []);
        own.Size = fits ? size : 0;
        if (depthSize > 0)
        {
            depth ??= device.CreateTexture();
            device.SetPixels(depth, -1, 0, width, height, GraphicsFormat.Depth, []);
            device.SetSampling(depth, isCube: false, new Sampling(FilterMode.Point, WrapMode, WrapMode, false, 1, 0));
            depth.Size = fits ? depthSize : 0;
        }

        Discard();
    }
}
