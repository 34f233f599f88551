using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Place of a scene object in the tree: parent, children and pose. Transforms are faces on it.</summary>
internal sealed class Node(SceneObject owner)
{
    /// <summary>Whoever walks a tree calls itself once a level: deeper ones would exhaust the machine's stack.</summary>
    public const int MaxLevels = 1000;

    readonly List<Node> children = [];
    Scene? home;
    Vector3 position;
    Quaternion rotation = Quaternion.Identity;
    Vector3 scale = Vector3.One;
    Matrix world = Matrix.Identity;
    bool isDirty;

    public SceneObject Owner { get; } = owner;

    public Node? Parent { get; private set; }

    public List<Node> Children => children;

    /// <summary>Tells who walks the children that callbacks have changed the list.</summary>
    public int ChildChanges { get; private set; }

    /// <summary>Null for templates, which lie outside any scene and are never active.</summary>
    public Scene? Scene => Root.home;

    public Node Root
    {
        get
        {
            var node = this;
            while (node.Parent != null)
                node = node.Parent;
            return node;
        }
    }

    /// <summary>
    /// Systems that want to hear of moves. A system that takes the node from its list must read <see cref="World"/>.
    /// </summary>
    public MoveWatch Watched { get; private set; }

    public MoveWatch Queued { get; set; }

    /// <summary>The rectangle that places this node, when it has one.</summary>
    public UiRect? Rect { get; set; }

    /// <summary>Has no rectangle itself, but rectangles below it.</summary>
    public bool HoldsRects { get; set; }

    /// <summary>
    /// A body that takes the node where it was told to. Whoever places the node meanwhile has the last word.
    /// </summary>
    public Rigidbody? Mover { get; set; }

    /// <summary>Set by every move, cleared only by who asks for it.</summary>
    public bool HasChanged { get; set; } = true;

    public Vector3 LocalPosition
    {
        get => position;
        set
        {
            Mover?.ForgetPosition();
            if (position == value)
                return;
            position = value;
            Rect?.TakeLocalPosition();
            TellMoved();
        }
    }

    public Quaternion LocalRotation
    {
        get => rotation;
        set
        {
            Mover?.ForgetRotation();
            if (rotation == value)
                return;
            rotation = value;
            Rect?.MarkPoseChanged();
            TellMoved();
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
            Rect?.MarkPoseChanged();
            TellMoved();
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

    /// <summary>Whether the tree stays flat enough with this node, and all below it, under that parent.</summary>
    public bool FitsBelow(Node parent)
    {
        var levels = MaxLevels;
        for (var node = parent; node != null; node = node.Parent)
            levels--;
        return FitsInto(levels);
    }

    /// <summary>Without a parent the node becomes the last root of the scene it was in.</summary>
    public void SetParent(Node? parent)
    {
        if (Parent == parent)
            return;
        var former = Parent;
        var scene = Scene;
        Leave();
        if (parent == null)
            Enter(scene);
        else
            parent.Take(this);
        Parent = parent;
        MarkMoved();
        if (Rect != null || HoldsRects || former?.Rect != null || parent?.Rect != null)
            UiHierarchy.ParentChanged(this, former);
    }

    /// <summary>Takes the whole tree that this node is in.</summary>
    public void MoveTo(Scene? scene)
    {
        var root = Root;
        if (root.home == scene)
            return;
        root.Leave();
        root.Enter(scene);
    }

    /// <summary>
    /// Leaves the tree at the end of its object. What is still below it, and saved from there, finds its scene.
    /// </summary>
    public void Detach()
    {
        var former = Parent;
        var scene = Scene;
        Leave();
        Parent = null;
        home = scene;
        if (former?.Rect != null)
            UiHierarchy.ParentChanged(this, former);
    }

    public int SiblingIndex
    {
        get => Siblings?.LastIndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings)
                return;
            var index = Math.Clamp(value, 0, siblings.Count - 1);
            if (siblings[index] == this)
                return;
            siblings.Remove(this);
            siblings.Insert(index, this);
            if (Parent == null)
                return;
            Parent.ChildChanges++;
            Parent.Rect?.MarkChildrenChanged();
        }
    }

    List<Node>? Siblings => Parent?.children ?? home?.Roots;

    public void SetLocalPose(Vector3 newPosition, Quaternion newRotation, Vector3 newScale)
    {
        if (position == newPosition && rotation == newRotation && scale == newScale)
            return;
        position = newPosition;
        rotation = newRotation;
        scale = newScale;
        Rect?.TakeLocalPosition();
        TellMoved();
    }

    /// <summary>For the node's rectangle, which knows already.</summary>
    public void PlaceByRect(Vector3 newPosition)
    {
        if (position == newPosition)
            return;
        position = newPosition;
        MarkMoved();
    }

    public void Watch(MoveWatch system)
    {
        Watched |= system;
        Runtime.Current.Moves.Add(this, system);
    }

    /// <summary>Something other than the place has changed for a system that watches the node.</summary>
    public void Report(MoveWatch system) => Runtime.Current.Moves.Add(this, Watched & system);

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

    bool FitsInto(int levels)
    {
        if (levels <= 0)
            return false;
        foreach (var child in children)
        {
            if (!child.FitsInto(levels - 1))
                return false;
        }

        return true;
    }

    void TellMoved()
    {
        if (HoldsRects)
            UiHierarchy.HolderMoved(this);
        MarkMoved();
    }

    void Enter(Scene? scene)
    {
        home = scene;
        scene?.Roots.Add(this);
    }

    void Take(Node child)
    {
        children.Add(child);
        ChildChanges++;
    }

    void Leave()
    {
        if (Parent != null)
            Parent.ChildChanges++;

        // From the end: whoever removes many starts there.
        if (Siblings is { } siblings && siblings.LastIndexOf(this) is >= 0 and var index)
            siblings.RemoveAt(index);
        home = null;
    }

    public Matrix LocalMatrix()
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
