/*
 * Supplies ValueTweener with quaternion arithmetic, in which the order of factors matters: Sum,
 * Difference and Without must fit each other. FindEnd, if set, gives the end in Begin, or earlier
 * in From, which needs it at once.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Turns something the short way to a rotation.</summary>
internal class RotationTweener : ValueTweener<Quaternion>
{
    /// <summary>Finds the end when the tween begins, for ends that depend on where the object is then.</summary>
    public Func<Quaternion>? FindEnd { get; set; }

    public override Tweener From(bool relative)
    {
        if (FindEnd != null && IsActive && !IsLocked)
            (End, FindEnd) = (FindEnd(), null);
        return base.From(relative);
    }

    internal override void Forget()
    {
        base.Forget();
        FindEnd = null;
    }

    private protected override void Begin()
    {
        if (FindEnd != null)
            End = FindEnd();
        base.Begin();
    }

    private protected override Quaternion Read(object? value)
    {
        // A value given outright replaces the end still to be found; otherwise Begin would
        // overwrite it.
        FindEnd = null;
        return value is Quaternion rotation ? rotation : Maths.FromEuler(TweenValues.ToVector3(VectorTweener.ToVector(value)));
    }

    /// <summary>
    /// Turns by left first, then by right, so that Sum(from, Difference(from, to)) gives to.
    /// </summary>
    private protected override Quaternion Sum(Quaternion left, Quaternion right) => right * left;

    private protected override Quaternion Difference(Quaternion from, Quaternion to) => to * Quaternion.Conjugate(from);

    private protected override Quaternion Without(Quaternion value, Quaternion change) =>
        Quaternion.Conjugate(change) * value;

    private protected override Quaternion Between(Quaternion from, Quaternion to, float fraction) =>
        Maths.SafeNormalize(Quaternion.Slerp(from, to, fraction));

    /// <summary>
    /// The angle in degrees. Both signs of a quaternion mean one rotation, hence Abs; Min keeps
    /// rounding from giving Acos more than 1, which is NaN.
    /// </summary>
    private protected override double Length() =>
        2 * Math.Acos(Math.Min(Math.Abs(Quaternion.Dot(Start, End)), 1)) * Maths.RadiansToDegrees;
}
