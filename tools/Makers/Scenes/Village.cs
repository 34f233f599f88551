/*
 * Lays out one land, partly by hand and partly by rule. The constructor puts down buildings and
 * furniture first, then scatters plants and rocks where conditions on height, paths and free room
 * hold. Height shapes the ground and Colour paints it, both from Square, Pond, Hill and the paths,
 * so moving one of these shifts the ground but not the pieces placed by number. Wild tells how far
 * a place lies outside the village, FromPath how far from a path.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>A square with a well, houses around it, a pond with a bridge, a windmill on its hill, a gate in the
/// north.</summary>
internal sealed class Village : Land
{
    static readonly Vector2 Square = new(32, -33);
    static readonly Vector2 Pond = new(49, -17);
    static readonly Vector2 Hill = new(13, -52);

    /// <summary>
    /// Must stay below Square: static fields are set in the order they stand, and Square would
    /// still be zero above it. Neighbouring points must differ, because FromPath divides by the
    /// squared length between them.
    /// </summary>
    static readonly Vector2[][] Paths =
    [
        [new(32, 2), new(32.5f, -12), new(31, -24), Square],
        [Square, new(40, -36), new(50, -40), new(66, -38)],
        [Square, new(25, -40), new(20, -47), new(14, -49.5f)],
        [Square, new(40, -27), new(43, -17), new(49, -17), new(57, -18), new(60, -26)],
        [Square, new(32, -44), new(35, -54), new(34, -66)],
    ];

    public Village()
    {
        Put("well", 32, -33, 20, footprint: 1.1f);
        Put("house", 23.5f, -27, 118, footprint: 2.6f);
        Put("house_tall", 25, -18, 78, footprint: 2.8f);
        Put("house_wide", 41, -44.5f, -28, footprint: 3.1f);
        Put("house_tall", 42.5f, -33, -98, footprint: 2.8f, up: -0.1f);
        Put("house", 24, -53, 62, footprint: 2.6f);
        Put("house", 52, -33.5f, 192, footprint: 2.6f);
        Put("windmill", 12.5f, -54, 28, 1.1f, 2.3f);
        Put("gate", 32, -4.5f, footprint: 0);
        Put("bridge", 49.5f, -17, 90, 1.8f);
        Put("stall", 36.5f, -27.5f, 200, footprint: 1.2f);
        Put("stall", 27, -36.5f, 62, footprint: 1.2f);
        Put("m_signpost", 34.7f, -11.5f, 160, footprint: 0.3f);
        Put("m_chest", 38.2f, -48.2f, -30, footprint: 0.5f);
        foreach (var (x, z, yaw) in ((float, float, float)[])[(29.5f, -28.6f, 150), (36.2f, -36.6f, -60),
            (44.5f, -12.5f, 40)])
            Put("bench", x, z, yaw, footprint: 0.6f);
        // The turn comes from x, so lamps differ yet stay the same on every run: 28 * 31 = 868,
        // which is 148 after two whole turns.
        foreach (var (x, z) in ((float, float)[])[(28, -24.5f), (37.8f, -30), (30, -39.5f), (34.6f, -19), (29.8f, -9),
            (42.6f, -21.5f), (36.2f, -50)])
            Put("lamp", x, z, x * 31, footprint: 0.25f);
        foreach (var (model, x, z) in ((string, float, float)[])[("barrel", 26.4f, -29.8f), ("barrel", 26.9f, -30.5f),
            ("crate", 25.7f, -30.8f), ("crate", 38.6f, -27.2f), ("barrel", 44.8f, -41.3f), ("crate", 45.6f, -42)])
            Put(model, x, z, x * 47, footprint: 0.4f);
        // Both rows step by about 2 (0.4 and 1.95 here, 1.98 and 0.3 below), and their turns
        // follow the line of the row to within two degrees.
        for (var i = 0; i < 5; i++)
            Put("fence", 17.2f + i * 0.4f, -25.5f + i * 1.95f, 100);
        for (var i = 0; i < 4; i++)
            Put("fence", 47.2f + i * 1.98f, -46.8f - i * 0.3f, 8);

        // Comes after the pieces set by hand because the condition asks IsFree. Wild above 0.05
        // keeps trees out of the village.
        Scatter(["tree", "tree", "tree_gold", "birch", "pine"], 11, 1300, 3.4f, 0.45f, (x, z) =>
            Wild(x, z) > 0.05f && FromPath(new(x, z)) > 2.6f && Height(x, z) > WaterLevel + 0.4f && IsFree(x, z, 1.8f),
                -16, Size + 16);
        Scatter(["bush", "bush", "rock"], 12, 420, 2.2f, 0.4f, (x, z) =>
            Wild(x, z) > -0.2f && FromPath(new(x, z)) > 1.6f && Height(x, z) > WaterLevel + 0.2f && IsFree(x, z, 0.9f),
                0, Size);
        Scatter(["cliff", "rock"], 15, 60, 7, 1.6f, (x, z) => Wild(x, z) > 0.9f && IsFree(x, z, 1), -14, Size + 14);
        Scatter(["flowers", "flowers", "grass"], 13, 560, 1.3f, 0, (x, z) =>
            FromPath(new(x, z)) > 1.1f && Height(x, z) > WaterLevel + 0.25f && IsFree(x, z, 0.5f), 2, Size - 2);
        // Naming the height y works it out only once. Reeds stand where the ground lies between
        // -0.9 and -0.5, around the waterline; the test on z leaves a strip along the bridge
        // clear.
        Scatter(["reeds"], 14, 4000, 0.9f, 0, (x, z) => Height(x, z) is var y && y < WaterLevel + 0.05f
            && y > WaterLevel - 0.35f && MathF.Abs(z + 17) > 2.2f, 4, Size - 4);
        Scatter(["lilies"], 16, 900, 2.4f, 0, (x, z) => Height(x, z) < WaterLevel - 0.6f && MathF.Abs(z + 17) > 2.2f,
            4, Size - 4);
        // Lilies float, so their height becomes -0.54 whatever the ground below. This has to
        // follow the Scatter that adds them.
        for (var i = 0; i < Placements.Count; i++)
            if (Placements[i].Model == "lilies")
                Placements[i] = Placements[i] with { Place = Placements[i].Place with { Y = WaterLevel + 0.01f } };
    }

    public override string Name => "village";

    public override float WaterLevel => -0.55f;

    public override float Height(float x, float z)
    {
        var at = new Vector2(x, z);
        // The roughness sets in only from 6 away from Square, which keeps the paved middle level.
        var height = 0.35f * Noise.Rough(at / 9) * Ease.Step(6, 15, Vector2.Distance(at, Square));
        height += 3.4f * (1 - Ease.Step(3.2f, 14, Vector2.Distance(at, Hill)));
        // Stretching x and shrinking z makes the pond an oval: leaving the noise aside, its full
        // depth reaches 3.4 / 1.5 = 2.3 along x, but 3.4 / 0.85 = 4 along z.
        var shore = ((at - Pond) * new Vector2(1.5f, 0.85f)).Length() + 1.2f * Noise.At(at / 4, 5);
        height -= 1.9f * (1 - Ease.Step(3.4f, 8.4f, shore));
        height += MathF.Max(0, Wild(x, z)) * 3.2f * (1 + 0.5f * Noise.Rough(at / 12, 3));
        return height;
    }

    /// <summary>
    /// The strip lies around the bridge that the constructor puts at 49.5, -17. That z also stands
    /// in the conditions for reeds and lilies and in the path across, so all of them move together.
    /// </summary>
    protected override bool IsBridge(float x, float z) => MathF.Abs(z + 17) < 1 && x is > 44.6f and < 54.4f;

    /// <summary>
    /// Paints in layers, each over the last: grass, dry patches, sand, water tint, earth, paving.
    /// The Y of the place is the land's z.
    /// </summary>
    protected override Vector3 Colour(Vector2 at)
    {
        var lush = 0.5f + 0.5f * Noise.Rough(at / 6, 20);
        var colour = Vector3.Lerp(Palette.Rgb(0x86A84B), Palette.Rgb(0xB3C25F), lush);
        colour = Vector3.Lerp(colour, Palette.Rgb(0xD9C873), 0.35f * Ease.Step(0.1f, 0.8f, Noise.Rough(at / 11, 24)));
        colour *= 1 + 0.05f * Noise.At(at * 3.4f, 21);

        var height = Height(at.X, at.Y);
        var sand = 1 - Ease.Step(WaterLevel + 0.15f, WaterLevel + 0.6f, height + 0.1f * Noise.At(at * 1.6f, 27));
        colour = Vector3.Lerp(colour, Palette.Rgb(0xE2C98F), sand);
        colour = Vector3.Lerp(colour, Palette.Rgb(0x4F9093),
            0.85f * (1 - Ease.Step(WaterLevel - 0.9f, WaterLevel, height)));

        var path = MathF.Max(FromPath(at), 0) + 0.28f * Noise.At(at * 0.9f, 22) + 0.1f * Noise.At(at * 3, 23);
        var earth = Vector3.Lerp(Palette.Rgb(0xD3AC78), Palette.Rgb(0xBE9264),
            0.5f + 0.5f * Noise.Rough(at * 0.8f, 25));
        // Earth is full up to 0.85 from a path and gone at 1.25; the factor 1 - sand keeps it off
        // the shore.
        colour = Vector3.Lerp(colour, earth, (1 - Ease.Step(0.85f, 1.25f, path)) * (1 - sand));

        var paved = Vector2.Distance(at, Square) + 0.5f * Noise.At(at, 26);
        // The blend at the end has already run out at 6.5, so leaving here saves work without a
        // seam.
        if (paved > 7.2f)
            return colour;
        var (first, second, id) = Noise.Cells(at * 1.25f, 30);
        var stone = Vector3.Lerp(Palette.Rgb(0xC9B79B), Palette.Rgb(0xAE9F90),
            0.5f + 0.5f * id) * (0.9f + 0.16f * Ease.Step(0.5f, 0, first));
        var gap = Ease.Step(0.03f, 0.1f, second - first);
        return Vector3.Lerp(colour, Vector3.Lerp(Palette.Rgb(0x94915C), stone, gap), 1 - Ease.Step(6.1f, 6.5f, paved));
    }

    /// <summary>Below 0 in the village, rising towards the woods around it; the two roads stay low for a
    /// while.</summary>
    static float Wild(float x, float z)
    {
        // Counts from the edge of a box around the village. At x 70, z -32 it is 38 - 22 = 16,
        // which gives 2.6 * (1 - 1/e) - 0.25, about 1.39 before the noise.
        var beyond = new Vector2(MathF.Max(MathF.Abs(x - 32) - 22, 0), MathF.Max(MathF.Abs(z + 32) - 23, 0)).Length();
        // One road runs along x 32.5 both ways; the other, along z -39, exists only to the east.
        var road = MathF.Min(MathF.Abs(x - 32.5f), x < 32 ? float.MaxValue : MathF.Abs(z + 39));
        var open = (1 - Ease.Step(2, 7, road)) * (1 - Ease.Step(12, 26, beyond));
        return 2.6f * (1 - MathF.Exp(-beyond / 16)) * (1 - open) - 0.25f + 0.25f * Noise.At(new Vector2(x, z) / 7, 8);
    }

    static float FromPath(Vector2 at)
    {
        // Square counts as a disc of radius 6, the only place where the result is negative.
        var nearest = Vector2.Distance(at, Square) - 6;
        foreach (var path in Paths)
        {
            for (var i = 0; i + 1 < path.Length; i++)
            {
                var along = path[i + 1] - path[i];
                // The clamp keeps the nearest point between the two ends. From 43, -17 to 49, -17,
                // the place 46, -15 gives 18 / 36 = 0.5, so the nearest point is 46, -17 and the
                // distance 2.
                var fraction = float.Clamp(Vector2.Dot(at - path[i], along) / along.LengthSquared(), 0, 1);
                nearest = MathF.Min(nearest, Vector2.Distance(at, path[i] + along * fraction));
            }
        }

        return nearest;
    }
}
