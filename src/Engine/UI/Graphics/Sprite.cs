using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A part of a texture that is shown as a picture of its own. Lengths in pixels of the texture.</summary>
public sealed class Sprite : EngineObject
{
    public const float StandardPixelsPerUnit = 100;

    Vector2[] outline = [];

    Sprite(Texture2D? texture, Rect rect, Vector2 pivot, float pixelsPerUnit, Vector4 border)
    {
        Texture = texture;
        Rect = rect;
        Pivot = pivot;
        PixelsPerUnit = pixelsPerUnit > 0 ? pixelsPerUnit : StandardPixelsPerUnit;
        Border = border;
    }

    /// <summary>None once the texture is destroyed: the sprite then draws nothing.</summary>
    public Texture2D? Texture { get; }

    /// <summary>Counted from the lower left of the texture.</summary>
    public Rect Rect { get; }

    /// <summary>As a fraction of the rectangle.</summary>
    public Vector2 Pivot { get; }

    /// <summary>Widths of the left, bottom, right and top edge that do not stretch.</summary>
    public Vector4 Border { get; }

    public float PixelsPerUnit { get; }

    /// <summary>
    /// Corners as fractions of the rectangle, three for each triangle. Empty for the whole rectangle.
    /// </summary>
    public Vector2[] Outline
    {
        get => outline;
        init => outline = value;
    }

    /// <summary>Left, bottom, right and top edge in texture coordinates.</summary>
    internal Vector4 OuterUv => ToUv(Rect.X, Rect.Y, Rect.MaxX, Rect.MaxY);

    /// <summary>The same for the part inside the border.</summary>
    internal Vector4 InnerUv =>
        ToUv(Rect.X + Border.X, Rect.Y + Border.Y, Rect.MaxX - Border.Z, Rect.MaxY - Border.W);

    public static Sprite Create(Texture2D texture) =>
        Create(texture, new Rect(0, 0, texture.Width, texture.Height), new Vector2(0.5f));

    /// <param name="rect">May not reach beyond the texture.</param>
    public static Sprite Create(
        Texture2D texture, Rect rect, Vector2 pivot,
        float pixelsPerUnit = StandardPixelsPerUnit, Vector4 border = default)
    {
        ArgumentNullException.ThrowIfNull(texture);
        if (!(rect is { X: >= 0, Y: >= 0, Width: >= 0, Height: >= 0 }
            && rect.MaxX <= texture.Width && rect.MaxY <= texture.Height))
            throw new ArgumentException(
                $"{rect} reaches beyond the texture of {texture.Width} x {texture.Height}", nameof(rect));
        return new Sprite(texture, rect, pivot, pixelsPerUnit, border) { Name = texture.Name };
    }

    Vector4 ToUv(float left, float bottom, float right, float top) => Texture.OrNull() is { } texture
        ? new Vector4(left / texture.Width, bottom / texture.Height, right / texture.Width, top / texture.Height)
        : default;
}
