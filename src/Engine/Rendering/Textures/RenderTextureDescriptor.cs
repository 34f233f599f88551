namespace Kelmo.Engine;

/// <summary>All that two interchangeable targets have in common.</summary>
public record struct RenderTextureDescriptor
{
    int moreSamples;

    public int Width { get; set; }
    public int Height { get; set; }

    /// <summary>0 for a target without depth.</summary>
    public int DepthBits { get; set; }

    public GraphicsFormat Format { get; set; }
    public TextureDimension Dimension { get; set; }
    public bool UseMips { get; set; }

    /// <summary>Of each pixel, at least 1.</summary>
    public int Samples
    {
        readonly get => moreSamples + 1;
        set => moreSamples = Math.Max(value, 1) - 1;
    }
}
