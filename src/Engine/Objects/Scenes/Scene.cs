namespace Kelmo.Engine;

/// <summary>Objects that come and go together. Only the topmost ones are listed.</summary>
internal sealed class Scene(int id, string name)
{
    public SceneHandle Handle { get; } = new(id);

    public string Name { get; } = name;

    public List<Node> Roots { get; } = [];
}
