using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The rectangle on which an object shows frames of a sprite, in the place of whatever mesh it has.</summary>
sealed class SpriteView
{
    readonly Vector3[] corners = new Vector3[4];
    readonly Vector2[] uvs = new Vector2[4];
    ShownMesh? shown;
    Mesh? plane;

    /// <summary>The object has a mesh already.</summary>
    public bool HasMesh => shown!.IsAuthored;

    public void Take(SceneObject target) => shown = ShownMesh.Of(target);

    public void GiveBack() => shown?.SetShape(null);

    /// <summary>A mesh that others show, too.</summary>
    public void Show(Mesh mesh) => shown!.SetShape(mesh);

    /// <param name="scale">On the frame's own size.</param>
    /// <param name="showRate">How much of it is seen, from the left.</param>
    /// <param name="isCentred">The visible part lies in the middle, not where it was in the frame.</param>
    public void Show(
        NcFrameInfo frame, SpriteMeshType type, SpriteAlignType align, float scale, float showRate, bool isCentred = false)
    {
        if (plane == null)
            plane = SpritePlane.Make(type, align);
        var (part, texture) = (frame.m_FrameUvOffset, frame.m_TextureUvOffset);
        if (isCentred)
            part.Position = (Vector2.One - part.Size) / 2;
        part.Width *= showRate;
        texture.Width *= showRate;
        SpritePlane.Place(corners, part, frame.m_FrameScale * scale, align);
        SpritePlane.Fill(uvs, texture);
        plane.Vertices = corners;
        plane.SetUvs(0, uvs);
        plane.RecalculateBounds();
        shown!.SetShape(plane, isOwn: true);
    }
}
