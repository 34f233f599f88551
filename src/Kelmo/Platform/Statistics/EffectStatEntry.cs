namespace Kelmo;

/// <summary>The samples of one name. Reports name its members as they stand here.</summary>
public sealed class EffectStatEntry(string name)
{
    public string name { get; } = name;

    public double count { get; private set; }

    public double sum { get; private set; }

    public double max { get; private set; } = double.NegativeInfinity;

    public double min { get; private set; } = double.PositiveInfinity;

    public void Add(double value)
    {
        count++;
        sum += value;
        (max, min) = (Math.Max(max, value), Math.Min(min, value));
    }
}
