using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The scene object of one model, with those of its parts that are asked for often. They are looked up anew for each
/// object. Without an object every call does nothing or answers with nothing.
/// </summary>
public partial class ModelObject : IPoolable
{
    /// <summary>Angles below it count as none.</summary>
    const float Unturned = 0.001f;

    SceneObject? node;
    SkinnedMeshRenderer? skinnedRenderer;
    SkinnedMeshRenderer[]? taggedRenderers;
    MeshRenderer[]? meshRenderers;
    Renderer[]? firstRenderers;
    BoxCollider? boxCollider;
    Animator? animator;
    Transform[]? bones;

    public SceneObject? Node => node.OrNull();

    public Transform? Root => node.OrNull()?.Transform;

    public bool IsEmpty => node == null;

    public bool IsActive => Node is { OwnActive: true };

    public Vector3 Position
    {
        get => Root is { } root ? root.Position : Vector3.Zero;
        set
        {
            if (Root is { } root)
                root.Position = value;
        }
    }

    public Quaternion Rotation
    {
        get => Root is { } root ? root.Rotation : default;
        set
        {
            if (Root is { } root)
                root.Rotation = value;
        }
    }

    /// <summary>The object held before stays where it is, unless it is to be destroyed.</summary>
    public virtual void SetNode(SceneObject? target, bool destroysOld = false)
    {
        if (destroysOld)
            EngineObject.Destroy(DetachNode());
        Forget();
        node = target;
    }

    /// <summary>Hands the object over as it stands.</summary>
    public virtual SceneObject? DetachNode()
    {
        var held = Node;
        Forget();
        return held;
    }

    public virtual void ResetForPool() => Forget();

    /// <summary>
    /// Puts another object in the place of this one, which is handed over. A new one that is turned by itself keeps its
    /// rotation.
    /// </summary>
    public SceneObject? SwapNode(SceneObject? target)
    {
        if (Root is not { } old)
        {
            SetNode(target);
            return null;
        }

        var (parent, position, rotation, scale) = (old.Parent, old.LocalPosition, old.LocalRotation, old.LocalScale);
        DetachNode();
        SetNode(target);
        if (Root is { } root)
        {
            var angles = Vector3.Abs(root.LocalEulerAngles);
            if (!(angles.X < Unturned && angles.Y < Unturned && angles.Z < Unturned))
                rotation = root.LocalRotation;
            root.SetParent(parent);
            (root.LocalPosition, root.LocalRotation, root.LocalScale) = (position, rotation, scale);
        }

        return old.SceneObject;
    }

    public void SetActive(bool active) => node.OrNull()?.SetActive(active);

    /// <summary>Stays where it is in the world.</summary>
    public void Unparent() => Root.OrNull()?.SetParent(null);

    public void AttachTo(Transform parent, Vector3 localPosition)
    {
        AttachKeepRotation(parent, localPosition);
        if (Root is { } root)
            root.LocalRotation = Quaternion.Identity;
    }

    public void AttachToUnscaled(Transform parent, Vector3 localPosition)
    {
        AttachTo(parent, localPosition);
        if (Root is { } root)
            root.LocalScale = Vector3.One;
    }

    /// <summary>The rotation in the world stays.</summary>
    public void AttachKeepRotation(Transform parent, Vector3 localPosition)
    {
        if (Root is not { } root)
            return;
        root.SetParent(parent);
        root.LocalPosition = localPosition;
    }

    void Forget()
    {
        (node, skinnedRenderer, taggedRenderers, meshRenderers, firstRenderers) = (null, null, null, null, null);
        (boxCollider, animator, bones, carriesOthers) = (null, null, null, false);
    }
}
