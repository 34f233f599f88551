namespace Kelmo.Engine;

/// <summary>Texts that values refer to by index, each stored once.</summary>
public sealed class NameTable
{
    readonly Dictionary<string, int> indices = new(StringComparer.Ordinal);
    readonly List<string> names = [];

    public IReadOnlyList<string> Names => names;

    public int Add(string name)
    {
        if (!indices.TryGetValue(name, out var index))
        {
            index = names.Count;
            indices.Add(name, index);
            names.Add(name);
        }

        return index;
    }
}
