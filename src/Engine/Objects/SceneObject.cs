using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>A named place in the world that components give looks and behaviour.</summary>
public sealed partial class SceneObject : EngineObject
{
    readonly List<Component> components = [];
    bool ownActive = true;
    int layer;

    public SceneObject() : this("New Object")
    {
    }

    public SceneObject(string name)
    {
        Name = name;
        Node = new Node(this);
        Transform = new Transform(Node);
        components.Add(Transform);
        Transform.Attach(this);
        Active = true;
    }

    public SceneObject(string name, params Type[] types) : this(name)
    {
        foreach (var type in types)
            AddComponent(type);
    }

    public Transform Transform { get; private set; }

    public bool OwnActive => ownActive;

    /// <summary>Active itself and below active objects only.</summary>
    public bool Active { get; private set; }

    /// <summary>0 to 31.</summary>
    public int Layer
    {
        get => layer;
        set
        {
            if (value is < 0 or > 31)
                throw new ArgumentOutOfRangeException(nameof(value), value, "a layer is 0 to 31");
            layer = value;
        }
    }

    internal Node Node { get; }

    internal ReadOnlySpan<Component> Parts => CollectionsMarshal.AsSpan(components);

    public void SetActive(bool active)
    {
        if (ownActive == active)
            return;
        ownActive = active;
        RefreshActive();
    }

    public Component AddComponent(Type type)
    {
        var component = ComponentType.Of(type).Create();
        components.Add(component);
        component.Attach(this);
        component.Refresh();
        return component;
    }

    internal void Forget(Component component) => components.Remove(component);

    /// <summary>Activation runs from the object down; callbacks may change components and children meanwhile.</summary>
    internal void RefreshActive()
    {
        var shouldBeActive = IsAlive && ownActive && Node.Parent is not { Owner.Active: false };
        if (shouldBeActive == Active)
            return;
        Active = shouldBeActive;
        for (var i = 0; i < components.Count; i++)
            components[i].Refresh();
        for (var i = 0; i < Node.Children.Count; i++)
            Node.Children[i].Owner.RefreshActive();
    }

    private protected override void OnEnd()
    {
        while (Node.Children.Count > 0)
            Node.Children[^1].Owner.End();
        while (components.Count > 0)
            components[^1].End();
        Active = false;
        Node.SetParent(null);
    }
}
