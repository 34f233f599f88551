namespace Kelmo.Engine;

/// <summary>
/// On a field or property of a component: content fills it under the given name, else under its own, and copies take
/// it over. Public fields are stored without this mark; <see cref="NonSerializedAttribute"/> leaves one out. On a class:
/// its objects are stored as parts of the component that holds them.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Class)]
public sealed class StoredAttribute(string? name = null) : Attribute
{
    public string? Name => name;

    /// <summary>It differs between copies that nobody has changed.</summary>
    public bool Varies { get; init; }
}
