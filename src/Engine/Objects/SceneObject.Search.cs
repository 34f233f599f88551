/*
 * Finds active objects by name or tag, and components on an object, below it or above it. Name
 * searches walk down from the scene roots, while tags are looked up in the runtime's table.
 * Searches by Type use IsInstanceOfType, so derived classes and interfaces match. Single look-ups
 * stop at the first match or give null; the plural ones fill one list through AddOwn and AddBelow.
 */
namespace Kelmo.Engine;

public sealed partial class SceneObject
{
    /// <summary>The first active object with that name, depth first.</summary>
    public static SceneObject? Find(string name)
    {
        var scenes = Runtime.Current.Scenes;
        // The kept scene is searched only when the active one has no match.
        return FirstNamed(scenes.Active.Roots, name) ?? FirstNamed(scenes.Kept.Roots, name);
    }

    public static SceneObject? FindByTag(string tag) => Runtime.Current.Tags.First(tag);

    public static SceneObject? FindFirstByTag(string tag) => Runtime.Current.Tags.First(tag);

    public static SceneObject[] FindAllByTag(string tag) => Runtime.Current.Tags.All(tag);

    public bool HasTag(string tag) => Tag == tag;

    /// <summary>
    /// Parts keeps the order of adding, transform first, so the earliest match wins. Whether the
    /// object is active does not matter here.
    /// </summary>
    public Component? FindComponent(Type type)
    {
        foreach (var component in Parts)
            if (type.IsInstanceOfType(component))
                return component;
        return null;
    }

    /// <summary>By class name, or by the name under which assets know the type. Base classes count.</summary>
    public Component? FindComponent(string typeName)
    {
        // Each component is tried up its base classes before the next one, so an earlier match by
        // base class beats a later match by exact name. EngineObject itself ends the climb and
        // never matches.
        foreach (var component in Parts)
            for (var type = component.GetType(); type != typeof(EngineObject); type = type.BaseType!)
                if (type.Name == typeName || ComponentType.NameOf(type) == typeName)
                    return component;
        return null;
    }

    /// <summary>On this object or below it, depth first; only in active objects unless asked otherwise.</summary>
    public Component? FindComponentBelow(Type type) => FindComponentBelow(type, false);

    public Component? FindComponentBelow(Type type, bool inactive)
    {
        if (!inactive && !Active)
            return null;
        if (FindComponent(type) is { } own)
            return own;
        foreach (var child in Node.Children)
            if (child.Owner.FindComponentBelow(type, inactive) is { } found)
                return found;
        return null;
    }

    /// <summary>On this object or above it, nearest first.</summary>
    public Component? FindComponentAbove(Type type)
    {
        // Active is not asked, unlike in ComponentsAbove: a component on an inactive ancestor is
        // found too.
        for (var node = Node; node != null; node = node.Parent)
            if (node.Owner.FindComponent(type) is { } found)
                return found;
        return null;
    }

    public Component[] Components(Type type)
    {
        var found = new List<Component>();
        AddOwn(type, found);
        return [.. found];
    }

    /// <summary>
    /// Replaces what the list held; without a list nothing happens.
    /// </summary>
    public void Components(Type type, List<Component>? into)
    {
        into?.Clear();
        if (into != null)
            AddOwn(type, into);
    }

    public Component[] ComponentsBelow(Type type) => ComponentsBelow(type, false);

    public Component[] ComponentsBelow(Type type, bool inactive)
    {
        var found = new List<Component>();
        AddBelow(type, inactive, found);
        return [.. found];
    }

    public Component[] ComponentsAbove(Type type) => ComponentsAbove(type, false);

    public Component[] ComponentsAbove(Type type, bool inactive)
    {
        var found = new List<Component>();
        // An inactive object is left out but does not end the climb: from a switched-off child of
        // an active parent, the parent's components are still found.
        for (var node = Node; node != null; node = node.Parent)
            if (inactive || node.Owner.Active)
                node.Owner.AddOwn(type, found);
        return [.. found];
    }

    /// <summary>
    /// With roots A and X, where A has a child X, the child is returned: A's subtree comes before
    /// the next root. An inactive object hides its whole subtree.
    /// </summary>
    static SceneObject? FirstNamed(List<Node> nodes, string name)
    {
        foreach (var node in nodes)
        {
            if (!node.Owner.Active)
                continue;
            if (node.Owner.Name == name)
                return node.Owner;
            if (FirstNamed(node.Children, name) is { } found)
                return found;
        }

        return null;
    }

    void AddOwn(Type type, List<Component> into)
    {
        foreach (var component in Parts)
            if (type.IsInstanceOfType(component))
                into.Add(component);
    }

    /// <summary>
    /// The whole recursion shares the list and never clears it, so callers pass an empty one. An
    /// object's own components come before those of its children.
    /// </summary>
    void AddBelow(Type type, bool inactive, List<Component> into)
    {
        if (!inactive && !Active)
            return;
        AddOwn(type, into);
        foreach (var child in Node.Children)
            child.Owner.AddBelow(type, inactive, into);
    }
}
