using Kelmo.Engine;

namespace Kelmo;

/// <summary>Sprites with names that may follow one another, each with effects and sounds in some of its frames.</summary>
public sealed class NcSpriteFactory : EffectMaker
{
    /// <summary>How often a sprite that repeats is seen before the next one of a sequence.</summary>
    const int RoundsInSequence = 3;

    public SpriteFactoryType m_SpriteType = SpriteFactoryType.Auto;
    public List<NcSpriteNode> m_SpriteList = [];

    /// <summary>The sprite at the beginning.</summary>
    public int m_nCurrentIndex;

    public int m_nMaxAtlasTextureSize = 2048;
    public bool m_bNeedRebuild;
    public int m_nBuildStartIndex;
    public float m_fSpriteResizeRate = 1;
    public bool m_bTrimBlack;
    public bool m_bTrimAlpha;

    /// <summary>A factor on the size of all sprites.</summary>
    public float m_fUvScale = 1;

    public float m_fTextureRatio = 1;

    /// <summary>For authors alone, like the next one.</summary>
    public SceneObject? m_CurrentEffect;

    public Component? m_CurrentSound;
    public SpriteShowType m_ShowType;
    public bool m_bShowEffect = true;
    public bool m_bTestMode;

    /// <summary>The sprites follow in their order, not as each one says. It begins again when the last one repeats.</summary>
    public bool m_bSequenceMode;

    readonly EffectSound sound = new();
    int? chosen;
    float copySpeed = 1;

    private protected override float CopySpeed => copySpeed;

    /// <summary>The sprite that somebody has chosen since the effect began; else that of whoever shows it.</summary>
    internal int? Chosen => chosen;

    public NcSpriteNode? GetSpriteNode(int index) =>
        (uint)index < (uint)m_SpriteList.Count ? m_SpriteList[index] : null;

    /// <summary>Seconds from a sprite to the end of the last one that follows it, with the effects of their frames.</summary>
    internal float TimeFrom(int index, NcSpriteAnimation shower, int level)
    {
        var (time, longest) = (0f, 0f);

        // Sprites that follow one another in a circle count once.
        for (var i = 0; i < m_SpriteList.Count && GetSpriteNode(index) is { } sprite; i++)
        {
            var times = shower.TimesOf(sprite);
            if (sprite.m_EffectPrefab != null)
                longest = Math.Max(longest, time + sprite.m_nEffectFrame / times.Rate
                    + EffectInstance.Measure(sprite.m_EffectPrefab, level + 1) / Math.Max(sprite.m_fEffectSpeed, 0.01f));
            var isLast = index == m_SpriteList.Count - 1;
            time += times.Seconds * (m_bSequenceMode && sprite.m_bLoop && !isLast ? RoundsInSequence : 1);
            index = m_bSequenceMode ? index + 1 : sprite.m_nNextSpriteIndex;
        }

        return Math.Max(time, longest);
    }

    /// <summary>False when there is no such sprite, or nothing to show it.</summary>
    /// <param name="runEffect">It plays from its first frame, with what belongs to it.</param>
    public bool SetSprite(int index, bool runEffect)
    {
        if (GetSpriteNode(index) is not { } sprite)
            return false;
        chosen = index;
        var shower = SceneObject.FindComponent(typeof(IShowsSprite)) as IShowsSprite;
        shower?.ShowSprite(sprite, runEffect);
        return shower != null;
    }

    internal override void OnPutAway()
    {
        base.OnPutAway();
        chosen = null;
    }

    /// <summary>A round is over. True when another sprite has taken over.</summary>
    internal bool OnAnimationLastFrame(int index, int round)
    {
        if (GetSpriteNode(index) is not { } sprite)
            return false;
        if (!m_bSequenceMode)
            return SetSprite(sprite.m_nNextSpriteIndex, runEffect: true);
        if (index == m_SpriteList.Count - 1)
            return sprite.m_bLoop && SetSprite(0, runEffect: true);
        if (round != (sprite.m_bLoop ? RoundsInSequence : 1))
            return false;
        return SetSprite(index + 1, runEffect: true);
    }

    /// <summary>To be told of every frame, also of those that a slow machine does not show.</summary>
    internal void OnFrameChanged(int index, int frame, int round)
    {
        if (GetSpriteNode(index) is not { } sprite)
            return;
        if (sprite.m_EffectPrefab != null && frame == sprite.m_nEffectFrame && !(sprite.m_bEffectOnlyFirst && round > 0))
            ShowEffect(sprite, sprite.m_EffectPrefab);
        if (sprite.m_AudioClip != null && frame == sprite.m_nSoundFrame && !(sprite.m_bSoundOnlyFirst && round > 0))
            sound.Play(Transform, new(
                sprite.m_AudioClip, sprite.m_bSoundLoop, sprite.m_fSoundVolume, sprite.m_fSoundPitch));
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        sound.StopLoop();
        chosen = null;
    }

    protected override void OnDestroyed() => sound.End();

    void ShowEffect(NcSpriteNode sprite, SceneObject template)
    {
        if (Transform.IsChildOf(template.Transform) || Effect?.IsPartOf(template) == true)
        {
            Complain("its sprite shows what it is part of");
            return;
        }

        if (Copies.Take(template, new EffectOrigin(template, Effect, IsAtOnce: false)) is not { } copy)
            return;
        var place = copy.Node.Transform;
        place.SetParent(Transform, keepWorld: false);
        place.LocalPosition = sprite.m_EffectPos;
        place.LocalRotation = Maths.FromEuler(sprite.m_EffectRot);
        place.LocalScale = template.Transform.LocalScale * sprite.m_fEffectScale;
        if (sprite.m_bEffectDetach)
            place.SetParent(EffectTree.OutsideOf(SceneObject));
        copy.Node.FindComponent<NcSpriteFactory>().OrNull()?.SetSprite(sprite.m_nSpriteFactoryIndex, runEffect: false);
        copySpeed = sprite.m_fEffectSpeed;
        Show(copy);
        Transform.Parent.OrNull()?.SceneObject.SendMessage("OnSpriteEffect", copy.Node, MessageOptions.DontRequireReceiver);
    }
}
