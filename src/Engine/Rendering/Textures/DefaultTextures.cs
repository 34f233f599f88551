namespace Kelmo.Engine;

/// <summary>Textures that stand in where a material has none.</summary>
internal sealed class DefaultTextures
{
    readonly Texture2D grey = Plain("grey", new Colour(0.5f, 0.5f, 0.5f));
    readonly Texture2D normal = Plain("normal", new Colour(0.5f, 0.5f, 1));
    readonly CubeMap cube = new CubeMap(1, TextureFormat.Rgba32, false).ForAll();

    public Texture2D White { get; } = Plain("white", Colour.White);

    public Texture2D Black { get; } = Plain("black", Colour.Black);

    /// <summary>Black and transparent: what a destroyed texture shows.</summary>
    public Texture2D None { get; } = Plain("none", Colour.Clear, FilterMode.Point);

    public static Colour BrokenColour => new(1, 0, 1);

    /// <summary>The texture itself when it can be drawn, else the one that its property falls back to.</summary>
    public Texture Usable(Texture? texture, string fallback, bool isCube)
    {
        if (texture is not null && texture.IsAlive && texture.IsCube == isCube)
            return texture;
        if (isCube)
            return cube;
        if (texture is not null && !texture.IsAlive)
            return None;
        return fallback switch
        {
            "black" => Black,
            "grey" => grey,
            "normal" => normal,
            "none" => None,
            _ => White,
        };
    }

    /// <summary>
    /// One pixel looks the same however it is read. Drivers compile a shader for each way: these are the ways of what takes
    /// their place, pictures of panels and mirrors.
    /// </summary>
    static Texture2D Plain(string name, Colour colour, FilterMode filter = FilterMode.Bilinear)
    {
        var texture = new Texture2D(1, 1, TextureFormat.Rgba32, false)
        {
            Name = name,
            FilterMode = filter,
            WrapMode = TextureWrapMode.Clamp,
        };
        texture.SetPixel(0, 0, colour);
        texture.IsFixed = true;
        return texture.ForAll();
    }

    /// <summary>Stands in for a picture that could not be read.</summary>
    public static Picture Chequers()
    {
        const int side = 16;
        var picture = new Picture(side, side, TextureFormat.Rgba32);
        for (var y = 0; y < side; y++)
            for (var x = 0; x < side; x++)
                picture[x, y] = (x / 4 + y / 4) % 2 == 0 ? BrokenColour : Colour.Black;
        return picture;
    }
}
