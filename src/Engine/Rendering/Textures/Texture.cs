using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A picture that shaders read. Its copy in graphics memory is made when it is first drawn.</summary>
public abstract partial class Texture : EngineObject
{
    Sampling sampling = new(FilterMode.Bilinear, TextureWrapMode.Repeat, TextureWrapMode.Repeat, false, 1, 0);
    bool isSamplingOld = true;
    bool lacksRoom;
    (int, int) knownLimits;
    GpuHandle? handle;

    private protected Texture()
    {
    }

    public virtual int Width
    {
        get => Size.Width;
        set => throw new NotSupportedException($"the width of a {GetType().Name} is fixed");
    }

    public virtual int Height
    {
        get => Size.Height;
        set => throw new NotSupportedException($"the height of a {GetType().Name} is fixed");
    }

    public virtual TextureDimension Dimension
    {
        get => TextureDimension.Flat;
        set => throw new NotSupportedException($"the dimension of a {GetType().Name} is fixed");
    }

    public TextureWrapMode WrapMode
    {
        get => WrapU;
        set => (WrapU, WrapV, WrapW) = (value, value, value);
    }

    public TextureWrapMode WrapU
    {
        get => sampling.WrapU;
        set => Change(sampling with { WrapU = value });
    }

    public TextureWrapMode WrapV
    {
        get => sampling.WrapV;
        set => Change(sampling with { WrapV = value });
    }

    public TextureWrapMode WrapW { get; set; }

    public FilterMode FilterMode
    {
        get => sampling.Filter;
        set => Change(sampling with { Filter = value });
    }

    public int AnisotropyLevel
    {
        get => sampling.Anisotropy;
        set => Change(sampling with { Anisotropy = value });
    }

    public float MipBias
    {
        get => sampling.MipBias;
        set => Change(sampling with { MipBias = value });
    }

    public virtual bool IsReadable => false;

    public Vector2 TexelSize => new(1f / Width, 1f / Height);

    public uint UpdateCount { get; private set; }

    /// <summary>
    /// 0 never, 1 as each texture says, 2 for all with mips as much as the limits allow: others are screens and data.
    /// </summary>
    public static int AnisotropicFiltering
    {
        get => Quality.AnisotropicMode;
        set => Quality.AnisotropicMode = value;
    }

    /// <summary>Counts changes of any texture's size: shaders may hold an old one.</summary>
    internal static int SizeChanges { get; private protected set; }

    internal bool IsCube => Dimension == TextureDimension.Cube;

    /// <summary>Bytes in graphics memory, 0 until the texture was drawn.</summary>
    internal long MemorySize => handle?.Size ?? 0;

    internal override long HeldBytes => MemorySize;

    private protected (int Width, int Height) Size { get; set; }

    private protected abstract bool HasMips { get; }

    /// <summary>A number that stands for the texture where a function takes a handle.</summary>
    public nint NativeHandle() => InstanceId();

    public void IncrementUpdateCount() => UpdateCount++;

    public static void SetAnisotropicLimits(int forcedMinimum, int globalMaximum)
    {
        var least = Math.Clamp(forcedMinimum, 1, 16);
        Runtime.Current.Rendering.AnisotropyLimits = (least, Math.Clamp(globalMaximum, least, 16));
    }

    /// <summary>The texture in graphics memory, with everything that has changed.</summary>
    internal virtual GpuHandle Ready(GraphicsDevice device)
    {
        if (!IsAlive)
            throw new ObjectDisposedException(Name);
        Upload(device, Handle(device));
        var limits = Runtime.Current.Rendering.AnisotropyLimits;
        limits = AnisotropicFiltering switch { 0 => (1, 1), 2 when HasMips => (limits.Most, limits.Most), _ => limits };
        if (isSamplingOld || knownLimits != limits)
        {
            (isSamplingOld, knownLimits) = (false, limits);
            device.SetSampling(handle!, IsCube, sampling with
            {
                HasMips = HasMips,
                Anisotropy = Math.Clamp(sampling.Anisotropy, limits.Least, limits.Most),
            });
        }

        return handle!;
    }

    /// <summary>What the device draws into just now cannot be read at the same time.</summary>
    internal virtual bool IsTarget(GraphicsDevice device) => handle != null && device.IsTarget(handle);

    private protected GpuHandle Handle(GraphicsDevice device) => handle ??= device.CreateTexture();

    /// <summary>Sends what changed since the last call.</summary>
    private protected abstract void Upload(GraphicsDevice device, GpuHandle target);

    /// <summary>Gives back the graphics memory; the next use takes it anew.</summary>
    private protected void Free()
    {
        handle?.Dispose();
        handle = null;
        isSamplingOld = true;
    }

    /// <summary>
    /// False when the textures of scripts and files have filled the graphics memory: this one has to do with one pixel.
    /// </summary>
    private protected bool HasRoom(GraphicsDevice device, GpuHandle target, long size)
    {
        lacksRoom = !device.HasRoom(size - target.Size);
        if (!lacksRoom)
            return true;
        Runtime.Current.Rendering.LogOnce("Graphics memory is full: new textures stay empty until others are gone");
        target.Size = 0;
        return false;
    }

    /// <summary>Whether it had to do with one pixel, and no longer has to.</summary>
    private protected bool FindsRoom(GraphicsDevice device, long size) => lacksRoom && device.Fits(size);

    private protected void CheckSize(int width, int height)
    {
        var limit = GraphicsDevice.LargestTexture;
        if (width < 1 || height < 1 || width > limit || height > limit)
            throw new ArgumentOutOfRangeException(
                nameof(width), $"{width} x {height}", $"a texture has 1 to {limit} pixels on each side");
    }

    private protected override void OnEnd() => Free();

    void Change(in Sampling wanted)
    {
        if (sampling == wanted)
            return;
        sampling = wanted;
        isSamplingOld = true;
    }
}
