using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Gives the body of its object a push at the start.</summary>
public sealed class NcAddForce : NcEffectBehaviour
{
    public Vector3 m_AddForce = new(0, 300, 0);

    /// <summary>By how much the force may differ on each axis.</summary>
    public Vector3 m_RandomRange = new(100);

    /// <summary>A force or an acceleration works for one step of the game's physics.</summary>
    public ForceMode m_ForceMode;

    /// <summary>Where a part of an effect begins to fall.</summary>
    (Vector3 Position, Quaternion Rotation)? start;

    internal override void OnPutAway() => start = null;

    protected override void Begin()
    {
        if (SceneObject.FindComponent<Rigidbody>() is not { } body)
            return;
        if (Effect is { } effect && effect.Node != SceneObject)
        {
            start ??= (Transform.LocalPosition, Transform.LocalRotation);
            (Transform.LocalPosition, Transform.LocalRotation) = start.Value;
            (body.Velocity, body.AngularVelocity) = (Vector3.Zero, Vector3.Zero);
        }

        var force = m_AddForce + EffectTree.Scatter(m_RandomRange);

        // Steps are shorter while something floats nearby: a blow is as strong as ever.
        var blow = force * GameClock.FixedStep;
        if (!float.IsFinite(force.LengthSquared()))
            Complain($"a force of {force} moves nothing");
        else if (m_ForceMode == ForceMode.Force)
            body.AddForce(blow, ForceMode.Impulse);
        else if (m_ForceMode == ForceMode.Acceleration)
            body.AddForce(blow, ForceMode.VelocityChange);
        else
            body.AddForce(force, m_ForceMode);
    }
}
