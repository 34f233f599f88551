using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Turns a side of its object to the main camera.</summary>
public sealed class NcBillboard : NcEffectBehaviour
{
    /// <summary>The side faces the camera's place; else it looks the way that the camera looks.</summary>
    public bool m_bCameraLookAt;

    /// <summary>The object's upper end stays up, not that of the picture.</summary>
    public bool m_bFixedObjectUp;

    /// <summary>The object only turns about the vertical.</summary>
    public bool m_bFixedStand;

    public BillboardAxis m_FrontAxis;
    public BillboardRotation m_RatationMode;
    public BillboardRotationAxis m_RatationAxis = BillboardRotationAxis.Z;

    /// <summary>Degrees a second.</summary>
    public float m_fRotationValue = 180;

    /// <summary>As it was before it was turned.</summary>
    Quaternion? own;

    Quaternion front;
    float angle;

    Vector3 FixedUp => Vector3.Transform(Vector3.UnitY, (Transform.Parent.OrNull()?.Rotation ?? Quaternion.Identity) * own!.Value);

    protected override void Begin()
    {
        own ??= Transform.LocalRotation;
        front = Maths.FromEuler(m_FrontAxis switch
        {
            BillboardAxis.AXIS_BACK => new Vector3(0, 180, 0),
            BillboardAxis.AXIS_RIGHT => new Vector3(0, 270, 0),
            BillboardAxis.AXIS_LEFT => new Vector3(0, 90, 0),
            BillboardAxis.AXIS_UP => new Vector3(90, 0, 0),
            BillboardAxis.AXIS_DOWN => new Vector3(270, 0, 0),
            _ => Vector3.Zero,
        });
        angle = m_RatationMode == BillboardRotation.RND ? Random.Shared.NextSingle() * 360 : 0;
        Face();
    }

    /// <summary>Late, when the camera and whatever carries the object have moved.</summary>
    protected override void OnLate()
    {
        if (m_RatationMode == BillboardRotation.ROTATE)
            angle = (angle + m_fRotationValue * ReadStep()) % 360;
        Face();
    }

    void Face()
    {
        if (Camera.Main is not { } camera)
            return;
        var eye = camera.Transform;
        var rotation = eye.Rotation;
        if (m_bCameraLookAt || m_bFixedObjectUp)
            rotation = Maths.LookRotation(
                m_bCameraLookAt ? eye.Position - Transform.Position : eye.Forward, m_bFixedObjectUp ? FixedUp : eye.Up);
        rotation *= front;
        if (m_bFixedStand)
            rotation = Maths.FromEuler(new Vector3(0, Maths.ToEuler(rotation).Y, 0));
        else if (angle != 0)
            rotation *= Maths.FromEuler(m_RatationAxis switch
            {
                BillboardRotationAxis.X => new Vector3(angle, 0, 0),
                BillboardRotationAxis.Y => new Vector3(0, angle, 0),
                _ => new Vector3(0, 0, angle),
            });
        Transform.Rotation = rotation;
    }
}
