using Kelmo.Engine;

namespace Kelmo;

/// <summary>Places copies of a template, once or again and again: sparks of sparks, or a whole other effect.</summary>
public sealed class NcAttachPrefab : EffectSpawner
{
    /// <summary>Templates that hold each other are copied into each other so far.</summary>
    const int MostLevels = 30;

    public AttachType m_AttachType;

    /// <summary>Seconds before the first copy.</summary>
    public float m_fDelayTime;

    /// <summary>Seconds between two copies; without them all come at once.</summary>
    public float m_fRepeatTime;

    /// <summary>How many copies there are; 0 is one, or with a repeat time as many as fit.</summary>
    public int m_nRepeatCount;

    /// <summary>Another effect, or an inactive object of the same one.</summary>
    public SceneObject? m_AttachPrefab;

    public float m_fPrefabSpeed = 1;

    /// <summary>Seconds after which each copy ends; 0 leaves that to the copy.</summary>
    public float m_fPrefabLifeTime;

    /// <summary>Copies stay where they appeared when this object moves on.</summary>
    public bool m_bWorldSpace;

    /// <summary>The sprite that copies with a sprite factory show; below 0 their own.</summary>
    public int m_nSpriteFactoryIndex = -1;

    /// <summary>Copies outlive this object, as <see cref="NcDetachParent"/> says.</summary>
    public bool m_bDetachParent;

    /// <summary>A clip of the effect that is not played, since the copies take its place.</summary>
    public string m_AnimationName = "";

    /// <summary>The template as nobody has changed it.</summary>
    SceneObject? ownTemplate;

    float playTime = -1;

    private protected override float CopySpeed => m_fPrefabSpeed > 0 && float.IsFinite(m_fPrefabSpeed) ? m_fPrefabSpeed : 1;

    /// <summary>No frame lies between this effect and its copies.</summary>
    bool IsAtOnce => m_AttachType == AttachType.Active && !(m_fDelayTime > 0);

    internal override float PlayTime(int level)
    {
        if (m_AttachPrefab == null)
            return 0;
        if (playTime >= 0)
            return playTime;
        var start = m_AttachType == AttachType.Active ? m_fDelayTime : TimeOfEnd(level);
        return playTime = Math.Max(start, 0) + Math.Max(m_nRepeatCount - 1, 0) * Math.Max(m_fRepeatTime, 0) + CopyTime(level);
    }

    internal override bool AnswersFor(string clip) => clip == m_AnimationName;

    internal override void OnMade(EffectInstance effect)
    {
        base.OnMade(effect);
        ownTemplate = effect.FindOriginal(m_AttachPrefab);
    }

    internal override void OnEnding()
    {
        if (m_AttachType != AttachType.Destroy)
            return;
        Copies.EndAlone = CopyTime(0) > 0;
        Start(Repeat(0, 0, m_nRepeatCount));
    }

    /// <summary>What came at the end of its object stays to be seen, whatever becomes of the effect.</summary>
    internal override void OnHidden()
    {
        if (m_AttachType != AttachType.Destroy)
            base.OnHidden();
    }

    internal override void OnSwitchedOff()
    {
    }

    protected override void Begin() =>
        Start(m_AttachType == AttachType.Active ? Repeat(m_fDelayTime, m_fRepeatTime, m_nRepeatCount) : default);

    protected override void OnDisabled()
    {
        if (m_AttachType != AttachType.Destroy)
            base.OnDisabled();
    }

    private protected override bool PlaceCopy()
    {
        if (FindTemplate(out var isAgain) is not { } template
            || Copies.Take(Prepare(template), new EffectOrigin(template, Effect, IsAtOnce)) is not { } copy)
            return false;
        Place(copy, staysBehind: m_bWorldSpace || m_AttachType == AttachType.Destroy);
        if (m_nSpriteFactoryIndex >= 0)
            copy.Node.FindComponent<NcSpriteFactory>().OrNull()?.SetSprite(m_nSpriteFactoryIndex, runEffect: false);
        ShowNext(copy);

        // One that attaches what it is part of does so once: else each copy would have more copies than the one before.
        return !isAgain;
    }

    /// <summary>Null when there is none, or when copies would hold copies without end.</summary>
    SceneObject? FindTemplate(out bool isAgain)
    {
        isAgain = false;
        var template = ownTemplate.OrNull() ?? m_AttachPrefab.OrNull();
        if (template == null)
        {
            Complain("its template is not there");
            return null;
        }

        if (Transform.IsChildOf(template.Transform))
            template = null;
        var (level, isAtOnce) = (0, IsAtOnce);
        for (var around = Effect; template != null && around != null; around = around.Origin.Maker)
        {
            isAgain |= around.ComesFrom(template);
            if (isAtOnce && isAgain || ++level > MostLevels)
                template = null;
            isAtOnce &= around.Origin.IsAtOnce;
        }

        if (template == null)
            Complain("it attaches what it is part of");
        return template;
    }

    /// <summary>Copies that end or stay behind in another way than the template need an original of their own.</summary>
    SceneObject Prepare(SceneObject template)
    {
        // When nobody is left to end them, they last as long as something in them plays.
        var lifeTime = m_fPrefabLifeTime > 0 || m_AttachType != AttachType.Destroy || EffectInstance.EndsByItself(template)
            ? m_fPrefabLifeTime : EffectInstance.Measure(template, 1);
        if (!(lifeTime > 0) && !m_bDetachParent)
            return template;
        if (Prepared != null)
            return Prepared;
        var prepared = Prepare(template, lifeTime);
        if (m_bDetachParent)
            EffectTree.Use<NcDetachParent>(prepared);
        return prepared;
    }

    float CopyTime(int level) => m_AttachPrefab == null ? 0
        : m_fPrefabLifeTime > 0 ? m_fPrefabLifeTime
        : EffectInstance.Measure(m_AttachPrefab, level + 1) / CopySpeed;

    /// <summary>When whatever else is on the object has played.</summary>
    float TimeOfEnd(int level) => SceneObject.Components<NcEffectBehaviour>()
        .Max(other => other is NcAttachPrefab ? 0 : other.PlayTime(level));
}
