/*
 * Answers which colliders a resting sphere, capsule or box touches. Every query makes its probe
 * with the shape makers of the casts and goes through FindTouched, which fills the shared list
 * Touched; Check only looks whether it is empty, Overlap copies it into a new array and the Into
 * forms use Fill. Unlike the casts, these queries take in layer 2 by default, since their mask
 * starts as AllLayers.
 */
using System.Numerics;
using Jitter2.Collision;

namespace Kelmo.Engine;

public static partial class Physics
{
    /// <summary>
    /// Reused by each overlap query, so its content lasts only until the next one. Casts have a
    /// list of their own.
    /// </summary>
    static readonly List<Collider> Touched = [];

    /// <summary>
    /// A limit of 1 is enough here, as only the presence of a collider matters.
    /// </summary>
    public static bool CheckCapsule(
        Vector3 first, Vector3 second, float radius,
        int mask = AllLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        FindTouched(Capsule(first, second, radius), 1, mask, triggers).Count > 0;

    public static Collider[] OverlapCapsule(
        Vector3 first, Vector3 second, float radius,
        int mask = AllLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        [.. FindTouched(Capsule(first, second, radius), int.MaxValue, mask, triggers)];

    /// <summary>
    /// The room in the array is also the limit of the search, unlike in the casts, which collect
    /// everything before they cut.
    /// </summary>
    public static int OverlapCapsuleInto(
        Vector3 first, Vector3 second, float radius, Collider[] into,
        int mask = AllLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        Fill(into, FindTouched(Capsule(first, second, radius), into.Length, mask, triggers));

    public static bool CheckSphere(
        Vector3 centre, float radius,
        int mask = AllLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        FindTouched(Sphere(centre, radius), 1, mask, triggers).Count > 0;

    public static Collider[] OverlapSphere(
        Vector3 centre, float radius,
        int mask = AllLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        [.. FindTouched(Sphere(centre, radius), int.MaxValue, mask, triggers)];

    public static int OverlapSphereInto(
        Vector3 centre, float radius, Collider[] into,
        int mask = AllLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        Fill(into, FindTouched(Sphere(centre, radius), into.Length, mask, triggers));

    public static bool CheckBox(
        Vector3 centre, Vector3 extents, Quaternion rotation = default,
        int mask = AllLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        FindTouched(Box(centre, extents, rotation), 1, mask, triggers).Count > 0;

    public static Collider[] OverlapBox(
        Vector3 centre, Vector3 extents, Quaternion rotation = default,
        int mask = AllLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        [.. FindTouched(Box(centre, extents, rotation), int.MaxValue, mask, triggers)];

    public static int OverlapBoxInto(
        Vector3 centre, Vector3 extents, Collider[] into, Quaternion rotation = default,
        int mask = AllLayers, QueryTriggers triggers = QueryTriggers.Default) =>
        Fill(into, FindTouched(Box(centre, extents, rotation), into.Length, mask, triggers));

    /// <summary>
    /// The limit most is passed on to the search; int.MaxValue in practice means no limit. Returns
    /// the shared list, which callers must copy or count at once.
    /// </summary>
    static List<Collider> FindTouched<T>(in Probe<T> probe, int most, int mask, QueryTriggers triggers)
        where T : ISupportMappable
    {
        Search().Overlap(probe, new QueryFilter(mask, triggers), Touched, most);
        return Touched;
    }
}
