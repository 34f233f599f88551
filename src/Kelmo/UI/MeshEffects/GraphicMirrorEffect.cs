using System.Numerics;
using Kelmo.Engine;

namespace UILib;

/// <summary>
/// Shows any graphic and its mirror image, in the room of one. The edges of an image with borders keep their width.
/// </summary>
public class GraphicMirrorEffect : UiMeshEffect
{
    public MirrorType mirrorType;

    /// <summary>Gets the native size.</summary>
    public UiRect? rectTransform;

    public enum MirrorType
    {
        Horizontal = 0,
        Vertical = 1,
        Quarter = 2,
    }

    /// <summary>The size of the whole picture, of which the graphic shows a part.</summary>
    public void SetNativeSize()
    {
        var size = Graphic switch
        {
            Image image when (image.OverrideSprite.OrNull() ?? image.Sprite.OrNull()) is { } sprite =>
                sprite.Rect.Size / image.PixelsPerUnit,
            RawImage { Texture: { } texture } when texture != null => new Vector2(texture.Width, texture.Height),
            _ => Vector2.Zero,
        };
        if (size != Vector2.Zero && rectTransform != null && Enum.IsDefined(mirrorType))
            rectTransform.SizeDelta = size * ImageMirror.Copies((int)mirrorType);
    }

    public override void ModifyMesh(VertexStream stream)
    {
        if (stream.VertexCount == 0 || !IsActive() || Graphic is not { } graphic
            || !MayGrow(stream, ImageMirror.Images((int)mirrorType)))
            return;
        var rect = graphic.PixelAdjustedRect();
        if (graphic is Image { Kind: ImageKind.Sliced, HasBorder: true } image)
            MirrorSliced(stream, image, rect);
        else if (graphic is not Image { Kind: not (ImageKind.Simple or ImageKind.Sliced) })
            stream.Mirror(rect, (int)mirrorType);
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);

    protected override void OnCreated() => rectTransform = rectTransform.OrNull() ?? Transform as UiRect;

    /// <summary>What lies behind the first border moves into the first half. Places count from the pivot.</summary>
    void MirrorSliced(VertexStream stream, Image image, Rect rect)
    {
        var borders = (image.OverrideSprite.OrNull() ?? image.Sprite!).Border / image.PixelsPerUnit;
        for (var axis = 0; axis < 2; axis++)
        {
            if (!MirroredMesh.IsAlong((int)mirrorType, axis))
                continue;
            var (start, size, centre) = (rect.MinCorner[axis], rect.Size[axis], rect.Centre[axis]);
            var both = borders[axis] + borders[axis + 2];
            var border = both != 0 && size < both ? borders[axis] * size / both : borders[axis];
            foreach (ref var vertex in stream.Vertices)
            {
                ref var position = ref vertex.Position;
                if (border > size * 0.5f && position[axis] >= centre)
                    position[axis] = centre;
                else if (position[axis] >= border)
                    position[axis] = (start + position[axis]) * 0.5f;
            }

            stream.AddImage(axis, centre);
        }
    }
}
