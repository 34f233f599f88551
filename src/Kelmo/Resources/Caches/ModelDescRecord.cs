namespace Kelmo;

/// <summary>What a model is put together from: two names of its own, and four texts for each of its parts.</summary>
public sealed class ModelDescRecord
{
    const string Unnamed = "none";

    readonly List<string[]> parts = [];

    public string First { get; set; } = Unnamed;

    public string Second { get; set; } = Unnamed;

    public void AddEntry(string name, string a, string b, string c) => parts.Add([name, a, b, c]);

    /// <summary>Takes over the names that the other record has, and its texts for parts of the same name.</summary>
    public void Merge(ModelDescRecord other)
    {
        First = other.First.Length > 0 ? other.First : First;
        Second = other.Second.Length > 0 ? other.Second : Second;
        foreach (var theirs in other.parts)
        {
            foreach (var ours in parts.Where(part => part[0] == theirs[0]))
                theirs.CopyTo(ours, 0);
        }
    }

    /// <summary>Equal for records that show the same model.</summary>
    public string GetId()
    {
        var text = string.Concat(parts.Select(static part => part[0] + part[1])) + Second + First;
        return $"{First}_{BlockScrambler.HashString(0, text)}";
    }
}
