/*
 * Answers ray, sweep and overlap queries in two stages: a TreeWalk yields the parts whose boxes
 * lie on the way, then the filter and the part's own test decide. Parts come roughly from near to
 * far, so searches for one nearest hit shorten the distance with each hit, and the walk skips
 * boxes beyond it. Searches for several hits keep the full distance and sort afterwards. All walks
 * use one shared stack, so one search must end before another begins on the same instance.
 */
using System.Numerics;
using Jitter2.Collision;
using Jitter2.Dynamics;

namespace Kelmo.Engine;

/// <summary>Asks which colliders a ray or a shape meets. The world must be in step with the objects.</summary>
internal sealed class ColliderSearch(DynamicTree tree)
{
    /// <summary>A little more than the way: what ends exactly on a mesh would go on from behind it.</summary>
    const float WholeWay = 1.00001f;

    /// <summary>Far out, rounding puts a flat wall beside its own box.</summary>
    static readonly Vector3 BesideBox = new(0.01f);

    /// <summary>
    /// Stack of tree nodes lent to each walk and kept between searches to save allocations. A
    /// filter or part test that started another search here would overwrite the entries still
    /// waiting.
    /// </summary>
    int[] waiting = new int[64];

    /// <summary>False for what can hit nothing: no direction, no length, or numbers that are none.</summary>
    public static bool IsUsable(Vector3 origin, Vector3 direction, float distance) =>
        distance > 0 && direction != Vector3.Zero && float.IsFinite(Vector3.Dot(origin, Vector3.One))
        && float.IsFinite(direction.LengthSquared());

    /// <summary>The nearest hit.</summary>
    public bool RayCast(Vector3 origin, Vector3 direction, float distance, in QueryFilter filter, out RayHit hit)
    {
        hit = default;
        if (!IsUsable(origin, direction, distance))
            return false;
        direction = Vector3.Normalize(direction);
        var hitsBacks = Physics.QueriesHitBackfaces;
        var (found, normal) = (default(IColliderPart), default(Vector3));
        var walk = Walk(origin, direction, default);
        // The distance shrinks by reference: after a hit at 4 on a ray of 10, the walk and later
        // parts only look as far as 4, so the last hit found is the nearest.
        while (walk.Next(distance) is { } part)
            if (filter.Accepts(part.Collider) && part.RayCast(origin, direction, hitsBacks, ref distance, out var at))
                (found, normal) = (part, at);
        if (found == null)
            return false;
        hit = new RayHit(found.Collider, distance, normal, origin + direction * distance);
        return true;
    }

    /// <summary>The first mesh that holds the collider and through whose front this way leads.</summary>
    public MeshPart? FindFront(
        Collider mover, PairRules rules, Vector3 from, Vector3 to, out Vector3 place, out Vector3 normal)
    {
        var (found, share) = (default(MeshPart), WholeWay);
        (place, normal) = (default, default);
        // The direction keeps its length, so distances along this walk are shares of the way: 0 is
        // from, 1 is to.
        var walk = Walk(from, to - from, BesideBox);
        while (walk.Next(share) is { } part)
            if (part is MeshPart { Carrier.MotionType: not MotionType.Dynamic } mesh
                && rules.MayTouch(mover, mesh.Collider)
                && mesh.Stops(from, to, ref share, ref place, ref normal))
                found = mesh;
        return found;
    }

    /// <summary>The nearest hit of each collider, nearest first.</summary>
    public void RayCastAll(Vector3 origin, Vector3 direction, float distance, in QueryFilter filter, List<RayHit> into)
    {
        into.Clear();
        if (!IsUsable(origin, direction, distance))
            return;
        direction = Vector3.Normalize(direction);
        var hitsBacks = Physics.QueriesHitBackfaces;
        var walk = Walk(origin, direction, default);
        while (walk.Next(distance) is { } part)
        {
            // A fresh copy for each part, so a hit at 4 does not hide another collider at 7.
            var at = distance;
            if (filter.Accepts(part.Collider) && part.RayCast(origin, direction, hitsBacks, ref at, out var normal))
                into.Add(new RayHit(part.Collider, at, normal, origin + direction * at));
        }

        // The walk orders by boxes, not by hits, so its order is only rough.
        Sort(into);
    }

    public bool Sweep<T>(in Probe<T> probe, Vector3 direction, float distance, in QueryFilter filter, out RayHit hit)
        where T : ISupportMappable
    {
        hit = default;
        if (!IsUsable(probe.Position, direction, distance))
            return false;
        direction = Vector3.Normalize(direction);
        var hitsBacks = Physics.QueriesHitBackfaces;
        var bounds = probe.Bounds;
        // The moving box becomes a ray from its centre, and the walk grows the tree's boxes by its
        // extents instead. With an extent of 0.5, a box from 2 to 3 is met from 1.5 to 3.5.
        var walk = Walk(bounds.Centre, direction, bounds.Extents);
        while (walk.Next(distance) is { } part)
            if (filter.Accepts(part.Collider)
                && part.Sweep(probe, direction, hitsBacks, ref distance, out var point, out var normal))
                hit = new RayHit(part.Collider, distance, normal, point);
        // The collider is set only by a hit, so the default value means nothing was met.
        return hit.Collider is not null;
    }

    public void SweepAll<T>(
        in Probe<T> probe, Vector3 direction, float distance, in QueryFilter filter, List<RayHit> into)
        where T : ISupportMappable
    {
        into.Clear();
        if (!IsUsable(probe.Position, direction, distance))
            return;
        direction = Vector3.Normalize(direction);
        var hitsBacks = Physics.QueriesHitBackfaces;
        var bounds = probe.Bounds;
        var walk = Walk(bounds.Centre, direction, bounds.Extents);
        while (walk.Next(distance) is { } part)
        {
            var at = distance;
            if (filter.Accepts(part.Collider)
                && part.Sweep(probe, direction, hitsBacks, ref at, out var point, out var normal))
                into.Add(new RayHit(part.Collider, at, normal, point));
        }

        Sort(into);
    }

    /// <param name="most">The search ends with that many.</param>
    public void Overlap<T>(in Probe<T> probe, in QueryFilter filter, List<Collider> into, int most = int.MaxValue)
        where T : ISupportMappable
    {
        into.Clear();
        var bounds = probe.Bounds;
        // One NaN or infinite component makes the whole sum non-finite, so a single check covers
        // centre and extents.
        if (!float.IsFinite(Vector3.Dot(bounds.Centre, Vector3.One) + bounds.Extents.LengthSquared()))
            return;
        var walk = Walk(bounds.Centre, default, bounds.Extents);
        // The count is checked before the walk moves on, so a limit of zero tests nothing.
        while (into.Count < most && walk.Next(float.PositiveInfinity) is { } part)
            if (filter.Accepts(part.Collider) && part.Overlaps(probe))
                into.Add(part.Collider);
    }

    /// <summary>Colliders whose boxes touch this one.</summary>
    public void FindNear(Bounds bounds, List<IColliderPart> into)
    {
        into.Clear();
        var walk = Walk(bounds.Centre, default, bounds.Extents);
        while (walk.Next(float.PositiveInfinity) is { } part)
            into.Add(part);
    }

    TreeWalk Walk(Vector3 origin, Vector3 direction, Vector3 extents)
    {
        // Each node taken off puts back at most two, so the stack grows by one per level at most,
        // and the tree's height bounds it.
        var room = TreeWalk.Room(tree);
        // Old entries need no copying, as each walk starts with an empty stack. A room of 72 gives
        // an array of 144.
        if (waiting.Length < room)
            waiting = new int[room * 2];
        return new TreeWalk(tree, waiting, origin, direction, extents);
    }

    /// <summary>
    /// Hits at equal distance come in no fixed order, since List.Sort is not stable.
    /// </summary>
    static void Sort(List<RayHit> hits) => hits.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
}
