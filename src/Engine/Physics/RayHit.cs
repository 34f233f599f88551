using System.Numerics;

namespace Kelmo.Engine;

/// <summary>What a ray or a moving shape hit, and where. All zero for a miss.</summary>
public readonly struct RayHit(Collider collider, float distance, Vector3 normal, Vector3 point)
{
    public Collider? Collider { get; } = collider;

    public float Distance { get; } = distance;

    /// <summary>Away from the surface, of length 1.</summary>
    public Vector3 Normal { get; } = normal;

    public Vector3 Point { get; } = point;

    public Rigidbody? Body => Collider == null ? null : Collider.Body;

    /// <summary>That of the rigid body, if there is one, else the collider's.</summary>
    public Transform? Transform => Collider == null ? null : (Body ?? (Component)Collider).Transform;
}
