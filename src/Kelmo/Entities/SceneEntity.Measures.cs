using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Sizes of the model, and the box that clicks hit. The first bone's x axis points up the body.
public partial class SceneEntity
{
    const string SeatBone = "seat";

    public float GetMountHeight()
    {
        if (kind != EntityKind.Mount || !IsModelLoaded || Model.FindBone(SeatBone) is not { } seat)
            return GetHeight();
        var body = Model.FindBone(Path.GetFileName(Figure.Resource));
        var isBone = body != null && body.FindComponent<SkinnedMeshRenderer>() == null;
        return seat.LocalPosition.Y + (isBone ? body!.LocalPosition.Y : 0);
    }

    /// <summary>Above the model's root; 0 for a bone that is missing or below it.</summary>
    public float GetBoneHeight(string? bone) =>
        IsModelLoaded && Model.FindBone(bone) is { } found ? MathF.Max(found.Position.Y - Model.Position.Y, 0) : 0;

    /// <summary>Height to width.</summary>
    public float GetAspect()
    {
        if (Skin is { LocalBounds.Extents: { Z: > 0 } extents })
            return extents.X / extents.Z;
        return Model.BoxCollider is { Size: { X: > 0 } size } ? size.Y / size.X : 1;
    }

    public void SetLocalBounds(Vector3 centre, Vector3 size)
    {
        if (NeedsModel() && Model.SkinnedRenderer is { } renderer)
            renderer.LocalBounds = new Bounds(centre, size);
    }

    public void SetColliderCenter(Vector3 centre)
    {
        if (NeedsModel() && Model.BoxCollider is { } collider)
            collider.Centre = centre;
    }

    public void SetColliderSize(Vector3 size)
    {
        if (NeedsModel() && Model.BoxCollider is { } collider)
            collider.Size = size;
    }

    /// <summary>Lets the model fall and be pushed, when it has a rigid body.</summary>
    public void EnablePhysics() => SetPhysics(true);

    public void DisablePhysics() => SetPhysics(false);

    internal float GetHeight() => Skin is { } renderer
        ? renderer.LocalBounds.Size.X
        : Model.BoxCollider is { } collider ? 2 * collider.Size.Y : 0;

    internal float GetMaxExtent()
    {
        if (Skin is { LocalBounds.Extents: var extents })
            return MathF.Max(extents.X, extents.Y);
        return Model.BoxCollider is { Size: var size } ? MathF.Max(size.X, size.Y) : 0;
    }

    void SetPhysics(bool on)
    {
        if (Model.Node.OrNull()?.FindComponent<Rigidbody>() is { } body)
            (body.IsKinematic, body.UseGravity) = (!on, on);
    }
}
