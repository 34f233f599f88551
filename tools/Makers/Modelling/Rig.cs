using System.Numerics;

namespace Kelmo.Makers;

/// <summary>A bone at rest. Its rotation is its own, the place is given in model space.</summary>
internal sealed class Bone(string name, Bone? parent, Vector3 place, Quaternion rotation)
{
    public string Name { get; } = name;
    public Bone? Parent { get; } = parent;
    public Matrix4x4 AtRest { get; } = Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateTranslation(place);

    /// <summary>Rotation and place relative to the parent.</summary>
    public (Quaternion Rotation, Vector3 Place) Local
    {
        get
        {
            var local = AtRest;
            if (Parent != null)
            {
                Matrix4x4.Invert(Parent.AtRest, out var toParent);
                local *= toParent;
            }

            return (Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(local)), local.Translation);
        }
    }
}

/// <summary>The bones of a model, parents first.</summary>
internal sealed class Rig
{
    readonly List<Bone> bones = [];

    public IReadOnlyList<Bone> Bones => bones;

    public Bone this[string name] =>
        bones.Find(bone => bone.Name == name) ?? throw new ArgumentException($"no bone {name}");

    public int IndexOf(string name) => bones.IndexOf(this[name]);

    public Rig Add(string name, string? parent, float x, float y, float z, Quaternion? rotation = null)
    {
        bones.Add(new Bone(name, parent == null ? null : this[parent], new Vector3(x, y, z),
            rotation ?? Quaternion.Identity));
        return this;
    }

    /// <summary>The same bone on both sides: left is -x and ends with "_l", right is +x and ends with "_r".</summary>
    public Rig AddPair(string name, string parent, float x, float y, float z)
    {
        var isPaired = bones.Exists(bone => bone.Name == parent + "_l");
        Add(name + "_l", isPaired ? parent + "_l" : parent, -x, y, z);
        return Add(name + "_r", isPaired ? parent + "_r" : parent, x, y, z);
    }
}
