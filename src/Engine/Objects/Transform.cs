/*
 * Gives a scene object its pose and its place in the hierarchy. The values live in the Node taken
 * over on attachment, which holds them relative to the parent and yields the world matrix. World
 * setters convert into the parent's frame and store the result as local; moving, turning and
 * looking all end in those setters. SetParent reads the world pose, moves the node, then writes
 * the pose back. Rotations multiply right to left: in a * b, b applies first.
 */
using System.Collections;
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// The default value is World, yet the Translate and Rotate overloads without a space pass Self.
/// </summary>
public enum Space
{
    World = 0,
    Self = 1,
}

/// <summary>Place, rotation and size of a scene object. Values are in the world unless named local; angles in degrees.</summary>
public partial class Transform : Component
{
    /// <summary>
    /// Null until OnAttached runs; the Node property throws before that.
    /// </summary>
    Node? node;

    internal Transform()
    {
    }

    public Vector3 Position
    {
        get => Node.World.Translation;
        // Without a parent, local and world position are the same, so the inverse matrix is needed
        // only below a parent.
        set => Node.LocalPosition = Node.Parent == null ? value : ToParent(value);
    }

    [Stored]
    public Vector3 LocalPosition
    {
        get => Node.LocalPosition;
        set => Node.LocalPosition = value;
    }

    public Vector3 EulerAngles
    {
        get => Maths.ToEuler(Rotation);
        set => Rotation = Maths.FromEuler(value);
    }

    public Vector3 LocalEulerAngles
    {
        get => Maths.ToEuler(LocalRotation);
        set => LocalRotation = Maths.FromEuler(value);
    }

    public Vector3 Right
    {
        get => Vector3.Transform(Vector3.UnitX, Rotation);
        set => Rotation = FromTo(Vector3.UnitX, value);
    }

    public Vector3 Up
    {
        get => Vector3.Transform(Vector3.UnitY, Rotation);
        set => Rotation = FromTo(Vector3.UnitY, value);
    }

    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        // World Y serves as the up direction, so any earlier roll about the forward axis is lost.
        set => Rotation = Maths.LookRotation(value, Vector3.UnitY);
    }

    public Quaternion Rotation
    {
        get => Node.WorldRotation;
        // World rotation is parent * local, so the parent is undone from the left. The conjugate
        // stands for the inverse, which holds for unit quaternions only.
        set => Node.LocalRotation = Normal(Node.Parent == null ? value : Quaternion.Conjugate(Node.Parent.WorldRotation) * value);
    }

    [Stored]
    public Quaternion LocalRotation
    {
        get => Node.LocalRotation;
        set => Node.LocalRotation = Normal(value);
    }

    [Stored]
    public Vector3 LocalScale
    {
        get => Node.LocalScale;
        set => Node.LocalScale = value;
    }

    public Transform? Parent
    {
        get => Node.Parent?.Owner.Transform;
        // Assigning keeps the world pose; call SetParent with keepWorld false to keep the local
        // values instead.
        set => SetParent(value);
    }

    /// <summary>True since the last move or re-parenting, until the caller clears it.</summary>
    public bool Changed
    {
        get => Node.HasChanged;
        set
        {
            // Only a node with a computed matrix reports its next move.
            _ = Node.World;
            Node.HasChanged = value;
        }
    }

    /// <summary>The number of objects under the root; storing one has no effect, storage grows by itself.</summary>
    public int HierarchyCapacity
    {
        get => HierarchyCount;
        set => ArgumentOutOfRangeException.ThrowIfNegative(value);
    }

    public Matrix4x4 WorldToLocalMatrix => Matrix4x4.InverseOf(LocalToWorldMatrix);

    public Matrix4x4 LocalToWorldMatrix => Node.World;

    public Transform Root => Node.Root.Owner.Transform;

    public int ChildCount => Node.Children.Count;

    public Vector3 LossyScale => Maths.LossyScale(Node.World, Rotation);

    /// <summary>
    /// Walks the whole tree from the root at each read, so the cost grows with the number of
    /// objects.
    /// </summary>
    public int HierarchyCount => Count(Root.Node);

    internal Node Node => node ?? throw new InvalidOperationException($"{GetType().Name} is on no scene object");

    /// <summary>The transform whose place this one took. It ends together with this one.</summary>
    internal Transform? Former { get; set; }

    /// <summary>Refuses a parent inside its own subtree. Keeping the world pose may need a scale that only nearly fits.</summary>
    public void SetParent(Transform? parent, bool keepWorld = true)
    {
        parent = parent.OrNull();
        if (parent?.Node == Node.Parent)
            return;
        if (parent != null && parent.Node.IsWithin(Node))
            throw new ArgumentException($"{Name} cannot be placed below itself");
        // The last of the checks, all made before the node moves: a refused parent leaves the
        // hierarchy as it was.
        parent?.CheckTakes(this);
        // Read before the move, since world values depend on the old parent. The default tuple is
        // never used, as the block below is skipped too.
        var (position, rotation, scale) = keepWorld ? (Position, Rotation, LossyScale) : default;
        Node.SetParent(parent?.Node);
        if (keepWorld)
        {
            Carry(position, rotation);
            var parentScale = parent?.LossyScale ?? Vector3.One;
            // World scale 2 below a parent of scale 4 is stored as 0.5, separately for each axis.
            Node.LocalScale = new Vector3(
                Divide(scale.X, parentScale.X), Divide(scale.Y, parentScale.Y), Divide(scale.Z, parentScale.Z));
        }

        SceneObject.RefreshActive();
    }

    /// <summary>The child itself, or a copy of it.</summary>
    internal void CheckTakes(Transform child)
    {
        if (SceneObject.IsEnding)
            throw new InvalidOperationException($"{Name} is being destroyed: it takes no more children");
        if (!child.Node.FitsBelow(Node))
            throw new InvalidOperationException($"{Name} lies too deep to take {child.Name}");
    }

    public void SetPositionAndRotation(Vector3 position, Quaternion rotation)
    {
        Position = position;
        Rotation = rotation;
    }

    /// <summary>No wish of a script: a body that was told to take the object elsewhere still does.</summary>
    internal void Carry(Vector3 position, Quaternion rotation)
    {
        // The mover is off the node while the pose is written and comes back afterwards, so these
        // writes do not pass through it.
        var mover = Node.Mover;
        Node.Mover = null;
        SetPositionAndRotation(position, rotation);
        Node.Mover = mover;
    }

    public void Translate(Vector3 by) => Translate(by, Space.Self);

    /// <summary>
    /// Only the rotation is applied to a Self offset: one unit along X moves one world unit even at
    /// scale 3.
    /// </summary>
    public void Translate(Vector3 by, Space space) =>
        Position += space == Space.Self ? DirectionToWorld(by) : by;

    /// <summary>Moves along the axes of another transform, of the world when it is missing.</summary>
    public void Translate(Vector3 by, Transform? relativeTo) =>
        Position += relativeTo == null ? by : relativeTo.DirectionToWorld(by);

    public void Translate(float x, float y, float z) => Translate(new Vector3(x, y, z), Space.Self);

    public void Translate(float x, float y, float z, Space space) => Translate(new Vector3(x, y, z), space);

    public void Translate(float x, float y, float z, Transform? relativeTo) => Translate(new Vector3(x, y, z), relativeTo);

    public void Rotate(Vector3 euler) => Rotate(euler, Space.Self);

    public void Rotate(Vector3 euler, Space space) => Turn(Maths.FromEuler(euler), space);

    public void Rotate(Vector3 axis, float angle) => Rotate(axis, angle, Space.Self);

    public void Rotate(float x, float y, float z) => Rotate(new Vector3(x, y, z), Space.Self);

    public void Rotate(Vector3 axis, float angle, Space space) => Turn(About(axis, angle), space);

    public void Rotate(float x, float y, float z, Space space) => Rotate(new Vector3(x, y, z), space);

    public void RotateAround(Vector3 point, Vector3 axis, float angle)
    {
        var turn = About(axis, angle);
        // The offset from the pivot is turned and added back. Around the origin, 90 degrees about
        // Y takes (1, 0, 0) to (0, 0, -1).
        Position = point + Vector3.Transform(Position - point, turn);
        Rotation = turn * Rotation;
    }

    public void LookAt(Transform? target) => LookAt(target, Vector3.UnitY);

    public void LookAt(Vector3 point) => LookAt(point, Vector3.UnitY);

    public void LookAt(Transform? target, Vector3 up)
    {
        if (target != null)
            LookAt(target.Position, up);
    }

    public void LookAt(Vector3 point, Vector3 up)
    {
        var direction = point - Position;
        // A target at the own position gives no direction, so the rotation stays as it is.
        if (direction != Vector3.Zero)
            Rotation = Maths.LookRotation(direction, up);
    }

    /// <summary>
    /// Rotation only, so length is kept; VectorToWorld also applies scale, and PointToWorld scale
    /// and translation.
    /// </summary>
    public Vector3 DirectionToWorld(Vector3 direction) => Vector3.Transform(direction, Rotation);

    public Vector3 DirectionToWorld(float x, float y, float z) => DirectionToWorld(new Vector3(x, y, z));

    public Vector3 DirectionToLocal(Vector3 direction) => Vector3.Transform(direction, Quaternion.Conjugate(Rotation));

    public Vector3 DirectionToLocal(float x, float y, float z) => DirectionToLocal(new Vector3(x, y, z));

    public Vector3 VectorToWorld(Vector3 vector) => Vector3.TransformNormal(vector, Node.World);

    public Vector3 VectorToWorld(float x, float y, float z) => VectorToWorld(new Vector3(x, y, z));

    public Vector3 VectorToLocal(Vector3 vector) => Vector3.TransformNormal(vector, Maths.Invert(Node.World));

    public Vector3 VectorToLocal(float x, float y, float z) => VectorToLocal(new Vector3(x, y, z));

    public Vector3 PointToWorld(Vector3 point) => Vector3.Transform(point, Node.World);

    public Vector3 PointToWorld(float x, float y, float z) => PointToWorld(new Vector3(x, y, z));

    public Vector3 PointToLocal(Vector3 point) => Vector3.Transform(point, Maths.Invert(Node.World));

    public Vector3 PointToLocal(float x, float y, float z) => PointToLocal(new Vector3(x, y, z));

    public void DetachChildren()
    {
        // Works on a copy, because each SetParent call takes a child out of the list. The children
        // keep their world pose.
        foreach (var child in Node.Children.ToArray())
            child.Owner.Transform.SetParent(null);
    }

    public void MoveToFirstSibling() => SetSiblingIndex(0);

    public void MoveToLastSibling() => SetSiblingIndex(int.MaxValue);

    public void SetSiblingIndex(int index) => Node.SiblingIndex = index;

    public int GetSiblingIndex() => Node.SiblingIndex;

    /// <summary>A direct child by name, or one further down by a path with slashes.</summary>
    public Transform? Find(string path)
    {
        var node = Node;
        foreach (var name in path.Split('/'))
        {
            // The first sibling of a name wins and others are not tried. An empty part, as in
            // "a//b" or an empty path, looks for a child with an empty name.
            var next = node.Children.FirstOrDefault(child => child.Owner.Name == name);
            if (next == null)
                return null;
            node = next;
        }

        return node.Owner.Transform;
    }

    public bool IsChildOf(Transform ancestor) => Node.IsWithin(ancestor.Node);

    /// <summary>Children may come and go meanwhile.</summary>
    public IEnumerator Children() => new ChildWalk(this);

    public Transform GetChild(int index)
    {
        // As unsigned numbers, negative indices become huge, so one comparison covers both ends.
        if ((uint)index >= (uint)ChildCount)
            throw new ArgumentOutOfRangeException(nameof(index), index, $"{Name} has {ChildCount} children");
        return Node.Children[index].Owner.Transform;
    }

    private protected override void OnAttached() => node = SceneObject.Node;

    private protected override void OnEnd()
    {
        Former?.End();
        base.OnEnd();
    }

    /// <summary>
    /// A parent flattened to zero on an axis has no inverse there; zero is stored instead of
    /// infinity or NaN.
    /// </summary>
    static float Divide(float value, float by) => by == 0 ? 0 : value / by;

    static Quaternion Normal(Quaternion rotation)
    {
        // Zero length, as in a default quaternion, and NaN or infinite parts become the identity,
        // which keeps bad input out of the node.
        var length = rotation.LengthSquared();
        return length > 0 && float.IsFinite(length) ? Quaternion.Normalize(rotation) : Quaternion.Identity;
    }

    static Quaternion About(Vector3 axis, float degrees) =>
        Quaternion.CreateFromAxisAngle(Maths.SafeNormalize(axis), float.DegreesToRadians(degrees));

    /// <summary>
    /// Shortest turn from one direction to another; from must have length one, as the unit axes
    /// passed by Right and Up do.
    /// </summary>
    static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        to = Maths.SafeNormalize(to);
        var axis = Vector3.Cross(from, to);
        var cosine = Vector3.Dot(from, to);
        // For opposite directions the cross product and 1 + cosine both approach zero, leaving
        // nothing to normalize. A half turn about a perpendicular axis replaces it: Y for UnitX, X
        // for UnitY.
        if (cosine < -0.999999f)
            return Quaternion.CreateFromAxisAngle(from.Y == 0 ? Vector3.UnitY : Vector3.UnitX, MathF.PI);
        // Gives the half-angle quaternion without trigonometry: X to Y has axis Z and cosine 0, so
        // (0, 0, 1, 1) normalized, which is 90 degrees about Z.
        return Quaternion.Normalize(new Quaternion(axis, 1 + cosine));
    }

    /// <summary>
    /// Counts the node itself too, so a lone root gives 1.
    /// </summary>
    static int Count(Node node) => 1 + node.Children.Sum(Count);

    /// <summary>
    /// The side decides the axes: multiplied on the right, the turn applies first and follows the
    /// object's own axes; on the left, it follows the world's.
    /// </summary>
    void Turn(Quaternion turn, Space space) => Rotation = space == Space.Self ? Rotation * turn : turn * Rotation;

    /// <summary>
    /// Needs a parent; the Position setter checks for one first.
    /// </summary>
    Vector3 ToParent(Vector3 point) => Vector3.Transform(point, Maths.Invert(Node.Parent!.World));
}
