using Kelmo.Engine;

namespace Kelmo;

/// <summary>Looks through trees of scene objects, inactive ones included. A missing object has no tree.</summary>
public static class SceneObjectUtil
{
    /// <summary>The nearest one above the object with the name.</summary>
    public static SceneObject? FindAncestor(SceneObject? target, string name)
    {
        for (var node = target == null ? null : target.Transform.Parent; node != null; node = node.Parent)
        {
            if (node.SceneObject.Name == name)
                return node.SceneObject;
        }

        return null;
    }

    /// <summary>The object itself or the first one below it with the name, depth first.</summary>
    public static SceneObject? FindDescendant(SceneObject? target, string? name)
    {
        if (target == null || string.IsNullOrEmpty(name))
            return null;
        if (target.Name == name)
            return target;
        for (var i = 0; i < target.Transform.ChildCount; i++)
        {
            if (FindDescendant(target.Transform.GetChild(i).SceneObject, name) is { } found)
                return found;
        }

        return null;
    }

    /// <summary>Leaves objects on the kept layer where they are; 0 keeps none.</summary>
    public static void SetLayerRecursive(SceneObject? target, int layer, int keptLayer = 0)
    {
        if (target == null)
            return;
        if (keptLayer < 1 || target.Layer != keptLayer)
            target.Layer = layer;
        for (var i = 0; i < target.Transform.ChildCount; i++)
            SetLayerRecursive(target.Transform.GetChild(i).SceneObject, layer, keptLayer);
    }
}
