namespace Kelmo.Engine;

/// <summary>What graphics without a texture of their own are drawn with.</summary>
public static class GraphicDefaults
{
    static Texture? texture;

    /// <summary>White unless somebody sets another one.</summary>
    public static Texture Texture
    {
        get => texture.OrNull() ?? Texture2D.White;
        set => texture = value;
    }
}
