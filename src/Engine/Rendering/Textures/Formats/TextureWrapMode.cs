namespace Kelmo.Engine;

/// <summary>What a texture shows outside its edges.</summary>
public enum TextureWrapMode
{
    Repeat = 0,
    Clamp = 1,
    Mirror = 2,
}
