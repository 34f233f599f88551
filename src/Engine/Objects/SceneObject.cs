using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>A named place in the world that components give looks and behaviour.</summary>
public sealed partial class SceneObject : EngineObject
{
    readonly List<Component> components = [];
    string tag = "";
    int layer;
    int componentChanges;

    public SceneObject() : this("New Object")
    {
    }

    public SceneObject(string name) : this(name, Runtime.Current.Scenes.Active)
    {
    }

    public SceneObject(string name, params Type[] types) : this(name)
    {
        foreach (var type in types)
            AddComponent(type);
    }

    /// <summary>Outside any scene the object is a template: it is never active and nobody finds it.</summary>
    internal SceneObject(string name, Scene? scene)
    {
        Name = name;
        Node = new Node(this);
        Node.MoveTo(scene);
        Transform = new Transform();
        components.Add(Transform);
        Transform.Attach(this);
        Active = scene != null;
    }

    public Transform Transform { get; private set; }

    /// <summary>0 to 31.</summary>
    public int Layer
    {
        get => layer;
        set
        {
            if (value is < 0 or >= Layers.Count)
                throw new ArgumentOutOfRangeException(nameof(value), value, "a layer is 0 to 31");
            layer = value;
            Node.Report(Node.Watched);
            Node.Rect?.OwnCanvas?.MarkJoin();
        }
    }

    public bool OwnActive { get; private set; } = true;

    /// <summary>Active itself and below active objects only.</summary>
    public bool Active { get; private set; }

    /// <summary>A mark for drawing: the object is not going to move.</summary>
    public bool IsStatic { get; set; }

    public string Tag
    {
        get => tag;
        set
        {
            value ??= "";
            if (tag == value)
                return;
            Runtime.Current.Tags.Move(this, tag, value);
            tag = value;
        }
    }

    public SceneHandle Scene => Node.Scene?.Handle ?? default;

    public SceneObject Self => this;

    internal Node Node { get; }

    internal ReadOnlySpan<Component> Parts => CollectionsMarshal.AsSpan(components);

    public void SetActive(bool active)
    {
        if (OwnActive == active)
            return;
        OwnActive = active;
        RefreshActive();
    }

    public Component AddComponent(Type type)
    {
        var component = Attach(ComponentType.Of(type));
        component.Refresh();
        return component;
    }

    /// <summary>Adds a component that has not run anything yet, so that its fields can be filled first.</summary>
    internal Component Attach(ComponentType type)
    {
        if (IsEnding)
            throw new InvalidOperationException($"{Name} is being destroyed: it takes no more components");
        if (type.IsTransform)
            return ReplaceTransform(type);
        var component = type.Create();
        components.Add(component);
        componentChanges++;
        component.Attach(this);
        return component;
    }

    internal void Forget(Component component)
    {
        components.Remove(component);
        componentChanges++;
    }

    /// <summary>
    /// Activation runs from the object down. Callbacks may change components and children meanwhile: then the walk starts
    /// again, and who is up to date already hears nothing.
    /// </summary>
    internal void RefreshActive()
    {
        var isAboveActive = Node.Parent?.Owner.Active ?? Node.Scene != null;
        var shouldBeActive = !IsEnding && OwnActive && isAboveActive;
        if (shouldBeActive == Active)
            return;
        Active = shouldBeActive;
        for (var i = 0; i < components.Count; i++)
        {
            var changes = componentChanges;
            components[i].Refresh();
            if (changes != componentChanges)
                i = -1;
        }

        for (var i = 0; i < Node.Children.Count; i++)
        {
            var changes = Node.ChildChanges;
            Node.Children[i].Owner.RefreshActive();
            if (changes != Node.ChildChanges)
                i = -1;
        }
    }

    private protected override void OnEnd()
    {
        while (Node.Children.FindLast(static child => !child.Owner.IsEnding) is { } child)
            child.Owner.End();
        while (components.FindLast(static component => !component.IsEnding) is { } component)
            component.End();
        Active = false;
        Tag = "";
        Node.Detach();
    }

    /// <summary>A special transform takes over the place; the one before it stays usable.</summary>
    Transform ReplaceTransform(ComponentType type)
    {
        if (type.Type.IsInstanceOfType(Transform))
            return Transform;
        var face = (Transform)type.Create();
        face.Former = Transform;
        components[0] = Transform = face;
        face.Attach(this);
        return face;
    }
}
