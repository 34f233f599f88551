namespace Kelmo.Engine;

/// <summary>Tells whether a used copy can pass for a new one. Run-time state, such as what plays now, does not count.</summary>
public static class ObjectComparer
{
    /// <summary>Empty between two calls.</summary>
    static readonly CopyMap Scratch = new();

    /// <summary>It still is as it was made, and nobody outside holds any of it.</summary>
    public static bool IsAsNew(SceneObject original, SceneObject copy)
    {
        try
        {
            return !IsHeld(copy) && IsSameTree(original, copy, Scratch) && HoldsTheSame(original, copy, Scratch)
                && !Runtime.Current.Destroys.Holds(copy);
        }
        finally
        {
            Scratch.Clear();
        }
    }

    /// <summary>Somebody who was handed a part of it may use that whenever he likes, until it ends.</summary>
    public static bool IsHeld(SceneObject target)
    {
        if (target.IsHandedOut)
            return true;
        foreach (var component in target.Parts)
            if (component.IsHandedOut)
                return true;
        foreach (var child in target.Node.Children)
            if (IsHeld(child.Owner))
                return true;
        return false;
    }

    static bool IsSameTree(SceneObject original, SceneObject copy, CopyMap map)
    {
        var (parts, children) = (original.Node.Children, copy.Node.Children);
        if (original.Name != copy.Name || original.Layer != copy.Layer || original.Tag != copy.Tag
            || original.IsStatic != copy.IsStatic || original.OwnActive != copy.OwnActive
            || original.Parts.Length != copy.Parts.Length || parts.Count != children.Count)
            return false;
        for (var i = 0; i < original.Parts.Length; i++)
            if (original.Parts[i].OwnType != copy.Parts[i].OwnType)
                return false;
        map.Add(original, copy);
        for (var i = 0; i < parts.Count; i++)
            if (!IsSameTree(parts[i].Owner, children[i].Owner, map))
                return false;
        return true;
    }

    static bool HoldsTheSame(SceneObject original, SceneObject copy, CopyMap map)
    {
        for (var i = 0; i < original.Parts.Length; i++)
        {
            var part = copy.Parts[i];
            if (part is Renderer renderer && renderer.HasPropertyBlock()
                || !part.OwnType.IsSame(original.Parts[i], part, map))
                return false;
        }

        for (var i = 0; i < original.Node.Children.Count; i++)
            if (!HoldsTheSame(original.Node.Children[i].Owner, copy.Node.Children[i].Owner, map))
                return false;
        return true;
    }
}
