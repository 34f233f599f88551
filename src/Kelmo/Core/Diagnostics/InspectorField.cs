namespace Kelmo;

/// <summary>A row of the object inspector, as scripts show it.</summary>
public class InspectorField
{
    public string? name;
    public string? typeName;
    public string? valueText;

    /// <summary>The value can be inspected in turn.</summary>
    public bool expandable;
}
