using Kelmo.Engine;

namespace Kelmo;

/// <summary>Places copies of its own object beside it.</summary>
public sealed class NcDuplicator : EffectSpawner
{
    /// <summary>Seconds between two copies.</summary>
    public float m_fDuplicateTime = 0.1f;

    /// <summary>0 is without end.</summary>
    public int m_nDuplicateCount = 3;

    /// <summary>Seconds after which each copy ends; 0 leaves that to the copy.</summary>
    public float m_fDuplicateLifeTime;

    internal override float PlayTime(int level) =>
        Math.Max(m_nDuplicateCount, 0) * Math.Max(m_fDuplicateTime, 0) + Math.Max(m_fDuplicateLifeTime, 0);

    protected override void OnCreated()
    {
        var prepared = (SceneObject)Copy(SceneObject, EffectManager.CurrentInstance.ParkedRoot);
        DestroyNow(prepared.FindComponent<NcDuplicator>());
        if (m_fDuplicateLifeTime > 0)
            EffectTree.Use<NcAutoDestruct>(prepared).m_fLifeTime = m_fDuplicateLifeTime;
        Prepared = prepared;
    }

    protected override void Begin() => Start(Repeat(m_fDuplicateTime, m_fDuplicateTime, m_nDuplicateCount));

    private protected override bool PlaceCopy()
    {
        if (Prepared == null || Copies.Take(Prepared, new EffectOrigin(Prepared, Effect, IsAtOnce: false)) is not { } copy)
            return false;
        copy.Node.Transform.SetParent(Transform.Parent, keepWorld: false);
        Show(copy);
        return true;
    }
}
