namespace Kelmo.Engine;

/// <summary>Tells whether a copy is still as it was made. Run-time state, such as what plays now, does not count.</summary>
public static class ObjectComparer
{
    /// <summary>Empty between two calls.</summary>
    static readonly CopyMap Scratch = new();

    public static bool IsUnchanged(SceneObject original, SceneObject copy)
    {
        try
        {
            return IsSameTree(original, copy, Scratch) && HoldsTheSame(original, copy, Scratch)
                && !Runtime.Current.Destroys.Holds(copy);
        }
        finally
        {
            Scratch.Clear();
        }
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
