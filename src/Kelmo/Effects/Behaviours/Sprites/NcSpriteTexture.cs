using Kelmo.Engine;

namespace Kelmo;

/// <summary>Shows one frame of a sprite, which stays.</summary>
public sealed class NcSpriteTexture : NcEffectBehaviour, IShowsSprite
{
    /// <summary>Holds the factory, unless that is on this object.</summary>
    public SceneObject? m_NcSpriteFactoryPrefab;

    /// <summary>Without a factory.</summary>
    public NcFrameInfo[] m_NcSpriteFrameInfos = [];

    /// <summary>A factor on the frame's size, likewise.</summary>
    public float m_fUvScale = 1;

    /// <summary>The sprite of the factory.</summary>
    public int m_nSpriteFactoryIndex;

    public int m_nFrameIndex;
    public SpriteMeshType m_MeshType;
    public SpriteAlignType m_AlignType = SpriteAlignType.CENTER;

    /// <summary>How much of the frame is seen, from the left.</summary>
    public float m_fShowRate = 1;

    readonly SpriteView view = new();

    /// <summary>From the factory on the same object.</summary>
    void IShowsSprite.ShowSprite(NcSpriteNode sprite, bool restarts)
    {
        if (IsActiveAndEnabled && sprite.m_FrameInfos.Length > 0)
            Show(sprite.m_FrameInfos[Math.Clamp(m_nFrameIndex, 0, sprite.m_FrameInfos.Length - 1)]);
    }

    protected override void Begin()
    {
        view.Take(SceneObject);
        var frames = m_NcSpriteFrameInfos;
        if (FindFactory() is { } factory)
            frames = factory.GetSpriteNode(factory.Chosen ?? m_nSpriteFactoryIndex)?.m_FrameInfos ?? [];
        if ((uint)m_nFrameIndex < (uint)frames.Length)
            Show(frames[m_nFrameIndex]);
        else
            Complain("there is no such frame");
    }

    protected override void OnDisabled() => view.GiveBack();

    NcSpriteFactory? FindFactory() =>
        SceneObject.FindComponent<NcSpriteFactory>().OrNull() ?? m_NcSpriteFactoryPrefab.OrNull()?.FindComponent<NcSpriteFactory>();

    void Show(NcFrameInfo frame) =>
        view.Show(frame, m_MeshType, m_AlignType, FindFactory().OrNull()?.m_fUvScale ?? m_fUvScale, m_fShowRate);
}
