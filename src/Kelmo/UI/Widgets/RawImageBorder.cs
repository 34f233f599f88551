using System.Numerics;
using Kelmo.Engine;

namespace UILib;

/// <summary>Turns the raw image of its object into one whose edges keep their size.</summary>
public class RawImageBorder : ScriptComponent
{
    const float SmallestBorder = 1e-10f;

    /// <summary>Widths of the left, bottom, right and top edge in pixels.</summary>
    public Vector4 border;

    Sprite? borderSprite;

    public static Sprite? FindSprite(Texture texture, Vector4 border)
    {
        ArgumentNullException.ThrowIfNull(texture);
        return texture is Texture2D flat
            ? Sprite.Create(flat, new Rect(0, 0, flat.Width, flat.Height), Vector2.Zero, border: border)
            : null;
    }

    /// <summary>A picture that cannot be cut stays as it is.</summary>
    protected override void OnStart()
    {
        var raw = SceneObject.FindComponent<RawImage>();
        if (raw == null || raw.Texture == null || border.LengthSquared() < SmallestBorder)
            return;
        borderSprite = FindSprite(raw.Texture, border);
        if (borderSprite == null)
            return;
        var (takesHits, colour) = (raw.RaycastTarget, raw.Colour);
        DestroyNow(raw);
        var image = SceneObject.AddComponent<Image>();
        (image.Sprite, image.Kind) = (borderSprite, ImageKind.Sliced);
        (image.RaycastTarget, image.Colour) = (takesHits, colour);
    }

    protected override void OnDestroyed()
    {
        DestroyNow(borderSprite, true);
        borderSprite = null;
    }
}
