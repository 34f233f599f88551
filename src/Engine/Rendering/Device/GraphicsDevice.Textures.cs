/*
 * Creates textures, gives them size and pixels, and sets how shaders read them. Changes go through
 * Edit, which binds the texture to a unit kept for that, so the units a draw reads from stay as
 * they are. boundTextures and activeUnit mirror what OpenGL has bound, and BindTexture and
 * Activate skip calls that would change nothing; a binding made past them must not upset that
 * record. A texture needs its size from SetPixels or TakeStorage before SetRows can fill it.
 * FreeReleased calls ForgetTexture before it deletes a texture, so that neither units nor
 * framebuffers remember a dead id.
 */
using Silk.NET.OpenGL;
using GlWrap = Silk.NET.OpenGL.TextureWrapMode;

namespace Kelmo.Engine;

internal sealed unsafe partial class GraphicsDevice
{
    /// <summary>Texture units of one draw that a shader's own textures may take.</summary>
    public const int TextureUnits = 16;

    const int ObjectsUnit = TextureUnits;
    /// <summary>
    /// Unit 17, behind the shaders' own 0 to 15, so an upload between two draws does not displace
    /// their textures.
    /// </summary>
    const int EditUnit = TextureUnits + 1;
    const int ShadowsUnit = TextureUnits + 2;

    /// <summary>
    /// The id last bound to each of the 19 units, 0 for none, which is also how a new context
    /// starts.
    /// </summary>
    readonly uint[] boundTextures = new uint[ShadowsUnit + 1];
    int activeUnit;

    /// <summary>Textures that hold graphics memory.</summary>
    public int TextureCount { get; private set; }

    public GpuHandle CreateTexture()
    {
        // Counts until ForgetTexture runs, so a released texture is still included while it waits
        // in the queue.
        TextureCount++;
        return new GpuHandle(this, GpuKind.Texture, gl.GenTexture());
    }

    /// <summary>For drawing alone: shaders read a texture that the samples are copied to.</summary>
    public GpuHandle CreateSamples(int width, int height, GraphicsFormat format, int count)
    {
        var texture = CreateTexture();
        Activate(EditUnit);
        // Bound without a note in boundTextures: the multisample binding is separate from the flat
        // and cube ones, so the noted id still holds.
        gl.BindTexture(TextureTarget.Texture2DMultisample, texture.Id);
        // The final true fixes the sample places for all pixels. Colour and depth samples must
        // agree on this to share a framebuffer.
        gl.TexImage2DMultisample(
            TextureTarget.Texture2DMultisample, (uint)count, Layout(format).Inside, (uint)width, (uint)height, true);
        return texture;
    }

    /// <summary>Gives a texture its size and its pixels; without pixels they are undefined.</summary>
    /// <param name="face">0 to 5 of a cube map, -1 for a flat texture.</param>
    public void SetPixels(
        GpuHandle texture, int face, int level, int width, int height, GraphicsFormat format, ReadOnlySpan<byte> pixels)
    {
        var (inside, layout, type) = Layout(format);
        Edit(texture, face >= 0);
        // An empty span pins as a null pointer, with which TexImage2D only reserves the memory.
        fixed (byte* data = pixels)
            gl.TexImage2D(Face(face), level, (int)inside, (uint)width, (uint)height, 0, layout, type, data);
        // The swizzle belongs to the whole texture, not to a level, so setting it with level 0 is
        // enough.
        if (format == GraphicsFormat.Alpha8 && level == 0)
            ShowAsAlpha(Target(face >= 0));
    }

    /// <summary>Gives a flat texture its size for good, with undefined pixels: <see cref="SetRows"/> fills them.</summary>
    public void TakeStorage(GpuHandle texture, int levels, int width, int height, GraphicsFormat format)
    {
        // TexStorage2D takes all levels at once and makes the size immutable; a later SetPixels on
        // such a texture would be refused.
        if (takesWholeTextures)
        {
            Edit(texture, isCube: false);
            gl.TexStorage2D(
                TextureTarget.Texture2D, (uint)levels, (SizedInternalFormat)Layout(format).Inside, (uint)width, (uint)height);
            return;
        }

        // Each side halves but stays at least 1: 8 by 2 gives 8 by 2, 4 by 1, 2 by 1 and 1 by 1.
        for (var level = 0; level < levels; level++)
            SetPixels(texture, -1, level, Math.Max(width >> level, 1), Math.Max(height >> level, 1), format, []);
    }

    /// <summary>Fills some rows of a flat texture that has its size already.</summary>
    public void SetRows(
        GpuHandle texture, int level, int first, int width, int count, GraphicsFormat format, ReadOnlySpan<byte> pixels)
    {
        var (_, layout, type) = Layout(format);
        Edit(texture, isCube: false);
        // OpenGL gets a pointer without a length, so the span must hold all rows, without gaps:
        // two rows of three Rgb8 pixels are 18 bytes.
        fixed (byte* data = pixels)
            gl.TexSubImage2D(TextureTarget.Texture2D, level, 0, first, (uint)width, (uint)count, layout, type, data);
    }

    public void SetSampling(GpuHandle texture, bool isCube, in Sampling sampling)
    {
        Edit(texture, isCube);
        var target = Target(isCube);
        var isSharp = sampling.Filter == FilterMode.Point;
        // Only shrinking chooses between levels. Trilinear blends two of them; the others take the
        // nearest one.
        var between = (sampling.HasMips, sampling.Filter) switch
        {
            (false, FilterMode.Point) => TextureMinFilter.Nearest,
            (false, _) => TextureMinFilter.Linear,
            (true, FilterMode.Point) => TextureMinFilter.NearestMipmapNearest,
            (true, FilterMode.Trilinear) => TextureMinFilter.LinearMipmapLinear,
            _ => TextureMinFilter.LinearMipmapNearest,
        };
        gl.TexParameter(target, TextureParameterName.TextureMinFilter, (int)between);
        gl.TexParameter(
            target, TextureParameterName.TextureMagFilter, (int)(isSharp ? TextureMagFilter.Nearest : TextureMagFilter.Linear));
        gl.TexParameter(target, TextureParameterName.TextureWrapS, (int)Wrap(sampling.WrapU));
        gl.TexParameter(target, TextureParameterName.TextureWrapT, (int)Wrap(sampling.WrapV));
        // Without mips only level 0 counts, else the texture would be incomplete for lack of the
        // smaller levels. 1000 is OpenGL's own default.
        gl.TexParameter(target, TextureParameterName.TextureMaxLevel, sampling.HasMips ? 1000 : 0);
        gl.TexParameter(target, TextureParameterName.TextureLodBias, sampling.MipBias);
        // Where MaxAnisotropy is 0 the parameter may be unknown to the driver, and Clamp would
        // throw as its bounds would be reversed.
        if (MaxAnisotropy > 1)
            gl.TexParameter(
                target, TextureParameterName.TextureMaxAnisotropy, Math.Clamp(sampling.Anisotropy, 1, MaxAnisotropy));
    }

    public void GenerateMips(GpuHandle texture, bool isCube)
    {
        Edit(texture, isCube);
        var target = Target(isCube);
        if (!DrawsInMemory)
        {
            // Fills levels up to the max level, so a texture that SetSampling last left without
            // mips gets none.
            gl.GenerateMipmap(target);
            return;
        }

        // The software rasteriser draws each level in a pass of its own, which has to be kept, too.
        gl.GetTexLevelParameter(Face(isCube ? 0 : -1), 0, GetTextureParameter.TextureWidth, out int width);
        gl.GetTexLevelParameter(Face(isCube ? 0 : -1), 0, GetTextureParameter.TextureHeight, out int height);
        // One round for each level below the first: 8 by 2 runs for levels 0, 1 and 2 and fills 1
        // to 3.
        for (var level = 0; Math.Max(width, height) >> level > 1; level++)
        {
            // With base and max level one apart, GenerateMipmap makes just level + 1 out of level,
            // which is one pass for KeepPass to fence.
            gl.TexParameter(target, TextureParameterName.TextureBaseLevel, level);
            gl.TexParameter(target, TextureParameterName.TextureMaxLevel, level + 1);
            gl.GenerateMipmap(target);
            KeepPass();
        }

        // Otherwise shaders would see only the last two levels.
        gl.TexParameter(target, TextureParameterName.TextureBaseLevel, 0);
        gl.TexParameter(target, TextureParameterName.TextureMaxLevel, 1000);
    }

    /// <summary>Depths of what the sun sees. Shaders read from them how much of it reaches a place.</summary>
    public void BindShadows(GpuHandle depths) => BindTexture(ShadowsUnit, depths.Id, isCube: false);

    public void BindTexture(int unit, GpuHandle texture, bool isCube) => BindTexture(unit, texture.Id, isCube);

    /// <summary>One unit compares depths, however its textures are read elsewhere.</summary>
    void PrepareShadows()
    {
        var sampler = gl.GenSampler();
        // A sampler object overrides the texture's own parameters on its unit. A read gives 1
        // where the reference depth is at most the stored one, and Linear lets neighbouring
        // results blend.
        gl.SamplerParameter(sampler, SamplerParameterI.CompareMode, (int)TextureCompareMode.CompareRefToTexture);
        gl.SamplerParameter(sampler, SamplerParameterI.CompareFunc, (int)DepthFunction.Lequal);
        gl.SamplerParameter(sampler, SamplerParameterI.MinFilter, (int)TextureMinFilter.Linear);
        gl.SamplerParameter(sampler, SamplerParameterI.MagFilter, (int)TextureMagFilter.Linear);
        gl.SamplerParameter(sampler, SamplerParameterI.WrapS, (int)GlWrap.ClampToEdge);
        gl.SamplerParameter(sampler, SamplerParameterI.WrapT, (int)GlWrap.ClampToEdge);
        // Takes the plain unit number and does not depend on the active unit.
        gl.BindSampler(ShadowsUnit, sampler);
    }

    /// <summary>
    /// For binding and parameters, which concern a cube as a whole; Face names the single image for
    /// uploads and attachments.
    /// </summary>
    static TextureTarget Target(bool isCube) => isCube ? TextureTarget.TextureCubeMap : TextureTarget.Texture2D;

    /// <summary>
    /// ManySamples is negative too, so its case stands before the flat one. Cube faces follow each
    /// other in OpenGL's numbering: 3 is negative Y.
    /// </summary>
    static TextureTarget Face(int face) => face switch
    {
        ManySamples => TextureTarget.Texture2DMultisample,
        < 0 => TextureTarget.Texture2D,
        _ => TextureTarget.TextureCubeMapPositiveX + face,
    };

    static GlWrap Wrap(TextureWrapMode mode) => mode switch
    {
        TextureWrapMode.Clamp => GlWrap.ClampToEdge,
        TextureWrapMode.Mirror => GlWrap.MirroredRepeat,
        _ => GlWrap.Repeat,
    };

    /// <summary>
    /// Inside is how the device stores pixels; Layout and Type describe the caller's bytes. These
    /// can differ in size: R11G11B10Float takes 4 bytes a pixel there, but 12 here as three floats.
    /// Unlisted formats count as Rgba8.
    /// </summary>
    static (InternalFormat Inside, PixelFormat Layout, PixelType Type) Layout(GraphicsFormat format) => format switch
    {
        GraphicsFormat.Rgb8 => (InternalFormat.Rgb8, PixelFormat.Rgb, PixelType.UnsignedByte),
        GraphicsFormat.Rgb565 => (InternalFormat.Rgb565, PixelFormat.Rgb, PixelType.UnsignedShort565),
        GraphicsFormat.R8 or GraphicsFormat.Alpha8 => (InternalFormat.R8, PixelFormat.Red, PixelType.UnsignedByte),
        GraphicsFormat.RgbaHalf => (InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat),
        GraphicsFormat.RgbaFloat => (InternalFormat.Rgba32f, PixelFormat.Rgba, PixelType.Float),
        GraphicsFormat.RFloat => (InternalFormat.R32f, PixelFormat.Red, PixelType.Float),
        GraphicsFormat.R11G11B10Float => (InternalFormat.R11fG11fB10f, PixelFormat.Rgb, PixelType.Float),
        GraphicsFormat.Depth => (InternalFormat.Depth24Stencil8, PixelFormat.DepthStencil, PixelType.UnsignedInt248),
        _ => (InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte),
    };

    /// <summary>Shaders see white, with the one channel that there is as its alpha.</summary>
    void ShowAsAlpha(TextureTarget target)
    {
        // Works on the texture bound to the active unit, so Edit comes first. A stored 0.25 reads
        // as 1, 1, 1, 0.25.
        gl.TexParameter(target, TextureParameterName.TextureSwizzleR, (int)GLEnum.One);
        gl.TexParameter(target, TextureParameterName.TextureSwizzleG, (int)GLEnum.One);
        gl.TexParameter(target, TextureParameterName.TextureSwizzleB, (int)GLEnum.One);
        gl.TexParameter(target, TextureParameterName.TextureSwizzleA, (int)GLEnum.Red);
    }

    /// <summary>Changes go to the texture of the active unit, which a bound texture alone does not make active.</summary>
    void Edit(GpuHandle texture, bool isCube)
    {
        BindTexture(EditUnit, texture.Id, isCube);
        Activate(EditUnit);
    }

    void BindTexture(int unit, uint texture, bool isCube)
    {
        // The id alone is enough to compare, since a texture stays flat or cube from its first
        // binding. Returning here leaves the active unit unchanged.
        if (boundTextures[unit] == texture)
            return;
        boundTextures[unit] = texture;
        Activate(unit);
        gl.BindTexture(Target(isCube), texture);
    }

    void Activate(int unit)
    {
        if (activeUnit == unit)
            return;
        activeUnit = unit;
        gl.ActiveTexture(TextureUnit.Texture0 + unit);
    }

    /// <summary>
    /// OpenGL unbinds a deleted texture and may hand out its id again. Were the id still noted,
    /// BindTexture would take the new texture for bound and skip it.
    /// </summary>
    void ForgetTexture(uint id)
    {
        TextureCount--;
        for (var unit = 0; unit < boundTextures.Length; unit++)
            if (boundTextures[unit] == id)
                boundTextures[unit] = 0;
        ForgetTarget(id);
    }
}
