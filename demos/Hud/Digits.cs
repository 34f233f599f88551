/*
 * Paints the digits 0 to 9 side by side into one texture and registers it as an atlas under a name
 * that Blows uses. AddAtlas asks ColourAt for each pixel, which looks for the nearest stroke of
 * that digit and turns the distance into gold, dark edge or nothing. It has to run before numbers
 * are shown with this atlas.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>An atlas of golden digits with a dark edge, each made of some of seven strokes.</summary>
static class Digits
{
    public const string Atlas = "digits";

    const int Width = 26, Height = 40;

    /// <summary>Left, right and lower left ends of the strokes, from the top to the bottom.</summary>
    static readonly (Vector2 From, Vector2 To)[] strokes =
    [
        (new(7, 33), new(19, 33)), (new(7, 33), new(7, 20)), (new(19, 33), new(19, 20)), (new(7, 20), new(19, 20)),
        (new(7, 20), new(7, 7)), (new(19, 20), new(19, 7)), (new(7, 7), new(19, 7)),
    ];

    /// <summary>
    /// Indexed by digit; each character is an index into strokes. So 1 consists of strokes 2 and 5,
    /// the two on the right.
    /// </summary>
    static readonly string[] strokesOf =
        ["012456", "25", "02346", "02356", "1235", "01356", "013456", "025", "0123456", "012356"];

    public static void AddAtlas()
    {
        var texture = new Texture2D(Width * 10, Height, TextureFormat.Rgba32, false);
        for (var x = 0; x < Width * 10; x++)
            for (var y = 0; y < Height; y++)
                texture.SetPixel(x, y, ColourAt(strokesOf[x / Width], new Vector2(x % Width + 0.5f, y + 0.5f)));
        texture.Apply();
        UIHost.AddAtlas(Atlas, new UILib.UIAtlasHolder
        {
            uiAtlas = texture,
            nameArray = [.. Enumerable.Range(0, 10).Select(static digit => $"{digit}")],
            spriteArray = [.. Enumerable.Range(0, 10).Select(digit =>
                Sprite.Create(texture, new Rect(digit * Width, 0, Width, Height), Vector2.Zero))],
        });
    }

    static Colour ColourAt(string digit, Vector2 point)
    {
        // The strokes end 7 pixels or more from the border of a cell and the colour ends at 5.5,
        // so neighbouring digits don't touch.
        var away = digit.Min(stroke => DistanceTo(strokes[stroke - '0'], point));
        var gold = Colour.Lerp(new Colour(1, 0.55f, 0.1f), new Colour(1, 0.95f, 0.5f), point.Y / Height);
        // Gold up to a distance of 2.5, dark from 3.5 on. The alpha below stays full up to 4.5 and
        // reaches 0 at 5.5.
        var colour = Colour.Lerp(gold, new Colour(0.3f, 0.08f, 0), Math.Clamp(away - 2.5f, 0, 1));
        colour.A = Math.Clamp(5.5f - away, 0, 1);
        return colour;
    }

    static float DistanceTo((Vector2 From, Vector2 To) stroke, Vector2 point)
    {
        var way = stroke.To - stroke.From;
        // Limits the foot of the perpendicular to the stroke, which makes its ends round. For (22,
        // 37) and the top stroke 1.25 becomes 1, so the distance is taken to (19, 33) and is 5.
        var part = Math.Clamp(Vector2.Dot(point - stroke.From, way) / way.LengthSquared(), 0, 1);
        return Vector2.Distance(point, stroke.From + way * part);
    }
}
