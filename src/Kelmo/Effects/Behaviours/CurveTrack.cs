/*
 * Plays one curve on a target. Begin clears the state and records the starting values, each Apply
 * evaluates the curve and adds the difference from the last value, and End subtracts the sum and
 * gives the colours back. Begin has to come before Apply, because it sets the identity rotation
 * and finds the texture, renderers or meshes to work on. Mesh colours are overwritten instead of
 * added to.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// One curve at work. It only adds what its value has changed by, so that several curves may move one object, and takes
/// that away again at its end.
/// </summary>
sealed class CurveTrack(NcInfoCurve curve)
{
    readonly EffectColours colours = new();
    readonly List<Vector4> ownColours = [];
    /// <summary>
    /// Factors of 1 or 0, read once; a channel beyond the end of the option array counts as off.
    /// For positions the fourth one selects world space instead of an axis.
    /// </summary>
    readonly Vector4 mask = new(Flag(curve, 0), Flag(curve, 1), Flag(curve, 2), Flag(curve, 3));
    IScrollingTexture? texture;
    Vector4 start;
    /// <summary>
    /// The last value applied, in the terms of the curve's kind: an offset, a size, a scroll speed
    /// or, in X alone, the curve value of a tint.
    /// </summary>
    Vector4 before;
    Quaternion turned;

    public Vector3 Moved { get; private set; }

    Vector3 Axes => mask.AsVector3();

    public void Begin(Transform target)
    {
        (start, before, Moved, turned) = (default, default, default, Quaternion.Identity);
        switch (curve.m_ApplyType)
        {
            case CurveApplyType.SCALE:
                start = before = new Vector4(target.LocalScale, 0);
                break;
            case CurveApplyType.TEXTUREUV:
                texture = target.FindComponent(typeof(IScrollingTexture)) as IScrollingTexture;
                start = before = new Vector4(texture?.ScrollSpeed ?? default, 0, 0);
                break;
            case CurveApplyType.MATERIAL_COLOR:
                colours.Take(target.SceneObject, curve.m_bRecursively, ofMeshes: false);
                ownColours.Clear();
                foreach (var renderer in colours.Renderers)
                {
                    ownColours.Add(EffectColours.ReadOwn(renderer));
                    EffectColours.Write(renderer, EffectColours.Read(renderer));
                }

                break;
            case CurveApplyType.MESH_COLOR:
                colours.Take(target.SceneObject, curve.m_bRecursively, ofMeshes: true);
                break;
        }
    }

    /// <param name="time">From 0 to 1, or in seconds when the animation has no end.</param>
    public void Apply(Transform target, float time)
    {
        var value = curve.m_AniCurve.Evaluate(time);
        var scaled = value * curve.m_fValueScale;
        // A value that is not finite is skipped and the last one stays: once added, it could not
        // be subtracted again.
        if (!float.IsFinite(value) || !float.IsFinite(scaled))
            return;
        switch (curve.m_ApplyType)
        {
            case CurveApplyType.POSITION:
                Move(target, scaled * Axes);
                break;
            case CurveApplyType.ROTATION:
                var turn = Maths.FromEuler(scaled * Axes);
                // Takes back this curve's last turn and makes the new one in a single step.
                target.LocalRotation *= Quaternion.Conjugate(turned) * turn;
                turned = turn;
                break;
            case CurveApplyType.SCALE:
                // With size 2, a scaled value of 0.5 aims at 3 and adds 1; 0.25 after that aims at
                // 2.5 and adds -0.5.
                target.LocalScale += Change(start * (1 + scaled)).AsVector3();
                break;
            case CurveApplyType.TEXTUREUV when texture != null:
                // The scaled value is the speed to reach: from a speed of 2, a value of 5 adds 3.
                texture.ScrollSpeed += Change(new Vector4(scaled)).AsVector2();
                break;
            case CurveApplyType.MATERIAL_COLOR:
                Tint(value);
                break;
            case CurveApplyType.MESH_COLOR:
                foreach (var mesh in colours.Meshes)
                    mesh.Fill(Vector4.Lerp(curve.m_FromColor, curve.m_ToColor, Math.Clamp(value, 0, 1)));
                break;
        }
    }

    public void End(Transform target)
    {
        target.LocalPosition -= Moved;
        Moved = default;
        if (turned != Quaternion.Identity)
            target.LocalRotation *= Quaternion.Conjugate(turned);
        if (curve.m_ApplyType == CurveApplyType.SCALE)
            target.LocalScale -= (before - start).AsVector3();
        if (curve.m_ApplyType == CurveApplyType.TEXTUREUV && texture != null)
            texture.ScrollSpeed -= (before - start).AsVector2();
        colours.GiveBack();
    }

    static float Flag(NcInfoCurve curve, int channel) =>
        channel < curve.m_bApplyOption.Length && curve.m_bApplyOption[channel] ? 1 : 0;

    void Move(Transform target, Vector3 way)
    {
        var (step, place) = (way - before.AsVector3(), target.LocalPosition);
        before = new Vector4(way, 0);
        if (mask.W == 0)
            target.LocalPosition += step;
        else
            target.Position += step;
        // Measured in local space even after a world step, which the parent's rotation and scale
        // can alter, because End subtracts it from LocalPosition.
        Moved += target.LocalPosition - place;
    }

    Vector4 Change(Vector4 value)
    {
        var change = (value - before) * mask;
        before += change;
        return change;
    }

    void Tint(float value)
    {
        for (var i = 0; i < ownColours.Count; i++)
        {
            var renderer = colours.Renderers[i];
            if (renderer == null || renderer.SharedMaterial == null)
                continue;

            // Another part may have given it another material since.
            var own = (Vector4)EffectColours.ReadOwn(renderer);
            // At first before.X is 0, so the second term is the plain own colour. If the material
            // was exchanged, the difference between the two own colours is added as well.
            var change = Mixed(own, value) - Mixed(ownColours[i], before.X);
            ownColours[i] = own;
            EffectColours.Write(renderer, EffectColours.Read(renderer) + (Colour)change);
        }

        before.X = value;
    }

    /// <summary>
    /// Own 0.2 and target 1 at value 0.5 give 0.6; a channel that is off keeps its own colour.
    /// </summary>
    Vector4 Mixed(Vector4 own, float value) => own + (curve.m_ToColor - own) * mask * value;
}
