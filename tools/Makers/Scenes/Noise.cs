using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Smooth randomness over the plane, the same for the same place.</summary>
internal static class Noise
{
    /// <summary>-1 to 1, changing over about one unit.</summary>
    public static float At(Vector2 point, int seed = 0)
    {
        var cell = new Vector2(MathF.Floor(point.X), MathF.Floor(point.Y));
        var part = point - cell;
        var blend = part * part * (new Vector2(3) - 2 * part);
        var (x, y) = ((int)cell.X, (int)cell.Y);
        return float.Lerp(
            float.Lerp(Hash(x, y, seed), Hash(x + 1, y, seed), blend.X),
            float.Lerp(Hash(x, y + 1, seed), Hash(x + 1, y + 1, seed), blend.X), blend.Y);
    }

    /// <summary>Three sizes of waves over each other.</summary>
    public static float Rough(Vector2 point, int seed = 0) =>
        (At(point, seed) + 0.5f * At(point * 2.1f, seed + 1) + 0.25f * At(point * 4.3f, seed + 2)) / 1.75f;

    /// <summary>Distances to the nearest and second nearest of points scattered one a cell, and the nearest one's
    /// number.</summary>
    public static (float First, float Second, float Id) Cells(Vector2 point, int seed = 0)
    {
        var (x, y) = ((int)MathF.Floor(point.X), (int)MathF.Floor(point.Y));
        var (first, second, id) = (float.MaxValue, float.MaxValue, 0f);
        for (var i = x - 1; i <= x + 1; i++)
        {
            for (var j = y - 1; j <= y + 1; j++)
            {
                var centre = new Vector2(i + 0.5f + 0.36f * Hash(i, j, seed), j + 0.5f + 0.36f * Hash(i, j, seed + 7));
                var distance = Vector2.Distance(point, centre);
                if (distance < first)
                    (first, second, id) = (distance, first, Hash(i, j, seed + 9));
                else
                    second = MathF.Min(second, distance);
            }
        }

        return (first, second, id);
    }

    static float Hash(int x, int y, int seed)
    {
        var bits = (uint)(x * 374761393 + y * 668265263 + seed * 1274126177);
        bits = (bits ^ bits >> 13) * 1274126177;
        return ((bits ^ bits >> 16) & 0xFFFF) / 32767.5f - 1;
    }
}
