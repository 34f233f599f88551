/*
 * Starts tweens of a transform's position, rotation and scale, in world or local terms, from a
 * call on the transform or, for some shakes, on a camera. Public methods choose the driven
 * property and pack the numbers, or fill in defaults for a fuller overload. The private helpers
 * further down create the tween through Drive and set its options before returning it. Vectors
 * travel as Vector4 with a W of 0, so plain moves, scales and angles share one tween type. Other
 * rotations use quaternion tweens, and jumps come back as a Sequence.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <content>Transforms. Punches and shakes act on local values; snapping writes whole numbers.</content>
public static partial class TweenShortcuts
{
    public static Tweener Move(this Transform transform, Vector3 end, float duration, bool snap = false) =>
        Move(DrivenValues.Position, transform, end, duration, snap);

    /// <summary>
    /// The number fills all three components, so 5 travels as (5, 5, 5), and VectorParts.X names
    /// the one that counts. The fives in Y and Z are only filler. Without the parts argument Move
    /// would fall back to All and treat them as places to go.
    /// </summary>
    public static Tweener MoveX(this Transform transform, float end, float duration, bool snap = false) =>
        Move(DrivenValues.Position, transform, new Vector3(end), duration, snap, VectorParts.X);

    public static Tweener MoveY(this Transform transform, float end, float duration, bool snap = false) =>
        Move(DrivenValues.Position, transform, new Vector3(end), duration, snap, VectorParts.Y);

    public static Tweener MoveZ(this Transform transform, float end, float duration, bool snap = false) =>
        Move(DrivenValues.Position, transform, new Vector3(end), duration, snap, VectorParts.Z);

    public static Tweener LocalMove(this Transform transform, Vector3 end, float duration, bool snap = false) =>
        Move(DrivenValues.LocalPosition, transform, end, duration, snap);

    public static Tweener LocalMoveX(this Transform transform, float end, float duration, bool snap = false) =>
        Move(DrivenValues.LocalPosition, transform, new Vector3(end), duration, snap, VectorParts.X);

    public static Tweener LocalMoveY(this Transform transform, float end, float duration, bool snap = false) =>
        Move(DrivenValues.LocalPosition, transform, new Vector3(end), duration, snap, VectorParts.Y);

    public static Tweener LocalMoveZ(this Transform transform, float end, float duration, bool snap = false) =>
        Move(DrivenValues.LocalPosition, transform, new Vector3(end), duration, snap, VectorParts.Z);

    /// <summary>
    /// Hands over both forms of the same rotation, quaternion and angles, because Rotate picks one
    /// by mode. The two must belong to the same space, or the space would change with the mode.
    /// </summary>
    public static Tweener RotateTo(
        this Transform transform, Vector3 end, float duration, RotateMode mode = RotateMode.Shortest) =>
        Rotate(DrivenValues.Rotation, DrivenValues.Angles, transform, end, duration, mode);

    /// <summary>
    /// A quaternion names an attitude and not how many turns lead to it, so there is no RotateMode
    /// to choose here.
    /// </summary>
    public static Tweener RotateQ(this Transform transform, Quaternion end, float duration) =>
        Drive<RotationTweener, Quaternion>(DrivenValues.Rotation, transform, end, duration);

    public static Tweener LocalRotateTo(
        this Transform transform, Vector3 end, float duration, RotateMode mode = RotateMode.Shortest) =>
        Rotate(DrivenValues.LocalRotation, DrivenValues.LocalAngles, transform, end, duration, mode);

    public static Tweener LocalRotateQ(this Transform transform, Quaternion end, float duration) =>
        Drive<RotationTweener, Quaternion>(DrivenValues.LocalRotation, transform, end, duration);

    /// <summary>
    /// One number scales evenly: 2 becomes (2, 2, 2), and the overload below drives all parts of
    /// it.
    /// </summary>
    public static Tweener ScaleTo(this Transform transform, float end, float duration) =>
        transform.ScaleTo(new Vector3(end), duration);

    public static Tweener ScaleTo(this Transform transform, Vector3 end, float duration) =>
        Move(DrivenValues.LocalScale, transform, end, duration, false);

    /// <summary>
    /// Carries the same filled vector as an even ScaleTo; only the parts argument keeps the tween
    /// to one axis.
    /// </summary>
    public static Tweener ScaleX(this Transform transform, float end, float duration) =>
        Move(DrivenValues.LocalScale, transform, new Vector3(end), duration, false, VectorParts.X);

    public static Tweener ScaleY(this Transform transform, float end, float duration) =>
        Move(DrivenValues.LocalScale, transform, new Vector3(end), duration, false, VectorParts.Y);

    public static Tweener ScaleZ(this Transform transform, float end, float duration) =>
        Move(DrivenValues.LocalScale, transform, new Vector3(end), duration, false, VectorParts.Z);

    /// <summary>Turns toward a point in the world; an axis leaves only the turn about it.</summary>
    public static Tweener TurnTo(
        this Transform transform,
        Vector3 point,
        float duration,
        AxisConstraint axes = AxisConstraint.None,
        Vector3? up = null)
    {
        // The default quaternion is all zeros and no rotation at all. It only holds the place of
        // the end until FindEnd supplies the real one.
        var tween = Drive<RotationTweener, Quaternion>(DrivenValues.Rotation, transform, default, duration);
        // The direction is worked out when this function runs, not when TurnTo is called, so it
        // uses the transform's position at that moment. The point, axes and up vector stay as they
        // were passed in.
        tween.FindEnd = () =>
        {
            var direction = point - transform.Position;
            // Dropping a component flattens the direction onto the plane across that axis. From
            // (0, 1, 0) to the point (3, 5, 4) the direction is (3, 4, 4); with AxisConstraint.Y
            // it becomes (3, 0, 4), a turn about Y alone.
            if (axes.HasFlag(AxisConstraint.X))
                direction.X = 0;
            if (axes.HasFlag(AxisConstraint.Y))
                direction.Y = 0;
            if (axes.HasFlag(AxisConstraint.Z))
                direction.Z = 0;
            // Nothing is left to look along when the point lies on the transform, or when the
            // constraints remove the whole difference, as with Y and a point straight above. The
            // present rotation is then the end, so the transform stays as it is.
            return direction == Vector3.Zero ? transform.Rotation : Maths.LookRotation(direction, up ?? Vector3.UnitY);
        };
        return tween;
    }

    /// <summary>
    /// The punch is a push and not a place to reach, so it goes into the Swings and the tween gets
    /// no end of its own.
    /// </summary>
    public static Tweener PunchPosition(
        this Transform transform, Vector3 punch, float duration, int vibrato = 10, float elasticity = 1, bool snap = false) =>
        Swing(DrivenValues.LocalPosition, transform, duration, Punch(punch, vibrato, elasticity), snap);

    public static Tweener PunchScale(
        this Transform transform, Vector3 punch, float duration, int vibrato = 10, float elasticity = 1) =>
        Swing(DrivenValues.LocalScale, transform, duration, Punch(punch, vibrato, elasticity));

    /// <summary>
    /// Takes SwingRotation and not Swing, because the swings are angles while the driven value is a
    /// quaternion.
    /// </summary>
    public static Tweener PunchRotation(
        this Transform transform, Vector3 punch, float duration, int vibrato = 10, float elasticity = 1) =>
        SwingRotation(transform, duration, Punch(punch, vibrato, elasticity));

    /// <summary>
    /// Duration comes before strength, unlike in the punches, which lets the float overload below
    /// make the strength optional. Snapping goes to Swing and not to Shake, since it concerns the
    /// values written and not the form of the shake.
    /// </summary>
    public static Tweener ShakePosition(
        this Transform transform,
        float duration,
        Vector3 strength,
        int vibrato = 10,
        float randomness = 90,
        bool snap = false,
        bool fadeOut = true) =>
        Swing(DrivenValues.LocalPosition, transform, duration, Shake(strength, vibrato, randomness, fadeOut), snap);

    /// <summary>
    /// A call with only a duration lands here, as the vector overload demands a strength. The
    /// number applies to all axes: 1 becomes (1, 1, 1).
    /// </summary>
    public static Tweener ShakePosition(
        this Transform transform,
        float duration,
        float strength = 1,
        int vibrato = 10,
        float randomness = 90,
        bool snap = false,
        bool fadeOut = true) =>
        transform.ShakePosition(duration, new Vector3(strength), vibrato, randomness, snap, fadeOut);

    /// <summary>
    /// The camera's transform does the moving, so the tween starts out with the transform as its
    /// target. SetTarget comes last to put the camera in its place.
    /// </summary>
    public static Tweener ShakePosition(
        this Camera camera,
        float duration,
        Vector3 strength,
        int vibrato = 10,
        float randomness = 90,
        bool fadeOut = true) =>
        camera.Transform.ShakePosition(duration, strength, vibrato, randomness, false, fadeOut).SetTarget(camera);

    /// <summary>
    /// The default strength is 3 here and 1 for a transform, so the same call without a strength
    /// shakes a camera harder.
    /// </summary>
    public static Tweener ShakePosition(
        this Camera camera,
        float duration,
        float strength = 3,
        int vibrato = 10,
        float randomness = 90,
        bool fadeOut = true) =>
        camera.ShakePosition(duration, new Vector3(strength), vibrato, randomness, fadeOut);

    public static Tweener ShakeRotation(
        this Transform transform,
        float duration,
        Vector3 strength,
        int vibrato = 10,
        float randomness = 90,
        bool fadeOut = true) =>
        SwingRotation(transform, duration, Shake(strength, vibrato, randomness, fadeOut));

    public static Tweener ShakeRotation(
        this Transform transform,
        float duration,
        float strength = 90,
        int vibrato = 10,
        float randomness = 90,
        bool fadeOut = true) =>
        transform.ShakeRotation(duration, new Vector3(strength), vibrato, randomness, fadeOut);

    public static Tweener ShakeRotation(
        this Camera camera,
        float duration,
        Vector3 strength,
        int vibrato = 10,
        float randomness = 90,
        bool fadeOut = true) =>
        camera.Transform.ShakeRotation(duration, strength, vibrato, randomness, fadeOut).SetTarget(camera);

    public static Tweener ShakeRotation(
        this Camera camera,
        float duration,
        float strength = 90,
        int vibrato = 10,
        float randomness = 90,
        bool fadeOut = true) =>
        camera.ShakeRotation(duration, new Vector3(strength), vibrato, randomness, fadeOut);

    public static Tweener ShakeScale(
        this Transform transform,
        float duration,
        Vector3 strength,
        int vibrato = 10,
        float randomness = 90,
        bool fadeOut = true) =>
        Swing(DrivenValues.LocalScale, transform, duration, Shake(strength, vibrato, randomness, fadeOut));

    public static Tweener ShakeScale(
        this Transform transform,
        float duration,
        float strength = 1,
        int vibrato = 10,
        float randomness = 90,
        bool fadeOut = true) =>
        transform.ShakeScale(duration, new Vector3(strength), vibrato, randomness, fadeOut);

    /// <summary>
    /// A property as the first argument selects the internal Jump helper, not this method again.
    /// That helper builds the sequence.
    /// </summary>
    public static Sequence Jump(
        this Transform transform, Vector3 end, float height, int jumps, float duration, bool snap = false) =>
        Jump(DrivenValues.Position, transform, new Vector4(end, 0), height, jumps, duration, snap);

    public static Sequence LocalJump(
        this Transform transform, Vector3 end, float height, int jumps, float duration, bool snap = false) =>
        Jump(DrivenValues.LocalPosition, transform, new Vector4(end, 0), height, jumps, duration, snap);

    /// <summary>
    /// A null path throws in Follow, before a tween is created.
    /// </summary>
    public static Tweener MovePath(
        this Transform transform, TweenPath path, float duration, PathMode mode = PathMode.Full3D) =>
        Follow(DrivenValues.Position, transform, path, duration);

    /// <summary>
    /// Builds a new path from the points on each call. Type and resolution go into that path and
    /// nowhere else.
    /// </summary>
    public static Tweener MovePath(
        this Transform transform,
        Vector3[] points,
        float duration,
        PathType type = PathType.Straight,
        PathMode mode = PathMode.Full3D,
        int resolution = 10,
        Colour? drawn = null) =>
        transform.MovePath(new TweenPath(type, points, resolution), duration, mode);

    public static Tweener LocalPath(
        this Transform transform, TweenPath path, float duration, PathMode mode = PathMode.Full3D) =>
        Follow(DrivenValues.LocalPosition, transform, path, duration);

    public static Tweener LocalPath(
        this Transform transform,
        Vector3[] points,
        float duration,
        PathType type = PathType.Straight,
        PathMode mode = PathMode.Full3D,
        int resolution = 10,
        Colour? drawn = null) =>
        transform.LocalPath(new TweenPath(type, points, resolution), duration, mode);

    /// <summary>Blends add their own change to what others do to the same value.</summary>
    public static Tweener BlendMove(this Transform transform, Vector3 by, float duration, bool snap = false) =>
        Blend(DrivenValues.Position, transform, by, duration, snap);

    public static Tweener BlendLocalMove(this Transform transform, Vector3 by, float duration, bool snap = false) =>
        Blend(DrivenValues.LocalPosition, transform, by, duration, snap);

    /// <summary>
    /// The angles are a turn to add and not an end, so this calls Turn directly and not Rotate.
    /// With the world rotation only AddAboutOwnAxes makes a difference; the other modes give the
    /// same tween.
    /// </summary>
    public static Tweener BlendRotate(
        this Transform transform, Vector3 by, float duration, RotateMode mode = RotateMode.Shortest) =>
        Turn(DrivenValues.Rotation, transform, by, duration, mode, true);

    /// <summary>
    /// Here two modes matter: AddAboutOwnAxes sets IsAboutOwnAxes, and AddAboutWorldAxes makes Turn
    /// record the transform in WorldAxesOf.
    /// </summary>
    public static Tweener BlendLocalRotate(
        this Transform transform, Vector3 by, float duration, RotateMode mode = RotateMode.Shortest) =>
        Turn(DrivenValues.LocalRotation, transform, by, duration, mode, true);

    public static Tweener BlendPunchRotation(
        this Transform transform, Vector3 punch, float duration, int vibrato = 10, float elasticity = 1)
    {
        var tween = SwingRotation(transform, duration, Punch(punch, vibrato, elasticity));
        tween.Blends = true;
        return tween;
    }

    public static Tweener BlendScale(this Transform transform, Vector3 by, float duration) =>
        Blend(DrivenValues.LocalScale, transform, by, duration, false);

    /// <summary>
    /// Shared by the moves, scales and blends of this class. It returns the concrete VectorTweener
    /// so that Blend can still set options on it.
    /// </summary>
    static VectorTweener Move(
        TweenProperty<Vector4> property,
        Transform transform,
        Vector3 end,
        float duration,
        bool snap,
        VectorParts parts = VectorParts.All)
    {
        var tween = Drive(property, transform, new Vector4(end, 0), duration);
        (tween.Snaps, tween.Parts) = (snap, parts);
        return tween;
    }

    /// <summary>
    /// Passes the change where Move expects an end; the Blends flag is what makes the tween take it
    /// as an amount to add. Move by (1, 0, 0) without the flag would head for the place (1, 0, 0).
    /// </summary>
    static VectorTweener Blend(
        TweenProperty<Vector4> property, Transform transform, Vector3 by, float duration, bool snap)
    {
        var tween = Move(property, transform, by, duration, snap);
        tween.Blends = true;
        return tween;
    }

    /// <summary>
    /// Chooses the tween type by mode. BeyondFullTurn drives the angles as plain numbers, because
    /// two full turns and no turn are the same quaternion and the movement would be lost. The
    /// AddAbout modes treat the angles as a turn to add. Any other mode converts them to one
    /// quaternion end. The concrete type therefore varies, and callers get only a Tweener.
    /// </summary>
    static Tweener Rotate(
        TweenProperty<Quaternion> rotation,
        TweenProperty<Vector4> angles,
        Transform transform,
        Vector3 end,
        float duration,
        RotateMode mode) => mode switch
    {
        RotateMode.BeyondFullTurn => Drive(angles, transform, new Vector4(end, 0), duration),
        RotateMode.AddAboutWorldAxes or RotateMode.AddAboutOwnAxes =>
            Turn(rotation, transform, end, duration, mode, false),
        _ => Drive<RotationTweener, Quaternion>(rotation, transform, Maths.FromEuler(end), duration),
    };

    /// <summary>
    /// The turn is kept as angles in the tween and no quaternion end is given, so the default
    /// passed to Drive is only filler. Rotate calls this with blends false, the Blend methods with
    /// true.
    /// </summary>
    static TurnTweener Turn(
        TweenProperty<Quaternion> property, Transform transform, Vector3 by, float duration, RotateMode mode, bool blends)
    {
        var tween = Drive<TurnTweener, Quaternion>(property, transform, default, duration);
        (tween.Angles, tween.Blends, tween.IsAboutOwnAxes) = (by, blends, mode == RotateMode.AddAboutOwnAxes);
        // A local rotation is measured against the parent, so a turn about world axes needs the
        // transform to relate the two. For the world rotation the axes already agree, and
        // WorldAxesOf is left alone.
        if (mode == RotateMode.AddAboutWorldAxes && property == DrivenValues.LocalRotation)
            tween.WorldAxesOf = transform;
        return tween;
    }

    /// <summary>
    /// Punches and shakes of rotation meet here. They always drive the local rotation about the
    /// transform's own axes, and the Swings take the place of fixed angles.
    /// </summary>
    static TurnTweener SwingRotation(Transform transform, float duration, Swings swings)
    {
        var tween = Drive<TurnTweener, Quaternion>(DrivenValues.LocalRotation, transform, default, duration);
        (tween.Swings, tween.IsAboutOwnAxes) = (swings, true);
        return tween;
    }

    static PathTweener Follow(TweenProperty<Vector4> property, Transform transform, TweenPath path, float duration)
    {
        // Checked ahead of Drive, so that a null path does not leave behind a tween that was
        // created but has nothing to follow.
        ArgumentNullException.ThrowIfNull(path);
        var tween = Drive<PathTweener, Vector4>(property, transform, default, duration);
        tween.Path = path;
        return tween;
    }

    static Swings Punch(Vector3 direction, int vibrato, float elasticity) =>
        Swings.Punch(new Vector4(direction, 0), vibrato, elasticity);

    /// <summary>
    /// The fourth argument is fixed to false here, while ShakeAnchored for canvas rectangles passes
    /// true. Keep that difference when merging the two.
    /// </summary>
    static Swings Shake(Vector3 strength, int vibrato, float randomness, bool fadeOut) =>
        Swings.Shake(new Vector4(strength, 0), vibrato, randomness, false, fadeOut);
}
