using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Says when the particle system of its object throws particles, and what becomes of those that come down.</summary>
public sealed class NcParticleSystem : EffectMaker
{
    /// <summary>Seconds before the first particles.</summary>
    public float m_fStartDelayTime;

    /// <summary>Particles come in bursts, not one by one.</summary>
    public bool m_bBurst;

    /// <summary>Seconds between two bursts.</summary>
    public float m_fBurstRepeatTime = 0.5f;

    /// <summary>How many bursts there are; 0 is without end.</summary>
    public int m_nBurstRepeatCount;

    /// <summary>Particles in each of them.</summary>
    public float m_fBurstEmissionCount = 10;

    /// <summary>Seconds in which particles come one by one; 0 is without end.</summary>
    public float m_fEmitTime;

    /// <summary>Seconds until they come again; 0 is never.</summary>
    public float m_fSleepTime;

    /// <summary>The larger the object, the larger the particles and the ways between them.</summary>
    public bool m_bScaleWithTransform;

    /// <summary>For authors alone: the particle system knows.</summary>
    public bool m_bWorldSpace = true;

    /// <summary>Factors on the settings of the particle system.</summary>
    public float m_fStartSizeRate = 1;

    public float m_fStartLifeTimeRate = 1;
    public float m_fStartEmissionRate = 1;
    public float m_fStartSpeedRate = 1;

    /// <summary>Kept for effects that hold it, like the next three.</summary>
    public float m_fRenderLengthRate = 1;

    public float m_fLegacyMinMeshNormalVelocity = 10;
    public float m_fLegacyMaxMeshNormalVelocity = 10;
    public float m_fParticleSpeedRate = 1;

    /// <summary>Where particles end before their time.</summary>
    public EndCollisionType m_ParticleDestruct;

    public int m_CollisionLayer = -1;
    public float m_fCollisionRadius = 0.3f;
    public float m_fDestructPosY = 0.2f;

    /// <summary>Appears there.</summary>
    public SceneObject? m_AttachPrefab;

    public float m_fPrefabScale = 1;
    public float m_fPrefabSpeed = 1;

    /// <summary>Seconds after which it ends; 0 leaves that to it.</summary>
    public float m_fPrefabLifeTime = 2;

    ParticleSystem? system;
    (float Size, float Lifetime, float Rate, float Speed)? authored;
    SceneObject? template;
    EffectRepeats bursts;
    bool isEmitting;
    bool isStopped;

    private protected override float CopySpeed => m_fPrefabSpeed > 0 && float.IsFinite(m_fPrefabSpeed) ? m_fPrefabSpeed : 1;

    internal override float PlayTime(int level)
    {
        if (SceneObject.FindComponent<ParticleSystem>() is not { } thrown)
            return 0;
        var lasts = m_bBurst ? Math.Max(m_nBurstRepeatCount - 1, 0) * m_fBurstRepeatTime
            : m_fEmitTime > 0 ? m_fEmitTime
            : thrown.Loop ? 0 : thrown.Duration;
        return Math.Max(m_fStartDelayTime, 0) + lasts + thrown.StartLifetime * (authored == null ? m_fStartLifeTimeRate : 1)
            + TimeOfAttached(level);
    }

    internal override void OnMade(EffectInstance effect)
    {
        base.OnMade(effect);
        template = effect.FindOriginal(m_AttachPrefab);
    }

    internal override void StopEmitting() => isStopped = true;

    internal override void OnPutAway()
    {
        base.OnPutAway();
        if (system != null && authored is { } own)
            (system.StartSize, system.StartLifetime, system.EmissionRate, system.StartSpeed) = own;
        authored = null;
    }

    protected override void Begin()
    {
        system = SceneObject.FindComponent<ParticleSystem>();
        if (system == null)
        {
            Complain("it has no particles");
            return;
        }

        if (authored == null)
            ApplyRates(system);
        system.GrowsWithObject = m_bScaleWithTransform;
        (isStopped, isEmitting) = (false, !m_bBurst && !(m_fStartDelayTime > 0));
        system.Emitting = isEmitting;
        if (m_bBurst)
            bursts = Repeat(m_fStartDelayTime, m_fBurstRepeatTime, m_nBurstRepeatCount);
    }

    protected override void OnFrame()
    {
        var time = ReadClock();
        if (system == null || isStopped)
            return;
        if (!m_bBurst)
            Switch(system, IsTimeToEmit(time - Math.Max(m_fStartDelayTime, 0)));
        else if (bursts.TakeDue(time) is > 0 and var due)
            system.Emit((int)(due * Amount(m_fBurstEmissionCount, nameof(m_fBurstEmissionCount))));
    }

    /// <summary>Late, when they have moved. The steps of a game's physics are so long that particles would be in the ground.</summary>
    protected override void OnLate()
    {
        if (system == null || m_ParticleDestruct == EndCollisionType.NONE)
            return;
        for (var i = 0; i < system.Count; i++)
        {
            ref var particle = ref system.Particles[i];
            var place = system.InWorldSpace ? particle.Position : Transform.PointToWorld(particle.Position);
            if (!(particle.Remaining > 0) || !IsDown(place))
                continue;
            particle.Remaining = 0;
            if (m_AttachPrefab != null)
                Attach(m_AttachPrefab, place);
        }
    }

    float TimeOfAttached(int level) => m_ParticleDestruct == EndCollisionType.NONE || m_AttachPrefab == null ? 0
        : (m_fPrefabLifeTime > 0 ? m_fPrefabLifeTime : EffectInstance.Measure(m_AttachPrefab, level + 1)) / CopySpeed;

    void ApplyRates(ParticleSystem target)
    {
        authored = (target.StartSize, target.StartLifetime, target.EmissionRate, target.StartSpeed);
        target.StartSize *= Amount(m_fStartSizeRate, nameof(m_fStartSizeRate));
        target.StartLifetime *= Amount(m_fStartLifeTimeRate, nameof(m_fStartLifeTimeRate));
        target.EmissionRate *= Amount(m_fStartEmissionRate, nameof(m_fStartEmissionRate));
        target.StartSpeed *= Amount(m_fStartSpeedRate, nameof(m_fStartSpeedRate));
    }

    /// <param name="time">Since the first particles.</param>
    bool IsTimeToEmit(float time) =>
        time >= 0 && (!(m_fEmitTime > 0) || (m_fSleepTime > 0 ? time % (m_fEmitTime + m_fSleepTime) : time) < m_fEmitTime);

    /// <summary>Each time its own round begins anew.</summary>
    void Switch(ParticleSystem target, bool on)
    {
        if (on == isEmitting)
            return;
        target.Emitting = isEmitting = on;
        if (!on)
            return;
        target.Time = 0;
        target.Play(withChildren: false);
    }

    bool IsDown(Vector3 place) => m_ParticleDestruct == EndCollisionType.WORLD_Y
        ? place.Y <= m_fDestructPosY
        : Touches(place, m_fCollisionRadius, m_CollisionLayer);

    void Attach(SceneObject prefab, Vector3 place)
    {
        var attached = template.OrNull() ?? prefab;
        if (IsPartOf(attached))
            return;
        var source = m_fPrefabLifeTime > 0 ? Prepared.OrNull() ?? Prepare(attached, m_fPrefabLifeTime) : attached;
        if (Copies.Take(source, new EffectOrigin(attached, Effect, IsAtOnce: false)) is not { } copy)
            return;
        var node = copy.Node.Transform;
        node.SetParent(EffectTree.OutsideOf(SceneObject), keepWorld: false);
        node.LocalPosition = place;
        node.LocalScale *= m_fPrefabScale;
        Show(copy);
    }
}
