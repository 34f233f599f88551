using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Sizes of the model, and the box that clicks hit. The first bone's x axis points up the body.
public partial class SceneEntity
{
    const string SeatBone = "seat";

    public float GetMountHeight()
    {
        if (kind != EntityKind.Mount || !IsModelLoaded || model.FindBone(SeatBone) is not { } seat)
            return GetHeight();
        var body = model.FindBone(Path.GetFileName(resource));
        var isBone = body != null && body.FindComponent<SkinnedMeshRenderer>() == null;
        return seat.LocalPosition.Y + (isBone ? body!.LocalPosition.Y : 0);
    }

    /// <summary>Above the model's root; 0 for a bone that is missing or below it.</summary>
    public float GetBoneHeight(string? bone) =>
        IsModelLoaded && model.FindBone(bone) is { } found ? MathF.Max(found.Position.Y - model.Position.Y, 0) : 0;

    /// <summary>Height to width.</summary>
    public float GetAspect()
    {
        if (SkinnedRenderer is { LocalBounds.Extents: { Z: > 0 } extents })
            return extents.X / extents.Z;
        return model.BoxCollider is { Size: { X: > 0 } size } ? size.Y / size.X : 1;
    }

    public void SetLocalBounds(Vector3 centre, Vector3 size)
    {
        if (NeedsModel() && model.SkinnedRenderer is { } renderer)
            (renderer.LocalBounds, isReusable) = (new Bounds(centre, size), false);
    }

    public void SetColliderCenter(Vector3 centre)
    {
        if (NeedsModel() && model.BoxCollider is { } collider)
            collider.Centre = centre;
    }

    public void SetColliderSize(Vector3 size)
    {
        if (NeedsModel() && model.BoxCollider is { } collider)
            collider.Size = size;
    }

    /// <summary>Lets the model fall and be pushed, when it has a rigid body.</summary>
    public void EnablePhysics() => SetPhysics(true);

    public void DisablePhysics() => SetPhysics(false);

    internal float GetHeight() => SkinnedRenderer is { } renderer
        ? renderer.LocalBounds.Size.X
        : model.BoxCollider is { } collider ? 2 * collider.Size.Y : 0;

    internal float GetMaxExtent()
    {
        if (SkinnedRenderer is { LocalBounds.Extents: var extents })
            return MathF.Max(extents.X, extents.Y);
        return model.BoxCollider is { Size: var size } ? MathF.Max(size.X, size.Y) : 0;
    }

    void SetPhysics(bool on)
    {
        if (model.Node.OrNull()?.FindComponent<Rigidbody>() is not { } body)
            return;
        (body.IsKinematic, body.UseGravity) = (!on, on);
        isReusable = false;
    }

    bool NeedsModel()
    {
        if (!IsModelLoaded)
            Warn("its model is not loaded");
        return IsModelLoaded;
    }

    /// <summary>Around everything that is drawn; a flat stand-in gets the box of a figure.</summary>
    void FitCollider(Transform root)
    {
        var collider = model.BoxCollider.OrNull() ?? model.AddBoxCollider()!;
        (collider.Enabled, collider.IsTrigger) = (true, false);
        Renderer[] drawn = model.SkinnedRenderer is { } skinned ? [skinned] : model.MeshRenderers;
        if (drawn.Length == 0 && isLoaded)
            return;
        var bounds = drawn is [var first, ..] ? first.Bounds : default;
        foreach (var renderer in drawn)
            bounds.Encapsulate(renderer.Bounds);
        bounds = bounds.Transformed(root.WorldToLocalMatrix);
        if (!isLoaded && model.SkinnedRenderer == null)
        {
            var half = bounds.Extents;
            bounds = half.Y > 0.5f
                ? new Bounds(bounds.Centre with { Y = half.Y }, 3 * half)
                : new Bounds(Vector3.UnitY, new Vector3(2));
        }

        (collider.Centre, collider.Size) = (bounds.Centre, bounds.Size);
    }
}
