/*
 * Settles which frames are played and at what times, then draws them one by one. When the
 * behaviour begins, ChooseFrames fills the times, the frames and the factory, and TakePlane
 * prepares the mesh. After that Show gets a frame number counted from m_nStartFrame, and either
 * moves the texture window to a tile or hands a frame of the list to the view.
 */
using Kelmo.Engine;

namespace Kelmo;

// Where the frames come from, and how each is drawn.
public sealed partial class NcSpriteAnimation
{
    /// <summary>
    /// One plane for each pair of mesh type and alignment, handed to all that ask for it, so a
    /// change to one is seen by all.
    /// </summary>
    static readonly ClientValue<Dictionary<(SpriteMeshType, SpriteAlignType), Mesh>> planes = new(static () => []);

    readonly SpriteView view = new();
    NcFrameInfo[] frames = [];

    bool ShowsTiles => m_TextureType == SpriteTextureType.TileTexture;

    int SpriteIndex => factory.OrNull()?.Chosen ?? m_nSpriteFactoryIndex;

    NcSpriteFactory? FindFactory() =>
        SceneObject.FindComponent<NcSpriteFactory>().OrNull() ?? m_NcSpriteFactoryPrefab.OrNull()?.FindComponent<NcSpriteFactory>();

    void ChooseFrames()
    {
        // Only a factory on this object is kept and told of frames; one from the prefab just lends
        // its sprite.
        factory = SceneObject.FindComponent<NcSpriteFactory>();
        (times, frames) = (default, m_NcSpriteFrameInfos);
        if (m_TextureType == SpriteTextureType.SpriteFactory)
        {
            if (FindFactory().OrNull()?.GetSpriteNode(SpriteIndex) is { } sprite)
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
            // Playing goes on: with 6 frames, start 3 and count 4, the last step would be index 6,
            // which Show passes over.
            Complain("its frames go beyond the list");
        }

        // Still zero when no branch above has set the times.
        if (times.Frames == 0)
            times = m_TextureType == SpriteTextureType.SpriteFactory
                ? Times(SpritePlayMode.DEFAULT, 1, UsualRate, false, 0, 0, 0)
                : OwnTimes();
    }

    /// <summary>Tiles are shown on whatever mesh there is; frames of a list each need a rectangle of their own.</summary>
    void TakePlane()
    {
        view.Take(SceneObject);
        if (ShowsTiles && !view.HasMesh)
            view.Show(SharedPlane());
    }

    Mesh SharedPlane()
    {
        if (!planes.Value.TryGetValue((m_MeshType, m_AlignType), out var shared))
            planes.Value.Add((m_MeshType, m_AlignType), shared = SpritePlane.Make(m_MeshType, m_AlignType));
        return shared;
    }

    void Show(int frame)
    {
        // Restart sets shown to -1, so the first frame is drawn even if it was the last one seen.
        if (frame == shown)
            return;
        shown = frame;
        if (ShowsTiles)
            TextureWindow.Show(renderer!, TextureWindow.Tile(
                Math.Max(frame + m_nStartFrame, 0), Math.Max(m_nTilingX, 1), Math.Max(m_nTilingY, 1)));
        else if (frame + m_nStartFrame >= 0 && frame + m_nStartFrame < frames.Length)
            view.Show(frames[frame + m_nStartFrame], m_MeshType, m_AlignType, m_fUvScale, m_fShowRate, m_bTrimCenterAlign);
    }
}
