using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Places copies of its own object beside it.</summary>
public sealed class NcDuplicator : NcEffectBehaviour
{
    /// <summary>Seconds between two copies.</summary>
    public float m_fDuplicateTime = 0.1f;

    /// <summary>0 is without end.</summary>
    public int m_nDuplicateCount = 3;

    /// <summary>Seconds after which each copy ends; 0 leaves that to the copy.</summary>
    public float m_fDuplicateLifeTime;

    public Vector3 m_AddStartPos;

    /// <summary>Degrees by which each copy is turned further than the one before.</summary>
    public Vector3 m_AccumStartRot;

    /// <summary>Metres by which copies may stray on each axis.</summary>
    public Vector3 m_RandomRange;

    readonly EffectCopies copies = new();
    EffectRepeats repeats;
    SceneObject? prepared;
    int count;

    internal override bool IsAway => copies.HavePartsAway;

    internal override float Speed
    {
        set
        {
            base.Speed = value;
            copies.SetSpeed(value);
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

    internal override float PlayTime(int level) =>
        Math.Max(m_nDuplicateCount, 0) * Math.Max(m_fDuplicateTime, 0) + Math.Max(m_fDuplicateLifeTime, 0);

    internal override void StopEmitting() => repeats.Stop();

    internal override void OnPutAway() => copies.PutAllAway();

    protected override void OnCreated()
    {
        prepared = (SceneObject)EngineObject.Copy(SceneObject, EffectManager.CurrentInstance.ParkedRoot);
        DestroyNow(prepared.FindComponent<NcDuplicator>());
        if (m_fDuplicateLifeTime > 0)
            EffectTree.Use<NcAutoDestruct>(prepared).m_fLifeTime = m_fDuplicateLifeTime;
    }

    protected override void Begin()
    {
        copies.PutAllAway();
        count = 0;
        repeats = Repeat(m_fDuplicateTime, m_fDuplicateTime, m_nDuplicateCount);
    }

    protected override void OnFrame()
    {
        for (var due = repeats.TakeDue(ReadClock()); due > 0; due--)
            if (prepared != null && copies.Take(prepared, new EffectOrigin(prepared, Effect, IsAtOnce: false)) is { } copy)
                Place(copy);
    }

    protected override void OnDisabled() => copies.PutAllAway();

    protected override void OnDestroyed()
    {
        copies.End();
        Destroy(prepared);
    }

    void Place(EffectInstance copy)
    {
        count++;
        var place = copy.Node.Transform;
        place.SetParent(Transform.Parent, keepWorld: false);
        place.Position += m_AddStartPos + EffectTree.Scatter(m_RandomRange);
        place.LocalRotation *= Maths.FromEuler(m_AccumStartRot * count);
        copy.Appear(SceneObject, Speed, Effect?.HideLevel ?? EffectHideLevel.NotHide);
    }
}
