namespace Kelmo.Engine;

/// <summary>
/// Whoever hears that a rectangle has changed may change others, and even the same one again, so this comes to an end.
/// </summary>
internal sealed class RectNews
{
    /// <summary>More than any tree has.</summary>
    const int MostLevels = Node.MaxLevels * 3 / 2;

    const int Most = 300_000;

    int levels;
    int told;

    /// <summary>False when nobody is to be told any more.</summary>
    public bool Begin()
    {
        if (levels == 0)
            told = 0;
        if (levels == MostLevels || told == Most)
            return false;
        levels++;
        told++;
        return true;
    }

    public void End() => levels--;
}
