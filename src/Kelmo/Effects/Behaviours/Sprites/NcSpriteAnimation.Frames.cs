using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Where the frames come from, and how each is drawn.
public sealed partial class NcSpriteAnimation
{
    static readonly ClientValue<Dictionary<(SpriteMeshType, SpriteAlignType), Mesh>> planes = new(static () => []);

    readonly Vector3[] corners = new Vector3[4];
    readonly Vector2[] uvs = new Vector2[4];
    NcFrameInfo[] frames = [];
    MeshFilter? filter;
    Mesh? ownMesh;
    Mesh? plane;
    bool hasOwnFilter;

    bool ShowsTiles => m_TextureType == SpriteTextureType.TileTexture;

    int SpriteIndex => factory.OrNull()?.Chosen ?? m_nSpriteFactoryIndex;

    void ChooseFrames()
    {
        factory = SceneObject.FindComponent<NcSpriteFactory>();
        (times, frames) = (default, m_NcSpriteFrameInfos);
        if (m_TextureType == SpriteTextureType.SpriteFactory)
        {
            var source = factory.OrNull() ?? m_NcSpriteFactoryPrefab.OrNull()?.FindComponent<NcSpriteFactory>();
            if (source.OrNull()?.GetSpriteNode(SpriteIndex) is { } sprite)
                (times, frames) = (TimesOf(sprite), sprite.m_FrameInfos);
            else
                Complain("its factory has no such sprite");
        }
        else if (ShowsTiles && (m_nTilingX <= 0 || m_nTilingY <= 0))
        {
            Complain("its texture has no tiles");
            times = Times(SpritePlayMode.DEFAULT, 1, UsualRate, m_bLoop, 0, 0, 0);
        }
        else if (!ShowsTiles && m_nStartFrame + m_nFrameCount > frames.Length)
        {
            Complain("its frames go beyond the list");
        }

        if (times.Frames == 0)
            times = m_TextureType == SpriteTextureType.SpriteFactory
                ? Times(SpritePlayMode.DEFAULT, 1, UsualRate, false, 0, 0, 0)
                : OwnTimes();
    }

    /// <summary>Tiles are shown on whatever mesh there is; frames of a list each need a rectangle of their own.</summary>
    void TakePlane()
    {
        filter = SceneObject.FindComponent<MeshFilter>();
        if (filter == null)
            (filter, hasOwnFilter) = (SceneObject.AddComponent<MeshFilter>(), true);
        ownMesh = filter.SharedMesh;
        if (!ShowsTiles)
            filter.SharedMesh = plane = plane.OrNull() ?? SpritePlane.Make(m_MeshType, m_AlignType);
        else if (ownMesh == null)
            filter.SharedMesh = SharedPlane();
    }

    void GivePlaneBack()
    {
        if (hasOwnFilter)
            DestroyNow(filter);
        else if (filter != null)
            filter.SharedMesh = ownMesh;
        (filter, hasOwnFilter) = (null, false);
    }

    Mesh SharedPlane()
    {
        if (!planes.Value.TryGetValue((m_MeshType, m_AlignType), out var shared))
            planes.Value.Add((m_MeshType, m_AlignType), shared = SpritePlane.Make(m_MeshType, m_AlignType));
        return shared;
    }

    void Show(int frame)
    {
        if (frame == shown)
            return;
        shown = frame;
        if (ShowsTiles)
            TextureWindow.Show(renderer!, TextureWindow.Tile(
                Math.Max(frame + m_nStartFrame, 0), Math.Max(m_nTilingX, 1), Math.Max(m_nTilingY, 1)));
        else if (frame + m_nStartFrame >= 0 && frame + m_nStartFrame < frames.Length)
            Draw(frames[frame + m_nStartFrame]);
    }

    void Draw(NcFrameInfo frame)
    {
        var (part, texture) = (frame.m_FrameUvOffset, frame.m_TextureUvOffset);
        if (m_bTrimCenterAlign)
            part.Position = (Vector2.One - part.Size) / 2;
        part.Width *= m_fShowRate;
        texture.Width *= m_fShowRate;
        SpritePlane.Place(corners, part, frame.m_FrameScale * m_fUvScale, m_AlignType);
        SpritePlane.Fill(uvs, texture);
        var mesh = plane!;
        mesh.Vertices = corners;
        mesh.SetUvs(0, uvs);
        mesh.RecalculateBounds();
    }
}
