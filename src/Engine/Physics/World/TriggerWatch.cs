namespace Kelmo.Engine;

/// <summary>Tells scripts what enters, stays in and leaves triggers. One of the two needs a rigid body.</summary>
internal sealed class TriggerWatch(PhysicsScene scene)
{
    readonly Dictionary<(Collider Trigger, Collider Other), int> inside = [];
    readonly List<(Collider Trigger, Collider Other, Change Change)> news = [];
    readonly List<IColliderPart> near = [];
    bool isTelling;
    int step;

    enum Change
    {
        Enter,
        Stay,
        Exit,
    }

    public void Update()
    {
        if (isTelling || (scene.Triggers.Count == 0 && inside.Count == 0))
            return;
        step++;
        foreach (var trigger in scene.Triggers)
            Look(trigger);
        foreach (var (pair, seen) in inside)
            if (seen != step)
                news.Add((pair.Trigger, pair.Other, Change.Exit));

        // Scripts may change anything, so they hear of it last.
        isTelling = true;
        foreach (var (trigger, other, change) in news)
        {
            if (change == Change.Exit)
                inside.Remove((trigger, other));
            Tell(trigger, other, change);
            Tell(other, trigger, change);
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
            if (ReferenceEquals(found.Carrier, part.Carrier) || (trigger.Holder is null && other.Holder is null)
                || (other.IsTrigger && other.InstanceId() < trigger.InstanceId())
                || !scene.Rules.MayMeet(trigger, other) || !Overlap(part, found))
                continue;
            news.Add((trigger, other, inside.ContainsKey((trigger, other)) ? Change.Stay : Change.Enter));
            inside[(trigger, other)] = step;
        }
    }

    /// <summary>Two surfaces of triangles never do.</summary>
    static bool Overlap(IColliderPart first, IColliderPart second) => (first, second) switch
    {
        (ConvexPart convex, _) => second.Overlaps(convex.AsProbe()),
        (_, ConvexPart convex) => first.Overlaps(convex.AsProbe()),
        _ => false,
    };

    /// <summary>The scripts on the collider's object, and on that of its rigid body.</summary>
    static void Tell(Collider receiver, Collider other, Change change)
    {
        if (receiver == null || other == null)
            return;
        Tell(receiver.SceneObject, other, change);
        if (receiver != null && other != null && receiver.Body is { IsAlive: true } body
            && body.SceneObject != receiver.SceneObject)
            Tell(body.SceneObject, other, change);
    }

    static void Tell(SceneObject owner, Collider other, Change change)
    {
        var wanted = change switch
        {
            Change.Enter => ScriptCallbacks.OnTriggerEnter,
            Change.Stay => ScriptCallbacks.OnTriggerStay,
            _ => ScriptCallbacks.OnTriggerExit,
        };
        for (var i = 0; i < owner.Parts.Length; i++)
            if (owner.Parts[i] is ScriptComponent { IsRunning: true } script
                && (script.OwnType.Callbacks & wanted) != 0)
                Call(script, other, change);
    }

    /// <summary>A method of its own: what its callbacks capture costs nothing while nobody listens.</summary>
    static void Call(ScriptComponent script, Collider other, Change change) => Guard.Run(script, told =>
    {
        if (change == Change.Enter)
            told.OnTriggerEnter(other);
        else if (change == Change.Stay)
            told.OnTriggerStay(other);
        else
            told.OnTriggerExit(other);
    });
}
