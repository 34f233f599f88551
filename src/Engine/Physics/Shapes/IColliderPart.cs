using System.Numerics;
using Jitter2.Collision;
using Jitter2.Dynamics;

namespace Kelmo.Engine;

/// <summary>A collider's entry in the search tree.</summary>
internal interface IColliderPart : IDynamicTreeProxy
{
    Collider Collider { get; }

    /// <summary>The body that carries it through the simulation.</summary>
    RigidBody? Carrier { get; }

    /// <summary>
    /// A hit nearer than <paramref name="distance"/>, which then becomes smaller. Nothing from the inside.
    /// </summary>
    bool RayCast(Vector3 origin, Vector3 direction, bool hitsBacks, ref float distance, out Vector3 normal);

    /// <summary>As a ray, for a shape that moves along. What it touches at the start does not count.</summary>
    bool Sweep<T>(
        in Probe<T> probe, Vector3 direction, bool hitsBacks, ref float distance, out Vector3 point, out Vector3 normal)
        where T : ISupportMappable;

    bool Overlaps<T>(in Probe<T> probe) where T : ISupportMappable;

    /// <summary>The way on which the probe gets out, as a direction and a distance.</summary>
    bool Penetrates<T>(in Probe<T> probe, out Vector3 direction, out float distance) where T : ISupportMappable;

    /// <summary>The point itself when it lies inside.</summary>
    Vector3 ClosestPoint(Vector3 point);
}
