/*
 * Answers questions about the body's shape and path by asking each collider in turn and merging
 * the answers. Pending moves are synced first, so that the answers fit where the objects stand
 * now. Both sweeps use only convex parts that are not triggers, and hand the body itself to the
 * query filter.
 */
using System.Numerics;

namespace Kelmo.Engine;

public partial class Rigidbody
{
    public Vector3 ClosestPointOnBounds(Vector3 position)
    {
        Prepare();
        var (nearest, best) = (position, float.PositiveInfinity);
        foreach (var collider in colliders)
        {
            var candidate = collider.ClosestPointOnBounds(position);
            if (Vector3.DistanceSquared(candidate, position) is var distance && distance < best)
                (nearest, best) = (candidate, distance);
        }

        // Without colliders the loop leaves the asked point as the nearest, so the object's
        // position stands in.
        return colliders.Count > 0 ? nearest : Transform.Position;
    }

    /// <summary>
    /// What the body would hit first on its way; meshes that are not convex are left out of its own shape.
    /// </summary>
    public bool SweepTest(
        Vector3 direction,
        out RayHit hit,
        float distance = float.PositiveInfinity,
        QueryTriggers triggers = QueryTriggers.Default)
    {
        Scene.Sync();
        hit = default;
        foreach (var collider in colliders)
        {
            // Each hit shortens the sweep of the colliders after it: after a hit at 3, the next
            // one looks only 3 far.
            if (collider.Part is ConvexPart part && !collider.IsTrigger && Scene.Search.Sweep(
                part.AsProbe(), direction, distance, new QueryFilter(Physics.AllLayers, triggers, this), out var found))
                (hit, distance) = (found, found.Distance);
        }

        return hit.Collider is not null;
    }

    /// <summary>Nearest first, each collider once.</summary>
    public RayHit[] SweepTestAll(
        Vector3 direction, float distance = float.PositiveInfinity, QueryTriggers triggers = QueryTriggers.Default)
    {
        Scene.Sync();
        var (all, found) = (new List<RayHit>(), new List<RayHit>());
        foreach (var collider in colliders)
        {
            if (collider.Part is not ConvexPart part || collider.IsTrigger)
                continue;
            Scene.Search.SweepAll(
                part.AsProbe(), direction, distance, new QueryFilter(Physics.AllLayers, triggers, this), found);
            all.AddRange(found);
        }

        // Sorted before doubles are dropped, so a collider hit at 2 and at 5 is kept with 2.
        return [.. all.OrderBy(static hit => hit.Distance).DistinctBy(static hit => hit.Collider)];
    }
}
