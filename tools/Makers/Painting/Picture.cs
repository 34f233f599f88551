/*
 * Holds an image in floating point, paints on it and writes it as PNG. Forms and whole pictures
 * both reach the pixels through Blend, which lays a colour over what is there. Fill and Draw
 * change the picture in place and return it, so calls can be chained, and later ones lie on top.
 */
using System.Numerics;
using StbImageWriteSharp;

namespace Kelmo.Makers;

/// <summary>Colours with alpha, 0 to 1, not multiplied by it. Row 0 is the top one.</summary>
internal sealed class Picture(int width, int height)
{
    readonly Vector4[] pixels = new Vector4[width * height];

    public int Width { get; } = width;

    public int Height { get; } = height;

    /// <summary>
    /// Keep x within the width: x = Width lands on the first pixel of the next row instead of
    /// failing.
    /// </summary>
    public Vector4 this[int x, int y]
    {
        get => pixels[y * Width + x];
        set => pixels[y * Width + x] = value;
    }

    /// <summary>Paints every pixel that a form covers. The form gives a distance in pixels, negative inside.</summary>
    public Picture Fill(Func<Vector2, float> form, Func<Vector2, Vector4> colour)
    {
        for (var y = 0; y < Height; y++)
        {
            for (var x = 0; x < Width; x++)
            {
                var point = new Vector2(x + 0.5f, y + 0.5f);
                // Softens the edge over one pixel: a distance of 0 covers half, -0.5 or less all,
                // 0.5 or more nothing.
                var cover = float.Clamp(0.5f - form(point), 0, 1);
                if (cover > 0)
                    Blend(x, y, colour(point), cover);
            }
        }

        return this;
    }

    public Picture Fill(Func<Vector2, float> form, Vector4 colour) => Fill(form, _ => colour);

    /// <summary>Lays a picture of the same size over this one.</summary>
    public Picture Draw(Picture other)
    {
        for (var y = 0; y < Height; y++)
            for (var x = 0; x < Width; x++)
                if (other[x, y].W > 0)
                    Blend(x, y, other[x, y], 1);
        return this;
    }

    public void Save(string path)
    {
        var bytes = new byte[pixels.Length * 4];
        // Four bytes a pixel: i / 4 picks the pixel and i % 4 its channel. Values outside 0 to 1
        // are clamped before rounding, as the cast to byte would not do that.
        for (var i = 0; i < bytes.Length; i++)
            bytes[i] = (byte)MathF.Round(float.Clamp(pixels[i / 4][i % 4], 0, 1) * 255);
        using var file = File.Create(path);
        new ImageWriter().WritePng(bytes, Width, Height, ColorComponents.RedGreenBlueAlpha, file);
    }

    void Blend(int x, int y, Vector4 colour, float cover)
    {
        var below = this[x, y];
        var alpha = colour.W * cover;
        var result = alpha + below.W * (1 - alpha);
        // Both are transparent, and the division below would be by zero.
        if (result <= 0)
            return;
        // Each colour counts by the alpha it contributes, and dividing by the result undoes that
        // weighting. Half-opaque white over an empty pixel stays white with alpha 0.5; over opaque
        // black it becomes mid grey with alpha 1. The mix garbles W, so it is set afterwards.
        var mixed = (colour * alpha + below * (below.W * (1 - alpha))) / result;
        mixed.W = result;
        this[x, y] = mixed;
    }
}
