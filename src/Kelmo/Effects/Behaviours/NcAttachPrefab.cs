using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Places copies of a template, once or again and again: sparks of sparks, or a whole other effect.</summary>
public sealed class NcAttachPrefab : NcEffectBehaviour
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

    public Vector3 m_AddStartPos;

    /// <summary>Degrees by which each copy is turned further than the one before.</summary>
    public Vector3 m_AccumStartRot;

    /// <summary>Metres by which copies may stray on each axis.</summary>
    public Vector3 m_RandomRange;

    /// <summary>The sprite that copies with a sprite factory show; below 0 their own.</summary>
    public int m_nSpriteFactoryIndex = -1;

    /// <summary>Copies outlive this object, as <see cref="NcDetachParent"/> says.</summary>
    public bool m_bDetachParent;

    /// <summary>A clip of the effect that is not played, since the copies take its place.</summary>
    public string m_AnimationName = "";

    readonly EffectCopies copies = new();
    EffectRepeats repeats;
    SceneObject? prepared;

    /// <summary>The template, when it is part of the same effect, as it stands in the effect's own template.</summary>
    SceneObject? ownPart;

    float playTime = -1;

    /// <summary>Until then something is seen of what came at the end of the object.</summary>
    float lastEnd;

    int count;

    internal override float Speed
    {
        set
        {
            base.Speed = value;
            copies.SetSpeed(value * CopySpeed);
        }
    }

    internal override bool IsPaused
    {
        set
        {
            base.IsPaused = value;
            copies.SetPaused(value);
        }
    }

    internal override bool IsAway => copies.HavePartsAway || GameClock.Time < lastEnd;

    /// <summary>No frame lies between this effect and its copies.</summary>
    bool IsAtOnce => m_AttachType == AttachType.Active && !(m_fDelayTime > 0);

    float CopySpeed => m_fPrefabSpeed > 0 && float.IsFinite(m_fPrefabSpeed) ? m_fPrefabSpeed : 1;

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

    internal override void OnMade(EffectInstance effect) => ownPart = m_AttachPrefab.OrNull() is { } part
        && part.Transform.IsChildOf(effect.Node.Transform) ? effect.OriginalOf(part.Transform) : null;

    internal override void StopEmitting() => repeats.Stop();

    internal override void OnEnding()
    {
        if (m_AttachType != AttachType.Destroy)
            return;
        repeats = Repeat(0, 0, m_nRepeatCount);
        PlaceDue(0);
        lastEnd = GameClock.Time + CopyTime(0) / Speed;
        if (Effect == null)
            copies.SetFree();
    }

    internal override void OnPutAway() => copies.PutAllAway();

    protected override void Begin()
    {
        copies.PutAllAway();
        count = 0;
        repeats = m_AttachType == AttachType.Active ? Repeat(m_fDelayTime, m_fRepeatTime, m_nRepeatCount) : default;
        PlaceDue(0);
    }

    protected override void OnFrame()
    {
        var time = ReadClock();
        if (!repeats.IsOver)
            PlaceDue(time);
    }

    /// <summary>What came at the end of its object stays to be seen.</summary>
    protected override void OnDisabled()
    {
        if (m_AttachType != AttachType.Destroy)
            copies.PutAllAway();
    }

    protected override void OnDestroyed()
    {
        copies.End();
        Destroy(prepared);
    }

    void PlaceDue(float time)
    {
        for (var due = repeats.TakeDue(time); due > 0; due--)
        {
            if (FindTemplate() is { } template
                && copies.Take(Prepare(template), new EffectOrigin(template, Effect, IsAtOnce)) is { } copy)
                Place(copy, template.Transform);
            else
                repeats.Stop();
        }
    }

    void Place(EffectInstance copy, Transform template)
    {
        count++;
        var isOutside = m_bWorldSpace || m_AttachType == AttachType.Destroy;
        var place = copy.Node.Transform;
        place.SetParent(isOutside ? EffectTree.Outside : Transform, keepWorld: false);
        place.LocalPosition = template.LocalPosition + (isOutside ? Transform.Position : default);
        place.LocalScale = template.LocalScale * (isOutside ? Transform.LossyScale : Vector3.One);
        place.LocalRotation = template.LocalRotation * Maths.FromEuler(m_AccumStartRot * count);
        place.Position += m_AddStartPos + EffectTree.Scatter(m_RandomRange);
        if (m_nSpriteFactoryIndex >= 0)
            copy.Node.FindComponent<NcSpriteFactory>().OrNull()?.SetSprite(m_nSpriteFactoryIndex, runEffect: false);
        copy.Appear(SceneObject, Speed * CopySpeed, Effect?.HideLevel ?? EffectHideLevel.NotHide);
    }

    /// <summary>Null when there is none, or when copies would hold copies without end.</summary>
    SceneObject? FindTemplate()
    {
        var template = ownPart.OrNull() ?? m_AttachPrefab.OrNull();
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
            if (isAtOnce && around.Origin.Template == template || ++level > MostLevels)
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
        if (!(m_fPrefabLifeTime > 0) && !m_bDetachParent)
            return template;
        if (prepared != null)
            return prepared;
        prepared = (SceneObject)EngineObject.Copy(template, EffectManager.CurrentInstance.ParkedRoot);
        if (m_fPrefabLifeTime > 0)
            EffectTree.Use<NcAutoDestruct>(prepared).m_fLifeTime = m_fPrefabLifeTime;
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
