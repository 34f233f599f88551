using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Gives the body of its object a push at the start.</summary>
public sealed class NcAddForce : NcEffectBehaviour
{
    public Vector3 m_AddForce = new(0, 300, 0);

    /// <summary>By how much the force may differ on each axis.</summary>
    public Vector3 m_RandomRange = new(100);

    public ForceMode m_ForceMode;

    protected override void Begin()
    {
        if (SceneObject.FindComponent<Rigidbody>() is { } body)
            body.AddForce(m_AddForce + EffectTree.Scatter(m_RandomRange), m_ForceMode);
    }
}
