/*
 * Tweens the anchored position, anchors, pivot and size of a canvas rectangle. Public methods pick
 * the property and pass the numbers to one of two private Move helpers, one for two components and
 * one for three, which create the tween through TweenShortcuts.Drive and set snapping and parts.
 * Punches, shakes and jumps go to the shared helpers of TweenShortcuts instead. UiRect has
 * instance methods of the same names, and these call back into this class.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Tweens of canvas objects. The component becomes the target; snapping writes whole numbers.</summary>
public static partial class TweenUiShortcuts
{
    public static Tweener MoveAnchored(this UiRect rect, Vector2 end, float duration, bool snap = false) =>
        Move(DrivenValues.AnchoredPosition, rect, end, duration, snap);

    /// <summary>
    /// The end fills both components, 40 becoming (40, 40), and the parts argument limits the tween
    /// to X.
    /// </summary>
    public static Tweener MoveAnchoredX(this UiRect rect, float end, float duration, bool snap = false) =>
        Move(DrivenValues.AnchoredPosition, rect, new Vector2(end), duration, snap, VectorParts.X);

    public static Tweener MoveAnchoredY(this UiRect rect, float end, float duration, bool snap = false) =>
        Move(DrivenValues.AnchoredPosition, rect, new Vector2(end), duration, snap, VectorParts.Y);

    public static Tweener MoveAnchored3D(this UiRect rect, Vector3 end, float duration, bool snap = false) =>
        Move(rect, end, duration, snap, VectorParts.All);

    /// <summary>
    /// Uses the three-component property although only X is meant, so it pairs with the other 3D
    /// moves and not with MoveAnchoredX, which drives AnchoredPosition.
    /// </summary>
    public static Tweener MoveAnchored3DX(this UiRect rect, float end, float duration, bool snap = false) =>
        Move(rect, new Vector3(end), duration, snap, VectorParts.X);

    public static Tweener MoveAnchored3DY(this UiRect rect, float end, float duration, bool snap = false) =>
        Move(rect, new Vector3(end), duration, snap, VectorParts.Y);

    public static Tweener MoveAnchored3DZ(this UiRect rect, float end, float duration, bool snap = false) =>
        Move(rect, new Vector3(end), duration, snap, VectorParts.Z);

    public static Tweener MoveAnchorMax(this UiRect rect, Vector2 end, float duration, bool snap = false) =>
        Move(DrivenValues.AnchorMax, rect, end, duration, snap);

    public static Tweener MoveAnchorMin(this UiRect rect, Vector2 end, float duration, bool snap = false) =>
        Move(DrivenValues.AnchorMin, rect, end, duration, snap);

    /// <summary>
    /// Offers no snapping: a pivot is a fraction of the rectangle, and whole numbers would leave
    /// only its edges within the range from 0 to 1.
    /// </summary>
    public static Tweener MovePivot(this UiRect rect, Vector2 end, float duration) =>
        Move(DrivenValues.Pivot, rect, end, duration, false);

    public static Tweener MovePivotX(this UiRect rect, float end, float duration) =>
        Move(DrivenValues.Pivot, rect, new Vector2(end), duration, false, VectorParts.X);

    public static Tweener MovePivotY(this UiRect rect, float end, float duration) =>
        Move(DrivenValues.Pivot, rect, new Vector2(end), duration, false, VectorParts.Y);

    public static Tweener Resize(this UiRect rect, Vector2 end, float duration, bool snap = false) =>
        Move(DrivenValues.SizeDelta, rect, end, duration, snap);

    /// <summary>
    /// The punch fills X and Y, and the two zeros pad Z and W, so the rectangle is pushed only
    /// within its plane.
    /// </summary>
    public static Tweener PunchAnchored(
        this UiRect rect, Vector2 punch, float duration, int vibrato = 10, float elasticity = 1, bool snap = false) =>
        TweenShortcuts.Swing(
            DrivenValues.AnchoredPosition, rect, duration, Swings.Punch(new Vector4(punch, 0, 0), vibrato, elasticity), snap);

    /// <summary>
    /// Passes true as the fourth argument of Swings.Shake, where the transform shakes pass false.
    /// The strength has no Z, matching the two-component property.
    /// </summary>
    public static Tweener ShakeAnchored(
        this UiRect rect,
        float duration,
        Vector2 strength,
        int vibrato = 10,
        float randomness = 90,
        bool snap = false,
        bool fadeOut = true) =>
        TweenShortcuts.Swing(
            DrivenValues.AnchoredPosition,
            rect,
            duration,
            Swings.Shake(new Vector4(strength, 0, 0), vibrato, randomness, true, fadeOut),
            snap);

    /// <summary>
    /// The inner call binds to the instance method of UiRect, because C# prefers instance methods
    /// to extensions. That method calls the Vector2 overload above, which reaches Swing. The
    /// Vector2 is what ends the chain: passing the float on would come back here without end.
    /// </summary>
    public static Tweener ShakeAnchored(
        this UiRect rect,
        float duration,
        float strength = 100,
        int vibrato = 10,
        float randomness = 90,
        bool snap = false,
        bool fadeOut = true) =>
        rect.ShakeAnchored(duration, new Vector2(strength), vibrato, randomness, snap, fadeOut);

    public static Sequence JumpAnchored(
        this UiRect rect, Vector2 end, float height, int jumps, float duration, bool snap = false) =>
        TweenShortcuts.Jump(DrivenValues.AnchoredPosition, rect, new Vector4(end, 0, 0), height, jumps, duration, snap);

    /// <summary>
    /// The owner is a plain object because layout elements, outlines, scroll views and sliders use
    /// this helper too, not just rectangles.
    /// </summary>
    static VectorTweener Move(
        TweenProperty<Vector4> property,
        object owner,
        Vector2 end,
        float duration,
        bool snap,
        VectorParts parts = VectorParts.All)
    {
        var tween = TweenShortcuts.Drive(property, owner, new Vector4(end, 0, 0), duration);
        (tween.Snaps, tween.Parts) = (snap, parts);
        return tween;
    }

    /// <summary>
    /// Kept apart from the helper above because a Vector2 would lose Z. The property is fixed, and
    /// the parts have no default, so each caller must name them.
    /// </summary>
    static VectorTweener Move(UiRect rect, Vector3 end, float duration, bool snap, VectorParts parts)
    {
        var tween = TweenShortcuts.Drive(DrivenValues.AnchoredPosition3D, rect, new Vector4(end, 0), duration);
        (tween.Snaps, tween.Parts) = (snap, parts);
        return tween;
    }
}
