/*
 * Describes one land: its relief, its ground colours and what stands on it. Three fields shape
 * nearly all of it: Open for the clearing, Brook for the water and FromPath for the way through.
 * Height and Colour read them, and so do the tests that decide where plants may grow, so moving
 * the path or the brook moves these along. The gate, stones, bridge, chest and lamps have fixed
 * coordinates and must be moved by hand. The constructor puts them first, since the scattering
 * afterwards keeps clear of what already stands.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>The wood behind the gate, late in the day: a ring of old stones, a brook, and where the mushrooms
/// live.</summary>
internal sealed class Glade : Land
{
    static readonly Vector2 Ring = new(32, -26);

    /// <summary>
    /// Must stay below Ring: static fields are set in the order they are written, and the last
    /// point reads it. Neighbouring points must differ, or FromPath divides by zero.
    /// </summary>
    static readonly Vector2[] Path = [new(32, -66), new(33, -56), new(29, -46), new(32, -36), Ring];

    public Glade()
    {
        Put("gate", 32.5f, -59.5f);
        // Nine stones, 40 degrees apart. i * 7 % 5 runs 0, 2, 4, 1, 3 and so on, which varies the
        // scale between 0.85 and 1.09 without chance.
        for (var i = 0; i < 9; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 9);
            Put("menhir", Ring.X + sin * 7.4f, Ring.Y + cos * 7.4f, i * 40 + 180, 0.85f + 0.3f * (i * 7 % 5) / 5f,
                0.7f);
        }

        // Here the path crosses the brook: at x = 30.3 its middle lies at about z = -42. IsBridge
        // makes the crossing walkable, not this model.
        Put("bridge", 30.3f, -42, -14, 1.1f);
        Put("m_chest", Ring.X, Ring.Y + 1, 180, 1, 0.5f);
        foreach (var (x, z) in ((float, float)[])[(30, -53), (35.4f, -47), (27.4f, -40)])
            Put("lamp", x, z, x * 31, footprint: 0.25f);
        // A name listed twice is picked twice as often, so half the picks are pines. The order of
        // the scatterings counts too: each one using IsFree avoids the earlier ones.
        Scatter(["pine", "pine", "tree", "tree_gold"], 31, 1500, 3, 0.45f, (x, z) =>
            Open(x, z) < 0 && FromPath(new(x, z)) > 2.4f && MathF.Abs(Brook(x, z)) > 2.2f && IsFree(x, z, 1.5f), -16,
                Size + 16);
        Scatter(["toadstool"], 32, 700, 2, 0.35f, (x, z) => Open(x, z) is > -0.6f and < 0.6f
            && FromPath(new(x, z)) > 1.6f && MathF.Abs(Brook(x, z)) > 2 && IsFree(x, z, 0.8f), 4, Size - 4);
        Scatter(["bush", "rock", "rock"], 33, 300, 2.4f, 0.4f, (x, z) => Open(x, z) < 0.2f
            && FromPath(new(x, z)) > 1.8f && MathF.Abs(Brook(x, z)) > 1.8f && IsFree(x, z, 0.9f), 0, Size);
        Scatter(["grass", "flowers"], 34, 460, 1.2f, 0, (x, z) => FromPath(new(x, z)) > 1.2f
            && MathF.Abs(Brook(x, z)) > 1.9f && IsFree(x, z, 0.5f), 2, Size - 2);
        // Reeds stand in a narrow strip on both banks and ask nothing of IsFree, so they may mix
        // with other plants.
        Scatter(["reeds"], 35, 1500, 1, 0, (x, z) => MathF.Abs(Brook(x, z)) is > 1 and < 1.6f
            && FromPath(new(x, z)) > 2, 2, Size - 2);
    }

    public override string Name => "glade";

    public override float WaterLevel => -0.5f;

    public override float Height(float x, float z)
    {
        var at = new Vector2(x, z);
        // 0 in the clearing, rising towards 1 in the wood: where Open is -1.2 it is 0.63. It
        // scales the hills, which the distance from the path holds down as well.
        var rim = 1 - MathF.Exp(-MathF.Max(0, -Open(x, z)) / 1.2f);
        var height =
            0.3f * Noise.Rough(at / 8, 40) + 5.5f * rim * (0.8f + 0.4f * Noise.Rough(at / 12, 41)) * Ease.Step(1.5f, 8,
            FromPath(at));
        // Comes last so that the brook cuts through hills and path alike. Its bed at -1 lies below
        // the water level of -0.5, which is what makes it wet.
        return float.Lerp(height, -1, 1 - Ease.Step(0.7f, 2.6f, MathF.Abs(Brook(x, z))));
    }

    protected override bool IsBridge(float x, float z) => FromPath(new(x, z)) < 1.1f && MathF.Abs(Brook(x, z)) < 3;

    protected override Vector3 Colour(Vector2 at)
    {
        var colour = Vector3.Lerp(Palette.Rgb(0x5F8A58), Palette.Rgb(0x9AAE5A), 0.5f + 0.5f * Noise.Rough(at / 5, 42));
        colour = Vector3.Lerp(colour, Palette.Rgb(0xC98F4C), 0.5f * Ease.Step(0.2f, 0.7f, Noise.Rough(at / 4, 43)));
        colour *= 1 + 0.06f * Noise.At(at * 3.1f, 44);
        // Noise added to the distance frays the edge of the path; the ring and the brook's bed
        // below get the same treatment.
        var path = MathF.Max(FromPath(at), 0) + 0.4f * Noise.At(at * 0.8f, 45);
        colour = Vector3.Lerp(colour, Palette.Rgb(0xB08A62), 0.9f * (1 - Ease.Step(0.7f, 1.4f, path)));
        // Distance to a circle of 4.6 metres around the middle, well inside the stones at 7.4.
        var ring = MathF.Abs(Vector2.Distance(at, Ring) - 4.6f);
        colour = Vector3.Lerp(colour, Palette.Rgb(0xCFC39F),
            0.55f * (1 - Ease.Step(0.2f, 0.5f, ring + 0.2f * Noise.At(at * 2, 46))));
        var bed = 1 - Ease.Step(1.1f, 2, MathF.Abs(Brook(at.X, at.Y)) + 0.2f * Noise.At(at * 1.5f, 47));
        return Vector3.Lerp(colour, Palette.Rgb(0xA89C7C), bed);
    }

    /// <summary>Positive in the clearing, falling into the wood.</summary>
    static float Open(float x, float z)
    {
        var at = new Vector2(x, z);
        // An ellipse around (32, -32): without the noise, it reaches 0 at 2.4 * 8 = 19.2 metres
        // east or west and 22.8 north or south.
        return 2.4f - new Vector2((x - 32) / 8, (z + 32) / 9.5f).Length() + 0.4f * Noise.At(at / 6, 48);
    }

    /// <summary>Metres to the middle of the brook; negative on its northern side.</summary>
    static float Brook(float x, float z) => -42.5f + 5 * MathF.Sin(x / 9) + 2 * MathF.Sin(x / 4.2f) - z;

    static float FromPath(Vector2 at)
    {
        var nearest = float.MaxValue;
        for (var i = 0; i + 1 < Path.Length; i++)
        {
            var along = Path[i + 1] - Path[i];
            // The clamp keeps the nearest point on the segment; beyond the end of the path the
            // distance is to its last point.
            var fraction = float.Clamp(Vector2.Dot(at - Path[i], along) / along.LengthSquared(), 0, 1);
            nearest = MathF.Min(nearest, Vector2.Distance(at, Path[i] + along * fraction));
        }

        return nearest;
    }
}
