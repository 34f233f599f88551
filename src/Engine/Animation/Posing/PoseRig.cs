/*
 * Resolves the bone paths and value tracks of a shared layout to nodes and components under one
 * root, and carries poses onto them. Complete extends both lists and Rest in step, so that one
 * index means the same thing in layout, rig and pose. It has to run after the layout grows and
 * before a pose of the new size is written, because Write indexes the lists by the pose's length.
 */
namespace Kelmo.Engine;

/// <summary>Ties the places of a layout to the parts of one animated object.</summary>
/// <param name="known">How bones stood before anything moved them, for a copy of an object that moves already.</param>
internal sealed class PoseRig(SceneObject root, PoseLayout layout, BonePose[] known)
{
    /// <summary>
    /// Null where a path led nowhere. The entry stays, so that later places keep their numbers, and
    /// it is not looked up again.
    /// </summary>
    readonly List<Node?> bones = [];
    readonly List<(Component? Target, AnimatedProperty Property)> values = [];

    /// <summary>How everything stood before clips moved it.</summary>
    public Pose Rest { get; } = new();

    public PoseLayout Layout => layout;

    /// <summary>Finds the parts that clips have brought in since the last call.</summary>
    public void Complete()
    {
        // PlaceOf only appends to the layout, so equal counts mean that nothing new came in.
        if (bones.Count == layout.Bones.Count && values.Count == layout.Values.Count)
            return;
        Array.Resize(ref Rest.Bones, layout.Bones.Count);
        for (var i = bones.Count; i < layout.Bones.Count; i++)
        {
            var path = layout.Bones[i];
            var bone = Find(path);
            if (bone == null)
                layout.ReportMissing(root, path);
            bones.Add(bone);
            // With 3 known poses and 5 bones, places 0 to 2 come from known and 3 and 4 from the
            // nodes. A missing bone gets the root's pose as filler, which WriteBone skips.
            Rest.Bones[i] = i < known.Length ? known[i] : BonePose.Of(bone ?? root.Node);
        }

        Array.Resize(ref Rest.Values, layout.Values.Count);
        for (var i = values.Count; i < layout.Values.Count; i++)
        {
            var track = layout.Values[i];
            var target = ComponentOf(Find(track.Path), track.Component);
            if (target == null)
                layout.ReportMissing(root, $"{track.Path} ({track.Component.Name})");
            var property = AnimatedProperty.Of(track.Component, track.Property);
            values.Add((target, property));
            Rest.Values[i] = target == null ? 0 : property.Read(target);
        }
    }

    public void Write(Pose pose)
    {
        for (var i = 0; i < pose.Bones.Length; i++)
            WriteBone(pose, i);
        for (var i = 0; i < pose.Values.Length; i++)
            WriteValue(pose, i);
    }

    public void WriteBone(Pose pose, int place)
    {
        if (bones[place] is not { } node)
            return;
        // Starts from the node's present pose, so what no clip moves stays as it is.
        var bone = BonePose.Of(node);
        bone.Take(pose.Bones[place], layout.Parts[place]);
        node.SetLocalPose(bone.Position, bone.Rotation, bone.Scale);
    }

    public void WriteValue(Pose pose, int place)
    {
        var (target, property) = values[place];
        if (target != null)
            property.Write(target, pose.Values[place]);
    }

    static Component? ComponentOf(Node? node, Type type)
    {
        if (node != null)
            foreach (var part in node.Owner.Parts)
                if (type.IsInstanceOfType(part))
                    return part;
        return null;
    }

    Node? Find(string path)
    {
        // An empty path is the root itself; "a/b" is child b of the first child named a.
        var node = root.Node;
        if (path.Length > 0)
            foreach (var name in path.AsSpan().Split('/'))
                if ((node = Child(node, path.AsSpan(name))) == null)
                    return null;
        return node;
    }

    static Node? Child(Node parent, ReadOnlySpan<char> name)
    {
        foreach (var child in parent.Children)
            if (name.SequenceEqual(child.Owner.Name))
                return child;
        return null;
    }
}
