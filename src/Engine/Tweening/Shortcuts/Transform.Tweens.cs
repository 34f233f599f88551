/*
 * Gives a transform its tweens as instance methods, each of which passes the transform itself on
 * and adds no logic. The controls go straight to TweenManager with the transform as the target,
 * while the methods that create a tween go to TweenShortcuts. An instance method wins over an
 * extension method with the same arguments, so transform.Pause() lands here and not in
 * TransformTweens. Defaults declared here are always passed on explicitly, so they decide the
 * value even if the called method declares another.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <content>Tweens whose target is the transform. Controls give the number of tweens that they changed.</content>
public partial class Transform
{
    /// <summary>
    /// The transform is the key by which TweenManager finds the tweens, so tweens made with another
    /// target, such as another component, are not touched.
    /// </summary>
    public int TogglePause() => TweenManager.TogglePause(this);

    public int SmoothRewind() => TweenManager.SmoothRewind(this);

    /// <summary>
    /// Includes the delay unless told otherwise, as Restart does; pass false to leave it out.
    /// </summary>
    public int Rewind(bool includeDelay = true) => TweenManager.Rewind(this, includeDelay);

    public int Restart(bool includeDelay = true) => TweenManager.Restart(this, includeDelay);

    public int PlayForward() => TweenManager.PlayForward(this);

    public int PlayBackwards() => TweenManager.PlayBackwards(this);

    public int Play() => TweenManager.Play(this);

    public int Pause() => TweenManager.Pause(this);

    /// <summary>
    /// Does not ask for playing unless andPlay is true, so a plain GoTo(1.5f) passes time 1.5 and
    /// false.
    /// </summary>
    public int GoTo(float time, bool andPlay = false) => TweenManager.GoTo(this, time, andPlay);

    public int Flip() => TweenManager.Flip(this);

    /// <summary>
    /// Completing first is opt-in: Kill() passes false, and Kill(true) asks for completion too.
    /// </summary>
    public int Kill(bool complete = false) => TweenManager.Kill(this, complete);

    /// <summary>
    /// Callbacks are opt-in here: Complete() passes false for them.
    /// </summary>
    public int Complete(bool withCallbacks = false) => TweenManager.Complete(this, withCallbacks);

    /// <summary>
    /// The argument is an amount to add and not an end value, as in the other Blend methods that
    /// take by.
    /// </summary>
    public Tweener BlendScale(Vector3 by, float duration) => TweenShortcuts.BlendScale(this, by, duration);

    /// <summary>
    /// Passes vibrato 10 and elasticity 1 unless told otherwise, the same defaults as
    /// PunchRotation.
    /// </summary>
    public Tweener BlendPunchRotation(Vector3 punch, float duration, int vibrato = 10, float elasticity = 1) =>
        TweenShortcuts.BlendPunchRotation(this, punch, duration, vibrato, elasticity);

    /// <summary>
    /// The mode applies to the added rotation and is Shortest unless given, as in LocalRotateTo.
    /// </summary>
    public Tweener BlendLocalRotate(Vector3 by, float duration, RotateMode mode = RotateMode.Shortest) =>
        TweenShortcuts.BlendLocalRotate(this, by, duration, mode);

    public Tweener BlendRotate(Vector3 by, float duration, RotateMode mode = RotateMode.Shortest) =>
        TweenShortcuts.BlendRotate(this, by, duration, mode);

    public Tweener BlendLocalMove(Vector3 by, float duration, bool snap = false) =>
        TweenShortcuts.BlendLocalMove(this, by, duration, snap);

    public Tweener BlendMove(Vector3 by, float duration, bool snap = false) =>
        TweenShortcuts.BlendMove(this, by, duration, snap);

    /// <summary>
    /// Takes a path that is already built, so type, resolution and drawing colour are not asked
    /// for; the overload with points needs them.
    /// </summary>
    public Tweener LocalPath(TweenPath path, float duration, PathMode mode = PathMode.Full3D) =>
        TweenShortcuts.LocalPath(this, path, duration, mode);

    /// <summary>
    /// With points alone, the path is straight, uses Full3D and a resolution of 10, and gets no
    /// drawing colour. The array itself is handed on, not a copy made here.
    /// </summary>
    public Tweener LocalPath(
        Vector3[] points,
        float duration,
        PathType type = PathType.Straight,
        PathMode mode = PathMode.Full3D,
        int resolution = 10,
        Colour? drawn = null) =>
        TweenShortcuts.LocalPath(this, points, duration, type, mode, resolution, drawn);

    public Tweener MovePath(TweenPath path, float duration, PathMode mode = PathMode.Full3D) =>
        TweenShortcuts.MovePath(this, path, duration, mode);

    /// <summary>
    /// Same parameters and defaults as LocalPath, so the two can be swapped by name; only the
    /// method called differs.
    /// </summary>
    public Tweener MovePath(
        Vector3[] points,
        float duration,
        PathType type = PathType.Straight,
        PathMode mode = PathMode.Full3D,
        int resolution = 10,
        Colour? drawn = null) =>
        TweenShortcuts.MovePath(this, points, duration, type, mode, resolution, drawn);

    /// <summary>
    /// Gives a Sequence where the other movements give a Tweener, so code that treats the results
    /// alike must use what both types share.
    /// </summary>
    public Sequence LocalJump(Vector3 end, float height, int jumps, float duration, bool snap = false) =>
        TweenShortcuts.LocalJump(this, end, height, jumps, duration, snap);

    public Sequence Jump(Vector3 end, float height, int jumps, float duration, bool snap = false) =>
        TweenShortcuts.Jump(this, end, height, jumps, duration, snap);

    /// <summary>
    /// Strength has no default here, so ShakeScale(1) can only mean the overload with a single
    /// number.
    /// </summary>
    public Tweener ShakeScale(
        float duration, Vector3 strength, int vibrato = 10, float randomness = 90, bool fadeOut = true) =>
        TweenShortcuts.ShakeScale(this, duration, strength, vibrato, randomness, fadeOut);

    public Tweener ShakeScale(
        float duration, float strength = 1, int vibrato = 10, float randomness = 90, bool fadeOut = true) =>
        TweenShortcuts.ShakeScale(this, duration, strength, vibrato, randomness, fadeOut);

    /// <summary>
    /// Strength is given per axis and must be stated; without it the overload with a single number
    /// is chosen.
    /// </summary>
    public Tweener ShakeRotation(
        float duration, Vector3 strength, int vibrato = 10, float randomness = 90, bool fadeOut = true) =>
        TweenShortcuts.ShakeRotation(this, duration, strength, vibrato, randomness, fadeOut);

    /// <summary>
    /// Strength defaults to 90 here, against 1 for scale and position, since it concerns angles.
    /// </summary>
    public Tweener ShakeRotation(
        float duration, float strength = 90, int vibrato = 10, float randomness = 90, bool fadeOut = true) =>
        TweenShortcuts.ShakeRotation(this, duration, strength, vibrato, randomness, fadeOut);

    /// <summary>
    /// Snap comes before fadeOut, so a fifth positional argument means snap here but fadeOut in
    /// ShakeScale and ShakeRotation. Naming the two avoids a silent mix-up.
    /// </summary>
    public Tweener ShakePosition(
        float duration,
        Vector3 strength,
        int vibrato = 10,
        float randomness = 90,
        bool snap = false,
        bool fadeOut = true) =>
        TweenShortcuts.ShakePosition(this, duration, strength, vibrato, randomness, snap, fadeOut);

    /// <summary>
    /// Called with a duration alone, it passes strength 1, vibrato 10, randomness 90, no snapping
    /// and fading out.
    /// </summary>
    public Tweener ShakePosition(
        float duration,
        float strength = 1,
        int vibrato = 10,
        float randomness = 90,
        bool snap = false,
        bool fadeOut = true) =>
        TweenShortcuts.ShakePosition(this, duration, strength, vibrato, randomness, snap, fadeOut);

    public Tweener PunchRotation(Vector3 punch, float duration, int vibrato = 10, float elasticity = 1) =>
        TweenShortcuts.PunchRotation(this, punch, duration, vibrato, elasticity);

    public Tweener PunchScale(Vector3 punch, float duration, int vibrato = 10, float elasticity = 1) =>
        TweenShortcuts.PunchScale(this, punch, duration, vibrato, elasticity);

    /// <summary>
    /// The only punch with snap, which comes last, so the leading arguments line up with PunchScale
    /// and PunchRotation.
    /// </summary>
    public Tweener PunchPosition(
        Vector3 punch, float duration, int vibrato = 10, float elasticity = 1, bool snap = false) =>
        TweenShortcuts.PunchPosition(this, punch, duration, vibrato, elasticity, snap);

    /// <summary>
    /// Without up, null is passed on, so the choice of an up direction is left to
    /// TweenShortcuts.TurnTo.
    /// </summary>
    public Tweener TurnTo(
        Vector3 point, float duration, AxisConstraint axes = AxisConstraint.None, Vector3? up = null) =>
        TweenShortcuts.TurnTo(this, point, duration, axes, up);

    public Tweener ScaleZ(float end, float duration) => TweenShortcuts.ScaleZ(this, end, duration);

    public Tweener ScaleY(float end, float duration) => TweenShortcuts.ScaleY(this, end, duration);

    public Tweener ScaleX(float end, float duration) => TweenShortcuts.ScaleX(this, end, duration);

    /// <summary>
    /// The type of the end value picks the overload: ScaleTo(2, 1) converts to float and comes
    /// here, a Vector3 goes to the other.
    /// </summary>
    public Tweener ScaleTo(float end, float duration) => TweenShortcuts.ScaleTo(this, end, duration);

    public Tweener ScaleTo(Vector3 end, float duration) => TweenShortcuts.ScaleTo(this, end, duration);

    /// <summary>
    /// Takes no RotateMode, unlike LocalRotateTo, because the end is a quaternion and not a set of
    /// angles.
    /// </summary>
    public Tweener LocalRotateQ(Quaternion end, float duration) => TweenShortcuts.LocalRotateQ(this, end, duration);

    public Tweener LocalRotateTo(Vector3 end, float duration, RotateMode mode = RotateMode.Shortest) =>
        TweenShortcuts.LocalRotateTo(this, end, duration, mode);

    public Tweener RotateQ(Quaternion end, float duration) => TweenShortcuts.RotateQ(this, end, duration);

    public Tweener RotateTo(Vector3 end, float duration, RotateMode mode = RotateMode.Shortest) =>
        TweenShortcuts.RotateTo(this, end, duration, mode);

    /// <summary>
    /// Takes the end of one axis only; LocalMove takes all three at once.
    /// </summary>
    public Tweener LocalMoveZ(float end, float duration, bool snap = false) =>
        TweenShortcuts.LocalMoveZ(this, end, duration, snap);

    public Tweener LocalMoveY(float end, float duration, bool snap = false) =>
        TweenShortcuts.LocalMoveY(this, end, duration, snap);

    public Tweener LocalMoveX(float end, float duration, bool snap = false) =>
        TweenShortcuts.LocalMoveX(this, end, duration, snap);

    public Tweener LocalMove(Vector3 end, float duration, bool snap = false) =>
        TweenShortcuts.LocalMove(this, end, duration, snap);

    public Tweener MoveZ(float end, float duration, bool snap = false) =>
        TweenShortcuts.MoveZ(this, end, duration, snap);

    public Tweener MoveY(float end, float duration, bool snap = false) =>
        TweenShortcuts.MoveY(this, end, duration, snap);

    public Tweener MoveX(float end, float duration, bool snap = false) =>
        TweenShortcuts.MoveX(this, end, duration, snap);

    /// <summary>
    /// The end is a position and not a distance; BlendMove is the one that takes an amount to move
    /// by.
    /// </summary>
    public Tweener Move(Vector3 end, float duration, bool snap = false) =>
        TweenShortcuts.Move(this, end, duration, snap);
}
