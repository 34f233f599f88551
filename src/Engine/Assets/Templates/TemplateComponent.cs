namespace Kelmo.Engine;

/// <summary>A component as content describes it: the name of its class, and for each field a call that writes the
/// value.</summary>
public sealed class TemplateComponent(string type)
{
    public string Type => type;

    public List<(string Name, Action<ValueWriter> Write)> Fields { get; } = [];

    public void Set(string field, Action<ValueWriter> write) => Fields.Add((field, write));
}
