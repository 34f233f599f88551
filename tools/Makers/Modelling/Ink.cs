/*
 * Defines the colours and paints them into one picture that shapes share. An ink's number is its
 * column: Uv finds the middle of that column for a vertex, and Paint fills the same column with
 * the tones that Colour mixes from Base. Both must agree on the order of the inks and on which end
 * is dark.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>The colours everything is made of. Each is one column of the palette picture, dark below, sunlit
/// above.</summary>
internal enum Ink
{
    /// <summary>
    /// Inserting or moving an ink shifts the columns behind it, so models and picture must then be
    /// made anew together.
    /// </summary>
    Skin, SkinWarm, Hair, HairPale, Cream, Red, Teal, Navy, Leather, Gold,
    Metal, Black, White, Leaf, LeafFresh, LeafGold, Pine, Bark, Wood, WoodPale,
    Plaster, Roof, RoofBlue, Stone, StoneDark, Grass, Earth, Sand, Pink, Violet,
    Cap, Stem, Fur, FurPale, Antler, Glow, Water, Snow, Straw, Night,
}

internal static class Palette
{
    /// <summary>
    /// Uv aims at the middle, two pixels from either edge, so that smooth filtering does not blend
    /// in the neighbouring ink.
    /// </summary>
    public const int ColumnWidth = 4;
    public const int Height = 64;
    /// <summary>
    /// Right as a column count only while the inks are numbered from 0 without gaps.
    /// </summary>
    public static readonly int Count = Enum.GetValues<Ink>().Length;

    static readonly Vector3 Shadow = Rgb(0x4A3560);
    static readonly Vector3 Sun = Rgb(0xFFE9B0);

    /// <summary>Where a colour lies in the picture; the shade runs from 0, dark, to 1, sunlit.</summary>
    public static Vector2 Uv(Ink ink, float shade) =>
        new(((int)ink + 0.5f) / Count, 0.02f + 0.96f * float.Clamp(shade, 0, 1));

    public static Vector3 Colour(Ink ink, float shade)
    {
        var middle = Base(ink);
        // Glow skips the violet shadow and stays bright even at its darkest.
        if (ink is Ink.Glow)
            return Vector3.Lerp(Rgb(0xFFB347), Rgb(0xFFF6C8), shade);
        var dark = Vector3.Lerp(middle * 0.66f, Shadow, 0.3f);
        var light = Vector3.Lerp(middle * 1.08f, Sun, 0.22f);
        // Shade 0.5 gives the base colour itself, 0.25 lies halfway to the dark tone and 0.75
        // halfway to the light one. The clamp matters for pale inks: the red of White would reach
        // about 1.05 at full light.
        return Vector3.Clamp(shade < 0.5f ? Vector3.Lerp(dark, middle, shade * 2)
            : Vector3.Lerp(middle, light, shade * 2 - 1),
            Vector3.Zero, Vector3.One);
    }

    public static Picture Paint() => Paint(static ink => ink);

    /// <summary>With other colours in some of the columns: who wears it looks different.</summary>
    public static Picture Paint(Func<Ink, Ink> dye)
    {
        // Row 0 is the top and has shade 0.992, row 63 has 0.008. The dye is asked what to paint
        // in a column, while the column keeps its place, so the same mesh can wear another
        // picture.
        var picture = new Picture(Count * ColumnWidth, Height);
        for (var y = 0; y < Height; y++)
            for (var x = 0; x < picture.Width; x++)
                picture[x, y] = new Vector4(Colour(dye((Ink)(x / ColumnWidth)), 1 - (y + 0.5f) / Height), 1);
        return picture;
    }

    /// <summary>
    /// The highest byte is red: 0x4A3560 gives 74, 53 and 96, each divided by 255.
    /// </summary>
    public static Vector3 Rgb(int hex) => new Vector3(hex >> 16 & 0xFF, hex >> 8 & 0xFF, hex & 0xFF) / 255;

    /// <summary>
    /// Only Glow falls to the last arm; a new ink without an arm of its own would silently get that
    /// colour too.
    /// </summary>
    static Vector3 Base(Ink ink) => Rgb(ink switch
    {
        Ink.Skin => 0xFACBA2,
        Ink.SkinWarm => 0xE89A7A,
        Ink.Hair => 0x7A4326,
        Ink.HairPale => 0xD9A657,
        Ink.Cream => 0xF3E3C3,
        Ink.Red => 0xC9493A,
        Ink.Teal => 0x3E8E87,
        Ink.Navy => 0x46587E,
        Ink.Leather => 0x8C5A36,
        Ink.Gold => 0xE9B44C,
        Ink.Metal => 0xB9C2CC,
        Ink.Black => 0x2E2433,
        Ink.White => 0xFBF7EE,
        Ink.Leaf => 0x7FA346,
        Ink.LeafFresh => 0xA6BF4B,
        Ink.LeafGold => 0xE39B3B,
        Ink.Pine => 0x4C7F59,
        Ink.Bark => 0x7D5638,
        Ink.Wood => 0x9A6A42,
        Ink.WoodPale => 0xC79A63,
        Ink.Plaster => 0xF0DDB8,
        Ink.Roof => 0xD96B43,
        Ink.RoofBlue => 0x5B7C97,
        Ink.Stone => 0xB3A899,
        Ink.StoneDark => 0x877C7A,
        Ink.Grass => 0x93B552,
        Ink.Earth => 0xB98D5E,
        Ink.Sand => 0xE5CB93,
        Ink.Pink => 0xE98B93,
        Ink.Violet => 0x9B78B8,
        Ink.Cap => 0xD24B3E,
        Ink.Stem => 0xEEDDBE,
        Ink.Fur => 0xB5773F,
        Ink.FurPale => 0xEAD2A6,
        Ink.Antler => 0xDCC08C,
        Ink.Water => 0x5FB0B5,
        Ink.Snow => 0xF4F1EC,
        Ink.Straw => 0xDDB562,
        Ink.Night => 0x3B3A5E,
        _ => 0xFFD77A,
    });
}
