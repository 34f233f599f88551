/*
 * Holds a snapshot of a rectangle's scale, position, rotation, pivot, anchors and size, taken when
 * constructed. It keeps no link to that rectangle, so later changes there do not reach it until a
 * new snapshot is made.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>One layout of a rectangle.</summary>
public struct OrientationAdapterConfigRectTransform(UiRect rect)
{
    /// <summary>
    /// Compared with squared distances, so lengths count as equal when they differ by less than
    /// 0.00001.
    /// </summary>
    const float SameLength = 1e-10f;
    /// <summary>
    /// The dot product of unit quaternions is the cosine of half the angle between them, so this
    /// allows about 0.16 degrees.
    /// </summary>
    const float SameTurn = 0.999999f;

    public Vector3 localScale = rect.LocalScale;
    /// <summary>
    /// Z is 0 here, and Apply drops it.
    /// </summary>
    public Vector3 anchoredPosition = new(rect.AnchoredPosition, 0);
    public Quaternion localRotation = rect.LocalRotation;
    public Vector2 pivot = rect.Pivot;
    public Vector2 anchorMin = rect.AnchorMin;
    public Vector2 anchorMax = rect.AnchorMax;
    public Vector2 sizeDelta = rect.SizeDelta;

    /// <summary>In this order: each step moves what the ones before it have set.</summary>
    public readonly void Apply(UiRect target)
    {
        target.LocalRotation = localRotation;
        target.LocalScale = localScale;
        target.AnchorMin = anchorMin;
        target.AnchorMax = anchorMax;
        target.AnchoredPosition = new Vector2(anchoredPosition.X, anchoredPosition.Y);
        target.SizeDelta = sizeDelta;
        target.Pivot = pivot;
    }

    public readonly bool IsCloseTo(in OrientationAdapterConfigRectTransform other) =>
        Vector3.DistanceSquared(localScale, other.localScale) < SameLength
        && Vector3.DistanceSquared(anchoredPosition, other.anchoredPosition) < SameLength
        && Vector2.DistanceSquared(pivot, other.pivot) < SameLength
        && Vector2.DistanceSquared(anchorMin, other.anchorMin) < SameLength
        && Vector2.DistanceSquared(anchorMax, other.anchorMax) < SameLength
        && Vector2.DistanceSquared(sizeDelta, other.sizeDelta) < SameLength
        && Quaternion.Dot(localRotation, other.localRotation) > SameTurn;
}
