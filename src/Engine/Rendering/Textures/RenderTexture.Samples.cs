namespace Kelmo.Engine;

/// <content>
/// Edges are smooth where a pixel has several samples. Cameras draw these beside the ordinary pixels, which everything else
/// reads and draws into; each side catches up with the other when it is needed.
/// </content>
public partial class RenderTexture
{
    const ClearParts DepthParts = ClearParts.Depth | ClearParts.Stencil;

    GpuHandle? samples;
    GpuHandle? depthSamples;
    bool samplesLackRoom;

    /// <summary>What was drawn later on the other side.</summary>
    ClearParts oldPixels, oldSamples;

    /// <summary>
    /// Of a pixel, for cameras that allow several. The device takes the next higher number that it has, else its highest; a
    /// cube has one.
    /// </summary>
    public int Samples
    {
        get => descriptor.Samples;
        set => Descriptor = descriptor with { Samples = value };
    }

    /// <summary>Has no effect: whoever reads the texture finds its samples mixed.</summary>
    public void ResolveMultisampled()
    {
    }

    public void ResolveMultisampled(RenderTexture target) => Graphics.Blit(this, target);

    internal override bool IsTarget(GraphicsDevice device) =>
        base.IsTarget(device) || (samples != null && device.IsTarget(samples));

    /// <summary>How many samples the used halves have for the next drawing; 1 where the device or its memory has no more.</summary>
    internal int TakeSamples(GraphicsDevice device, ClearParts used)
    {
        if (Samples == 1 || IsCube)
            return 1;
        var own = Handle(device);
        Allocate(device, own);
        var count = device.SampleCount(descriptor.Format, Samples);
        var isReady = count > 1 && own.Size > 0;
        if (!HasColour || (used & ClearParts.Colour) != 0)
            isReady = isReady && Take(ref samples, own, descriptor.Format);
        if (depth != null && (used & DepthParts) != 0)
            isReady = isReady && Take(ref depthSamples, depth, GraphicsFormat.Depth);
        return isReady ? count : 1;

        bool Take(ref GpuHandle? taken, GpuHandle pixels, GraphicsFormat format)
        {
            if (taken != null)
                return true;
            var size = pixels.Size * count;
            samplesLackRoom = !(samplesLackRoom ? device.Fits(size) : device.HasRoom(size));
            if (samplesLackRoom)
                return false;
            taken = device.CreateSamples(Width, Height, format, count);
            taken.Size = size;
            return true;
        }
    }

    /// <summary>Shows readers what was drawn last. While cameras still draw, the next reader needs it anew.</summary>
    void MixSamples(GraphicsDevice device, GpuHandle own)
    {
        var shown = HasColour ? ClearParts.Colour : DepthParts;
        CatchUp(device, own, shown, intoSamples: false);
        if (samples != null && !device.IsAttached(samples))
            oldPixels &= ~shown;
    }

    void CatchUp(GraphicsDevice device, GpuHandle own, ClearParts needed, bool intoSamples)
    {
        var missing = needed & (intoSamples ? oldSamples : oldPixels);
        if (missing == ClearParts.None)
            return;
        Copy(own, samples, HasColour ? ClearParts.Colour : DepthParts);
        Copy(depth, depthSamples, DepthParts);

        void Copy(GpuHandle? pixels, GpuHandle? many, ClearParts half)
        {
            if (pixels != null && many != null && (missing & half) != 0)
                device.CopySamples(pixels, many, intoSamples, Area, isDepth: half == DepthParts);
        }
    }

    /// <summary>What is drawn on one side is old on the other.</summary>
    void Renew(ClearParts drawn, bool inSamples) => (oldPixels, oldSamples) = inSamples
        ? (oldPixels | drawn, oldSamples & ~drawn)
        : (oldPixels & ~drawn, oldSamples | drawn);

    void ReleaseSamples()
    {
        samples?.Dispose();
        depthSamples?.Dispose();
        (samples, depthSamples, samplesLackRoom, oldPixels) = (null, null, false, ClearParts.None);
    }
}
