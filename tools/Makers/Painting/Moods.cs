using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Tables that give the whole picture other colours: a row of squares, as many as each has pixels to a
/// side.</summary>
internal static class Moods
{
    const int Size = 16;

    static readonly Vector3 Dusk = new(0.44f, 0.45f, 0.74f), Candle = new(1, 0.82f, 0.54f);

    /// <summary>
    /// Blue and dim, but for light that burns: brighter than leaves and wood, more yellow than walls, cloth and sand, and
    /// redder than sunny hills. Colours too pure for things stay as they are: those of numbers that fly up.
    /// </summary>
    public static Picture Evening()
    {
        var table = new Picture(Size * Size, Size);
        for (var y = 0; y < Size; y++)
        {
            for (var x = 0; x < table.Width; x++)
            {
                var colour = new Vector3(x % Size, Size - 1 - y, x / Size) / (Size - 1);
                var glow = Ease.Step(0.6f, 1, colour.X) * Ease.Step(0.79f, 1, colour.Y) * Ease.Step(0.5f, 0.38f, colour.Z)
                    * Ease.Step(-0.07f, 0.01f, colour.X - colour.Y);
                var pure = Ease.Step(0.9f, 1, MathF.Max(colour.X, colour.Y) - colour.Z);
                var dim = Vector3.Lerp(new Vector3((colour.X + colour.Y + colour.Z) / 3), colour, 0.8f) * Dusk;
                table[x, y] = new Vector4(Vector3.Lerp(Vector3.Lerp(dim, colour * Candle, glow), colour, pure), 1);
            }
        }

        return table;
    }
}
