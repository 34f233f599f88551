/*
 * Filters the pairs that the physics world's broad phase proposes, by carrier, trigger flag,
 * layer, ignored pair and holder. Pairs of convex parts go on to the engine, while a convex part
 * and a mesh are handed to MeshContacts, which registers contacts itself. Changing a layer or pair
 * rule drops cached contacts, so that it also applies to bodies already touching.
 */
using Jitter2;
using Jitter2.Collision;

namespace Kelmo.Engine;

/// <summary>Decides which colliders bump into each other.</summary>
internal sealed class PairRules(World world) : IBroadPhaseFilter
{
    /// <summary>
    /// One bit mask per layer, kept symmetric: bit b of entry a equals bit a of entry b.
    /// </summary>
    readonly int[] ignoredLayers = new int[Layers.Count];
    /// <summary>
    /// The smaller id comes first, so either order of the two colliders finds the same entry.
    /// </summary>
    readonly HashSet<(int, int)> ignoredPairs = [];
    readonly MeshContacts meshContacts = new(world);

    public bool Filter(IDynamicTreeProxy proxyA, IDynamicTreeProxy proxyB)
    {
        var (first, second) = ((IColliderPart)proxyA, (IColliderPart)proxyB);
        if (ReferenceEquals(first.Carrier, second.Carrier) || !MayTouch(first.Collider, second.Collider))
            return false;
        switch (first, second)
        {
            case (ConvexPart, ConvexPart):
                return true;
            case (ConvexPart convex, MeshPart mesh):
                meshContacts.Find(convex, mesh);
                // False keeps the engine from making contacts of its own for a pair already
                // handled here.
                return false;
            case (MeshPart mesh, ConvexPart convex):
                meshContacts.Find(convex, mesh);
                return false;
            default:
                return false;
        }
    }

    /// <summary>Whether triggers notice each other and solid colliders touch.</summary>
    public bool MayMeet(Collider first, Collider second)
    {
        var (low, high) = (first.InstanceId(), second.InstanceId());
        // A collider without a holder passes the last two checks, as null does not match the
        // pattern.
        return !AreLayersIgnored(first.SceneObject.Layer, second.SceneObject.Layer)
            && (ignoredPairs.Count == 0 || !ignoredPairs.Contains((Math.Min(low, high), Math.Max(low, high))))
            && first.Holder is not { DetectCollisions: false } && second.Holder is not { DetectCollisions: false };
    }

    public void IgnorePair(Collider first, Collider second, bool ignore)
    {
        var (low, high) = (first.InstanceId(), second.InstanceId());
        var pair = (Math.Min(low, high), Math.Max(low, high));
        // Add and Remove tell whether the set changed, so repeating a call leaves contacts alone.
        if (ignore ? ignoredPairs.Add(pair) : ignoredPairs.Remove(pair))
            ForgetContacts();
    }

    public void IgnoreLayers(int first, int second, bool ignore)
    {
        if (AreLayersIgnored(first, second) == ignore)
            return;
        // Flipping is right only because the bit is known to differ. Layers 3 and 5 flip bit 5 of
        // entry 3 and bit 3 of entry 5; for a layer with itself, a second flip would undo the
        // first.
        ignoredLayers[first] ^= 1 << second;
        if (first != second)
            ignoredLayers[second] ^= 1 << first;
        ForgetContacts();
    }

    public bool AreLayersIgnored(int first, int second) => (ignoredLayers[first] & (1 << second)) != 0;

    public bool MayTouch(Collider first, Collider second) =>
        !first.IsTrigger && !second.IsTrigger && MayMeet(first, second);

    /// <summary>Old contacts would hold bodies that may now pass, and sleeping ones would not notice.</summary>
    public void ForgetContacts()
    {
        foreach (var body in world.RigidBodies)
        {
            if (body.Contacts.Count == 0)
                continue;
            body.ClearContactCache();
            if (body.MotionType != Jitter2.Dynamics.MotionType.Static)
                body.SetActivationState(true);
        }
    }
}
