/*
 * Paints the parts of the interface, soft white sprites for effects, a tuft of grass and a
 * backdrop, all from distance functions and formulas instead of image files. The public methods
 * yield or return finished pictures, and the private ones below them are the shared recipes:
 * Framed, Bar and Knobbed stack fills from the back to the front, Soft turns a formula into
 * opacity, and Down and Solid supply colours. Later fills cover earlier ones, so the order within
 * each chain decides what is seen.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Frames, buttons and bars: parchment, wood and brass. Borders that must not stretch are given with
/// each.</summary>
internal static class PanelArt
{
    static readonly Vector4 Ink1 = Solid(0x4A3328);
    static readonly Vector4 Brass = Solid(0xE4B25A);
    static readonly Vector4 PaleBrass = Solid(0xF7DC9A);

    /// <summary>
    /// A border has to take in the inset and the round corner, or the corner would be stretched:
    /// the panel needs 2 + 18 = 20 pixels and has 28, the bar needs 1 + 11 and has exactly 12.
    /// </summary>
    public static IEnumerable<(string Name, Picture Picture, int Border)> All()
    {
        yield return ("panel", Framed(96, 96, 18, 0xF8EBCF, 0xE9D3A8), 28);
        yield return ("panel_dark", Framed(96, 96, 18, 0x5A4A5E, 0x3E3450), 28);
        yield return ("title", Framed(96, 48, 16, 0xD9705A, 0xB84A40), 22);
        yield return ("slot", Framed(64, 64, 12, 0xE2CBA0, 0xCDB183), 18);
        yield return ("button", Framed(96, 48, 18, 0x6FB29A, 0x3E8E87), 22);
        // Size, corner and border match those of "button", so swapping the two moves nothing.
        yield return ("button_pressed", Framed(96, 48, 18, 0x3E8E87, 0x337570), 22);
        yield return ("button_warm", Framed(96, 48, 18, 0xF0A95B, 0xD97B3F), 22);
        yield return ("bar", Bar(64, 24, 0x4A3A4C, 0x352A3E), 12);
        yield return ("bar_gold", Bar(64, 24, 0xFFE08A, 0xE9A23B), 12);
        yield return ("bar_red", Bar(64, 24, 0xF28B73, 0xC9493A), 12);
        yield return ("bar_blue", Bar(64, 24, 0x8CC6D6, 0x4B86A6), 12);
        yield return ("knob", Knob(), 0);
        yield return ("close", Cross(), 0);
        yield return ("tick", Tick(), 0);
        yield return ("arrow", Arrow(), 0);
        // A distance of -1 everywhere fills the whole square, and leaves the form to the opacity:
        // 16 pixels from the middle it is 0.5 squared, or 0.25.
        yield return ("glow",
            new Picture(64, 64).Fill(static _ => -1,
            static point =>
            new Vector4(1, 1, 1, MathF.Pow(float.Clamp(1 - Vector2.Distance(point, new(32)) / 32, 0, 1), 2))), 0);
        yield return ("white", new Picture(8, 8).Fill(static _ => -1, Vector4.One), 0);
    }

    /// <summary>What the loading screen shows before any atlas is there, each at its own size.</summary>
    public static IEnumerable<(string Name, Picture Picture)> Loading()
    {
        yield return ("dialog", Framed(560, 300, 20, 0xF8EBCF, 0xE9D3A8));
        yield return ("tip", Framed(720, 56, 20, 0x5A4A5E, 0x3E3450));
        yield return ("button", Framed(180, 60, 20, 0x6FB29A, 0x3E8E87));
        yield return ("button_warm", Framed(180, 60, 20, 0xF0A95B, 0xD97B3F));
        yield return ("bar", Bar(720, 28, 0x4A3A4C, 0x352A3E));
        yield return ("fill", Bar(720, 28, 0xFFE08A, 0xE9A23B));
    }

    /// <summary>Soft white forms that effects colour, turn and pile up.</summary>
    public static IEnumerable<(string Name, Picture Picture)> Effects()
    {
        // The product of x and y is zero along both axes, so the second term stays bright there
        // and dies away between them, which makes a star with four points.
        yield return ("spark",
            Soft(64, static at =>
            MathF.Pow(MathF.Max(0, 1 - at.Length()), 3) + 0.9f * MathF.Max(0,
            1 - at.Length()) * MathF.Exp(-60 * MathF.Abs(at.X * at.Y))));
        // Brightest at 0.82 of the half width, and down to about 0.29 at 0.05 to either side; the
        // second term adds a faint light inside only.
        yield return ("ring",
            Soft(128, static at =>
            MathF.Exp(-500 * MathF.Pow(at.Length() - 0.82f, 2)) + 0.25f * MathF.Max(0,
            0.82f - at.Length()) * at.Length()));
        yield return ("smoke",
            Soft(64, static at => float.Clamp((1 - at.Length()) * (1.1f + 0.9f * Noise.Rough(at * 3, 70)), 0, 1)));
        yield return ("glow", Soft(64, static at => MathF.Pow(MathF.Max(0, 1 - at.Length()), 2)));
        // Half as wide as 0.55 in the middle and pointed at both ends, where y is -1 or 1.
        yield return ("leaf", Soft(32, static at => MathF.Abs(at.X) < 0.55f * (1 - at.Y * at.Y) ? 1 : 0));
    }

    /// <summary>The disc under everyone's feet.</summary>
    public static Picture Shadow() =>
        Soft(64, static at => 0.55f * MathF.Pow(MathF.Max(0, 1 - at.LengthSquared()), 1.5f));

    /// <summary>What entities throw on the ground around them, and how it fades on the way down; what blades leave.</summary>
    public static IEnumerable<(string Name, Picture Picture)> OfEntities()
    {
        // The light within grows with the cube of the distance, and is cut off at 0.85 so that
        // nothing but the ring's own blur lies outside.
        yield return ("ground_ring",
            Soft(128, static at =>
            MathF.Exp(-700 * MathF.Pow(at.Length() - 0.85f, 2))
            + 0.3f * MathF.Pow(at.Length(), 3) * (at.Length() < 0.85f ? 1 : 0)));
        // Soft limits this to 1, so it stays full until x = 0.75 and fades only over the last
        // eighth, 4 of 32 pixels.
        yield return ("ground_falloff", Soft(32, static at => (1 - at.X) * 4));
        // Fades along x and weakens down y. The last factor softens the top edge, reaching 1 after
        // a twenty-fourth of the height.
        yield return ("blade_trail", Soft(64, static at =>
            MathF.Pow((1 - at.X) / 2, 1.6f) * (0.15f + 0.85f * MathF.Pow((1 - at.Y) / 2, 1.5f)) * MathF.Min((1 + at.Y) * 12, 1)));
    }

    /// <summary>One tuft, in the lower left corner where the client looks for it.</summary>
    public static Picture Grass()
    {
        const int size = 512, corner = 5, tuft = 91;
        var picture = new Picture(size, size);
        for (var i = 0; i < 26; i++)
        {
            // Another seed for each trait keeps a blade's root, height, lean and colour apart from
            // one another.
            float Part(int seed) => 0.5f + 0.5f * Noise.At(new Vector2(i * 7.3f, seed * 5.1f), seed);
            var (root, height) = (0.2f + 0.6f * Part(1), 0.45f + 0.55f * Part(2));
            var lean = (root - 0.5f) * 0.6f + 0.3f * (Part(3) - 0.5f);
            picture.Fill(point =>
            {
                // Measures x in widths of the tuft, and up from 0 at the ground to 1 at this
                // blade's own tip.
                var (x, up) = ((point.X - corner) / tuft, (size - corner - point.Y) / tuft / height);
                // The square bends the tip more than the root, and the half width shrinks from
                // about 3 pixels to nothing. Multiplying by tuft returns to pixels, as in the
                // other forms; above and below the blade, 1 counts as outside.
                return up is >= 0 and <= 1 ? (MathF.Abs(x - root - lean * up * up) - 0.035f * (1 - up)) * tuft : 1;
            }, Vector4.Lerp(Solid(0x5F8A35), Solid(0xB9CC6A), Part(4)));
        }

        return picture;
    }

    /// <summary>Opacity by place, from -1 to 1 in both directions.</summary>
    static Picture Soft(int size, Func<Vector2, float> opacity) => new Picture(size, size)
        .Fill(static _ => -1,
            point => new Vector4(1, 1, 1, float.Clamp(opacity(point / (size / 2f) - Vector2.One), 0, 1)));

    /// <summary>An evening sky over hills, for games that bring no picture of their own.</summary>
    public static Picture Hills()
    {
        var picture =
            new Picture(640, 360).Fill(static _ => -1,
            static point => Vector4.Lerp(Solid(0x6FB0C4), Solid(0xFBE3B6), float.Clamp(point.Y / 230, 0, 1)))
            .Fill(Forms.Circle(460, 150, 34), Solid(0xFFF4D2));
        // Listed from the furthest to the nearest, as each row covers the foot of the one before.
        // Smaller widths set the bumps closer together.
        ReadOnlySpan<(int Colour, float Height, float Width)> rows =
            [(0x9CC3A8, 190, 90), (0x7FA878, 225, 70), (0x5E8A5E, 268, 55), (0x3F6B50, 312, 40)];
        for (var i = 0; i < rows.Length; i++)
        {
            var (colour, height, width) = rows[i];
            var seed = 60 + i;
            // Negative below the ridge: where the noise is 0, the first row at y = 200 gives 190 -
            // 200 = -10, so the hill is filled down to the picture's edge.
            picture.Fill(point => height - point.Y + 26 * Noise.Rough(new Vector2(point.X / width, seed), seed),
                Solid(colour));
        }

        return picture;
    }

    static Picture Framed(int width, int height, float corner, int high, int low)
    {
        // Ends 3 pixels above the bottom, which leaves room for the shadow to show beneath it.
        var outside = Forms.Panel(2, 2, width - 2, height - 3, corner);
        // From the outline inwards come 2 pixels of ink, 3 of brass, 1.5 of ink and then the
        // filling, with a pale streak near the top.
        return new Picture(width, height)
            .Fill(Forms.Panel(2, 4, width - 2, height - 0.5f, corner), Solid(0x2A1C24, 0.35f))
            .Fill(outside, Ink1)
            .Fill(outside.Grown(-2), Down(height, PaleBrass, Brass))
            .Fill(outside.Grown(-5), Ink1)
            .Fill(outside.Grown(-6.5f), Down(height, Solid(high), Solid(low)))
            .Fill(Forms.Panel(10, 9, width - 10, 11, 1), Solid(0xFFFFFF, 0.35f));
    }

    static Picture Bar(int width, int height, int high, int low)
    {
        // At a height of 24 the corner of 11 is half the form's 22 pixels, so the ends are half
        // circles; taller bars get a short straight piece.
        var outside = Forms.Panel(1, 1, width - 1, height - 1, 11);
        return new Picture(width, height).Fill(outside, Ink1).Fill(outside.Grown(-2),
            Down(height, Solid(high), Solid(low)))
            .Fill(Forms.Panel(9, 5, width - 9, 8, 1.5f), Solid(0xFFFFFF, 0.4f));
    }

    static Picture Knob() => new Picture(40, 40)
        .Fill(Forms.Circle(20, 21, 18), Solid(0x2A1C24, 0.35f)).Fill(Forms.Circle(20, 19, 17.5f), Ink1)
        .Fill(Forms.Circle(20, 19, 15.5f), Down(40, PaleBrass, Brass)).Fill(Forms.Circle(20, 19, 8),
            Down(40, Solid(0xD9705A), Solid(0xB84A40)));

    /// <summary>
    /// Both strokes cross at (24, 24), the middle of the knob.
    /// </summary>
    static Picture Cross() => Knobbed(0xD9705A, 0xB84A40)
        .Fill(Forms.Line(17, 17, 31, 31, 5), Solid(0xFFF6E0)).Fill(Forms.Line(31, 17, 17, 31, 5), Solid(0xFFF6E0));

    /// <summary>
    /// The strokes share the point (22, 32), where their round ends close the joint.
    /// </summary>
    static Picture Tick() => Knobbed(0x6FB29A, 0x3E8E87)
        .Fill(Forms.Line(15, 25, 22, 32, 5), Solid(0xFFF6E0)).Fill(Forms.Line(22, 32, 33, 17, 5), Solid(0xFFF6E0));

    static Picture Arrow() => Knobbed(0xF0A95B, 0xD97B3F)
        .Fill(Forms.Line(20, 15, 30, 24, 5), Solid(0xFFF6E0)).Fill(Forms.Line(30, 24, 20, 33, 5), Solid(0xFFF6E0));

    /// <summary>
    /// The face that cross, tick and arrow draw upon, so their coordinates depend on its size of
    /// 48.
    /// </summary>
    static Picture Knobbed(int high, int low) => new Picture(48, 48)
        .Fill(Forms.Circle(24, 26, 21), Solid(0x2A1C24, 0.35f)).Fill(Forms.Circle(24, 24, 21), Ink1)
        .Fill(Forms.Circle(24, 24, 19), Down(48, PaleBrass, Brass)).Fill(Forms.Circle(24, 24, 15.5f),
            Down(48, Solid(high), Solid(low)));

    /// <summary>
    /// Runs over the height of the picture and not of the form, so an inset filling begins slightly
    /// past the high colour.
    /// </summary>
    static Func<Vector2,
        Vector4> Down(int height, Vector4 high, Vector4 low) => point => Vector4.Lerp(high, low, point.Y / height);

    static Vector4 Solid(int colour, float alpha = 1) => new(Palette.Rgb(colour), alpha);
}
