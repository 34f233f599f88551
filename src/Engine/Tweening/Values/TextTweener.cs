namespace Kelmo.Engine;

/// <summary>Types a text in the place of the one that was there.</summary>
internal sealed class TextTweener : ValueTweener<string>
{
    private protected override string Read(object? value) => Convert.ToString(value) ?? "";

    private protected override string Sum(string left, string right) => left + right;

    private protected override string Difference(string from, string to) => to;

    private protected override string Between(string from, string to, float fraction)
    {
        var typed = (int)Math.Clamp(MathF.Round(to.Length * fraction), 0, to.Length);
        // Never half a character that takes two units.
        if (typed > 0 && typed < to.Length && char.IsHighSurrogate(to[typed - 1]))
            typed--;
        return to[..typed];
    }

    private protected override double Length() => End.Length;
}
