using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Base of the shapes that rays hit, bodies bump into and triggers notice.</summary>
public partial class Collider : Component
{
    bool enabled = true;
    bool isTrigger;
    PhysicsMaterial? material;
    bool ownsMaterial;

    [Stored]
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value)
                return;
            enabled = value;
            Refresh();
        }
    }

    /// <summary>The nearest active rigid body on the object or above it.</summary>
    public Rigidbody? Body => Owner is null ? null : Rigidbody.Above(Owner.Node);

    /// <summary>A trigger lets everything through and tells the scripts of both sides.</summary>
    [Stored]
    public bool IsTrigger
    {
        get => isTrigger;
        set
        {
            isTrigger = value;
            MarkOld();
        }
    }

    public float ContactOffset { get; set; } = Physics.ContactOffset;

    /// <summary>In the world, also while the collider is off.</summary>
    public Bounds Bounds => LocalBounds.Transformed(SceneObject.Node.World);

    [Stored("Material")]
    public PhysicsMaterial? SharedMaterial
    {
        get => material.OrNull();
        set
        {
            (material, ownsMaterial) = (value, false);
            MarkOld();
        }
    }

    /// <summary>A copy for this collider alone, made when it is first asked for.</summary>
    public PhysicsMaterial? Material
    {
        get
        {
            if (!ownsMaterial && SharedMaterial is { } shared)
                Material = shared.Clone();
            return SharedMaterial;
        }
        set
        {
            SharedMaterial = value;
            ownsMaterial = true;
        }
    }

    /// <summary>The point itself when it lies inside.</summary>
    public Vector3 ClosestPoint(Vector3 position) =>
        Physics.ClosestPoint(position, this, Transform.Position, Transform.Rotation);

    /// <summary>Asks this collider alone.</summary>
    public bool RayCast(Ray ray, out RayHit hit, float distance)
    {
        hit = default;
        Scene.Sync();
        if (Part == null || !ColliderSearch.IsUsable(ray.Origin, ray.Direction, distance)
            || !Part.RayCast(ray.Origin, ray.Direction, Physics.QueriesHitBackfaces, ref distance, out var normal))
            return false;
        hit = new RayHit(this, distance, normal, ray.PointAt(distance));
        return true;
    }

    public Vector3 ClosestPointOnBounds(Vector3 position) => Bounds.ClosestPoint(position);
}
