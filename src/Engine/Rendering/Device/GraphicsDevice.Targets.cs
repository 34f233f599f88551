using Silk.NET.OpenGL;

namespace Kelmo.Engine;

internal sealed unsafe partial class GraphicsDevice
{
    /// <summary>Stands in the place of a face for textures with several samples a pixel.</summary>
    public const int ManySamples = -2;

    const int KeptPasses = 64;

    readonly record struct TargetKey(uint Colour, int Face, uint Depth);

    readonly Dictionary<GraphicsFormat, int[]> sampleCounts = [];
    readonly Dictionary<TargetKey, uint> framebuffers = [];
    readonly Queue<nint> passes = [];
    TargetKey target;
    PixelArea viewport;
    PixelArea scissor;
    bool hasScissor;

    /// <summary>While this is off, drawing and clearing leave all textures as they are.</summary>
    public bool FillsPixels { get; set; } = true;

    /// <summary>Everything drawn from now on goes into these textures; either may be missing.</summary>
    /// <param name="face">0 to 5 of a cube map, -1 for a flat texture, or <see cref="ManySamples"/>.</param>
    public void SetTarget(GpuHandle? colour, int face, GpuHandle? depth)
    {
        var key = new TargetKey(colour?.Id ?? 0, face, depth?.Id ?? 0);
        if (key == target)
            return;
        target = key;
        BindTarget();
    }

    /// <summary>The pixels that are drawn just now. Depth beside colours is not meant: passes that read it leave it alone.</summary>
    public bool IsTarget(GpuHandle texture) => texture.Id == (target.Colour != 0 ? target.Colour : target.Depth);

    /// <summary>Whether it is one of the two textures that are drawn into just now.</summary>
    public bool IsAttached(GpuHandle texture) => texture.Id == target.Colour || texture.Id == target.Depth;

    /// <summary>
    /// How many samples a pixel gets when so many are wanted: the next higher number that the driver has for this format and
    /// for depths, else its highest; 1 when it has none.
    /// </summary>
    public int SampleCount(GraphicsFormat format, int wanted)
    {
        if (!sampleCounts.TryGetValue(format, out var counts))
            sampleCounts.Add(format, counts = [.. SampleCounts(format).Intersect(SampleCounts(GraphicsFormat.Depth))]);
        var best = 1;
        foreach (var count in counts)
            if (best == 1 || count >= wanted)
                best = count;
        return best;
    }

    public void SetViewport(PixelArea area)
    {
        if (viewport == area)
            return;
        viewport = area;
        gl.Viewport(area.X, area.Y, (uint)area.Width, (uint)area.Height);
    }

    public void Clear(PixelArea area, ClearParts parts, Colour colour)
    {
        SetScissor(area);
        var mask = default(ClearBufferMask);
        if ((parts & ClearParts.Colour) != 0)
        {
            mask |= ClearBufferMask.ColorBufferBit;
            SetColourMask(ColourMask.All);
            gl.ClearColor(colour.R, colour.G, colour.B, colour.A);
        }

        if ((parts & ClearParts.Depth) != 0)
        {
            mask |= ClearBufferMask.DepthBufferBit;
            SetDepthWrite(true);
        }

        if ((parts & ClearParts.Stencil) != 0)
        {
            mask |= ClearBufferMask.StencilBufferBit;
            SetStencilWriteMask(255);
        }

        if (FillsPixels)
            gl.Clear(mask);
        SetScissor(null);
    }

    /// <summary>Makes textures black and far away without changing the present target.</summary>
    /// <param name="isCube">All six faces.</param>
    public void ClearTexture(GpuHandle? colour, bool isCube, GpuHandle? depth, PixelArea area, ClearParts parts)
    {
        var present = target;
        for (var face = isCube ? 0 : -1; face < (isCube ? 6 : 0); face++)
        {
            SetTarget(colour, face, depth);
            Clear(area, parts, default);
        }

        target = present;
        BindTarget();
    }

    /// <summary>Copies colour between two textures, stretched to fit.</summary>
    public void CopyColour(
        GpuHandle from, int fromFace, PixelArea source, GpuHandle to, int toFace, PixelArea destination, bool isSmooth) =>
        Copy(new TargetKey(from.Id, fromFace, 0), source, new TargetKey(to.Id, toFace, 0), destination, isSmooth);

    public void CopyToWindow(GpuHandle from, PixelArea source, int width, int height) =>
        Copy(new TargetKey(from.Id, -1, 0), source, default, new PixelArea(0, 0, width, height), isSmooth: true);

    /// <summary>Copies between a texture and its samples. There, a pixel gets the mean of its colours, or one of its depths.</summary>
    public void CopySamples(GpuHandle pixels, GpuHandle samples, bool intoSamples, PixelArea area, bool isDepth)
    {
        var ordinary = isDepth ? new TargetKey(0, -1, pixels.Id) : new TargetKey(pixels.Id, -1, 0);
        var many = isDepth ? new TargetKey(0, ManySamples, samples.Id) : new TargetKey(samples.Id, ManySamples, 0);
        var (from, to) = intoSamples ? (ordinary, many) : (many, ordinary);
        Copy(from, area, to, area, isSmooth: false, isDepth
            ? ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit
            : ClearBufferMask.ColorBufferBit);
    }

    /// <summary>Reads from the present target. Rows come from the bottom up.</summary>
    public void ReadPixels(PixelArea area, GraphicsFormat format, Span<byte> pixels)
    {
        var (_, layout, type) = Layout(format);
        fixed (byte* data = pixels)
            gl.ReadPixels(area.X, area.Y, (uint)area.Width, (uint)area.Height, layout, type, data);
    }

    /// <summary>The highest first.</summary>
    int[] SampleCounts(GraphicsFormat format)
    {
        if (!gl.IsExtensionPresent("GL_ARB_internalformat_query"))
            return [];
        var (inside, _, _) = Layout(format);
        int length;
        gl.GetInternalformat(
            TextureTarget.Texture2DMultisample, inside, InternalFormatPName.NumSampleCounts, 1, &length);
        var counts = new int[length];
        fixed (int* first = counts)
            gl.GetInternalformat(
                TextureTarget.Texture2DMultisample, inside, InternalFormatPName.Samples, (uint)length, first);
        return counts;
    }

    void Copy(
        TargetKey from, PixelArea source, TargetKey to, PixelArea destination, bool isSmooth,
        ClearBufferMask parts = ClearBufferMask.ColorBufferBit)
    {
        KeepPass();
        var (read, write) = (Framebuffer(from), Framebuffer(to));
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, read);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, write);
        SetColourMask(ColourMask.All);
        gl.BlitFramebuffer(
            source.X, source.Y, source.X + source.Width, source.Y + source.Height,
            destination.X, destination.Y, destination.X + destination.Width, destination.Y + destination.Height,
            parts, isSmooth ? BlitFramebufferFilter.Linear : BlitFramebufferFilter.Nearest);
        BindTarget();
    }

    void BindTarget()
    {
        KeepPass();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, Framebuffer(target));
    }

    /// <summary>
    /// The software rasteriser frees a pass as soon as it counts as drawn. Its last thread may still hold the pass's lock then,
    /// and damages the heap when it gives that back. So passes are kept until waiting for them, which takes the lock, is short.
    /// </summary>
    void KeepPass()
    {
        if (!DrawsInMemory)
            return;
        passes.Enqueue(gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None));
        if (passes.Count <= KeptPasses)
            return;
        var oldest = passes.Dequeue();
        gl.WaitSync(oldest, SyncBehaviorFlags.None, ulong.MaxValue);
        gl.DeleteSync(oldest);
    }

    uint Framebuffer(TargetKey key)
    {
        if (key.Colour == 0 && key.Depth == 0)
            return 0;
        if (framebuffers.TryGetValue(key, out var known))
            return known;
        var made = gl.GenFramebuffer();
        framebuffers.Add(key, made);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, made);
        if (key.Colour != 0)
        {
            gl.FramebufferTexture2D(
                FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, Face(key.Face), key.Colour, 0);
        }
        else
        {
            gl.DrawBuffer(DrawBufferMode.None);
            gl.ReadBuffer(ReadBufferMode.None);
        }

        // The faces of a cube with colours share one flat depth.
        if (key.Depth != 0)
            gl.FramebufferTexture2D(
                FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment,
                key.Colour == 0 || key.Face < 0 ? Face(key.Face) : TextureTarget.Texture2D, key.Depth, 0);
        return made;
    }

    void SetScissor(PixelArea? area)
    {
        if (hasScissor != area.HasValue)
        {
            hasScissor = area.HasValue;
            if (hasScissor)
                gl.Enable(EnableCap.ScissorTest);
            else
                gl.Disable(EnableCap.ScissorTest);
        }

        if (area is not { } wanted || scissor == wanted)
            return;
        scissor = wanted;
        gl.Scissor(wanted.X, wanted.Y, (uint)wanted.Width, (uint)wanted.Height);
    }

    void ForgetTarget(uint texture)
    {
        foreach (var (key, framebuffer) in framebuffers)
        {
            if (key.Colour != texture && key.Depth != texture)
                continue;
            if (key == target)
                target = new TargetKey(0, int.MinValue, 0);
            gl.DeleteFramebuffer(framebuffer);
            framebuffers.Remove(key);
        }
    }
}
