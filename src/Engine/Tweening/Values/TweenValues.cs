/*
 * Holds the shared converters between the types scripts use and the few in which tweens compute:
 * Vector4, Quaternion, Int128, double and string. At each read a DelegateProperty calls the getter
 * and converts the result; at each write it converts back and calls the setter. The objects keep
 * no state of a tween, so many tweens can use one. Getter and setter must be of exactly the
 * converter's value type, or the cast in DelegateProperty fails.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>The kinds of values that getters and setters carry.</summary>
internal static class TweenValues
{
    /// <summary>
    /// Only X carries the number; the other three stay 0 and so add nothing to a length or a sum.
    /// </summary>
    public static readonly TweenProperty<Vector4> Float =
        new DelegateProperty<float, Vector4>(value => new Vector4(value, 0, 0, 0), value => value.X);

    public static readonly TweenProperty<Vector4> Vector2 =
        new DelegateProperty<Vector2, Vector4>(value => new Vector4(value, 0, 0), ToVector2);

    public static readonly TweenProperty<Vector4> Vector3 =
        new DelegateProperty<Vector3, Vector4>(value => new Vector4(value, 0), ToVector3);

    public static readonly TweenProperty<Vector4> Vector4 =
        new DelegateProperty<Vector4, Vector4>(value => value, value => value);

    public static readonly TweenProperty<Vector4> Colour =
        new DelegateProperty<Colour, Vector4>(value => value, value => value);

    public static readonly TweenProperty<Vector4> Rect = new DelegateProperty<Rect, Vector4>(ToVector, ToRect);

    public static readonly TweenProperty<Vector4> RectOffset =
        new DelegateProperty<RectOffset, Vector4>(ToVector, ToRectOffset);

    public static readonly TweenProperty<Quaternion> Quaternion =
        new DelegateProperty<Quaternion, Quaternion>(value => value, value => value);

    public static readonly TweenProperty<double> Double = new DelegateProperty<double, double>(value => value, value => value);

    /// <summary>
    /// Clamped before the cast, because an ease may overshoot the range: 2147483650 is written as
    /// 2147483647 and does not wrap to a negative number.
    /// </summary>
    public static readonly TweenProperty<Int128> Int32 =
        new DelegateProperty<int, Int128>(value => value, value => (int)Int128.Clamp(value, int.MinValue, int.MaxValue));

    public static readonly TweenProperty<Int128> UInt32 =
        new DelegateProperty<uint, Int128>(value => value, value => (uint)Int128.Clamp(value, uint.MinValue, uint.MaxValue));

    public static readonly TweenProperty<Int128> Int64 =
        new DelegateProperty<long, Int128>(value => value, value => (long)Int128.Clamp(value, long.MinValue, long.MaxValue));

    public static readonly TweenProperty<Int128> UInt64 =
        new DelegateProperty<ulong, Int128>(value => value, value => (ulong)Int128.Clamp(value, ulong.MinValue, ulong.MaxValue));

    /// <summary>
    /// A getter that gives null counts as empty text, so TextTweener can use Length and indexes
    /// without a check.
    /// </summary>
    public static readonly TweenProperty<string> Text =
        new DelegateProperty<string, string>(value => value ?? "", value => value);

    public static Vector2 ToVector2(Vector4 value) => new(value.X, value.Y);

    public static Vector3 ToVector3(Vector4 value) => new(value.X, value.Y, value.Z);

    public static Vector4 ToVector(Rect value) => new(value.X, value.Y, value.Width, value.Height);

    public static Rect ToRect(Vector4 value) => new(value.X, value.Y, value.Z, value.W);

    /// <summary>
    /// Left, Right, Top, Bottom become X, Y, Z, W. ToRectOffset passes them on in this order, so
    /// change both together. No offset reads as four zeros.
    /// </summary>
    public static Vector4 ToVector(RectOffset? value) =>
        value == null ? default : new Vector4(value.Left, value.Right, value.Top, value.Bottom);

    static RectOffset ToRectOffset(Vector4 value) => new(
        Whole(value.X), Whole(value.Y), Whole(value.Z), Whole(value.W));

    /// <summary>
    /// Rounds to the nearest whole number, halves to the even one: 2.5 gives 2 and 3.5 gives 4.
    /// </summary>
    static int Whole(float value) => Maths.ToInt32(MathF.Round(value));
}
