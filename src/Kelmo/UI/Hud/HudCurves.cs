using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>What a HUD text does over the seconds. Places and angles are added to those of its start.</summary>
struct HudCurves
{
    public AnimationCurve? X, Y, Z;
    public AnimationCurve? XAngle, YAngle, ZAngle;

    /// <summary>The same along all axes.</summary>
    public AnimationCurve? Scale;

    public AnimationCurve? Alpha;

    public readonly bool NeedTarget => Move || Turn || Scale != null;

    readonly bool Move => X != null || Y != null || Z != null;

    readonly bool Turn => XAngle != null || YAngle != null || ZAngle != null;

    public readonly void Show(float time, in HudPose start, Transform target)
    {
        if (Move)
            target.LocalPosition = start.Position + At(time, X, Y, Z);
        if (Turn)
            target.LocalEulerAngles = start.Angles + At(time, XAngle, YAngle, ZAngle);
        if (Scale != null)
            target.LocalScale = new Vector3(Scale.Evaluate(time));
    }

    static Vector3 At(float time, AnimationCurve? x, AnimationCurve? y, AnimationCurve? z) =>
        new(x?.Evaluate(time) ?? 0, y?.Evaluate(time) ?? 0, z?.Evaluate(time) ?? 0);
}
