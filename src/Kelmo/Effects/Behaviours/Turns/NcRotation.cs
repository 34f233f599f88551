using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Turns its object on and on.</summary>
public sealed class NcRotation : NcEffectBehaviour
{
    /// <summary>About the axes of the world, not the object's own.</summary>
    public bool m_bWorldSpace;

    /// <summary>Degrees a second.</summary>
    public Vector3 m_vRotationValue = new(0, 360, 0);

    protected override void OnFrame() =>
        Transform.Rotate(m_vRotationValue * ReadStep(), m_bWorldSpace ? Space.World : Space.Self);
}
