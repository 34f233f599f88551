using System.Numerics;
using Kelmo.Engine;

namespace UILib;

/// <summary>
/// Shows a plain image and its mirror image side by side, in the room of one. One with fixed edges is plain, too, as long
/// as its sprite has none.
/// </summary>
public class ImageMirror : UiMeshEffect
{
    [Stored("_direction")]
    internal MirrorDirection direction;

    public enum MirrorDirection
    {
        Horizontal = 0,
        Vertical = 1,
        Quater = 2,
    }

    public override void ModifyMesh(VertexStream stream)
    {
        if (IsActive() && Image is { } image && IsPlain(image) && MayGrow(stream, Images((int)direction)))
            stream.Mirror(image.PixelAdjustedRect(), (int)direction);
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);

    /// <summary>The size of the whole picture, of which the sprite is a part.</summary>
    public void SetNativeSize()
    {
        if (Image is not { } image || (image.OverrideSprite.OrNull() ?? image.Sprite.OrNull()) is not { } sprite)
            return;
        image.UiRect.AnchorMax = image.UiRect.AnchorMin;
        image.UiRect.SizeDelta = sprite.Rect.Size / image.PixelsPerUnit * Copies((int)direction);
        image.MarkVerticesDirty();
    }

    public UiRect? CachedRectTransform => Transform as UiRect;

    internal static int Images(int direction) => (int)(Copies(direction).X * Copies(direction).Y);

    internal static Vector2 Copies(int direction) => new(
        MirroredMesh.IsAlong(direction, 0) ? 2 : 1, MirroredMesh.IsAlong(direction, 1) ? 2 : 1);

    static bool IsPlain(Image image) =>
        image is { Kind: ImageKind.Simple } or { Kind: ImageKind.Sliced, HasBorder: false };

    Image? Image => SceneObject.FindComponent<Image>();
}
