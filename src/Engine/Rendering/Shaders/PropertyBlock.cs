namespace Kelmo.Engine;

/// <summary>Values of one renderer that win over those of its materials, which other renderers share.</summary>
public sealed class PropertyBlock : IPropertyHolder
{
    PropertyValues IPropertyHolder.Values => Values;

    internal PropertyValues Values { get; } = new();

    public bool IsEmpty => Values.Ids.IsEmpty;

    public void Clear() => Values.Clear();

    public bool HasProperty(int id) => Values.Has(id);
}
