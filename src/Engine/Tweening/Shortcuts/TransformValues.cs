/*
 * Holds the getter and setter pairs for the values of a transform, with vectors widened to the
 * Vector4 that tweens share. The owner is passed in at each Get and Set, so the fields keep no
 * transform and serve all of them.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>What tweens change on a transform.</summary>
internal static class TransformValues
{
    /// <summary>
    /// The lambdas deal in Vector3 only; VectorProperty does the widening and narrowing, so it is
    /// written once for all five vector entries.
    /// </summary>
    public static readonly TweenProperty<Vector4> Position = Vector(
        static transform => transform.Position, static (transform, value) => transform.Position = value);

    public static readonly TweenProperty<Vector4> LocalPosition = Vector(
        static transform => transform.LocalPosition, static (transform, value) => transform.LocalPosition = value);

    public static readonly TweenProperty<Vector4> LocalScale = Vector(
        static transform => transform.LocalScale, static (transform, value) => transform.LocalScale = value);

    public static readonly TweenProperty<Vector4> Angles = Vector(
        static transform => transform.EulerAngles, static (transform, value) => transform.EulerAngles = value);

    public static readonly TweenProperty<Vector4> LocalAngles = Vector(
        static transform => transform.LocalEulerAngles, static (transform, value) => transform.LocalEulerAngles = value);

    /// <summary>
    /// Kept as a Quaternion, since its fourth number matters and VectorProperty would drop it.
    /// </summary>
    public static readonly TweenProperty<Quaternion> Rotation = new ObjectProperty<Transform, Quaternion>(
        static transform => transform.Rotation, static (transform, value) => transform.Rotation = value);

    public static readonly TweenProperty<Quaternion> LocalRotation = new ObjectProperty<Transform, Quaternion>(
        static transform => transform.LocalRotation, static (transform, value) => transform.LocalRotation = value);

    static VectorProperty Vector(Func<Transform, Vector3> get, Action<Transform, Vector3> set) => new(get, set);

    /// <summary>
    /// Adapts Vector3 accessors to a Vector4 property. W is padding and must not carry meaning.
    /// </summary>
    sealed class VectorProperty(Func<Transform, Vector3> get, Action<Transform, Vector3> set) : TweenProperty<Vector4>
    {
        /// <summary>
        /// A value of (1, 2, 3) is read as (1, 2, 3, 0); an owner that is not a Transform fails at
        /// the cast.
        /// </summary>
        public override Vector4 Get(object? source) => new(get((Transform)source!), 0);

        /// <summary>
        /// W is dropped, so an end value may hold anything there.
        /// </summary>
        public override void Set(object? sink, Vector4 value) =>
            set((Transform)sink!, new Vector3(value.X, value.Y, value.Z));
    }
}
