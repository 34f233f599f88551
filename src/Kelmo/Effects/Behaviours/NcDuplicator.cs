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

    /// <summary>Others on the object may have changed it by now.</summary>
    protected override void OnCreated() =>
        DestroyNow(Prepare(Original, m_fDuplicateLifeTime).FindComponent<NcDuplicator>());

    protected override void Begin() => Start(Repeat(m_fDuplicateTime, m_fDuplicateTime, m_nDuplicateCount));

    private protected override bool PlaceCopy()
    {
        // Copies of an object that only follows its parent do the same.
        var away = SceneObject.FindComponent<NcDetachParent>() is { IsAway: true } found ? found : null;
        if (Prepared == null || away is { Home: null }
            || Copies.Take(Prepared, new EffectOrigin(Prepared, Effect, IsAtOnce: false)) is not { } copy)
            return false;
        copy.Node.Transform.SetParent(away == null ? Transform.Parent : away.Home, keepWorld: false);
        ShowNext(copy);
        return true;
    }
}
