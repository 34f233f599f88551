/*
 * Computes two tiling ground textures, paving and grass. Each is a function from a position to a
 * colour that Fill evaluates for every pixel. The colours come from layers of Noise, which blends
 * the values that Hash gives to the corners of a grid. Tiling depends on grid indexes wrapping at
 * the right and top edges.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Textures of the ground, computed so that the demo needs no files. They repeat without a seam.</summary>
public static class Grounds
{
    const int Side = 512;

    /// <summary>Slabs in staggered rows with worn edges.</summary>
    public static Texture2D Paving() => Fill((u, v) =>
    {
        const int rows = 8;
        var row = (int)(v * rows);
        // Four slabs a row, with odd rows moved by half a slab. The remainder below makes a slab
        // cut by the right edge continue at the left: at u 0.95 in row 1, along is 4.3, which is
        // slab 0 again.
        var along = u * rows / 2 + row % 2 * 0.5f;
        var slab = (int)along % (rows / 2);
        var (x, y) = (along - MathF.Floor(along), v * rows - row);
        // Distance to the nearest edge, in row heights; x counts double because slabs are twice as
        // long as high. The noise moves the edge by up to 0.03.
        var edge = MathF.Min(MathF.Min(x, 1 - x) * 2, MathF.Min(y, 1 - y)) + (Noise(u, v, 32) - 0.5f) * 0.06f;
        var shade = 0.62f + Hash(slab, row, 1) * 0.16f + (Noise(u, v, 64) - 0.5f) * 0.14f + (Noise(u, v, 8) - 0.5f) * 0.1f;
        var stone = new Colour(1, 0.97f, 0.9f) * shade;
        // Up to 0.03 from the edge is pure joint, from 0.07 on pure stone.
        return Colour.Lerp(new Colour(0.36f, 0.35f, 0.3f), stone, Math.Clamp((edge - 0.03f) * 25, 0, 1));
    });

    public static Texture2D Grass() => Fill((u, v) =>
    {
        // The weights add up to 1, so shade stays between 0 and 1.
        var shade = Noise(u, v, 4) * 0.3f + Noise(u, v, 32) * 0.3f + Noise(u, v, 128) * 0.4f;
        return Colour.Lerp(new Colour(0.22f, 0.33f, 0.13f), new Colour(0.52f, 0.6f, 0.28f), shade);
    });

    /// <summary>
    /// Rows are computed in parallel, so colourAt must not change shared state. Each row writes its
    /// own part of the array, and the texture is made only after all are done.
    /// </summary>
    static Texture2D Fill(Func<float, float, Colour> colourAt)
    {
        var pixels = new Colour32[Side * Side];
        Parallel.For(0, Side, y =>
        {
            for (var x = 0; x < Side; x++)
                pixels[y * Side + x] = colourAt((float)x / Side, (float)y / Side);
        });
        var texture = new Texture2D(Side, Side) { FilterMode = FilterMode.Trilinear, AnisotropyLevel = 4 };
        texture.SetPixels32(pixels);
        texture.Apply(updateMips: true, makeUnreadable: true);
        return texture;
    }

    /// <summary>Smooth between the corners of a grid with that many cells a side.</summary>
    static float Noise(float u, float v, int cells)
    {
        var (x, y) = (u * cells, v * cells);
        var (left, bottom) = ((int)x, (int)y);
        // Wraps the far corners: with 8 cells, the right neighbour of corner 7 is corner 0, which
        // hides the seam.
        var (right, top) = ((left + 1) % cells, (bottom + 1) % cells);
        var (a, b) = (Smooth(x - left), Smooth(y - bottom));
        return float.Lerp(
            float.Lerp(Hash(left, bottom, cells), Hash(right, bottom, cells), a),
            float.Lerp(Hash(left, top, cells), Hash(right, top, cells), a), b);
    }

    /// <summary>
    /// Is flat at 0 and 1, so no creases show where cells meet.
    /// </summary>
    static float Smooth(float part) => part * part * (3 - 2 * part);

    static float Hash(int x, int y, int seed)
    {
        // Relies on integer overflow wrapping around. The same input gives the same value, and the
        // result runs from 0 to 1, both included.
        var mixed = (uint)(x * 374761393 + y * 668265263 + seed * 974634777);
        mixed = (mixed ^ mixed >> 13) * 1274126177;
        return (mixed ^ mixed >> 16) % 1024 / 1023f;
    }
}
