/*
 * Packs many textures into one square picture. Pack takes the largest level of each, PlaceAll
 * looks for the smallest side that AtlasLayout can fill and halves the pictures when none will do,
 * and the pixels are then copied to their places. LayOutAtlas offers the placing alone, for sizes
 * without pixels.
 */
using System.Numerics;

namespace Kelmo.Engine;

public sealed partial class Texture2D
{
    const int LargestAtlas = 2048;

    /// <summary>Finds a place for rectangles on a square. False when they do not fit; the list is empty then.</summary>
    public static bool LayOutAtlas(Vector2[] sizes, int padding, int atlasSize, List<Rect> into)
    {
        into.Clear();
        if (AtlasLayout.Place(sizes, CheckedPadding(padding), atlasSize) is not { } places)
            return false;
        into.AddRange(places);
        return true;
    }

    /// <summary>
    /// Becomes the smallest atlas that holds all the textures, which are halved until they fit. Where each of them is, in
    /// parts of the sides.
    /// </summary>
    public Rect[] Pack(Texture2D[] textures, int padding, int maxSize = LargestAtlas, bool makeUnreadable = false)
    {
        CheckSize(maxSize, maxSize);
        var pictures = Array.ConvertAll(textures, static texture => texture.Level(0));
        // Halved pictures replace those in the array, so the copying below uses the sizes that the
        // places were found for.
        var (places, side) = PlaceAll(ref pictures, CheckedPadding(padding), maxSize);
        var atlas = new Picture(side, side, Format);
        for (var i = 0; i < pictures.Length; i++)
        {
            var picture = pictures[i];
            var colours = new Colour[picture.Width * picture.Height];
            picture.CopyTo(0, 0, picture.Width, picture.Height, colours);
            atlas.CopyFrom((int)places[i].X, (int)places[i].Y, picture.Width, picture.Height, colours);
        }

        Show(atlas, makeUnreadable);
        // Places turn from pixels into parts of the final side: 256 on a side of 1024 becomes
        // 0.25.
        return Array.ConvertAll(
            places, place => new Rect(place.X / side, place.Y / side, place.Width / side, place.Height / side));
    }

    static (Rect[] Places, int Side) PlaceAll(ref Picture[] pictures, int padding, int maxSize)
    {
        while (true)
        {
            var sizes = Array.ConvertAll(pictures, static picture => new Vector2(picture.Width, picture.Height));
            // Sides double, and the last try is cut to the limit: for 1000 they go 1, 2, 4 up to
            // 512 and then 1000.
            for (var side = 1; side < maxSize * 2; side *= 2)
                if (AtlasLayout.Place(sizes, padding, Math.Min(side, maxSize)) is { } places)
                    return (places, Math.Min(side, maxSize));
            // Pictures of one pixel cannot shrink further, so without this the loop would never
            // end.
            if (Array.TrueForAll(pictures, static picture => picture is { Width: 1, Height: 1 }))
                throw new ArgumentException($"{pictures.Length} textures do not fit on {maxSize} x {maxSize} pixels");
            // All are halved together, which keeps their sizes in proportion, and the search
            // starts again from side 1.
            pictures = Array.ConvertAll(pictures, static picture => picture.Half());
        }
    }

    static int CheckedPadding(int padding) => padding is >= 0 and <= LargestAtlas
        ? padding
        : throw new ArgumentOutOfRangeException(nameof(padding), padding, $"0 to {LargestAtlas} pixels lie between textures");
}
