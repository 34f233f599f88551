using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Throws out particles of a template. Whoever has the same template uses the same particle system.</summary>
public sealed class NcParticleEmit : NcEffectBehaviour
{
    public AttachType m_AttachType;

    /// <summary>Seconds before the first burst.</summary>
    public float m_fDelayTime;

    /// <summary>Seconds between two bursts; without them all come at once.</summary>
    public float m_fRepeatTime;

    /// <summary>How many bursts there are; 0 is one, or with a repeat time as many as fit.</summary>
    public int m_nRepeatCount;

    /// <summary>Another effect, or an inactive object of the same one, with a particle system.</summary>
    public SceneObject? m_ParticlePrefab;

    /// <summary>Particles in each burst.</summary>
    public int m_EmitCount = 10;

    public Vector3 m_AddStartPos;

    /// <summary>Metres by which bursts may stray on each axis.</summary>
    public Vector3 m_RandomRange;

    SceneObject? template;
    EffectRepeats repeats;

    internal override float PlayTime(int level)
    {
        var particles = m_ParticlePrefab.OrNull()?.FindComponent<ParticleSystem>();
        return m_AttachType == AttachType.Destroy || particles == null ? 0 : Math.Max(m_fDelayTime, 0)
            + Math.Max(m_nRepeatCount - 1, 0) * Math.Max(m_fRepeatTime, 0) + particles.StartLifetime;
    }

    internal override void OnMade(EffectInstance effect) => template = effect.FindOriginal(m_ParticlePrefab);

    internal override void StopEmitting() => repeats.Stop();

    internal override void OnEnding()
    {
        if (m_AttachType != AttachType.Destroy)
            return;
        repeats = Repeat(0, 0, m_nRepeatCount);
        EmitDue(0);
    }

    protected override void Begin() =>
        repeats = m_AttachType == AttachType.Active ? Repeat(m_fDelayTime, m_fRepeatTime, m_nRepeatCount) : default;

    protected override void OnFrame() => EmitDue(ReadClock());

    void EmitDue(float time)
    {
        for (var due = repeats.TakeDue(time); due > 0; due--)
        {
            var place = Transform.Position + m_AddStartPos + EffectTree.Scatter(m_RandomRange);
            if ((template.OrNull() ?? m_ParticlePrefab.OrNull()) is { } thrown
                && NsSharedManager.Of(SceneObject).Emit(thrown, SceneObject.Layer, place, m_EmitCount))
                continue;
            Complain("its template has no particles");
            repeats.Stop();
        }
    }
}
