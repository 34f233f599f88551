/*
 * Shows one small sprite drawn in each image kind, then filled by each method from each of its
 * origins. The sprite is painted in code: its frame makes stretching visible, and the colours
 * inside tell left from right and top from bottom. Build makes it once and gives the same one to
 * all the images, so differences on the page come from the settings alone.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class GalleryPictures : Demo
{
    static readonly string[] Names = ["simple", "sliced", "tiled", "filled", "without its centre"];

    public override string Summary => "the four kinds of image, and all ways to fill one";

    public override void Build()
    {
        var page = Workshop.Page(Workshop.Open());
        var sprite = Framed();
        for (var i = 0; i < 4; i++)
        {
            var image = Workshop.Add<Image>(page, $"{(ImageKind)i}", 40 + i * 240, 60, 220, 120);
            (image.Sprite, image.Kind, image.FillAmount) = (sprite, (ImageKind)i, 0.7f);
        }

        var open = Workshop.Add<Image>(page, "Open", 1000, 60, 220, 120);
        (open.Sprite, open.Kind, open.FillCentre) = (sprite, ImageKind.Sliced, false);
        for (var method = FillMethod.Horizontal; method <= FillMethod.Radial360; method++)
        {
            // The first methods, up to Vertical, have two ends to start from, the radial ones
            // four.
            for (var origin = 0; origin < (method <= FillMethod.Vertical ? 2 : 4); origin++)
            {
                // Odd methods go to the right half, and two methods share a line: value 3 with
                // origin 2 lands at 40 + 220 + 500 = 760 and 230 + 120 = 350.
                var (left, top) = (40 + origin * 110 + (int)method % 2 * 500, 230 + (int)method / 2 * 120);
                var image = Workshop.Add<Image>(page, $"{method} {origin}", left, top, 100, 100);
                (image.Sprite, image.Kind, image.FillMethod) = (sprite, ImageKind.Filled, method);
                (image.FillOrigin, image.FillAmount, image.FillClockwise) = (origin, 0.65f, origin % 2 == 0);
            }
        }

        var kept = Workshop.Add<Image>(page, "Kept", 1040, 230, 200, 100);
        (kept.Sprite, kept.PreserveAspect) = (sprite, true);
        // Same size as the picture above, but the square texture is shown here without
        // PreserveAspect.
        Workshop.Add<RawImage>(page, "Raw", 1040, 350, 200, 100).Texture = sprite.Texture;
        for (var i = 0; i < Names.Length; i++)
            Workshop.Label(page, Names[i], 40 + i * 240, 20, 220, 30, 16);
    }

    /// <summary>A frame of one colour around a picture that shows its directions.</summary>
    static Sprite Framed()
    {
        const int side = 48, edge = 8;
        var texture = new Texture2D(side, side, TextureFormat.Rgba32, false) { WrapMode = TextureWrapMode.Clamp };
        // The smaller distance to an edge decides: pixels 8 to 39 both ways get the gradient, red
        // growing with x and green with y, and the rest is frame.
        for (var y = 0; y < side; y++)
            for (var x = 0; x < side; x++)
                texture.SetPixel(x, y, Math.Min(Math.Min(x, y), Math.Min(side - 1 - x, side - 1 - y)) < edge
                    ? Workshop.Sky
                    : new Colour(x / (float)side, y / (float)side, 0.3f));
        texture.Apply();
        // The border equals the painted frame, so slicing cuts exactly where the colours change.
        return Sprite.Create(texture, new Rect(0, 0, side, side), new Vector2(0.5f), 100, new Vector4(edge));
    }
}
