using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Place of a scene object in the tree: parent, children and pose. Transforms are faces on it.</summary>
internal sealed class Node(SceneObject owner)
{
    readonly List<Node> children = [];
    Vector3 position;
    Quaternion rotation = Quaternion.Identity;
    Vector3 scale = Vector3.One;
    Matrix world = Matrix.Identity;
    bool isDirty;

    public SceneObject Owner { get; } = owner;

    public Node? Parent { get; private set; }

    public IReadOnlyList<Node> Children => children;

    /// <summary>Systems that want to hear of moves. A system that takes the node from its list must read <see cref="World"/>.</summary>
    public MoveWatch Watched { get; private set; }

    public MoveWatch Queued { get; set; }

    /// <summary>Set by every move, cleared only by who asks for it.</summary>
    public bool HasChanged { get; set; } = true;

    public Vector3 LocalPosition
    {
        get => position;
        set
        {
            if (position == value)
                return;
            position = value;
            MarkMoved();
        }
    }

    public Quaternion LocalRotation
    {
        get => rotation;
        set
        {
            if (rotation == value)
                return;
            rotation = value;
            MarkMoved();
        }
    }

    public Vector3 LocalScale
    {
        get => scale;
        set
        {
            if (scale == value)
                return;
            scale = value;
            MarkMoved();
        }
    }

    public ref readonly Matrix World
    {
        get
        {
            if (isDirty)
            {
                world = LocalMatrix();
                if (Parent != null)
                    world *= Parent.World;
                isDirty = false;
            }

            return ref world;
        }
    }

    /// <summary>Product of the rotations up the tree; a matrix with uneven scale could not give it back.</summary>
    public Quaternion WorldRotation
    {
        get
        {
            var product = rotation;
            for (var node = Parent; node != null; node = node.Parent)
                product = node.rotation * product;
            return product;
        }
    }

    public bool IsWithin(Node ancestor)
    {
        for (var node = this; node != null; node = node.Parent)
            if (node == ancestor)
                return true;
        return false;
    }

    public void SetParent(Node? parent)
    {
        if (Parent == parent)
            return;
        Parent?.children.Remove(this);
        Parent = parent;
        parent?.children.Add(this);
        MarkMoved();
    }

    public int SiblingIndex
    {
        get => Parent?.children.IndexOf(this) ?? 0;
        set
        {
            if (Parent == null)
                return;
            Parent.children.Remove(this);
            Parent.children.Insert(Math.Clamp(value, 0, Parent.children.Count), this);
        }
    }

    public void SetLocalPose(Vector3 newPosition, Quaternion newRotation, Vector3 newScale)
    {
        position = newPosition;
        rotation = newRotation;
        scale = newScale;
        MarkMoved();
    }

    public void Watch(MoveWatch system)
    {
        Watched |= system;
        Runtime.Current.Moves.Add(this, system);
    }

    public void Unwatch(MoveWatch system) => Watched &= ~system;

    public void MarkMoved()
    {
        if (isDirty)
            return;
        isDirty = true;
        HasChanged = true;
        if (Watched != 0)
            Runtime.Current.Moves.Add(this, Watched);
        foreach (var child in children)
            child.MarkMoved();
    }

    Matrix LocalMatrix()
    {
        var matrix = Matrix.CreateFromQuaternion(rotation);
        matrix.M11 *= scale.X;
        matrix.M12 *= scale.X;
        matrix.M13 *= scale.X;
        matrix.M21 *= scale.Y;
        matrix.M22 *= scale.Y;
        matrix.M23 *= scale.Y;
        matrix.M31 *= scale.Z;
        matrix.M32 *= scale.Z;
        matrix.M33 *= scale.Z;
        matrix.Translation = position;
        return matrix;
    }
}
