using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Keeps a camera at the same distance and in the same direction from somebody.</summary>
public sealed class CameraFollow : ScriptComponent
{
    public Transform? role;

    /// <summary>Metres.</summary>
    public float initialDistance = 12;

    /// <summary>Degrees round the role, from x to z.</summary>
    public float horizontalAngle = 240;

    /// <summary>Degrees above the horizon.</summary>
    public float initialAngle = 35;

    /// <summary>Metres above the role's feet: where the camera looks.</summary>
    public float initialHeight = 1.39f;

    /// <summary>Late, when the role has moved.</summary>
    protected override void OnLate()
    {
        if (role == null)
            return;
        var (side, along) = MathF.SinCos(horizontalAngle * Maths.DegreesToRadians);
        var (up, away) = MathF.SinCos(initialAngle * Maths.DegreesToRadians);
        Transform.Position = role.Position + new Vector3(along * away, up, side * away) * initialDistance;
        Transform.LookAt(role.Position + new Vector3(0, initialHeight, 0));
    }
}
