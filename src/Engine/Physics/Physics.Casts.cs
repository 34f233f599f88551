/*
 * Answers what a ray, a line or a moving sphere, capsule or box hits. The overloads only rearrange
 * their arguments: the bool forms ask the search for one hit, while the All and Into forms collect
 * through FindAll and then copy. Each query gets its searcher from Search, which may first bring
 * moved objects up to date, and packs mask and triggers into a QueryFilter. The collecting queries
 * share the list Hits, so its content has to be copied out before the next of them runs, either by
 * a spread into a new array or by Fill into the caller's. The overlap queries use the same shape
 * makers and Fill.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Jitter2.Collision;

namespace Kelmo.Engine;

public static partial class Physics
{
    /// <summary>
    /// The default distance, which sets no end to the way. It has to be a constant to serve as the
    /// default value of a parameter.
    /// </summary>
    const float Unlimited = float.PositiveInfinity;

    /// <summary>A shape without thickness still has an inside for the library.</summary>
    const float Thinnest = 1e-5f;

    // Queries run on the main thread, one after the other.
    static readonly List<RayHit> Hits = [];

    /// <summary>The direction may have any length; distances count in metres.</summary>
    public static bool RayCast(
        Vector3 origin, Vector3 direction,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        RayCast(origin, direction, out _, distance, mask, triggers);

    /// <summary>
    /// The other RayCast overloads and LineCast end here. DefaultLayers is ~4, every bit but that
    /// of layer 2, so objects on that layer are met only if the caller passes a mask with bit 2
    /// set.
    /// </summary>
    public static bool RayCast(
        Vector3 origin, Vector3 direction, out RayHit hit,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        Search().RayCast(origin, direction, distance, new QueryFilter(mask, triggers), out hit);

    public static bool RayCast(
        Ray ray,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        RayCast(ray.Origin, ray.Direction, out _, distance, mask, triggers);

    public static bool RayCast(
        Ray ray, out RayHit hit,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        RayCast(ray.Origin, ray.Direction, out hit, distance, mask, triggers);

    /// <summary>What stands between two points.</summary>
    public static bool LineCast(
        Vector3 start, Vector3 end,
        int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        LineCast(start, end, out _, mask, triggers);

    /// <summary>
    /// The difference of the points serves as direction without being brought to length 1, because
    /// RayCast counts distance in metres whatever that length is. From (0, 0, 0) to (0, 0, 5) the
    /// direction is (0, 0, 5) and the distance 5, so the ray ends at the second point and not at 25
    /// metres.
    /// </summary>
    public static bool LineCast(
        Vector3 start, Vector3 end, out RayHit hit,
        int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        RayCast(start, end - start, out hit, Vector3.Distance(start, end), mask, triggers);

    /// <summary>Every collider on the way once, nearest first.</summary>
    public static RayHit[] RayCastAll(
        Vector3 origin, Vector3 direction,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        [.. FindAll(origin, direction, distance, mask, triggers)];

    /// <summary>
    /// Returns an array of its own, as the overload above does, so the result outlives later
    /// queries.
    /// </summary>
    public static RayHit[] RayCastAll(
        Ray ray,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        RayCastAll(ray.Origin, ray.Direction, distance, mask, triggers);

    /// <summary>The nearest hits that find room; answers how many.</summary>
    public static int RayCastInto(
        Ray ray, RayHit[] into,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        RayCastInto(ray.Origin, ray.Direction, into, distance, mask, triggers);

    /// <summary>
    /// Collects the full list first and cuts it afterwards; the search is not told how much room
    /// there is. The list runs from near to far, so a short array loses the farthest hits.
    /// </summary>
    public static int RayCastInto(
        Vector3 origin, Vector3 direction, RayHit[] into,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        Fill(into, FindAll(origin, direction, distance, mask, triggers));

    /// <summary>
    /// Moves a capsule, given by the centres of its two ends. What it touches at the start does not count.
    /// </summary>
    public static bool CapsuleCast(
        Vector3 first, Vector3 second, float radius, Vector3 direction,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        CapsuleCast(first, second, radius, direction, out _, distance, mask, triggers);

    /// <summary>
    /// Asks Sweep for one hit and leaves the list Hits alone, unlike CapsuleCastAll and
    /// CapsuleCastInto, which fill it through SweepAll.
    /// </summary>
    public static bool CapsuleCast(
        Vector3 first, Vector3 second, float radius, Vector3 direction, out RayHit hit,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        Search().Sweep(Capsule(first, second, radius), direction, distance, new QueryFilter(mask, triggers), out hit);

    public static RayHit[] CapsuleCastAll(
        Vector3 first, Vector3 second, float radius, Vector3 direction,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        [.. FindAll(Capsule(first, second, radius), direction, distance, mask, triggers)];

    /// <summary>
    /// The answer is the number of entries written, which is at most the length of the array; read
    /// no further than that.
    /// </summary>
    public static int CapsuleCastInto(
        Vector3 first, Vector3 second, float radius, Vector3 direction, RayHit[] into,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        Fill(into, FindAll(Capsule(first, second, radius), direction, distance, mask, triggers));

    /// <summary>
    /// The origin is the centre of the sphere where its way begins, not a point on its surface.
    /// Both Ray overloads below end here.
    /// </summary>
    public static bool SphereCast(
        Vector3 origin, float radius, Vector3 direction, out RayHit hit,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        Search().Sweep(Sphere(origin, radius), direction, distance, new QueryFilter(mask, triggers), out hit);

    public static bool SphereCast(
        Ray ray, float radius,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        SphereCast(ray.Origin, radius, ray.Direction, out _, distance, mask, triggers);

    public static bool SphereCast(
        Ray ray, float radius, out RayHit hit,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        SphereCast(ray.Origin, radius, ray.Direction, out hit, distance, mask, triggers);

    public static RayHit[] SphereCastAll(
        Vector3 origin, float radius, Vector3 direction,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        [.. FindAll(Sphere(origin, radius), direction, distance, mask, triggers)];

    public static RayHit[] SphereCastAll(
        Ray ray, float radius,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        SphereCastAll(ray.Origin, radius, ray.Direction, distance, mask, triggers);

    public static int SphereCastInto(
        Vector3 origin, float radius, Vector3 direction, RayHit[] into,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        Fill(into, FindAll(Sphere(origin, radius), direction, distance, mask, triggers));

    public static int SphereCastInto(
        Ray ray, float radius, RayHit[] into,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        SphereCastInto(ray.Origin, radius, ray.Direction, into, distance, mask, triggers);

    /// <summary>The extents are half the size.</summary>
    public static bool BoxCast(
        Vector3 centre, Vector3 extents, Vector3 direction, Quaternion rotation = default,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        BoxCast(centre, extents, direction, out _, rotation, distance, mask, triggers);

    /// <summary>
    /// The rotation is optional and so stands behind the hit; callers who leave it out but give a
    /// distance have to name that argument.
    /// </summary>
    public static bool BoxCast(
        Vector3 centre, Vector3 extents, Vector3 direction, out RayHit hit, Quaternion rotation = default,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        Search().Sweep(Box(centre, extents, rotation), direction, distance, new QueryFilter(mask, triggers), out hit);

    public static RayHit[] BoxCastAll(
        Vector3 centre, Vector3 extents, Vector3 direction, Quaternion rotation = default,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        [.. FindAll(Box(centre, extents, rotation), direction, distance, mask, triggers)];

    public static int BoxCastInto(
        Vector3 centre, Vector3 extents, Vector3 direction, RayHit[] into, Quaternion rotation = default,
        float distance = Unlimited, int mask = DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        Fill(into, FindAll(Box(centre, extents, rotation), direction, distance, mask, triggers));

    /// <summary>
    /// A radius of zero or less becomes 1e-5, so a caller may pass 0 and still sweep a shape that
    /// has an inside. A sphere looks the same from all sides, hence no rotation.
    /// </summary>
    static Probe<SupportPrimitives.Sphere> Sphere(Vector3 centre, float radius) =>
        new(SupportPrimitives.CreateSphere(MathF.Max(radius, Thinnest)), centre, Quaternion.Identity);

    /// <summary>
    /// The signs go before the lower limit is applied: extents of (-1, 0, 2) become (1, 1e-5, 2),
    /// while in the other order the -1 would shrink to 1e-5. A rotation left out arrives as the
    /// quaternion of four zeros, which turns nothing properly, so it passes through SafeNormalize
    /// first.
    /// </summary>
    static Probe<SupportPrimitives.Box> Box(Vector3 centre, Vector3 extents, Quaternion rotation) =>
        new(SupportPrimitives.CreateBox(
            Vector3.Max(Vector3.Abs(extents), new Vector3(Thinnest))), centre, Maths.SafeNormalize(rotation));

    /// <summary>
    /// The library's capsule lies along its y axis around its middle, so the two end centres become
    /// half their distance, their midpoint and a turn. Ends at (0, 0, 0) and (0, 2, 0) with radius
    /// 0.5 give half length 1 and centre (0, 1, 0), 3 high with the caps. Upright multiplies two
    /// turns of which the right one acts first: y goes to z, then z to the direction. Roll about
    /// the axis doesn't matter, as the capsule is round.
    /// </summary>
    static Probe<SupportPrimitives.Capsule> Capsule(Vector3 first, Vector3 second, float radius) => new(
        SupportPrimitives.CreateCapsule(
            MathF.Max(radius, Thinnest), MathF.Max(Vector3.Distance(first, second) / 2, Thinnest)),
        (first + second) / 2,
        Upright(second - first));

    /// <summary>Turns the y axis into a direction.</summary>
    static Quaternion Upright(Vector3 direction) =>
        Maths.LookRotation(direction, Vector3.UnitZ) * Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI / 2);

    /// <summary>
    /// Returns the shared list itself, not a copy. Callers copy it at once and must not keep it or
    /// hand it out.
    /// </summary>
    static List<RayHit> FindAll(Vector3 origin, Vector3 direction, float distance, int mask, QueryTriggers triggers)
    {
        Search().RayCastAll(origin, direction, distance, new QueryFilter(mask, triggers), Hits);
        return Hits;
    }

    /// <summary>
    /// The same for a moving shape, with the same list. The type parameter lets one method serve
    /// spheres, boxes and capsules.
    /// </summary>
    static List<RayHit> FindAll<T>(
        in Probe<T> probe, Vector3 direction, float distance, int mask, QueryTriggers triggers)
        where T : ISupportMappable
    {
        Search().SweepAll(probe, direction, distance, new QueryFilter(mask, triggers), Hits);
        return Hits;
    }

    /// <summary>
    /// Copies from the front as much as fits. With room for 4 and 7 found it writes 4 and answers
    /// 4; with 2 found it answers 2, and the last two slots keep what they held before.
    /// </summary>
    static int Fill<T>(T[] into, List<T> found)
    {
        var count = Math.Min(into.Length, found.Count);
        // The span looks straight into the list's storage and holds only while the list doesn't
        // change, so it is used up within this statement.
        CollectionsMarshal.AsSpan(found)[..count].CopyTo(into);
        return count;
    }
}
