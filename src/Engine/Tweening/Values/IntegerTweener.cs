namespace Kelmo.Engine;

/// <summary>Drives integers up to 64 bits, with room for the way between the two ends of their range.</summary>
internal sealed class IntegerTweener : ValueTweener<Int128>
{
    private protected override Int128 Read(object? value) => value switch
    {
        float or double or decimal => (Int128)Math.Truncate(Convert.ToDouble(value)),
        ulong number => number,
        _ => Convert.ToInt64(value),
    };

    private protected override Int128 Sum(Int128 left, Int128 right) => left + right;

    private protected override Int128 Difference(Int128 from, Int128 to) => to - from;

    private protected override Int128 Between(Int128 from, Int128 to, float fraction) =>
        from + (Int128)Math.Round((double)(to - from) * fraction);

    private protected override double Length() => Math.Abs((double)(End - Start));
}
