using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The texture of an object, shown several times over.</summary>
sealed class TiledTexture
{
    Renderer? renderer;
    Vector3 authoredScale;

    /// <summary>Tiles that keep their size have that of this moment.</summary>
    public void NoteSize(Transform target) => authoredScale = target.LossyScale;

    /// <summary>False when nothing draws the object.</summary>
    public bool Take(SceneObject target)
    {
        renderer = target.FindComponent<Renderer>();
        if (authoredScale == Vector3.Zero)
            NoteSize(target.Transform);
        return renderer != null;
    }

    /// <param name="keepsTileSize">A larger object shows more tiles, not larger ones.</param>
    public void Show(Vector2 tiling, Vector2 offset, bool keepsTileSize)
    {
        if (renderer == null)
            return;
        if (keepsTileSize)
        {
            var scale = renderer.Transform.LossyScale;
            tiling.X *= authoredScale.X == 0 ? 1 : scale.X / authoredScale.X;
            tiling.Y *= authoredScale.Y == 0 ? 1 : scale.Y / authoredScale.Y;
        }

        TextureWindow.Show(renderer, new Vector4(tiling, offset.X, offset.Y));
    }
}
