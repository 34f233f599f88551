/*
 * Makes tweens that lead a value, read by a getter and written by a setter, to an end within a
 * duration. The public methods turn their end into the number type of a tweener, Vector4, Int128,
 * double, Quaternion or string, and pick the matching TweenValues property. They all lead to the
 * generic Drive, which checks the delegates, takes a tween from TweenSystem.Create and sets it up.
 * Punch, Shake and ToArray go through Swing, which also gives the tween its course. Sequence alone
 * needs no delegates and comes straight from Create.
 */
using System.Numerics;

namespace Kelmo.Engine;

public sealed partial class TweenManager
{
    /// <summary>The end is given in Euler angles.</summary>
    public static Tweener To(Getter<Quaternion>? getter, Setter<Quaternion>? setter, Vector3 end, float duration) =>
        Drive<RotationTweener, Quaternion>(TweenValues.Quaternion, getter, setter, Maths.FromEuler(end), duration);

    public static Tweener To(Getter<Vector4>? getter, Setter<Vector4>? setter, Vector4 end, float duration) =>
        Drive(TweenValues.Vector4, getter, setter, end, duration);

    /// <summary>
    /// The fourth number is only padding: Vector3, Vector2 and float all ride in a Vector4, with 0
    /// in the places they do not use, so that one VectorTweener serves them.
    /// </summary>
    public static Tweener To(Getter<Vector3>? getter, Setter<Vector3>? setter, Vector3 end, float duration) =>
        Drive(TweenValues.Vector3, getter, setter, new Vector4(end, 0), duration);

    public static Tweener To(Getter<Colour>? getter, Setter<Colour>? setter, Colour end, float duration) =>
        Drive(TweenValues.Colour, getter, setter, end, duration);

    /// <summary>A number that belongs to no object: it is where the tween has set it last.</summary>
    public static Tweener To(Setter<float>? setter, float start, float end, float duration)
    {
        // Drive would not notice a missing setter here, since it sees only the two lambdas below,
        // which are never null. There is no getter to check, so the setter stands in for both.
        Require(setter, setter);
        // Both lambdas share this variable, which lives as long as they do. With start 2 the
        // getter gives 2 until the first step; once a step has set 2.5, it gives 2.5.
        var number = start;
        return To(() => number, next => setter!(number = next), end, duration);
    }

    public static Tweener To(Getter<RectOffset>? getter, Setter<RectOffset>? setter, RectOffset end, float duration) =>
        Drive(TweenValues.RectOffset, getter, setter, TweenValues.ToVector(end), duration);

    public static Tweener To(Getter<Rect>? getter, Setter<Rect>? setter, Rect end, float duration) =>
        Drive(TweenValues.Rect, getter, setter, TweenValues.ToVector(end), duration);

    public static Tweener To(Getter<Vector2>? getter, Setter<Vector2>? setter, Vector2 end, float duration) =>
        Drive(TweenValues.Vector2, getter, setter, new Vector4(end, 0, 0), duration);

    /// <summary>
    /// All four integer types are widened to Int128, which holds each of their values exactly. No
    /// smaller signed type would do: the greatest ulong, 18446744073709551615, does not fit into a
    /// long.
    /// </summary>
    public static Tweener To(Getter<int>? getter, Setter<int>? setter, int end, float duration) =>
        Drive<IntegerTweener, Int128>(TweenValues.Int32, getter, setter, end, duration);

    /// <summary>
    /// Not sent through Vector4, whose parts are floats: 16777217 would turn into 16777216 there.
    /// </summary>
    public static Tweener To(Getter<double>? getter, Setter<double>? setter, double end, float duration) =>
        Drive<NumberTweener, double>(TweenValues.Double, getter, setter, end, duration);

    public static Tweener To(Getter<float>? getter, Setter<float>? setter, float end, float duration) =>
        Drive(TweenValues.Float, getter, setter, new Vector4(end, 0, 0, 0), duration);

    public static Tweener To(Getter<uint>? getter, Setter<uint>? setter, uint end, float duration) =>
        Drive<IntegerTweener, Int128>(TweenValues.UInt32, getter, setter, end, duration);

    /// <summary>
    /// A null end counts as empty text, so the tweener does not get null as its end.
    /// </summary>
    public static Tweener To(Getter<string>? getter, Setter<string>? setter, string? end, float duration) =>
        Drive<TextTweener, string>(TweenValues.Text, getter, setter, end ?? "", duration);

    public static Tweener To(Getter<long>? getter, Setter<long>? setter, long end, float duration) =>
        Drive<IntegerTweener, Int128>(TweenValues.Int64, getter, setter, end, duration);

    public static Tweener To(Getter<ulong>? getter, Setter<ulong>? setter, ulong end, float duration) =>
        Drive<IntegerTweener, Int128>(TweenValues.UInt64, getter, setter, end, duration);

    /// <summary>Changes the given axes alone.</summary>
    public static Tweener ToAxis(
        Getter<Vector3>? getter, Setter<Vector3>? setter, float end, float duration, AxisConstraint axis = AxisConstraint.X)
    {
        // Puts the end into all four parts, so whichever axis is chosen below finds it in its own
        // place.
        var tween = Drive(TweenValues.Vector3, getter, setter, new Vector4(end), duration);
        // The axis flags lie one bit higher than the part flags, so an axis bit of value 4 becomes
        // part bit 2. The mask drops whatever is no part. A change to the values of either enum
        // breaks this line.
        tween.Parts = (VectorParts)((int)axis >> 1) & VectorParts.All;
        return tween;
    }

    public static Tweener ToAlpha(Getter<Colour>? getter, Setter<Colour>? setter, float end, float duration)
    {
        // The end stands in every part, but only W, the alpha, is let through by the next line;
        // red, green and blue are not driven.
        var tween = Drive(TweenValues.Colour, getter, setter, new Vector4(end), duration);
        tween.Parts = VectorParts.W;
        return tween;
    }

    /// <summary>Swings out along the direction and back, ever weaker, to the start.</summary>
    public static Tweener Punch(
        Getter<Vector3>? getter,
        Setter<Vector3>? setter,
        Vector3 direction,
        float duration,
        int vibrato = 10,
        float elasticity = 1) =>
        Swing(getter, setter, duration, Swings.Punch(new Vector4(direction, 0), vibrato, elasticity));

    /// <param name="randomness">Degrees, 0 to 180, by which the direction of each shake may differ.</param>
    public static Tweener Shake(
        Getter<Vector3>? getter,
        Setter<Vector3>? setter,
        float duration,
        float strength = 3,
        int vibrato = 10,
        float randomness = 90,
        bool ignoreZ = true,
        bool fadeOut = true) =>
        Swing(getter, setter, duration, Swings.Shake(new Vector4(strength), vibrato, randomness, ignoreZ, fadeOut));

    /// <summary>
    /// Strength is given for each axis, so Z is not ignored: a Z of 0 in the strength does that.
    /// Strength has no default here, so a call without one takes the overload above.
    /// </summary>
    public static Tweener Shake(
        Getter<Vector3>? getter,
        Setter<Vector3>? setter,
        float duration,
        Vector3 strength,
        int vibrato = 10,
        float randomness = 90,
        bool fadeOut = true) =>
        Swing(getter, setter, duration, Swings.Shake(new Vector4(strength, 0), vibrato, randomness, false, fadeOut));

    /// <summary>Goes through the end values in turn; each has a duration of its own.</summary>
    public static Tweener ToArray(Getter<Vector3>? getter, Setter<Vector3>? setter, Vector3[] ends, float[] durations)
    {
        // Checked before a tween is made, as ends and durations are paired by index.
        if (ends.Length != durations.Length)
            throw new ArgumentException($"{ends.Length} end values need as many durations, not {durations.Length}");
        // The offsets hold the end values themselves; the true passed to Swing below says so.
        // Punch and Shake leave that flag false.
        var offsets = Array.ConvertAll(ends, end => new Vector4(end, 0));
        // The tween lasts as long as its legs together: durations of 1, 0.5 and 2 give 3.5. Each
        // passes through Tween.Clean before it is added.
        var seconds = durations.Sum(static duration => Tween.Clean(duration));
        return Swing(getter, setter, (float)seconds, new Swings(offsets, durations), true);
    }

    /// <summary>An empty time line.</summary>
    public static Sequence Sequence() => Tweens.Create<Sequence>();

    /// <summary>
    /// The end is left at default because the course comes from the swings, which Follow hands over
    /// once Drive has set up the tween.
    /// </summary>
    static SwingTweener Swing(
        Getter<Vector3>? getter, Setter<Vector3>? setter, float duration, Swings swings, bool areEndValues = false)
    {
        var tween = Drive<SwingTweener, Vector4>(TweenValues.Vector3, getter, setter, default, duration);
        tween.Follow(swings, areEndValues);
        return tween;
    }

    /// <summary>
    /// Spares the callers the type arguments, which they would otherwise have to write out, as
    /// TTween cannot be inferred from the parameters.
    /// </summary>
    static VectorTweener Drive(TweenProperty<Vector4> property, object? getter, object? setter, Vector4 end, float duration) =>
        Drive<VectorTweener, Vector4>(property, getter, setter, end, duration);

    /// <summary>
    /// Getter and setter arrive as plain objects, so the compiler does not check that they fit the
    /// property. Each caller must pair them itself: a Getter of int belongs with TweenValues.Int32.
    /// </summary>
    static TTween Drive<TTween, T>(TweenProperty<T> property, object? getter, object? setter, T end, float duration)
        where TTween : ValueTweener<T>, new()
    {
        // Has to come before Create, which puts the tween on the system's list and counts it: a
        // refused call thus leaves no half-made tween behind.
        Require(getter, setter);
        var tween = Tweens.Create<TTween>();
        tween.Drive(property, getter, setter, end, duration);
        return tween;
    }

    // Such a tween could only fail at its first step, far from the call that made it.
    static void Require(object? getter, object? setter)
    {
        if (getter == null || setter == null)
            throw new ArgumentException("A tween needs a getter and a setter");
    }
}
