using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Tilts what walks with the ground below it, a little with each step.</summary>
static class GroundSlope
{
    /// <summary>Sideways part of a ground's direction below which it counts as flat.</summary>
    const float Flat = 0.05f;

    /// <summary>Degrees by which a model tilts at most with each step.</summary>
    const float TiltStep = 1;

    public static void Follow(Transform root, Vector3 position)
    {
        var angles = root.EulerAngles;
        var normal = Ground.Find(position, out var hit) ? hit.Normal : Vector3.Zero;
        if (MathF.Abs(normal.X) < Flat && MathF.Abs(normal.Z) < Flat)
        {
            if (angles.X != 0 || angles.Z != 0)
                root.EulerAngles = new Vector3(0, angles.Y, 0);
            return;
        }

        var aside = MathF.Atan2(normal.X, normal.Z) - angles.Y * Maths.DegreesToRadians;
        var (sine, cosine) = MathF.SinCos(aside);
        var steepness = new Vector2(normal.X, normal.Z).Length();
        var pitch = 90 - MathF.Atan2(normal.Y, steepness * cosine) * Maths.RadiansToDegrees;
        var roll = MathF.Atan2(normal.Y, steepness * sine) * Maths.RadiansToDegrees - 90;
        if (angles.X != 0 || angles.Z != 0)
            (pitch, roll) = (Approach(angles.X, pitch), Approach(angles.Z, roll));
        root.EulerAngles = new Vector3(pitch, angles.Y, roll);
    }

    static float Approach(float from, float to) =>
        from + Math.Clamp(MathF.IEEERemainder(to - from, 360), -TiltStep, TiltStep);
}
