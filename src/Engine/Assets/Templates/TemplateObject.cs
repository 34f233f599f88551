namespace Kelmo.Engine;

/// <summary>A scene object as content describes it.</summary>
public sealed class TemplateObject(string name)
{
    public string Name => name;

    /// <summary>Name or number.</summary>
    public string Layer { get; set; } = "";

    public string Tag { get; set; } = "";

    public bool IsActive { get; set; } = true;

    public bool IsStatic { get; set; }

    public List<TemplateComponent> Components { get; } = [];

    public List<TemplateObject> Children { get; } = [];
}
