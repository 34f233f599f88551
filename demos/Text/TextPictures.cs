/*
 * Paints small sprites from formulas, so the text demo needs no picture files. Wing and AddFaces
 * each give Draw a function from a position to a colour, and Draw samples it over a square
 * texture. Positions run from 0 to 1 with y pointing up.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Pictures that show at a glance what is left, right, up and down.</summary>
static class TextPictures
{
    public const string Atlas = "faces";

    const int Side = 64;

    public static void AddFaces()
    {
        // The sprites are made from this array in its own order, so a name and its picture share
        // an index.
        string[] names = ["calm", "blink"];
        UIHost.AddAtlas(Atlas, new UILib.UIAtlasHolder
        {
            nameArray = names,
            spriteArray = [.. names.Select(static name => Draw((x, y) => Face(x, y, name == "blink")))],
        });
    }

    /// <summary>A wing: the left half of a butterfly.</summary>
    public static Sprite Wing() => Draw(static (x, y) =>
    {
        // Multiplying y by 1.3 flattens the circle to an ellipse: 0.4 wide to each side but only
        // about 0.31 high. The body strip, tested first below, lies at the right edge, where a
        // mirrored copy joins on.
        var upper = new Vector2(x - 0.45f, (y - 0.68f) * 1.3f).Length() < 0.4f;
        var lower = new Vector2(x - 0.62f, (y - 0.26f) * 1.2f).Length() < 0.27f;
        var spot = new Vector2(x - 0.35f, y - 0.7f).Length() < 0.12f;
        return x > 0.94f && y is > 0.1f and < 0.9f ? new Colour(0.25f, 0.16f, 0.12f)
            : spot ? new Colour(1, 0.95f, 0.7f)
            : upper ? new Colour(0.95f, 0.55f, 0.2f)
            : lower ? new Colour(0.35f, 0.6f, 0.9f)
            : Colour.Clear;
    });

    static Colour Face(float x, float y, bool blinks)
    {
        var place = new Vector2(x - 0.5f, y - 0.5f);
        // The absolute value gives two eyes from one formula. Blinking multiplies the height by 5,
        // which shrinks an eye's half height from 0.1 to 0.02.
        var eye = new Vector2((Math.Abs(place.X) - 0.17f) * 1.4f, (place.Y - 0.1f) * (blinks ? 5 : 1)).Length() < 0.1f;
        // A ring of radius 0.28, cut off above -0.1, leaves a smile.
        var mouth = place.Y < -0.1f && Math.Abs(place.Length() - 0.28f) < 0.04f;
        return place.Length() > 0.48f ? Colour.Clear
            : eye || mouth ? new Colour(0.3f, 0.2f, 0.1f)
            : new Colour(1, 0.82f, 0.3f);
    }

    static Sprite Draw(Func<float, float, Colour> colourAt)
    {
        // Samples are taken at pixel centres, so the first is at 0.5 / 64 and neither 0 nor 1 is
        // reached. Apply must follow the SetPixel calls to upload them.
        var texture = new Texture2D(Side, Side, TextureFormat.Rgba32, false) { WrapMode = TextureWrapMode.Clamp };
        for (var y = 0; y < Side; y++)
            for (var x = 0; x < Side; x++)
                texture.SetPixel(x, y, colourAt((x + 0.5f) / Side, (y + 0.5f) / Side));
        texture.Apply();
        return Sprite.Create(texture, new Rect(0, 0, Side, Side), new Vector2(0.5f));
    }
}
