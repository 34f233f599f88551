/*
 * Compares the UI's material effects in a table: a column for each effect, and rows for a picture,
 * a text, a masked picture and a picture whose effect is switched off again. Build goes through
 * the list of effects, and AddColumn applies the same delegate to the four targets. All pictures
 * share one sprite, painted in code, whose loud rim would reveal an effect that reads beyond the
 * sprite's part of the texture. The first column has no effect and serves for comparison.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class UiMaterials : Demo
{
    /// <summary>
    /// Eight columns fit the page of 1280: the last begins at 16 + 7 x 157 = 1115 and ends at 1263.
    /// </summary>
    public const int Left = 16, Step = 157, Width = 148, Height = 111;

    /// <summary>Upper edges of the pictures, texts, masked pictures, and pictures whose effect is off again.</summary>
    public static readonly int[] Rows = [60, 200, 320, 480];

    /// <summary>From left to right.</summary>
    static readonly (string Name, Action<SceneObject> Add)[] effects =
    [
        ("Plain", static _ => { }),
        ("Blur", static target => target.AddComponent<PostUIBlurMaterial>()),
        ("Frosted glass", static target => target.AddComponent<PostUIFrostedGlassMaterial>()),
        ("Discoloured", static target => target.AddComponent<PostUIDiscolorMaterial>().scale = 0.35f),
        ("Grey", static target => target.AddComponent<PostUIGrayMaterial>()),
        ("Luminance", static target => target.AddComponent<PostUILuminanceMaterial>().luminance = 1.5f),
        ("Linear dodge", static target =>
        {
            // Colour and weight are set inside the delegate, while the target is still inactive,
            // so they are there when the effect wakes.
            var dodge = target.AddComponent<PostUILinearDodgeMaterial>();
            (dodge.color, dodge.weight) = (new Colour(0.9f, 0.6f, 0.1f), 0.5f);
        }),
        ("Dissolve", static target => target.AddComponent<PostUIDissolveMaterial>()),
    ];

    /// <summary>
    /// Painted once per demo and used by all 24 pictures, three in each column.
    /// </summary>
    readonly Sprite lake = Lake();

    public override string Summary => "all materials of the UI on pictures, texts and inside masks";

    public override void Build()
    {
        _ = new Client();
        var page = Workshop.Page(Workshop.Open());
        Workshop.Label(page, "Below: the same pictures with their effects switched off again", Left, 440, 800, 30);
        for (var i = 0; i < effects.Length; i++)
            AddColumn(page, Left + i * Step, effects[i].Name, effects[i].Add);
        // Must follow the loop, since First throws when no such component exists. It sets the
        // value through one of the four components that the last column made.
        Resources.FindAll(typeof(PostUIDissolveMaterial)).Cast<PostUIDissolveMaterial>().First().SetFloatA(0.45f);
    }

    void AddColumn(UiRect page, float left, string name, Action<SceneObject> addEffect)
    {
        Workshop.Label(page, name, left, 20, Width, 30);
        AddEffect(AddPicture(page, left, Rows[0]), addEffect);

        // The text is complete before its effect is added, as are the pictures from AddPicture.
        var text = Workshop.Add<UILib.Text>(page, "Text", left, Rows[1], Width, 90);
        (text.Font, text.FontSize, text.Text) = (Workshop.Font, 40, "Ink 墨\nBrush");
        text.Colour = new Colour(0.95f, 0.5f, 0.3f);
        AddEffect(text, addEffect);

        var mask = Workshop.Panel(page, "Mask", left, Rows[2], 100, 90, Workshop.Slate);
        Workshop.Add<Mask>(mask);
        // The picture reaches 68 beyond the mask on the right and 41 below, so 80 x 70 of it
        // remain, and it's plain to see whether the effect respects the mask.
        AddEffect(AddPicture(mask, 20, 20), addEffect);

        var again = AddPicture(page, left, Rows[3]);
        AddEffect(again, addEffect);
        // In the column without an effect nothing is found, and the call is skipped.
        again.FindComponent<BasePostUIMaterial>().OrNull()?.SetEnabled(false);
    }

    /// <summary>
    /// The first one of its class decides with which values the effect begins, so it gets them before it wakes.
    /// </summary>
    static void AddEffect(Graphic graphic, Action<SceneObject> add)
    {
        // Waking waits while the object is inactive. On an active one AddComponent would wake the
        // effect before the delegate could set, say, the scale of 0.35.
        graphic.SceneObject.SetActive(false);
        add(graphic.SceneObject);
        graphic.SceneObject.SetActive(true);
    }

    Graphic AddPicture(Component parent, float left, float top)
    {
        var image = Workshop.Add<UILib.Image>(parent, "Lake", left, top, Width, Height);
        image.Sprite = lake;
        return image;
    }

    /// <summary>Lies in a texture among something loud that must never show.</summary>
    static Sprite Lake()
    {
        // The texture is 160 x 128 with the picture in its middle. The sprite's rectangle leaves
        // out the rim of 16 on each side.
        const int width = 128, height = 96, rim = 16;
        var texture = new Texture2D(width + 2 * rim, height + 2 * rim, TextureFormat.Rgba32, false);
        // Coordinates count from the picture's corner, so pixel 16 gives 0, while 15 gives less
        // than 0 and 144 gives 1, both of which are rim.
        for (var x = 0; x < texture.Width; x++)
            for (var y = 0; y < texture.Height; y++)
                texture.SetPixel(x, y, ColourAt((x - rim) / (float)width, (y - rim) / (float)height));
        texture.Apply();
        return Sprite.Create(texture, new Rect(rim, rim, width, height), new Vector2(0.5f));
    }

    /// <summary>
    /// Takes shares of the picture's width and height, with y upwards. The first match wins, so the
    /// order goes from front to back: boat, sun, sky, hills, water.
    /// </summary>
    static Colour ColourAt(float x, float y)
    {
        if (x is < 0 or >= 1 || y is < 0 or >= 1)
            return new Colour(1, 0, 1);
        var hills = 0.5f + 0.13f * MathF.Sin(x * 7) + 0.06f * MathF.Sin(x * 17);
        // The hull is a flat box. The sail is a triangle to the right of x 0.35 that narrows
        // upwards: 0.1 wide at y 0.3 and nothing at 0.5.
        var isBoat = y is > 0.2f and < 0.26f && Math.Abs(x - 0.35f) < 0.1f
            || y is > 0.26f and < 0.5f && x > 0.35f && x - 0.35f < (0.5f - y) * 0.5f;
        // The factor 1.33 is the ratio of 128 to 96 and keeps the sun round.
        return isBoat ? new Colour(0.95f, 0.9f, 0.8f)
            : new Vector2((x - 0.75f) * 1.33f, y - 0.82f).Length() < 0.09f ? new Colour(1, 0.8f, 0.3f)
            : y > hills ? Colour.Lerp(new Colour(0.95f, 0.65f, 0.45f), new Colour(0.3f, 0.5f, 0.8f), (y - 0.4f) * 1.8f)
            : y > 0.38f ? new Colour(0.2f, 0.42f, 0.25f)
            : Colour.Lerp(new Colour(0.1f, 0.25f, 0.45f), new Colour(0.3f, 0.5f, 0.65f), y * 2.5f);
    }
}
