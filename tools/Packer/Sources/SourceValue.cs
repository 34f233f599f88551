namespace Kelmo.Packer;

/// <summary>One value of a JSON file that knows where it stands.</summary>
internal sealed record SourceValue(string File, int Line)
{
    /// <summary>The name under which it stands in its record; those of a list have the list's.</summary>
    public string? Key { get; init; }

    /// <summary>A text, long, double or bool; null for null, lists and records.</summary>
    public object? Plain { get; init; }

    public List<SourceValue>? Items { get; init; }

    public List<(string Name, SourceValue Value)>? Members { get; init; }

    public SourceException Error(string message) => new(File, Line, message);

    /// <summary>For a value of the wrong kind.</summary>
    public SourceException Wrong(string message) => Error(Key == null ? message : $"\"{Key}\": {message}");

    public SourceValue? Find(string name) => Members?.Find(member => member.Name == name).Value;

    public string Text() => Plain as string ?? throw Wrong("expected a text");

    public bool Bool() => Plain as bool? ?? throw Wrong("expected true or false");

    public double Number() => Plain switch
    {
        long whole => whole,
        double number => number,
        _ => throw Wrong("expected a number"),
    };

    public float[] Numbers(int least, int most)
    {
        if (Items == null || Items.Count < least || Items.Count > most)
            throw Wrong(least == most ? $"expected {least} numbers in brackets"
                : $"expected {least} to {most} numbers in brackets");
        return [.. Items.Select(static item => (float)item.Number())];
    }

    public List<SourceValue> List() => Items ?? throw Wrong("expected a list");

    /// <summary>A name that nobody reads is a mistake in writing.</summary>
    public void CheckMembers(string owner, string[] known)
    {
        foreach (var (name, value) in Record())
            if (!known.Contains(name))
                throw value.Error($"{owner} has no \"{name}\", only {string.Join(", ", known)}");
    }

    public List<(string Name, SourceValue Value)> Record() => Members ?? throw Wrong("expected a record");
}
