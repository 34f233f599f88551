/*
 * Supplies the double arithmetic with which ValueTweener reads, adds and blends.
 */
namespace Kelmo.Engine;

/// <summary>Drives a double-precision number.</summary>
internal sealed class NumberTweener : ValueTweener<double>
{
    private protected override double Read(object? value) => Convert.ToDouble(value);

    private protected override double Sum(double left, double right) => left + right;

    private protected override double Difference(double from, double to) => to - from;

    /// <summary>
    /// The fraction is not clamped: 1.1 on the way from 0 to 10 gives 11.
    /// </summary>
    private protected override double Between(double from, double to, float fraction) => from + (to - from) * fraction;

    private protected override double Length() => Math.Abs(End - Start);
}
