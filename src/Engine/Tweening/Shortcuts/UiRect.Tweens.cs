/*
 * Gives the rectangle instance methods for its tweens, each handing itself and its arguments to
 * the method of the same name in TweenUiShortcuts, where the tween is made. Since C# picks
 * instance methods over extensions, a call on a rectangle lands here first. Default values are
 * therefore repeated here, and these are the ones such a call uses; a default changed in only one
 * of the two classes makes the two ways of calling differ.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <content>Tweens whose target is the rectangle.</content>
public sealed partial class UiRect
{
    /// <summary>
    /// The static class is named on purpose. Written as this.MoveAnchored(...), the call would find
    /// this very method again and never return.
    /// </summary>
    public Tweener MoveAnchored(Vector2 end, float duration, bool snap = false) =>
        TweenUiShortcuts.MoveAnchored(this, end, duration, snap);

    public Tweener MoveAnchoredX(float end, float duration, bool snap = false) =>
        TweenUiShortcuts.MoveAnchoredX(this, end, duration, snap);

    public Tweener MoveAnchoredY(float end, float duration, bool snap = false) =>
        TweenUiShortcuts.MoveAnchoredY(this, end, duration, snap);

    public Tweener MoveAnchored3D(Vector3 end, float duration, bool snap = false) =>
        TweenUiShortcuts.MoveAnchored3D(this, end, duration, snap);

    public Tweener MoveAnchored3DX(float end, float duration, bool snap = false) =>
        TweenUiShortcuts.MoveAnchored3DX(this, end, duration, snap);

    public Tweener MoveAnchored3DY(float end, float duration, bool snap = false) =>
        TweenUiShortcuts.MoveAnchored3DY(this, end, duration, snap);

    public Tweener MoveAnchored3DZ(float end, float duration, bool snap = false) =>
        TweenUiShortcuts.MoveAnchored3DZ(this, end, duration, snap);

    public Tweener MoveAnchorMax(Vector2 end, float duration, bool snap = false) =>
        TweenUiShortcuts.MoveAnchorMax(this, end, duration, snap);

    public Tweener MoveAnchorMin(Vector2 end, float duration, bool snap = false) =>
        TweenUiShortcuts.MoveAnchorMin(this, end, duration, snap);

    public Tweener MovePivot(Vector2 end, float duration) => TweenUiShortcuts.MovePivot(this, end, duration);

    public Tweener MovePivotX(float end, float duration) => TweenUiShortcuts.MovePivotX(this, end, duration);

    public Tweener MovePivotY(float end, float duration) => TweenUiShortcuts.MovePivotY(this, end, duration);

    public Tweener Resize(Vector2 end, float duration, bool snap = false) =>
        TweenUiShortcuts.Resize(this, end, duration, snap);

    public Tweener PunchAnchored(
        Vector2 punch, float duration, int vibrato = 10, float elasticity = 1, bool snap = false) =>
        TweenUiShortcuts.PunchAnchored(this, punch, duration, vibrato, elasticity, snap);

    /// <summary>
    /// Also reached from the static float overload, whose call on the rectangle binds here and
    /// continues to the static Vector2 overload.
    /// </summary>
    public Tweener ShakeAnchored(
        float duration,
        Vector2 strength,
        int vibrato = 10,
        float randomness = 90,
        bool snap = false,
        bool fadeOut = true) =>
        TweenUiShortcuts.ShakeAnchored(this, duration, strength, vibrato, randomness, snap, fadeOut);

    /// <summary>
    /// The strength stays a float here; the static method widens it, so 100 becomes (100, 100).
    /// </summary>
    public Tweener ShakeAnchored(
        float duration,
        float strength = 100,
        int vibrato = 10,
        float randomness = 90,
        bool snap = false,
        bool fadeOut = true) =>
        TweenUiShortcuts.ShakeAnchored(this, duration, strength, vibrato, randomness, snap, fadeOut);

    /// <summary>
    /// Returns a Sequence, since the jump is wrapped in one.
    /// </summary>
    public Sequence JumpAnchored(Vector2 end, float height, int jumps, float duration, bool snap = false) =>
        TweenUiShortcuts.JumpAnchored(this, end, height, jumps, duration, snap);
}
