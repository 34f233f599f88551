using System.Numerics;
using Jitter2.Dynamics;

namespace Kelmo.Engine;

public partial class Collider
{
    /// <summary>
    /// Scales that differ by less are the same: matrices of turning objects shake in their last digits.
    /// </summary>
    const float ScaleTolerance = 1e-4f;

    /// <summary>Beyond this the search tree loses its precision.</summary>
    const float FarthestPlace = 1e6f;

    Vector3 builtScale;
    int builtLayer;
    bool isOld = true;
    bool isReported;

    internal override bool IsSwitchedOn => enabled;

    /// <summary>Null while the collider takes no part in the simulated world.</summary>
    internal IColliderPart? Part { get; private set; }

    /// <summary>The rigid body that carries the part; without one the part has a resting body of its own.</summary>
    internal Rigidbody? Holder { get; private set; }

    /// <summary>The shape's own middle in the object's space.</summary>
    internal virtual Vector3 Origin => default;

    private protected virtual Bounds LocalBounds => default;

    static PhysicsScene Scene => Runtime.Current.Physics;

    /// <summary>
    /// The shape at this scale, its origin where the object's lies. Null when there is none, as for a mesh collider
    /// without a mesh.
    /// </summary>
    internal virtual IColliderPart? MakePart(Vector3 scale) => null;

    internal IColliderPart? MakePart() => MakePart(Maths.LossyScale(SceneObject.Node.World, Transform.Rotation));

    /// <summary>Brings the part in line with the object.</summary>
    internal void Follow()
    {
        if (!IsRunning)
            return;
        var node = SceneObject.Node;
        var rotation = node.WorldRotation;
        var scale = Maths.LossyScale(node.World, rotation);
        var holder = Rigidbody.Above(node);
        if (!IsPlaceable())
        {
            TakeOut();
            return;
        }

        if (isOld || holder != Holder || SceneObject.Layer != builtLayer
            || Vector3.Distance(scale, builtScale) > ScaleTolerance * scale.Length())
        {
            Leave();
            (isOld, builtScale, builtLayer) = (false, scale, SceneObject.Layer);
            Join(MakePart(scale), holder);
        }

        if (Part == null)
            return;
        if (Holder is { } carrier)
            carrier.Place(this);
        else
            Scene.Place(Part, node, rotation);
    }

    /// <summary>Takes the part out of the world until the collider follows its object again.</summary>
    internal void TakeOut()
    {
        Leave();
        isOld = true;
    }

    /// <summary>The shape has changed: it is built anew before anyone asks for it.</summary>
    private protected void MarkOld()
    {
        isOld = true;
        Owner?.Node.Report(MoveWatch.Collider);
    }

    private protected override void OnActivated() => Scene.Expect(SceneObject.Node);

    private protected override void OnDeactivated() => TakeOut();

    void Join(IColliderPart? part, Rigidbody? holder)
    {
        if (part == null)
            return;
        (Part, Holder) = (part, holder);
        if (holder is null)
            Scene.AddResting(part);
        else
            holder.Take(this);
        if (isTrigger)
            Scene.Triggers.Add(this);
        if (part.Carrier is { } carrier && material is { IsAlive: true } surface)
            (carrier.Friction, carrier.Restitution) =
                (Math.Max(surface.Friction, 0), Math.Clamp(surface.Bounciness, 0, 1));
    }

    void Leave()
    {
        if (Part is not { } part)
            return;
        if (Holder is { } holder)
            holder.Release(this);
        else
            Scene.RemoveResting(part);
        (Part, Holder) = (null, null);
        Scene.Triggers.Remove(this);
    }

    bool IsPlaceable()
    {
        var bounds = Bounds;
        var reach = Vector3.Abs(bounds.Centre) + bounds.Extents;
        if (reach.X < FarthestPlace && reach.Y < FarthestPlace && reach.Z < FarthestPlace)
            return true;
        if (!isReported)
            EngineLog.Write($"{this} takes no part in physics: it lies at {bounds}", LogKind.Warning);
        isReported = true;
        return false;
    }
}
