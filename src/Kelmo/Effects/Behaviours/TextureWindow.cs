using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The part of its texture that a renderer shows. The material stays as it is, for others to share.</summary>
static class TextureWindow
{
    static readonly int place = Shader.PropertyId("_Texture_ScaleOffset");
    static readonly PropertyBlock scratch = new();

    /// <param name="window">Width, height, left and bottom edge, in parts of the texture.</param>
    public static void Show(Renderer renderer, Vector4 window)
    {
        renderer.GetPropertyBlock(scratch);
        scratch.SetVector(place, window);
        renderer.SetPropertyBlock(scratch);
    }

    /// <summary>Tiles are counted row by row from the top left.</summary>
    public static Vector4 Tile(int number, int columns, int rows)
    {
        number %= columns * rows;
        return new Vector4(1f / columns, 1f / rows, (float)(number % columns) / columns, (rows - 1f - number / columns) / rows);
    }
}
