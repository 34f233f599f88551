/*
 * Finds which colliders overlap a trigger in each step and turns the difference from the step
 * before into enter, stay and exit news. Update searches around every trigger of the scene; Look
 * stamps each pair it finds with the step number, so a pair with an older stamp has parted. The
 * pairs are kept from step to step under a key of both instance ids, while the news lasts for one
 * step.
 */
namespace Kelmo.Engine;

/// <summary>Tells scripts what enters, stays in and leaves triggers. One of the two needs a rigid body.</summary>
internal sealed class TriggerWatch(PhysicsScene scene)
{
    readonly Dictionary<(int, int), TriggerVisit> inside = [];
    readonly List<(TriggerVisit Visit, TriggerVisit.Change Change)> news = [];
    readonly List<IColliderPart> near = [];
    bool isTelling;
    int step;

    public void Update()
    {
        // A script that steps physics while it is being told comes back here and must not touch
        // the list being walked. Pairs that remain after the last trigger has gone still need
        // their exit, so they keep the update going.
        if (isTelling || (scene.Triggers.Count == 0 && inside.Count == 0))
            return;
        step++;
        foreach (var trigger in scene.Triggers)
            Look(trigger);
        foreach (var visit in inside.Values)
            if (visit.Step != step)
                news.Add((visit, TriggerVisit.Change.Exit));

        // Scripts may change anything, so they hear of it last.
        isTelling = true;
        foreach (var (visit, change) in news)
        {
            if (change == TriggerVisit.Change.Exit)
                inside.Remove(visit.Key);
            visit.Tell(change);
        }

        isTelling = false;
        news.Clear();
    }

    void Look(Collider trigger)
    {
        var part = trigger.Part!;
        scene.Search.FindNear(Bounds.MinMax(part.WorldBoundingBox.Min, part.WorldBoundingBox.Max), near);
        foreach (var found in near)
        {
            // Two triggers meet once, not once from each side.
            var other = found.Collider;
            // With triggers 5 and 9, the pair is taken while looking from 5 and skipped while
            // looking from 9. The exact overlap test comes last, after the cheaper refusals.
            if (ReferenceEquals(found.Carrier, part.Carrier) || (trigger.Holder is null && other.Holder is null)
                || (other.IsTrigger && other.InstanceId() < trigger.InstanceId())
                || !scene.Rules.MayMeet(trigger, other) || !Overlap(part, found))
                continue;
            var key = TriggerVisit.KeyOf(trigger, other);
            var change = TriggerVisit.Change.Stay;
            if (!inside.TryGetValue(key, out var visit))
            {
                inside.Add(key, visit = new TriggerVisit(trigger, other));
                change = TriggerVisit.Change.Enter;
            }

            visit.Step = step;
            news.Add((visit, change));
        }
    }

    /// <summary>Two surfaces of triangles never do.</summary>
    static bool Overlap(IColliderPart first, IColliderPart second) => (first, second) switch
    {
        (ConvexPart convex, _) => second.Overlaps(convex.AsProbe()),
        (_, ConvexPart convex) => first.Overlaps(convex.AsProbe()),
        _ => false,
    };
}
