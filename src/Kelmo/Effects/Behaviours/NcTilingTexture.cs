/*
 * Hands tiling and offset to a TiledTexture, which notes the size of the transform in OnMade and
 * takes the object in Begin.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Repeats the texture of its object.</summary>
public sealed class NcTilingTexture : NcEffectBehaviour
{
    public float m_fTilingX = 2;
    public float m_fTilingY = 2;
    public float m_fOffsetX;
    public float m_fOffsetY;

    /// <summary>A larger object shows more tiles, not larger ones.</summary>
    public bool m_bFixedTileSize;

    readonly TiledTexture texture = new();

    internal override void OnMade(EffectInstance effect) => texture.NoteSize(Transform);

    protected override void Begin()
    {
        if (!texture.Take(SceneObject))
            Complain("nothing draws it");
        Show();
    }

    protected override void OnFrame()
    {
        // Without a fixed tile size the values are handed over only in Begin, so later changes to
        // the fields wait for the next one.
        if (m_bFixedTileSize)
            Show();
    }

    void Show() => texture.Show(new Vector2(m_fTilingX, m_fTilingY), new Vector2(m_fOffsetX, m_fOffsetY), m_bFixedTileSize);
}
