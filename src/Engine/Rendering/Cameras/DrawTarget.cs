namespace Kelmo.Engine;

/// <summary>Where pixels go: colour and depth may belong to two textures, either may be missing.</summary>
/// <param name="Face">0 to 5 of a cube map, else -1.</param>
internal readonly record struct DrawTarget(RenderTexture? Colour, RenderTexture? Depth, int Face = -1)
{
    public DrawTarget(RenderTexture texture) : this(texture, texture)
    {
    }

    public RenderTexture Main => Colour ?? Depth!;

    public bool HasColour => Colour is { HasColour: true };

    /// <summary>What is drawn into when nobody names a face of a cube.</summary>
    public int FaceOrFirst => Face >= 0 || !Main.IsCube ? Face : 0;

    public PixelArea Area => Main.Area;

    /// <summary>Whether the next drawing finds several samples a pixel, in both halves the same number.</summary>
    public bool TakesSamples(GraphicsDevice device)
    {
        if (ReferenceEquals(Colour, Depth))
            return Main.TakeSamples(device, ClearParts.All) > 1;
        var colours = Colour?.TakeSamples(device, ClearParts.Colour);
        var depths = Depth?.TakeSamples(device, ClearParts.Depth | ClearParts.Stencil);
        return (colours ?? depths) > 1 && (depths ?? colours) == (colours ?? depths);
    }

    /// <summary>Pixels of a rectangle whose sides run from 0 to 1.</summary>
    public PixelArea Part(Rect rect)
    {
        var (width, height) = (Main.Width, Main.Height);
        var (left, right) = (Edge(rect.X, width), Edge(rect.MaxX, width));
        var (bottom, top) = (Edge(rect.Y, height), Edge(rect.MaxY, height));
        return new PixelArea(left, bottom, right - left, top - bottom);
    }

    static int Edge(float fraction, int size) => (int)MathF.Round(Math.Clamp(fraction, 0, 1) * size);
}
