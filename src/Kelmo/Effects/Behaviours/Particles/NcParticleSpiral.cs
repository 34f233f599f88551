using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Throws out particles that lie on the arms of a spiral, again and again, while the object turns.</summary>
public sealed class NcParticleSpiral : EffectMaker
{
    const int Endless = 9999999;

    /// <summary>Seconds before the first spiral.</summary>
    public float m_fDelayTime;

    /// <summary>Another effect, or an inactive object of the same one, with a particle system.</summary>
    public SceneObject? m_ParticlePrefab;

    public int m_nNumberOfArms = 2;
    public int m_nParticlesPerArm = 100;

    /// <summary>Metres by which each particle is further from the centre than the one before.</summary>
    public float m_fParticleSeparation = 0.05f;

    /// <summary>Radians by which it lies further round.</summary>
    public float m_fTurnDistance = 0.5f;

    /// <summary>Metres by which it lies higher.</summary>
    public float m_fVerticalTurnDistance;

    /// <summary>Metres between the centre and the first particle.</summary>
    public float m_fOriginOffset;

    /// <summary>Degrees a second.</summary>
    public float m_fTurnSpeed;

    /// <summary>1 lets the arms fade to their ends, -1 to the centre.</summary>
    public float m_fFadeValue;

    /// <summary>1 makes the last particles twice as large as the first.</summary>
    public float m_fSizeValue;

    public int m_nNumberOfSpawns = Endless;

    /// <summary>Seconds between two spirals.</summary>
    public float m_fSpawnRate = 5;

    SceneObject? template;
    ParticleSystem? system;
    EffectRepeats repeats;

    internal override float PlayTime(int level) => m_ParticlePrefab.OrNull()?.FindComponent<ParticleSystem>() is { } particles
        ? Math.Max(m_fDelayTime, 0) + particles.StartLifetime
            + (m_nNumberOfSpawns < Endless ? Math.Max(m_nNumberOfSpawns - 1, 0) * Math.Max(m_fSpawnRate, 0) : 0)
        : 0;

    internal override void OnMade(EffectInstance effect)
    {
        base.OnMade(effect);
        template = effect.FindOriginal(m_ParticlePrefab);
    }

    internal override void StopEmitting() => repeats.Stop();

    /// <summary>For authors who look for something new.</summary>
    public void Randomize()
    {
        var random = Random.Shared;
        (m_nNumberOfArms, m_nParticlesPerArm) = (random.Next(1, 10), random.Next(20, 60));
        (m_fParticleSeparation, m_fTurnDistance) = (Within(0.3f), Within(1.5f));
        (m_fVerticalTurnDistance, m_fOriginOffset) = (random.NextSingle() / 2, Within(3));
        (m_fTurnSpeed, m_fFadeValue, m_fSizeValue) = (Within(180), Within(1), Within(2));

        float Within(float range) => (random.NextSingle() * 2 - 1) * range;
    }

    protected override void Begin()
    {
        system = null;
        repeats = Repeat(m_fDelayTime, m_fSpawnRate, m_fSpawnRate > 0 ? m_nNumberOfSpawns : 1);
    }

    /// <summary>Late, when the object has its place; not in the frame in which it begins.</summary>
    protected override void OnLate()
    {
        var time = ReadClock();
        if (time <= Math.Max(m_fDelayTime, 0))
            return;
        Transform.Rotate(0, m_fTurnSpeed * ReadStep(), 0);
        if (repeats.TakeDue(time) == 0)
            return;
        if (system == null)
            system = TakeSystem();
        if (system != null)
            Throw(system);
        else
            repeats.Stop();
    }

    ParticleSystem? TakeSystem()
    {
        if ((template.OrNull() ?? m_ParticlePrefab.OrNull()) is not { } thrown || thrown.FindComponent<ParticleSystem>() == null)
        {
            Complain("its template has no particles");
            return null;
        }

        if (IsPartOf(thrown) || Copies.Take(thrown, new EffectOrigin(thrown, Effect, IsAtOnce: false)) is not { } copy)
            return null;
        Place(copy, staysBehind: false);
        var taken = copy.Node.FindComponent<ParticleSystem>()!;
        taken.Emitting = false;
        Show(copy);
        return taken;
    }

    void Throw(ParticleSystem from)
    {
        var (arms, perArm, before) = (Math.Max(m_nNumberOfArms, 1), Math.Max(m_nParticlesPerArm, 0), from.Count);
        from.Emit(arms * perArm);
        var thrown = from.Particles[before..];
        for (var i = 0; i < thrown.Length; i++)
        {
            var (arm, step) = (i % arms, i / arms);
            var along = perArm > 1 ? step / (perArm - 1f) : 0;
            var (sine, cosine) = MathF.SinCos(arm * MathF.Tau / arms + m_fTurnDistance * step);
            var radius = m_fOriginOffset + m_fParticleSeparation * step;
            var place = new Vector3(cosine * radius, m_fVerticalTurnDistance * step, sine * radius);
            ref var particle = ref thrown[i];
            particle.Position = from.InWorldSpace ? from.Transform.PointToWorld(place) : place;
            particle.Size *= Math.Max(1 + m_fSizeValue * along, 0);
            var seen = 1 - Math.Abs(m_fFadeValue) * (m_fFadeValue > 0 ? along : 1 - along);
            particle.Colour.A = (byte)(particle.Colour.A * Math.Clamp(seen, 0, 1));
        }
    }
}
