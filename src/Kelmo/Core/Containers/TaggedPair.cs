namespace Kelmo;

/// <summary>Two values and what they belong to.</summary>
public sealed class TaggedPair<TTag, TFirst, TSecond>(TTag tag, TFirst first, TSecond second)
{
    public TTag Tag { get; set; } = tag;

    public TFirst First { get; set; } = first;

    public TSecond Second { get; set; } = second;
}
