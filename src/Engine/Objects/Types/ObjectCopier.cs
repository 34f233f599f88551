/*
 * Copies a tree of objects in two passes that share one map. Shell makes the objects with their
 * components and records each pair; Fill then walks both trees in step and takes the stored fields
 * over. The passes stay apart because a field may refer to an object further on in the tree, whose
 * copy must be in the map by then.
 */
namespace Kelmo.Engine;

/// <summary>Copies a live object or a template with everything below it: stored fields, no run-time state.</summary>
internal static class ObjectCopier
{
    /// <summary>The copy lies outside any scene and has run nothing yet.</summary>
    public static SceneObject Copy(SceneObject original, CopyMap map)
    {
        try
        {
            var copy = Shell(original, map);
            Fill(original, copy, map);
            copy.AssetOrigin = original.AssetOrigin;
            return copy;
        }
        catch
        {
            // Ends the shells recorded so far, then lets the failure go on to the caller.
            map.EndCopies();
            throw;
        }
    }

    static SceneObject Shell(SceneObject original, CopyMap map)
    {
        var copy = new SceneObject(original.Name, scene: null)
        {
            Layer = original.Layer,
            Tag = original.Tag,
            IsStatic = original.IsStatic,
        };
        map.Add(original, copy);
        copy.SetActive(original.OwnActive);
        // Keeps the order of the parts, because Fill pairs them by index.
        foreach (var component in original.Parts)
            if (component.GetType() != typeof(Transform))
                copy.Attach(component.OwnType);
        foreach (var child in original.Node.Children)
            Shell(child.Owner, map).Node.SetParent(copy.Node);
        return copy;
    }

    static void Fill(SceneObject original, SceneObject copy, CopyMap map)
    {
        for (var i = 0; i < original.Parts.Length; i++)
            original.Parts[i].OwnType.Copy(original.Parts[i], copy.Parts[i], map);
        for (var i = 0; i < original.Node.Children.Count; i++)
            Fill(original.Node.Children[i].Owner, copy.Node.Children[i].Owner, map);
    }
}
