/*
 * Holds one key of an AnimationCurve, which reads the weights only on sides that WeightedMode
 * names.
 */
namespace Kelmo.Engine;

/// <summary>A point of a curve. Tangents are slopes; an infinite one makes a step.</summary>
public struct Keyframe
{
    public float Time;
    public float Value;
    public float InTangent;
    public float OutTangent;
    public float InWeight;
    public float OutWeight;
    public WeightedMode WeightedMode;

    /// <summary>
    /// Tangents stay 0, so the curve is flat at this key.
    /// </summary>
    public Keyframe(float time, float value) => (Time, Value) = (time, value);

    public Keyframe(float time, float value, float inTangent, float outTangent)
        : this(time, value) => (InTangent, OutTangent) = (inTangent, outTangent);

    /// <summary>
    /// Sets WeightedMode.Both, without which AnimationCurve would use a third in place of either
    /// weight.
    /// </summary>
    public Keyframe(float time, float value, float inTangent, float outTangent, float inWeight, float outWeight)
        : this(time, value, inTangent, outTangent) =>
        (InWeight, OutWeight, WeightedMode) = (inWeight, outWeight, WeightedMode.Both);
}
