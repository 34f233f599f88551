using Kelmo.Engine;

namespace Kelmo;

/// <summary>Ends its object after some time, or when it has come down.</summary>
public abstract class EffectEnd : NcEffectBehaviour
{
    /// <summary>Seconds; 0 is no end.</summary>
    public float m_fLifeTime = 2;

    /// <summary>Seconds in which the object fades after that.</summary>
    public float m_fSmoothDestroyTime;

    /// <summary>No new particles come while it fades.</summary>
    public bool m_bDisableEmit = true;

    /// <summary>Its colours fade, not only its particles.</summary>
    public bool m_bSmoothHide = true;

    /// <summary>Those of its meshes instead of those of its materials.</summary>
    public bool m_bMeshFilterOnlySmoothHide;

    public EndCollisionType m_CollisionType;
    public int m_CollisionLayer = -1;
    public float m_fCollisionRadius = 0.3f;
    public float m_fDestructPosY = 0.2f;

    readonly EffectFade fade = new();

    internal override float PlayTime(int level) => m_fLifeTime > 0 ? m_fLifeTime + Math.Max(m_fSmoothDestroyTime, 0) : 0;

    protected override void Begin() => Amount(m_fLifeTime, nameof(m_fLifeTime));

    /// <summary>Late, when everything on the object has begun.</summary>
    protected override void OnLate()
    {
        var time = ReadClock();
        if (!fade.IsRunning)
        {
            if (!(time > 0 && HasComeDown()) && !(m_fLifeTime > 0 && time >= m_fLifeTime))
                return;
            var seconds = Amount(m_fSmoothDestroyTime, nameof(m_fSmoothDestroyTime));
            fade.Begin(this, time, seconds, m_bDisableEmit && seconds > 0, m_bSmoothHide && seconds > 0,
                m_bMeshFilterOnlySmoothHide);
        }

        if (!fade.Continue(time))
            Finish();
    }

    protected override void OnDisabled() => fade.End();

    private protected abstract void Finish();

    bool HasComeDown() => m_CollisionType switch
    {
        EndCollisionType.COLLISION => Touches(Transform.Position, m_fCollisionRadius, m_CollisionLayer),
        EndCollisionType.WORLD_Y => Transform.Position.Y <= m_fDestructPosY,
        _ => false,
    };
}
