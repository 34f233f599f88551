using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Shows a texture, or a part of it.</summary>
public class RawImage : MaskableGraphic
{
    [Stored("Texture")]
    Texture? texture;

    [Stored("UvRect")]
    Rect uvRect = new(0, 0, 1, 1);

    /// <summary>One unit for each pixel of the shown part.</summary>
    public override void SetNativeSize()
    {
        if (MainTexture is not { } shown)
            return;
        UiRect.AnchorMax = UiRect.AnchorMin;
        UiRect.SizeDelta = new Vector2(
            MathF.Round(shown.Width * uvRect.Width), MathF.Round(shown.Height * uvRect.Height));
    }

    /// <summary>A texture that was unloaded is seen as nothing, not as a plain rectangle.</summary>
    public override Texture? MainTexture => texture is { IsAlive: false }
        ? Texture2D.Black
        : texture ?? Material?.MainTexture.OrNull() ?? GraphicDefaults.Texture;

    public Texture? Texture
    {
        get => texture;
        set
        {
            if (ReferenceEquals(texture, value))
                return;
            texture = value;
            MarkVerticesDirty();
            MarkMaterialDirty();
        }
    }

    /// <summary>The shown part, 0 to 1 for the whole texture.</summary>
    public Rect UvRect
    {
        get => uvRect;
        set
        {
            if (uvRect == value)
                return;
            uvRect = value;
            MarkVerticesDirty();
        }
    }

    protected internal override void FillMesh(VertexStream stream)
    {
        var rect = PixelAdjustedRect();
        stream.AddQuad(rect.MinCorner, rect.MaxCorner, Colour, uvRect.MinCorner, uvRect.MaxCorner);
    }
}
