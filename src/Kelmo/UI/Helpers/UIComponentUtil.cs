/*
 * Changes the picture, text or colour of UI components. Setters for a sprite or texture may also
 * resize the component, depending on its autoNativeSize. The alpha setters share SetAlpha, which
 * keeps the other channels, while the remaining colour setters replace the whole colour.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Changes pictures and texts with plain numbers. Colours are not limited to 0 to 1.</summary>
public static class UIComponentUtil
{
    /// <summary>None when there is no such path below the component's object.</summary>
    public static SceneObject? FindChild(Component component, string path) =>
        UITransformUtil.FindChild(component.Transform, path);

    public static void SetSprite(UILib.Image image, Sprite? sprite)
    {
        image.Sprite = sprite;
        // Comes after the assignment, so that the size is taken from the new sprite and not the
        // previous one.
        if (image.autoNativeSize)
            image.SetNativeSize();
    }

    public static void SetImageAlpha(UILib.Image image, float alpha) => SetAlpha(image, alpha);

    /// <summary>
    /// Builds a new colour from three channels, so the image's previous alpha is not carried over.
    /// </summary>
    public static void SetImageRgb(UILib.Image image, float red, float green, float blue) =>
        image.Colour = new Colour(red, green, blue);

    public static void SetImageColor(UILib.Image image, float red, float green, float blue, float alpha) =>
        image.Colour = new Colour(red, green, blue, alpha);

    public static void SetTexture(UILib.RawImage image, Texture? texture)
    {
        image.Texture = texture;
        if (image.autoNativeSize)
            image.SetNativeSize();
    }

    public static void SetRawImageAlpha(UILib.RawImage image, float alpha) => SetAlpha(image, alpha);

    public static void SetRawImageRgb(UILib.RawImage image, float red, float green, float blue) =>
        image.Colour = new Colour(red, green, blue);

    public static void SetRawImageColor(UILib.RawImage image, float red, float green, float blue, float alpha) =>
        image.Colour = new Colour(red, green, blue, alpha);

    /// <summary>
    /// Null clears the text.
    /// </summary>
    public static void SetText(UILib.Text text, string? content) => text.Text = content ?? "";

    public static void SetTextAlpha(UILib.Text text, float alpha) => SetAlpha(text, alpha);

    public static void SetTextRgb(UILib.Text text, float red, float green, float blue) =>
        text.Colour = new Colour(red, green, blue);

    public static void SetTextColor(UILib.Text text, float red, float green, float blue, float alpha) =>
        text.Colour = new Colour(red, green, blue, alpha);

    /// <summary>
    /// Reads the colour, changes a copy and assigns it back through the property: (1, 0.5, 0, 1)
    /// with alpha 0.25 becomes (1, 0.5, 0, 0.25).
    /// </summary>
    static void SetAlpha(Graphic graphic, float alpha) => graphic.Colour = graphic.Colour with { A = alpha };
}
