using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Places copies of its own object beside it. Each lives its own time, also when the object has ended.</summary>
public sealed class NcDuplicator : EffectSpawner
{
    /// <summary>Seconds between two copies.</summary>
    public float m_fDuplicateTime = 0.1f;

    /// <summary>0 is without end.</summary>
    public int m_nDuplicateCount = 3;

    /// <summary>Seconds after which each copy ends; 0 leaves that to the copy.</summary>
    public float m_fDuplicateLifeTime;

    /// <summary>As the object was before anything turned or sized it.</summary>
    (Quaternion Rotation, Vector3 Scale)? start;

    internal override float PlayTime(int level) =>
        Math.Max(m_nDuplicateCount, 0) * Math.Max(m_fDuplicateTime, 0)
        + (m_fDuplicateLifeTime > 0 ? m_fDuplicateLifeTime : TimeOfOthers(level));

    /// <summary>What still lingers from the last time has been turned and sized already.</summary>
    internal override void OnAppearing()
    {
        if (!SceneObject.Active)
            start = (Transform.LocalRotation, Transform.LocalScale);
    }

    /// <summary>Others on the object may have changed it by now.</summary>
    protected override void OnCreated()
    {
        foreach (var duplicator in Prepare(Original, m_fDuplicateLifeTime).Components<NcDuplicator>())
            DestroyNow(duplicator);
    }

    protected override void Begin() => Start(Repeat(m_fDuplicateTime, m_fDuplicateTime, m_nDuplicateCount));

    private protected override bool PlaceCopy()
    {
        // Copies of an object that only follows its parent do the same.
        var away = SceneObject.FindComponent<NcDetachParent>() is { IsAway: true } found ? found : null;
        if (Prepared == null || away is { Home: null }
            || Copies.Take(Prepared, new EffectOrigin(Prepared, Effect, IsAtOnce: false)) is not { } copy)
            return false;
        var place = copy.Node.Transform;
        place.SetParent(away == null ? Transform.Parent : away.Home, keepWorld: false);
        if (start is { } own)
        {
            place.LocalPosition = Transform.LocalPosition;
            foreach (var curves in SceneObject.Components<NcCurveAnimation>())
                place.LocalPosition -= curves.Moved;
            (place.LocalRotation, place.LocalScale) = own;
        }

        ShowNext(copy);
        return true;
    }
}
